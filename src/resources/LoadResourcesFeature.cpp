#include "resources/LoadResourcesFeature.h"

#include "app/ToggleableFeature.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/GameResources.h"
#include "engine/render/Sprite.h"
#include "gameflow/GameStates.h"
#include "resources/Downloads.h"
#include "resources/IResourceLoader.h"
#include "util/Logger.h"

namespace game {
namespace {

/// The vale itself, for a board whose own picture can't be had.
engine::SpritePtr DefaultIcon() { return engine::Sprite::Find("backgrounds/lobby"); }

GameResourcesEntity* FindIcon(GameResourcesContext& resources, const std::string& levelIndex) {
    for (GameResourcesEntity& entity : resources.GetGroup(GameResourcesMatcher::LevelIconResource()).entities())
        if (entity.levelIconResource().LevelIndex == levelIndex) return &entity;
    return nullptr;
}

void AskForRefresh(Contexts& contexts) {
    GameResourcesEntity& signal = contexts.gameResources().CreateEntity();
    signal.isRefreshAssets(true);
    signal.isReadyToDestroy(true);
}

class CheckResourcesAfterReconnectionSystem final : public ecs::ReactiveSystem<GameInfoEntity> {
public:
    explicit CheckResourcesAfterReconnectionSystem(Contexts& contexts)
        : ReactiveSystem(contexts.gameInfo(), {GameInfoMatcher::ConnectionRestored()}), _contexts(contexts) {}

private:
    bool Filter(GameInfoEntity& entity) override { return entity.isConnectionRestored(); }
    void Execute(const Entities&) override { AskForRefresh(_contexts); }

    Contexts& _contexts;
};

class CheckResourcesAfterBackToLobbySystem final : public ecs::ReactiveSystem<GameFlowEntity> {
public:
    explicit CheckResourcesAfterBackToLobbySystem(Contexts& contexts)
        : ReactiveSystem(contexts.gameFlow(), {GameFlowMatcher::GameState()}), _contexts(contexts) {}

private:
    bool Filter(GameFlowEntity& entity) override {
        return entity.hasGameState() && IsLobbyExtended(entity.gameState().State);
    }
    void Execute(const Entities&) override { AskForRefresh(_contexts); }

    Contexts& _contexts;
};

class DetectMissingBoardAssetsSystem final : public ecs::ReactiveSystem<GameResourcesEntity> {
public:
    explicit DetectMissingBoardAssetsSystem(Contexts& contexts)
        : ReactiveSystem(contexts.gameResources(), {GameResourcesMatcher::RefreshAssets()}), _contexts(contexts) {}

private:
    bool Filter(GameResourcesEntity& entity) override { return entity.isRefreshAssets(); }

    void Execute(const Entities&) override {
        for (const GameInfoEntity& entity : _contexts.gameInfo().GetGroup(GameInfoMatcher::LevelInfo()).entities()) {
            const LevelInfoComponent& level = entity.levelInfo();
            if (IsMissing(level))
                _contexts.gameResources().CreateEntity().AddBoardLoader(level.Index, level.IconUrl,
                                                                        level.SpecialBageUrl);
        }
    }

    bool IsMissing(const LevelInfoComponent& level) {
        const GameResourcesEntity* known = FindIcon(_contexts.gameResources(), level.Index);
        if (!known) return true;
        const LevelIconResourceComponent& loaded = known->levelIconResource();
        return !loaded.Icon || loaded.Icon == DefaultIcon() || (!level.SpecialBageUrl.empty() && !loaded.SpecialBage);
    }

    Contexts& _contexts;
};

class LoadBoardAssetsSystem final : public ecs::ReactiveSystem<GameResourcesEntity> {
public:
    explicit LoadBoardAssetsSystem(Contexts& contexts)
        : ReactiveSystem(contexts.gameResources(), {GameResourcesMatcher::BoardLoader()}), _contexts(contexts) {}

private:
    bool Filter(GameResourcesEntity& entity) override { return entity.hasBoardLoader(); }

    void Execute(const Entities& requests) override {
        for (GameResourcesEntity& request : requests) {
            if (!_loading.contains(request.boardLoader().Index)) Load(request.boardLoader());
            request.isReadyToDestroy(true);
        }
    }

    void Load(const BoardLoaderComponent& board) {
        const std::string index = board.Index;
        const auto onLoaded = [this, index](const std::tuple<engine::SpritePtr, engine::SpritePtr>& pictures) {
            Show(index, std::get<0>(pictures), std::get<1>(pictures));
        };
        const auto onFailure = [this, index](std::exception_ptr failure) {
            static const Logger logger(typeid(LoadBoardAssetsSystem));
            logger.Warning("The pictures of board {0} can't be loaded: {1}", index, WhatOf(failure));
            Show(index, DefaultIcon(), nullptr);
        };
        _loading[index] = engine::rx::Zip(Picture(board.BoardIconUrl), Picture(board.BadgeIconUrl))
                              .ObserveOnMainThread()(onLoaded, onFailure);
    }

    engine::Observable<engine::SpritePtr> Picture(const std::string& url) {
        if (url.empty()) return engine::rx::Just(engine::SpritePtr());
        return _contexts.dI().spriteLoader()->LoadFromUrl(url, {});
    }

    void Show(const std::string& index, const engine::SpritePtr& icon, const engine::SpritePtr& badge) {
        _loading.erase(index);
        if (icon) icon->Prepare();
        GameResourcesEntity* known = FindIcon(_contexts.gameResources(), index);
        (known ? *known : _contexts.gameResources().CreateEntity()).ReplaceLevelIconResource(index, icon, badge);
    }

    Contexts& _contexts;
    std::map<std::string, engine::Subscription> _loading;
};

/// Off while the player is in a game.
class LoadResourcesToggleableFeature final : public ToggleableFeature {
public:
    explicit LoadResourcesToggleableFeature(Contexts& contexts)
        : ToggleableFeature("Load Resources Flows", false, contexts.gameFlow(), {GameFlowMatcher::GameState()},
                            [](GameFlowEntity& entity) {
                                const GameState state = entity.gameState().State;
                                return state == GameState::Preloader || IsLobbyExtended(state);
                            }) {
        Add<CheckResourcesAfterReconnectionSystem>(contexts);
        Add<DetectMissingBoardAssetsSystem>(contexts);
        Add<LoadBoardAssetsSystem>(contexts);
    }
};

class CleanupGameResourcesEntitiesSystem final : public ecs::NextFrameCleanupSystem {
public:
    explicit CleanupGameResourcesEntitiesSystem(Contexts& contexts)
        : NextFrameCleanupSystem(contexts.gameResources(), GameResourcesMatcher::ReadyToDestroy()) {}
};

}  // namespace

LoadResourcesFeature::LoadResourcesFeature(Contexts& contexts) {
    Add<LoadResourcesToggleableFeature>(contexts);
    Add<CheckResourcesAfterBackToLobbySystem>(contexts);
    Add<CleanupGameResourcesEntitiesSystem>(contexts);
}

}  // namespace game
