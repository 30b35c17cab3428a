#include <filesystem>

#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/GameInfo.h"
#include "ecs/Systems.h"
#include "match/GameplayPlayerType.h"
#include "resources/IAssetBundleLoader.h"
#include "util/Logger.h"
#include "util/Texts.h"

namespace game {

static const Logger logger("PreloadFirstBoardForNewUserSystem");

/// The pictures come later and would start it again.
static bool IsNewPlayer(const PlayerInfoComponent& player) {
    return player.Type == GameplayPlayerType::Player && player.IsNew && !player.Avatar && !player.CounrtyBage;
}

static std::string BundleNameOf(const LevelInfoComponent& board) {
    if (board.ResourcesAtlasUrl.empty()) return "locations/" + ToBundleAcceptableName(board.Name);
    return std::filesystem::path(board.ResourcesAtlasUrl).stem();
}

static engine::Subscription Preload(IAssetBundleLoader& loader, const std::string& bundleName) {
    if (!std::ranges::count(loader.ManifestBundlesNames(), bundleName)) {
        logger.Error("You should not use SpriteAtlas for Welcome Board '{0}'. Consider put it in asset bundle.",
                     bundleName);
        return {};
    }
    logger.Warning("Initiate preloading '{0}'", bundleName);
    return loader.LoadFromBundleName(bundleName).First()([bundleName](const engine::AssetBundlePtr&) {
        logger.Warning("Bundle '{0}' for new user was preloaded", bundleName);
    });
}

/// Fetches the first board while a new player still looks round, so that the first match starts at once.
void PreloadFirstBoardFeature(ecs::Feature& preloading, Contexts& contexts) {
    auto& manifest = preloading.Keep<engine::Subscription>();
    auto& bundle = preloading.Keep<engine::Subscription>();

    preloading.On(
        "PreloadFirstBoardForNewUserSystem", contexts.gameInfo(), {GameInfoMatcher::PlayerInfo()},
        [&](const GameInfoEntity& entity) {
            if (!IsNewPlayer(entity.playerInfo())) return;
            for (const GameInfoEntity& board : contexts.gameInfo().GetGroup(GameInfoMatcher::LevelInfo()).entities()) {
                const LevelInfoComponent& info = board.levelInfo();
                if (info.Invite || info.IsChallenge) continue;
                IAssetBundleLoader& loader = *contexts.dI().assetBundleLoader();
                manifest = loader.WhenManifestLoaded()(
                    [&, name = BundleNameOf(info)](bool) { bundle = Preload(loader, name); });
                return;
            }
            logger.Warning("No locations in config.");
        });
}

}  // namespace game
