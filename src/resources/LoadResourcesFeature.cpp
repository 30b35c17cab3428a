/*
 * Keeps a card and a badge for each board as LevelIconResource entities, working through
 * short-lived signals. A RefreshAssets entity makes the boards be compared with the icons at hand,
 * each board that lacks something gets a BoardLoader request, and BoardPictures answers it by
 * loading both pictures and writing the icon entity. These steps run in a feature that is switched
 * by the game state, while the return to the lobby and the removal of used signals stand outside
 * it.
 */
#include "app/Features.h"
#include "app/ToggleableFeature.h"
#include "contexts/Contexts.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/GameResources.h"
#include "engine/render/Sprite.h"
#include "gameflow/GameStates.h"
#include "resources/Downloads.h"
#include "util/Logger.h"

namespace game {
namespace {

/// The vale itself, for a board whose own picture can't be had.
engine::SpritePtr DefaultIcon() { return engine::Sprite::Find("backgrounds/lobby"); }

// Null when the board has no icon entity yet. Show keeps to one entity per board, so the first
// match is the right one.
GameResourcesEntity* FindIcon(GameResourcesContext& resources, const std::string& levelIndex) {
    for (GameResourcesEntity& entity : resources.GetGroup(GameResourcesMatcher::LevelIconResource()).entities())
        if (entity.levelIconResource().LevelIndex == levelIndex) return &entity;
    return nullptr;
}

void AskForRefresh(GameResourcesContext& resources) {
    GameResourcesEntity& signal = resources.CreateEntity();
    signal.isRefreshAssets(true);
    // Marked at birth: the signal is needed once, and the cleanup system then takes it away.
    signal.isReadyToDestroy(true);
}

/// Nobody heard those that came during a match.
void RepeatRequests(GameResourcesContext& resources) {
    // The component is put again unchanged, just to wake LoadBoardAssetsSystem for requests that
    // it missed while it was switched off.
    for (GameResourcesEntity& request : resources.GetGroup(GameResourcesMatcher::BoardLoader()).entities())
        request.Put(BoardLoaderComponent(request.boardLoader()));
}

// A board that got the default icon after a failure counts as missing, so the next refresh tries
// again. This relies on DefaultIcon giving the same sprite each time. A missing badge counts only
// if the board has an address for one.
bool IsMissing(const LevelInfoComponent& board, GameResourcesContext& resources) {
    const GameResourcesEntity* known = FindIcon(resources, board.Index);
    if (!known) return true;
    const LevelIconResourceComponent& loaded = known->levelIconResource();
    return !loaded.Icon || loaded.Icon == DefaultIcon() || (!board.SpecialBageUrl.empty() && !loaded.SpecialBage);
}

void AskForWhatIsMissing(Contexts& contexts) {
    for (const GameInfoEntity& entity : contexts.gameInfo().GetGroup(GameInfoMatcher::LevelInfo()).entities()) {
        const LevelInfoComponent& board = entity.levelInfo();
        // A board may get a second request while its pictures are still loading; BoardPictures
        // drops it.
        if (IsMissing(board, contexts.gameResources()))
            contexts.gameResources().CreateEntity().AddBoardLoader(board.Index, board.IconUrl, board.SpecialBageUrl);
    }
}

/// Loads the card and the badge of a board, once at a time.
class BoardPictures {
public:
    explicit BoardPictures(Contexts& contexts) : _contexts(contexts) {}

    void Load(const BoardLoaderComponent& board) {
        // Copied, because the callbacks outlive the request entity, which is destroyed soon after.
        const std::string index = board.Index;
        if (_loading.contains(index)) return;
        const auto onLoaded = [this, index](const std::tuple<engine::SpritePtr, engine::SpritePtr>& pictures) {
            const auto& [icon, badge] = pictures;
            Show(index, icon ? icon : DefaultIcon(), badge);
        };
        const auto onFailure = [this, index](std::exception_ptr failure) {
            static const Logger logger("game::LoadBoardAssetsSystem");
            logger.Warning("The pictures of board {0} can't be loaded: {1}", index, engine::WhatOf(failure));
            Show(index, DefaultIcon(), nullptr);
        };
        // Zip waits for both pictures, and if one fails the board gets the default icon and no
        // badge, even if the other has come. ObserveOnMainThread puts the answer off until the
        // subscription is stored; an earlier one would find nothing to erase, and the entry left
        // behind would block this board for good.
        _loading[index] = engine::rx::Zip(LoadNativePicture(_contexts, board.BoardIconUrl),
                                          LoadNativePicture(_contexts, board.BadgeIconUrl))
                              .ObserveOnMainThread()(onLoaded, onFailure);
    }

private:
    void Show(const std::string& index, const engine::SpritePtr& icon, const engine::SpritePtr& badge) {
        // Done after success and failure alike, so that a later request for this board can load
        // again.
        _loading.erase(index);
        if (icon) icon->Prepare();
        GameResourcesEntity* known = FindIcon(_contexts.gameResources(), index);
        (known ? *known : _contexts.gameResources().CreateEntity()).ReplaceLevelIconResource(index, icon, badge);
    }

    Contexts& _contexts;
    // By the index of the board. An entry means that its pictures are on their way.
    std::map<std::string, engine::Subscription> _loading;
};

}  // namespace

// FeatureRules is a function type, so this declares two functions that are defined elsewhere, not
// two objects.
FeatureRules RefreshCoinsStoreAssetsFeature, LoadSoundsFeature;

static void LoadOutsideOfGames(ecs::Feature& loading, Contexts& contexts) {
    GameResourcesContext& resources = contexts.gameResources();
    auto& pictures = loading.Keep<BoardPictures>(contexts);

    loading.On("CheckResourcesAfterReconnectionSystem", contexts.gameInfo(), {GameInfoMatcher::ConnectionRestored()},
               [&] { AskForRefresh(resources); });
    loading.On("DetectMissingBoardAssetsSystem", resources, {GameResourcesMatcher::RefreshAssets()},
               [&] { AskForWhatIsMissing(contexts); });
    loading.On("LoadBoardAssetsSystem", resources, {GameResourcesMatcher::BoardLoader()},
               [&](GameResourcesEntity& request) {
                   pictures.Load(request.boardLoader());
                   // Marked even if Load has ignored it, otherwise the request would stay and be
                   // repeated at each return to the lobby.
                   request.isReadyToDestroy(true);
               });
    AddFeatures(loading, contexts, {RefreshCoinsStoreAssetsFeature, LoadSoundsFeature});
}

/// Loads the card and the badge of each board of the lobby, and what is missing again whenever the player comes back or
/// the connection does.
void LoadResourcesFeature(ecs::Feature& loading, Contexts& contexts) {
    GameFlowContext& gameFlow = contexts.gameFlow();
    // While this is false, during a match, requests stay unanswered until RepeatRequests puts them
    // again.
    const auto isOutsideOfGames = [](const GameFlowEntity& entity) {
        const GameState state = entity.gameState().State;
        return state == GameState::Preloader || IsLobbyExtended(state);
    };
    LoadOutsideOfGames(loading.Add<ToggleableFeature>("Load Resources Flows", false, gameFlow,
                                                      GameFlowMatcher::GameState(), isOutsideOfGames),
                       contexts);
    loading.On("CheckResourcesAfterBackToLobbySystem", gameFlow, {GameFlowMatcher::GameState()}, [&] {
        if (!IsInLobbyExtended(gameFlow)) return;
        AskForRefresh(contexts.gameResources());
        RepeatRequests(contexts.gameResources());
    });
    // Outside the switched feature, so that marked entities go away in any state of the game.
    loading.Add<ecs::NextFrameCleanupSystem>(contexts.gameResources(), GameResourcesMatcher::ReadyToDestroy());
}

}  // namespace game
