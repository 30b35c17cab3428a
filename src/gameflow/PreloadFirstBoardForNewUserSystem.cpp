/*
 * Loads the asset bundle of the first ordinary board for a new player. Filter lets through the
 * player's own info before its pictures are there, Execute picks the board and waits for the
 * manifest, and Load checks the name against it before asking for the bundle. The subscriptions
 * are members, so that they last beyond these calls.
 */
#include "gameflow/PreloadFirstBoardForNewUserSystem.h"

#include <filesystem>

#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "resources/IAssetBundleLoader.h"
#include "util/Logger.h"
#include "util/Texts.h"

namespace game {

static const Logger logger(typeid(PreloadFirstBoardForNewUserSystem));

PreloadFirstBoardForNewUserSystem::PreloadFirstBoardForNewUserSystem(Contexts& contexts)
    : ReactiveSystem(contexts.gameInfo(), {GameInfoMatcher::PlayerInfo()}), _contexts(contexts) {}

/// The pictures come later and would start it again.
bool PreloadFirstBoardForNewUserSystem::Filter(GameInfoEntity& entity) {
    if (!entity.hasPlayerInfo()) return false;
    const PlayerInfoComponent& player = entity.playerInfo();
    return player.Type == GameplayPlayerType::Player && player.IsNew && !player.Avatar && !player.CounrtyBage;
}

// Without an atlas address the name is built from the level's own; otherwise it is the file name
// without folders and last extension, so "a/b/harbor.png" gives "harbor".
static std::string BundleNameOf(const LevelInfoComponent& level) {
    if (level.ResourcesAtlasUrl.empty()) return "locations/" + ToBundleAcceptableName(level.Name);
    return std::filesystem::path(level.ResourcesAtlasUrl).stem();
}

void PreloadFirstBoardForNewUserSystem::Execute(const Entities&) {
    for (const GameInfoEntity& entity : _contexts.gameInfo().GetGroup(GameInfoMatcher::LevelInfo()).entities()) {
        const LevelInfoComponent& level = entity.levelInfo();
        // Invites and challenges are passed over; the first other level is the only one loaded.
        if (level.Invite || level.IsChallenge) continue;
        // Waits for the first true, so a false from the loader doesn't start the load.
        const auto isLoaded = [](bool loaded) { return loaded; };
        _manifest = _contexts.dI().assetBundleLoader()->WhenManifestLoaded().First(isLoaded)(
            [this, name = BundleNameOf(level)](bool) { Load(name); });
        return;
    }
    logger.Warning("No locations in config.");
}

void PreloadFirstBoardForNewUserSystem::Load(const std::string& bundleName) {
    IAssetBundleLoader& loader = *_contexts.dI().assetBundleLoader();
    // A name that the manifest doesn't list is logged and never requested.
    if (!std::ranges::count(loader.ManifestBundlesNames(), bundleName))
        return logger.Error("You should not use SpriteAtlas for Welcome Board '{0}'. Consider put it in asset bundle.",
                            bundleName);
    logger.Warning("Initiate preloading '{0}'", bundleName);
    _loading = loader.LoadFromBundleName(bundleName).First()([bundleName](const engine::AssetBundlePtr&) {
        logger.Warning("Bundle '{0}' for new user was preloaded", bundleName);
    });
}

}  // namespace game
