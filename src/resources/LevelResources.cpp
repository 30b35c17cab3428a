/*
 * Turns the level that the player has chosen into entities with its pictures and music, and takes
 * them away again. LevelLoading waits for the list of bundles if it must, loads the art and
 * creates the entities from it, while one timer holds back the progress and another gives up.
 * GameplayResourcesState ties the steps together: a result or a failure counts only while it is
 * InProgress, and Clean makes the cleanup system unload the art and destroy the entities. Failures
 * of the list, of the art and of the wait all end in FailLoadLevel.
 */
#include "resources/LevelResources.h"

#include <algorithm>

#include "backend/reports/ReportEvent.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/GameResources.h"
#include "contexts/PlayWithFriends.h"
#include "contexts/Popup.h"
#include "ecs/Systems.h"
#include "engine/render/Sprite.h"
#include "engine/scene/Stage.h"
#include "gameinfo/LevelInfos.h"
#include "match/GameplayPlayerType.h"
#include "popups/Bubbles.h"
#include "popups/CommonPopups.h"
#include "resources/BoardArt.h"
#include "resources/IAssetBundleLoader.h"
#include "util/Format.h"
#include "util/Logger.h"

namespace game {

static const Logger logger("StartLoadLevelSystem");

bool BoardResourcesAvailable(GameResourcesContext& resources, const std::string& locationId) {
    return std::ranges::any_of(
        resources.GetGroup(GameResourcesMatcher::BoardResources()).entities(), [&](const GameResourcesEntity& board) {
            // The group asks only for BoardResources, so the location index is checked before it
            // is read.
            return board.hasResourcesLocationIndex() && board.resourcesLocationIndex().LocationId == locationId;
        });
}

namespace {

class LevelLoading {
public:
    explicit LevelLoading(Contexts& contexts) : _contexts(contexts) {}

    void Start();

private:
    void DownloadResourcesForLevel(const LevelInfoComponent& levelInfo);
    void CreateResources(const BoardArt& art, const std::string& locationId);
    void UpdateProgress(float value);
    /// Unless the board is there in a moment.
    void ShowThatItTakesTime();
    void FailLoadLevel(const std::string& reason);
    /// The player gets the lobby back when nothing has arrived for a while. What is on its way goes on.
    void WaitForMore();

    Contexts& _contexts;
    // The board asked for last. Progress that comes under another name is dropped.
    std::string _name;
    // The last value told, kept so that UpdateProgress can see whether anything has moved.
    float _progress = 0;
    // In this order: the wait for the list of bundles, the load itself, the timer that gives up,
    // and the timer that holds back progress 0.
    engine::Subscription _manifest, _art, _patience, _bar;
};

// Expects StartLevel to be set already, as it is read without a check. The flag is cleared first,
// so that it can be raised again for the next board. An unknown key only gives the input back;
// nothing has been started by then.
void LevelLoading::Start() {
    GameFlowContext& gameFlow = _contexts.gameFlow();
    gameFlow.isStartLoadLevel(false);
    const GameInfoEntity* board = GetLevelInfo(_contexts.gameInfo(), gameFlow.startLevel().LevelKey);
    if (!board) return gameFlow.isOpenLocationInputBlocker(false);
    // FailLoadLevel takes back both the flag and the waiting popup.
    if (board->levelInfo().Invite && !gameFlow.isReturningToMatch()) {
        _contexts.playWithFriends().isPlayWithFriend(true);
        ShowWaiting(_contexts.popup(), true);
    }
    DownloadResourcesForLevel(board->levelInfo());
}

void LevelLoading::DownloadResourcesForLevel(const LevelInfoComponent& levelInfo) {
    logger.Debug("DownloadResourcesForLevel : {0}", levelInfo.Name);
    _name = levelInfo.Name;
    _contexts.gameFlow().ReplaceGameplayResourcesState(ResourceState::InProgress);
    const auto process = [this, levelInfo](const BoardArt& art) {
        // Unless the player has thought better of it.
        if (_contexts.gameFlow().gameplayResourcesState().State == ResourceState::InProgress)
            CreateResources(art, levelInfo.Index);
        // Ended before the progress is told: a change to 1 with this timer still running would
        // start the wait anew, and a loaded board would fail later.
        _patience.End();
        UpdateProgress(1);
        return engine::Unit();
    };
    const auto failed = [this](std::exception_ptr failure) { FailLoadLevel(engine::WhatOf(failure)); };
    // A load of an earlier board may still be waiting. Without this its answer would reach
    // process, which looks only at the state and not at the name.
    _manifest.End();
    _art.End();
    // Copies levelInfo and both callbacks, because it may run when the list arrives, long after
    // this method has returned.
    const auto load = [=, this] {
        // A board that was given up may still be on its way, and a file that has come whole may be an error's page.
        const auto progress = [this, name = levelInfo.Name](float value) {
            // A 1 is held back here because process tells it once the entities are made. So .4 for
            // the present board passes, while 1, or .4 for an earlier board, doesn't.
            if (name == _name && value < 1) UpdateProgress(value);
        };
        const auto art = LoadBoardArt(_contexts, levelInfo, progress);
        _art = art.Map(process)([](engine::Unit) {}, failed);
    };
    // Both timers start before the load, so that an answer within the call finds them and ends
    // them. The wait must be started here, since UpdateProgress only renews one that is running.
    WaitForMore();
    ShowThatItTakesTime();
    const IAssetBundleLoader& bundles = *_contexts.dI().assetBundleLoader();
    // One that comes with the game waits for no list.
    if (!BundleOf(levelInfo, bundles).empty()) return load();
    _manifest = bundles.WhenManifestLoaded()([load](bool) { load(); }, failed);
}

void LevelLoading::ShowThatItTakesTime() {
    constexpr double moment = .3;
    // The progress starts at 1, as if all were there. A load that reports or ends before .3 ends
    // this timer through UpdateProgress, and the 0 is never told.
    UpdateProgress(1);
    _bar = engine::Stage::current().After(moment, [this] { UpdateProgress(0); });
}

void LevelLoading::WaitForMore() {
    constexpr double patience = 25;
    // Each change of progress renews this wait. If nothing arrives at all, the step from 1 to 0 at
    // .3 is the last change, so the load fails at 25.3 and not at 25.
    _patience = engine::Stage::current().After(patience, [this] {
        if (_contexts.gameFlow().hasStartLevel())
            ReportEvent(_contexts.bI(), "Loading Board is too long", "", _contexts.gameFlow().startLevel().LevelKey);
        FailLoadLevel("nothing arrives");
    });
}

/// A missing picture is found before anything appears.
void LevelLoading::CreateResources(const BoardArt& art, const std::string& locationId) {
    // Throws for a picture that the board can't do without. The exception leaves process and
    // arrives in FailLoadLevel as a failed load.
    const auto picture = [&](const std::string& name) {
        if (engine::SpritePtr found = art.Find(name)) return found;
        throw std::runtime_error(Format(
            "Check '{0}' location, because it contains wrong keys/names for textures: there is no '{1}'", _name, name));
    };
    // One colour needs three pictures: for "white-piece" also "white-piece-top-1" and
    // "white-piece-top-2".
    const auto checkers = [&](GameplayPlayerType player, CheckerColor color, const std::string& piece) {
        return CheckersResourcesComponent{player, color, picture(piece), picture(piece + "-top-1"),
                                          picture(piece + "-top-2")};
    };
    const auto white = checkers(GameplayPlayerType::Opponent, CheckerColor::White, "white-piece");
    const auto black = checkers(GameplayPlayerType::Player, CheckerColor::Black, "black-piece");
    const engine::SpritePtr board = picture("board");

    // The location index on each entity is what UnloadLevels finds it by; one made without it
    // would stay after the cleanup.
    const auto create = [&]() -> GameResourcesEntity& {
        GameResourcesEntity& entity = _contexts.gameResources().CreateEntity();
        entity.AddResourcesLocationIndex(locationId);
        return entity;
    };
    create().Put(white);
    create().Put(black);
    GameResourcesEntity& boardEntity = create();
    // The room is optional, so it is looked up without picture() and may be null.
    const engine::SpritePtr room = art.Find("room");
    boardEntity.AddBoardRoom(room);
    boardEntity.AddBoardResources(board);
    for (const engine::SpritePtr& large : {board, room})
        if (large) large->Prepare();
    create().AddLevelMusicResources(art.music);
}

void LevelLoading::UpdateProgress(float value) {
    _bar.End();
    // The new value is stored even when no wait is running. Going from .2 to .3 renews the wait, a
    // second .3 doesn't, so a stalled download still runs out of time.
    if (std::exchange(_progress, value) != value && _patience) WaitForMore();
    GameResourcesContext& resources = _contexts.gameResources();
    // One entity carries the progress for all loads; it is created the first time.
    const auto known = resources.GetGroup(GameResourcesMatcher::BoardResourcesDownloadProgress()).entities();
    (known.size() ? known[0] : resources.CreateEntity()).ReplaceBoardResourcesDownloadProgress(value);
}

void LevelLoading::FailLoadLevel(const std::string& reason) {
    logger.Warning("HandleFailLoadException: {0} can't be loaded: {1}", _name, reason);
    // Ended even if the player has already left, so that no late answer or timer comes back here.
    for (engine::Subscription* waiting : {&_manifest, &_art, &_patience, &_bar}) waiting->End();
    GameFlowContext& gameFlow = _contexts.gameFlow();
    if (gameFlow.gameplayResourcesState().State != ResourceState::InProgress) return;
    if (gameFlow.hasStartLevel()) gameFlow.RemoveStartLevel();
    if (_contexts.playWithFriends().isPlayWithFriend()) {
        ShowWaiting(_contexts.popup(), false);
        _contexts.playWithFriends().isPlayWithFriend(false);
    }
    // This change also wakes CleanupGameplayResourcesSystem, which removes whatever entities there
    // are.
    gameFlow.ReplaceGameplayResourcesState(ResourceState::Clean);
    gameFlow.isOpenLocationInputBlocker(false);
    ShowInfoBubble(_contexts.popup(), "Error on loading board");
}

}  // namespace

static void UnloadLevels(Contexts& contexts) {
    for (GameResourcesEntity& entity :
         contexts.gameResources().GetGroup(GameResourcesMatcher::ResourcesLocationIndex()).entities()) {
        // The entities of a board share one location, so its art is unloaded once for each of
        // them. An entity whose level is no longer known is destroyed all the same.
        const GameInfoEntity* board = GetLevelInfo(contexts.gameInfo(), entity.resourcesLocationIndex().LocationId);
        if (board) UnloadBoardArt(contexts, board->levelInfo());
        entity.Destroy();
    }
}

/// Loads the pictures and the music of the board that the player is about to play on, on the GameFlow flag
/// StartLoadLevel. They become four entities of GameResources; without them the player is back in the lobby.
void LoadLevelFeature(ecs::Feature& loading, Contexts& contexts) {
    // One object serves all starts, so a new start can end what the one before has left running.
    auto& current = loading.Keep<LevelLoading>(contexts);
    loading.On("StartLoadLevelSystem", contexts.gameFlow(), {GameFlowMatcher::StartLoadLevel()},
               [&] { current.Start(); });
}

/// Lets go of all that when nobody is going to play there any more.
void CleanupLevelFeature(ecs::Feature& cleanup, Contexts& contexts) {
    cleanup.On("CleanupGameplayResourcesSystem", contexts.gameFlow(), {GameFlowMatcher::GameplayResourcesState()},
               [&](const GameFlowEntity& board) {
                   if (board.gameplayResourcesState().State == ResourceState::Clean) UnloadLevels(contexts);
               });
}

}  // namespace game
