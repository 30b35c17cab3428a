#include "resources/LevelResources.h"

#include <algorithm>
#include <filesystem>

#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/GameResources.h"
#include "contexts/PlayWithFriends.h"
#include "contexts/Popup.h"
#include "engine/assets/AssetBundle.h"
#include "gameinfo/LevelInfos.h"
#include "popups/Bubbles.h"
#include "popups/PopupRequests.h"
#include "resources/Downloads.h"
#include "resources/IAssetBundleLoader.h"
#include "util/Logger.h"
#include "util/Texts.h"

namespace game {

static const Logger logger(typeid(StartLoadLevelSystem));

bool BoardResourcesAvailable(GameResourcesContext& resources, const std::string& locationId) {
    return std::ranges::any_of(
        resources.GetGroup(GameResourcesMatcher::BoardResources()).entities(), [&](const GameResourcesEntity& board) {
            return board.hasResourcesLocationIndex() && board.resourcesLocationIndex().LocationId == locationId;
        });
}

/// A board has the bundle of its own name, or shares the one that its address names.
static std::string BundleOf(const LevelInfoComponent& levelInfo, const std::vector<std::string>& bundles) {
    const std::string sharedName = std::filesystem::path(levelInfo.ResourcesAtlasUrl).stem();
    const std::string own = "locations/" + ToBundleAcceptableName(levelInfo.Name);
    const std::string shared = "locations/" + ToBundleAcceptableName(sharedName);
    return std::ranges::count(bundles, own) || sharedName.empty() ? own : shared;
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
    _bundle.End();
    IAssetBundleLoader& bundles = *_contexts.dI().assetBundleLoader();
    _manifest = bundles.WhenManifestLoaded()([this, &bundles, levelInfo](bool) {
        LoadFromBundle(BundleOf(levelInfo, bundles.ManifestBundlesNames()), levelInfo.Index);
    });
}

void StartLoadLevelSystem::LoadFromBundle(const std::string& bundleName, const std::string& locationId) {
    const auto process = [=, this](const engine::AssetBundlePtr& bundle) {
        // Unless the player has thought better of it.
        if (_contexts.gameFlow().gameplayResourcesState().State == ResourceState::InProgress)
            ProcessAssetBundle(*bundle, locationId);
        return engine::Unit();
    };
    const auto report = [this](float value) { UpdateProgress(value); };
    _bundle = _contexts.dI()
                  .assetBundleLoader()
                  ->LoadFromBundleName(bundleName, report)
                  .Map(process)([](engine::Unit) {}, [this](std::exception_ptr failure) { FailLoadLevel(failure); });
}

static engine::SoundClipPtr LoadMusic(const engine::AssetBundle& bundle) {
    try {
        return bundle.LoadSound("sound");
    } catch (const std::exception& exception) {
        logger.Warning("Can't load audio: {0}", exception.what());
        return nullptr;
    }
}

/// A missing picture is found before anything appears; without music one can play.
void StartLoadLevelSystem::ProcessAssetBundle(const engine::AssetBundle& bundle, const std::string& locationId) {
    const auto checkers = [&](GameplayPlayerType player, CheckerColor color, const std::string& piece) {
        return CheckersResourcesComponent{player, color, bundle.LoadSprite(piece), bundle.LoadSprite(piece + "-top-1"),
                                          bundle.LoadSprite(piece + "-top-2")};
    };
    const auto white = checkers(GameplayPlayerType::Opponent, CheckerColor::White, "white-piece");
    const auto black = checkers(GameplayPlayerType::Player, CheckerColor::Black, "black-piece");
    const engine::SpritePtr board = bundle.LoadSprite("board"), room = bundle.LoadSprite("room");

    const auto create = [&]() -> GameResourcesEntity& {
        GameResourcesEntity& entity = _contexts.gameResources().CreateEntity();
        entity.AddResourcesLocationIndex(locationId);
        return entity;
    };
    create().Put(white);
    create().Put(black);
    GameResourcesEntity& boardEntity = create();
    boardEntity.AddBoardRoom(room);
    boardEntity.AddBoardResources(board);
    create().AddLevelMusicResources(LoadMusic(bundle));
}

void StartLoadLevelSystem::UpdateProgress(float value) {
    GameResourcesContext& resources = _contexts.gameResources();
    const auto known = resources.GetGroup(GameResourcesMatcher::BoardResourcesDownloadProgress()).entities();
    (known.size() ? known[0] : resources.CreateEntity()).ReplaceBoardResourcesDownloadProgress(value);
}

void StartLoadLevelSystem::FailLoadLevel(std::exception_ptr failure) {
    logger.Warning("The board can't be loaded: {0}", WhatOf(failure));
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
        IAssetBundleLoader& bundles = *_contexts.dI().assetBundleLoader();
        if (level) bundles.UnloadFromBundleName(BundleOf(level->levelInfo(), bundles.ManifestBundlesNames()));
        entity.Destroy();
    }
}

}  // namespace game
