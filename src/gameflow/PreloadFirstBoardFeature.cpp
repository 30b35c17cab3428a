/*
 * Loads the asset bundle of the first ordinary board once the info of a new player arrives. The
 * handler picks the board and waits for the loader's manifest, and only then does Preload look up
 * the bundle and request it. Both subscriptions are kept by the feature, since loading goes on
 * after the handler has returned.
 */
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/GameInfo.h"
#include "ecs/Systems.h"
#include "match/GameplayPlayerType.h"
#include "resources/BoardArt.h"
#include "resources/IAssetBundleLoader.h"
#include "util/Logger.h"

namespace game {

static const Logger logger("PreloadFirstBoardForNewUserSystem");

static engine::Subscription Preload(IAssetBundleLoader& loader, const LevelInfoComponent& board) {
    const std::string bundle = BundleOf(board, loader);
    // A board without a bundle is only logged, and the caller gets an empty subscription.
    if (bundle.empty()) {
        logger.Error("You should not use SpriteAtlas for Welcome Board '{0}'. Consider put it in asset bundle.",
                     board.Name);
        return {};
    }
    logger.Warning("Initiate preloading '{0}'", bundle);
    return loader.LoadFromBundleName(bundle).First()(
        [bundle](const engine::AssetBundlePtr&) { logger.Warning("Bundle '{0}' for new user was preloaded", bundle); },
        [bundle](std::exception_ptr failure) {
            logger.Error("Can't load Bundle '{0}', error: {1}", bundle, engine::WhatOf(failure));
        });
}

/// Fetches the first board while a new player still looks round, so that the first match starts at once.
void PreloadFirstBoardFeature(ecs::Feature& preloading, Contexts& contexts) {
    auto& manifest = preloading.Keep<engine::Subscription>();
    auto& bundle = preloading.Keep<engine::Subscription>();

    preloading.On(
        "PreloadFirstBoardForNewUserSystem", contexts.gameInfo(), {GameInfoMatcher::PlayerInfo()},
        [&](const GameInfoEntity& entity) {
            const PlayerInfoComponent& player = entity.playerInfo();
            // A manifest subscription that is already set keeps later changes of the player info
            // from starting the load again. If no board was found it is still empty, so the next
            // change tries once more.
            if (player.Type != GameplayPlayerType::Player || !player.IsNew || manifest) return;
            for (const GameInfoEntity& board : contexts.gameInfo().GetGroup(GameInfoMatcher::LevelInfo()).entities()) {
                const LevelInfoComponent& info = board.levelInfo();
                // Takes the first level in the group's order that is neither an invite nor a
                // challenge.
                if (info.Invite || info.IsChallenge) continue;
                IAssetBundleLoader& loader = *contexts.dI().assetBundleLoader();
                // The level info is copied into the callback, which may run after the entity has
                // changed.
                manifest = loader.WhenManifestLoaded()([&, info = info](bool) { bundle = Preload(loader, info); });
                return;
            }
            logger.Warning("No locations in config.");
        });
}

}  // namespace game
