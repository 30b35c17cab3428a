/*
 * Gathers the sprites and the music of a board, from an asset bundle if one is listed for it,
 * otherwise from an atlas and a soundtrack at separate addresses. Both ways end in the same
 * BoardArt, so the caller needn't know which was taken. Music may fail on either way: the fault is
 * logged and the clip is null. Sprites may not, and their failure fails the whole load.
 */
#include "resources/BoardArt.h"

#include <algorithm>
#include <filesystem>

#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/GameInfo.h"
#include "engine/assets/AssetBundle.h"
#include "engine/platform/Codecs.h"
#include "resources/IAssetBundleLoader.h"
#include "util/Logger.h"
#include "util/Texts.h"

namespace game {

using engine::Observable;
using engine::SoundClipPtr;
using Sprites = std::map<std::string, engine::SpritePtr>;

static const Logger logger("BoardArt");

// The keys are lowered but the name isn't, so it has to be given in lower case.
// "Boards/White-Piece" is found by "white-piece". As only the end is compared, "piece" would match
// too, and the first key in the map's order wins.
engine::SpritePtr BoardArt::Find(const std::string& name) const {
    const auto found = std::ranges::find_if(sprites, [&](const auto& sprite) {
        std::string key = sprite.first;
        std::ranges::transform(key, key.begin(), [](unsigned char letter) { return std::tolower(letter); });
        return key.ends_with(name);
    });
    return found == sprites.end() ? nullptr : found->second;
}

std::string BundleOf(const LevelInfoComponent& board, const IAssetBundleLoader& bundles) {
    const std::vector<std::string>& known = bundles.ManifestBundlesNames();
    // The board's own name goes first, so its own bundle beats a shared one. From an atlas address
    // ending in "Castle.png" the second name is "Castle".
    for (const std::string& name : {board.Name, std::filesystem::path(board.ResourcesAtlasUrl).stem().string()}) {
        const std::string bundle = "locations/" + ToBundleAcceptableName(name);
        if (std::ranges::count(known, bundle)) return bundle;
    }
    return "";
}

// Gives the null clip that stands for no music, so that callers can log a fault and return in one
// step.
static SoundClipPtr Silence(const std::string& place, const std::string& fault) {
    logger.Warning("Can't load audio: {0}; error: {1}", place, fault);
    return nullptr;
}

static BoardArt ArtOf(const engine::AssetBundle& bundle) {
    BoardArt art;
    for (const std::string& name : bundle.names(engine::AssetBundle::Type::Sprite))
        art.sprites[name] = bundle.LoadSprite(name);
    // Caught here so that a bundle without a usable sound still gives its sprites.
    try {
        art.music = bundle.LoadSound("sound");
    } catch (const std::exception& exception) {
        art.music = Silence(bundle.name(), exception.what());
    }
    return art;
}

static Observable<SoundClipPtr> LoadSoundtrack(DIContext& dI, const std::string& url,
                                               std::function<void(float)> progress) {
    return Observable<SoundClipPtr>([=, &dI](const engine::Observer<SoundClipPtr>& observer) {
        const auto tell = [observer](const SoundClipPtr& clip) {
            observer.next(clip);
            observer.completed();
        };
        // A failure is passed on as a null clip and a normal completion. Otherwise it would fail
        // the pair in LoadFromAtlas, and the board would lose its sprites as well.
        return dI.soundLoader()->LoadFromUrl(url, progress)(
            tell, [=](std::exception_ptr failure) { tell(Silence(url, engine::WhatOf(failure))); });
    });
}

static Observable<BoardArt> LoadFromAtlas(DIContext& dI, const LevelInfoComponent& board,
                                          const std::function<void(float)>& progress) {
    // Shared by both callbacks, and zero at first. With the sprites half loaded and the sound
    // complete, (0.5 + 1) / 2 reports 0.75.
    const auto parts = std::make_shared<std::array<float, 2>>();
    const auto half = [=](std::size_t part) {
        return [=](float value) {
            (*parts)[part] = value;
            progress(((*parts)[0] + (*parts)[1]) / 2);
        };
    };
    const std::filesystem::path address = board.ResourcesAtlasUrl;
    // Only the file name is encoded; encoding the whole address would also change its slashes.
    const std::string url = address.parent_path().string() + '/' + engine::UrlEncode(address.filename().string());
    return engine::rx::Zip(dI.spriteAtlasLoader()->LoadFromUrl(url, half(0)),
                           LoadSoundtrack(dI, board.SoundTrackUrl, half(1)))
        .Map([](const std::tuple<Sprites, SoundClipPtr>& loaded) {
            return BoardArt{std::get<0>(loaded), std::get<1>(loaded)};
        });
}

Observable<BoardArt> LoadBoardArt(Contexts& contexts, const LevelInfoComponent& board,
                                  std::function<void(float)> progress) {
    IAssetBundleLoader& bundles = *contexts.dI().assetBundleLoader();
    const std::string bundle = BundleOf(board, bundles);
    // No name means that no bundle is listed for the board, which is a normal case and not a
    // fault.
    if (bundle.empty()) return LoadFromAtlas(contexts.dI(), board, progress);
    return bundles.LoadFromBundleName(bundle, progress).Map([](const engine::AssetBundlePtr& loaded) {
        return ArtOf(*loaded);
    });
}

void UnloadBoardArt(Contexts& contexts, const LevelInfoComponent& board) {
    IAssetBundleLoader& bundles = *contexts.dI().assetBundleLoader();
    // The name is worked out again by the same search as at loading; nothing is remembered in
    // between.
    bundles.UnloadFromBundleName(BundleOf(board, bundles));
}

}  // namespace game
