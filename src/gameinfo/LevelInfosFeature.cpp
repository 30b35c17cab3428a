/*
 * Keeps the boards, their jackpots and their locks up to date. Boards come with the configuration
 * and again when the UpdateLevelInfos flag is raised; both ways lead through UpdateBoards, which
 * passes one list to the lobby's entities and to the podiums. Jackpots are created from the same
 * list and then grow locally with the game time. Locks compare each board's required level with
 * the player's and are renewed when boards, the player's level or the game state change.
 */
#include "app/Features.h"
#include "backend/http/IRequestManager.h"
#include "backend/records/ConfigSignature.h"
#include "backend/requests/GetLevelInfosRequest.h"
#include "contexts/Achievements.h"
#include "contexts/DI.h"
#include "contexts/GameFlow.h"
#include "contexts/PlayerData.h"
#include "contexts/Popup.h"
#include "engine/scene/Stage.h"
#include "gameflow/GameStates.h"
#include "gameinfo/LevelInfos.h"
#include "gameinfo/OnConfig.h"
#include "gameinfo/Profiles.h"
#include "popups/MatchPopup.h"
#include "util/Logger.h"

namespace game {

static void UpdateBoards(Contexts& contexts, const std::vector<Level>& boards) {
    UpdateLevelInfos(contexts.gameInfo(), boards);
    UpdateLevelInfos(contexts.achievements(), boards);
}

/// Those that the boards don't mention stay until their time is up.
static void UpdateJackpots(GameInfoContext& gameInfo, const std::vector<Level>& boards) {
    for (const Level& board : boards) {
        const JackpotInfo& jackpot = board.Jackpot;
        // An empty Id means that the board has no jackpot.
        if (jackpot.Id.empty()) continue;
        // The old entity with this Id is replaced, so the same jackpot isn't there twice. The new
        // one leaves out CurrentTime, which therefore starts from its default.
        for (GameInfoEntity& known : gameInfo.GetGroup(GameInfoMatcher::JackpotInfo()).entities())
            if (known.jackpotInfo().Id == jackpot.Id) known.Destroy();
        gameInfo.CreateEntity().Put(JackpotInfoComponent{.Id = jackpot.Id,
                                                         .LevelId = std::to_string(board.LevelId),
                                                         .StartAmount = jackpot.StartAmount,
                                                         .Amount = jackpot.Amount,
                                                         .Duration = jackpot.Duration,
                                                         .Increase = jackpot.Increase,
                                                         .Max = jackpot.Max});
    }
}

// Advances one jackpot by the time passed, but not beyond its Duration or Max. With Duration 60,
// CurrentTime 55 and 10 passed, only 5 count: an Increase of 3 adds 15, and CurrentTime becomes
// 60. From then on the first test returns at once.
static void Grow(GameInfoEntity& entity, std::int64_t passed) {
    JackpotInfoComponent jackpot = entity.jackpotInfo();
    if (jackpot.CurrentTime >= jackpot.Duration) return;
    const std::int64_t seconds = std::min(passed, jackpot.Duration - jackpot.CurrentTime);
    jackpot.Amount = std::min(jackpot.Amount + seconds * jackpot.Increase, jackpot.Max);
    jackpot.CurrentTime += seconds;
    // The changes were made to a copy and would be lost without this.
    entity.Put(jackpot);
}

/// Keeps the boards as the server has them, and lets their jackpots grow.
void LevelInfosFeature(ecs::Feature& boards, Contexts& contexts) {
    constexpr double patience = 2;
    GameInfoContext& gameInfo = contexts.gameInfo();
    // These subscriptions are used by callbacks that run after this function has returned, so the
    // feature has to keep them.
    auto& answer = boards.Keep<engine::Subscription>();
    auto& waiting = boards.Keep<engine::Subscription>();

    OnConfig(boards, "InitLevelInfosSystem", contexts,
             [&](const ConfigSignature& config) { UpdateBoards(contexts, config.Levels); });
    OnConfig(boards, "InitJackpotsSystem", contexts, [&](const ConfigSignature& config) {
        // A configuration starts afresh and drops all jackpots, including those it doesn't
        // mention. The update below leaves the unmentioned ones alone.
        for (GameInfoEntity& old : gameInfo.GetGroup(GameInfoMatcher::JackpotInfo()).entities()) old.Destroy();
        UpdateJackpots(gameInfo, config.Levels);
    });
    // Listens to two things, because the flag may be raised during a slide: the rule then returns,
    // and the end of the slide runs it again with the flag still set.
    boards.On("UpdateLevelInfosSystem", gameInfo,
              {GameInfoMatcher::UpdateLevelInfos(), Removed(GameInfoMatcher::SlideAnimationInProgress())}, [&] {
                  // Waits until the lobby's boards stand still.
                  if (!gameInfo.isUpdateLevelInfos() || gameInfo.isSlideAnimationInProgress()) return;
                  // Shared by answer and failure. The timer must end here, or it could later lower
                  // a flag that has been raised for the next update.
                  const auto end = [&] {
                      waiting.End();
                      gameInfo.isUpdateLevelInfos(false);
                  };
                  // Takes a copy of end, which is local to this run of the rule; the answer may
                  // come when that run is long over, and a reference would then dangle.
                  const auto onAnswer = [&, end](const Request<GetLevelInfosRequest>& request) {
                      // An empty list counts as a failed answer and keeps the present boards;
                      // passing it on would remove them all except the challenges.
                      if (request.Response.Levels.empty())
                          Log().Error("GetLevelInfosRequest null! response: {0}", request.Status.Message);
                      else
                          UpdateBoards(contexts, request.Response.Levels);
                      UpdateJackpots(gameInfo, request.Response.Levels);
                      end();
                  };
                  // A failure changes no boards, but lowers the flag without waiting for the
                  // timer.
                  const auto onFailure = [end](std::exception_ptr) { end(); };
                  // The timer below lowers only the flag and doesn't end this request, so an
                  // answer that comes after it can still renew the boards.
                  answer = contexts.dI().requestManager()->Send(GetLevelInfosRequest())(onAnswer, onFailure);
                  // The lobby stands still meanwhile, but not for a slow answer: the boards that are there will do.
                  waiting = engine::Stage::current().After(patience, [&] { gameInfo.isUpdateLevelInfos(false); });
              });
    // Each second, and by more after a pause.
    auto& time = boards.Keep<std::int64_t>();
    boards.On("UpdateLevelJackpotInfosSystem", contexts.gameFlow(), {GameFlowMatcher::GameTime()}, [&] {
        // The exchange stores the new time and returns the previous one: after 100, a time of 103
        // gives 3 passed.
        const std::int64_t now = contexts.gameFlow().gameTime().Time, passed = now - std::exchange(time, now);
        for (GameInfoEntity& entity : gameInfo.GetGroup(GameInfoMatcher::JackpotInfo()).entities())
            Grow(entity, passed);
    });
}

static void UpdateLock(GameInfoEntity& board, Contexts& contexts) {
    // Without a profile there is no level to compare, so the lock stays as it is.
    if (!IsPlayerProfileExist(contexts.playerData())) return;
    // The lock carries the level that is needed: at level 9 a board for level 10 is locked with
    // 10, and at level 10 the lock is removed.
    if (!IsLevelUnlocked(board, PlayerProfile(contexts.playerData()).level().Value))
        board.ReplaceLevelInfoLock(LockType::Level, board.levelInfo().MinXPLevel);
    else if (board.hasLevelInfoLock())
        board.RemoveLevelInfoLock();
}

static void UpdateLocks(Contexts& contexts) {
    for (GameInfoEntity& board : contexts.gameInfo().GetGroup(GameInfoMatcher::LevelInfo()).entities())
        UpdateLock(board, contexts);
}

/// Locks the boards that the player's level doesn't reach.
void LevelsLockUpdatingFeature(ecs::Feature& locks, Contexts& contexts) {
    GameFlowContext& gameFlow = contexts.gameFlow();

    // Only the board in question is looked at here. The rules below go through all boards, since a
    // change of level can concern each of them.
    locks.On("UpdateLevelsLockStatWhenAddSystem", contexts.gameInfo(), {GameInfoMatcher::LevelInfo()},
             [&](GameInfoEntity& board) { UpdateLock(board, contexts); });
    // Serves both the arrival in the lobby and a change of level there. A change elsewhere is
    // skipped here, as entering the lobby checks the boards again.
    const auto updateInLobby = [&] {
        if (IsIn(gameFlow, GameState::Lobby)) UpdateLocks(contexts);
    };
    locks.On("UpdateLevelsLockStateAtLobbySystem", gameFlow, {GameFlowMatcher::GameState()}, updateInLobby);
    // The news of a level may come late.
    locks.On("UpdateLevelsLockStateAtLobbySystem", contexts.playerData(), {PlayerDataMatcher::Level()}, updateInLobby);
    // So that the boards are right when the player is back in the lobby.
    locks.On("UpdateLevelsLockStateOnLevelUpWhileInGameplaySystem", contexts.popup(), {PopupMatcher::PopupRequest()},
             [&](const PopupEntity& popup) {
                 // The request also reports popups that close, hence the test of isShown.
                 const auto [alias, isShown] = popup.popupRequest();
                 if (isShown && alias == MatchPopup::LevelUp && IsIn(gameFlow, GameState::Gameplay))
                     UpdateLocks(contexts);
             });
}

}  // namespace game
