#include "resources/LevelResources.h"

#include <algorithm>

#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/GameResources.h"
#include "contexts/PlayWithFriends.h"
#include "contexts/Popup.h"
#include "engine/render/Sprite.h"
#include "gameinfo/LevelInfos.h"
#include "popups/Bubbles.h"
#include "popups/PopupRequests.h"
#include "resources/BoardArt.h"
#include "resources/Downloads.h"
#include "resources/IAssetBundleLoader.h"
#include "util/Logger.h"

namespace game {

static const Logger logger(typeid(StartLoadLevelSystem));

bool BoardResourcesAvailable(GameResourcesContext& resources, const std::string& locationId) {
    return std::ranges::any_of(
        resources.GetGroup(GameResourcesMatcher::BoardResources()).entities(), [&](const GameResourcesEntity& board) {
            return board.hasResourcesLocationIndex() && board.resourcesLocationIndex().LocationId == locationId;
        });
}

StartLoadLevelSystem::StartLoadLevelSystem(Contexts& contexts)
    : ReactiveSystem(contexts.gameFlow(), {GameFlowMatcher::StartLoadLevel()}), _contexts(contexts) {}

void StartLoadLevelSystem::Execute(const Entities&) {
    GameFlowContext& gameFlow = _contexts.gameFlow();
    gameFlow.isStartLoadLevel(false);
    const GameInfoEntity* level = GetLevelInfo(_contexts.gameInfo(), gameFlow.startLevel().LevelKey);
    if (!level) return gameFlow.isOpenLocationInputBlocker(false);
    if (level->levelInfo().Invite) {
        _contexts.playWithFriends().isPlayWithFriend(true);
        ShowWaiting(_contexts.popup(), true);
    }
    DownloadResourcesForLevel(level->levelInfo());
}

void StartLoadLevelSystem::DownloadResourcesForLevel(const LevelInfoComponent& levelInfo) {
    logger.Debug("DownloadResourcesForLevel : {0}", levelInfo.Name);
    _contexts.gameFlow().ReplaceGameplayResourcesState(ResourceState::InProgress);
    const auto process = [this, levelInfo](const BoardArt& art) {
        // Unless the player has thought better of it.
        if (_contexts.gameFlow().gameplayResourcesState().State == ResourceState::InProgress)
            CreateResources(art, levelInfo.Index);
        return engine::Unit();
    };
    const auto failed = [this, name = levelInfo.Name](std::exception_ptr failure) {
        logger.Warning("The board {0} can't be loaded: {1}", name, WhatOf(failure));
        FailLoadLevel();
    };
    _art.End();
    const auto load = [=, this](bool) {
        const auto art = LoadBoardArt(_contexts, levelInfo, [this](float value) { UpdateProgress(value); });
        _art = art.Map(process)([](engine::Unit) {}, failed);
    };
    // As long as a board itself would be asked for.
    constexpr double patience = 48;
    _manifest = _contexts.dI().assetBundleLoader()->WhenManifestLoaded().Timeout(patience)(load, failed);
}

/// A missing picture is found before anything appears.
void StartLoadLevelSystem::CreateResources(const BoardArt& art, const std::string& locationId) {
    const auto picture = [&](const std::string& name) {
        if (engine::SpritePtr found = art.Find(name)) return found;
        throw std::runtime_error("it has no picture '" + name + "'");
    };
    const auto checkers = [&](GameplayPlayerType player, CheckerColor color, const std::string& piece) {
        return CheckersResourcesComponent{player, color, picture(piece), picture(piece + "-top-1"),
                                          picture(piece + "-top-2")};
    };
    const auto white = checkers(GameplayPlayerType::Opponent, CheckerColor::White, "white-piece");
    const auto black = checkers(GameplayPlayerType::Player, CheckerColor::Black, "black-piece");
    const engine::SpritePtr board = picture("board");

    const auto create = [&]() -> GameResourcesEntity& {
        GameResourcesEntity& entity = _contexts.gameResources().CreateEntity();
        entity.AddResourcesLocationIndex(locationId);
        return entity;
    };
    create().Put(white);
    create().Put(black);
    GameResourcesEntity& boardEntity = create();
    const engine::SpritePtr room = art.Find("room");
    boardEntity.AddBoardRoom(room);
    boardEntity.AddBoardResources(board);
    for (const engine::SpritePtr& large : {board, room})
        if (large) large->Prepare();
    create().AddLevelMusicResources(art.music);
}

void StartLoadLevelSystem::UpdateProgress(float value) {
    GameResourcesContext& resources = _contexts.gameResources();
    const auto known = resources.GetGroup(GameResourcesMatcher::BoardResourcesDownloadProgress()).entities();
    (known.size() ? known[0] : resources.CreateEntity()).ReplaceBoardResourcesDownloadProgress(value);
}

void StartLoadLevelSystem::FailLoadLevel() {
    GameFlowContext& gameFlow = _contexts.gameFlow();
    if (gameFlow.hasStartLevel()) gameFlow.RemoveStartLevel();
    if (_contexts.playWithFriends().isPlayWithFriend()) {
        ShowWaiting(_contexts.popup(), false);
        _contexts.playWithFriends().isPlayWithFriend(false);
    }
    gameFlow.ReplaceGameplayResourcesState(ResourceState::Clean);
    gameFlow.isOpenLocationInputBlocker(false);
    ShowInfoBubble(_contexts.popup(), "Error on loading board");
}

CleanupGameplayResourcesSystem::CleanupGameplayResourcesSystem(Contexts& contexts)
    : ReactiveSystem(contexts.gameFlow(), {GameFlowMatcher::GameplayResourcesState()}), _contexts(contexts) {}

bool CleanupGameplayResourcesSystem::Filter(GameFlowEntity& entity) {
    return entity.hasGameplayResourcesState() && entity.gameplayResourcesState().State == ResourceState::Clean;
}

void CleanupGameplayResourcesSystem::Execute(const Entities&) {
    const auto loaded = _contexts.gameResources().GetGroup(GameResourcesMatcher::ResourcesLocationIndex()).entities();
    for (GameResourcesEntity& entity : loaded) {
        const GameInfoEntity* level = GetLevelInfo(_contexts.gameInfo(), entity.resourcesLocationIndex().LocationId);
        if (level) UnloadBoardArt(_contexts, level->levelInfo());
        entity.Destroy();
    }
}

}  // namespace game
