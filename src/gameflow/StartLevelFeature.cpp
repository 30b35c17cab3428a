/*
 * Carries StartLevel, the mark of the chosen board, through the steps before play. In the lobby
 * the board is scrolled to first, and a flag tells when that is over; then the conditions are
 * checked and loading is released or StartLevel is removed. Removing it is the common way to give
 * up: that unlocks the input and ends a return to a match. The resource state runs alongside,
 * becoming Downloaded when the parts are complete and Clean when the choice is dropped or the
 * player is back in the lobby.
 */
#include "gameflow/StartLevelFeature.h"

#include <filesystem>

#include "app/Features.h"
#include "backend/LocationTypeEnum.h"
#include "contexts/Cleanup.h"
#include "contexts/Contexts.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/GameResources.h"
#include "contexts/Gameplay.h"
#include "contexts/IncreaseBet.h"
#include "contexts/Matching.h"
#include "contexts/Popup.h"
#include "economy/store/OutOfCoinsCaseEnum.h"
#include "engine/scene/Stage.h"
#include "events/break_the_board/Promotion.h"
#include "gameflow/CanPay.h"
#include "gameflow/GameStates.h"
#include "gameinfo/FeatureSwitches.h"
#include "gameinfo/LevelInfos.h"
#include "popups/Bubbles.h"
#include "popups/EventsPopup.h"
#include "popups/GamePopup.h"
#include "popups/LobbyPopup.h"
#include "popups/MultiplayerPopup.h"
#include "popups/PopupRequests.h"
#include "popups/ProgressionPopup.h"
#include "util/Logger.h"

namespace game {

FeatureRules LoadLevelFeature, CleanupLevelFeature;

/// Null unless the player is on the way to one.
static const LevelInfoComponent* ChosenBoard(Contexts& contexts) {
    // Null stands for two cases: nothing has been chosen, or the key isn't among the known boards.
    // The result points into the board's entity, so use it at once rather than keep it.
    if (!contexts.gameFlow().hasStartLevel()) return nullptr;
    const GameInfoEntity* board = GetLevelInfo(contexts.gameInfo(), contexts.gameFlow().startLevel().LevelKey);
    return board ? &board->levelInfo() : nullptr;
}

/// The lobby doesn't show the boards for friends and for the challenge.
static bool IsChosenElsewhere(Contexts& contexts) {
    const LevelInfoComponent* board = ChosenBoard(contexts);
    return board && (board->Invite || board->IsChallenge);
}

PopupAlias GetPregamePopupAlias(Contexts& contexts) {
    // StartLevel must be there, as it is read without a check. The order decides when several
    // cases fit: Break the Board wins over achievements, and achievements win over a board for
    // friends.
    const StartLevelComponent& start = contexts.gameFlow().startLevel();
    if (IsBtb(contexts.breakTheBoard(), start.LevelKey)) return EventsPopup::BtbPregamePopup;
    if (start.IsAchievements && IsAchievementsFeatureOn(contexts.gameInfo()))
        return ProgressionPopup::AchievementsPregamePopup;
    if (const LevelInfoComponent* board = ChosenBoard(contexts); board && board->Invite)
        return MultiplayerPopup::PvFBoardDescriptionPopup;
    return LobbyPopup::BoardDescriptionPopup;
}

void OnBoardLoaded(ecs::Feature& feature, std::string name, Contexts& contexts, std::function<void()> handler) {
    // The handler runs on a write of the resource state that leaves it Downloaded, so writing the
    // same value again may call it again. Handlers should bear that.
    feature.On(std::move(name), contexts.gameFlow(), {GameFlowMatcher::GameplayResourcesState()},
               [handler = std::move(handler)](const GameFlowEntity& board) {
                   if (board.gameplayResourcesState().State == ResourceState::Downloaded) handler();
               });
}

/// Where the lobby has the board: the special ones come after the others and a gap.
static int PositionInLobby(GameInfoContext& gameInfo, const std::string& levelKey) {
    std::vector<const LevelInfoComponent*> boards;
    for (const GameInfoEntity& entity : gameInfo.GetGroup(GameInfoMatcher::LevelInfo()).entities()) {
        const LevelInfoComponent& board = entity.levelInfo();
        if (!board.IsChallenge && !board.Invite && (!board.IsSpecial || gameInfo.isSpecialBoardsEnabled()))
            boards.push_back(&board);
    }
    // False sorts before true, so the special boards go last, and Order decides within both
    // groups. The sort is stable: boards with equal Order keep the order of the group.
    std::ranges::stable_sort(boards, {}, [](const auto* board) { return std::pair(board->IsSpecial, board->Order); });
    const auto found = std::ranges::find(boards, levelKey, &LevelInfoComponent::Index);
    if (found == boards.end()) return 0;
    // The gap takes one place, so a special board counts one further. With two ordinary boards and
    // one special, the positions are 0, 1 and 3. An unknown key gives 0, the same as the first
    // board.
    return static_cast<int>(found - boards.begin()) + (*found)->IsSpecial;
}

/// Waits for boards that are just being refreshed.
static void StartScrollBoardsFeature(ecs::Feature& scroll, Contexts& contexts) {
    static constexpr double ScrollDuration = .3;
    GameFlowContext& gameFlow = contexts.gameFlow();
    GameInfoContext& gameInfo = contexts.gameInfo();
    // Kept by the feature because the timer outlives this call. A later choice puts its own timer
    // in the same place.
    auto& scrolling = scroll.Keep<engine::Subscription>();

    const auto bringToMiddle = [&] {
        // While the level infos are being updated, a position could be out of date at once.
        // Nothing is lost by leaving here: the second rule below runs this again when the update
        // mark is removed.
        if (!gameFlow.hasStartLevel() || IsNotIn(gameFlow, GameState::Lobby) || IsChosenElsewhere(contexts) ||
            gameInfo.isUpdateLevelInfos())
            return;
        gameInfo.ReplaceSelectedBoard(PositionInLobby(gameInfo, gameFlow.startLevel().LevelKey));
        scrolling =
            engine::Stage::current().After(ScrollDuration, [&] { gameFlow.isBoardScrollAnimationFinished(true); });
    };
    scroll.On("StartScrollBoardsSystem", gameFlow, {GameFlowMatcher::StartLevel(), GameFlowMatcher::GameState()},
              bringToMiddle);
    scroll.On("StartScrollBoardsSystem", gameInfo, {Removed(GameInfoMatcher::UpdateLevelInfos())}, bringToMiddle);
}

/// The lobby first brings the board to the middle.
static bool IsInTheMiddle(Contexts& contexts) {
    GameFlowContext& gameFlow = contexts.gameFlow();
    // A board in the challenge or outside the lobby's list isn't scrolled to, so the flag wouldn't
    // come up for it. Without these exceptions such a board would wait for good.
    return gameFlow.isBoardScrollAnimationFinished() || IsIn(gameFlow, GameState::Challenge) ||
           IsChosenElsewhere(contexts) || contexts.increaseBet().isNewLevelPlayClicked();
}

static bool IsLaunching(GameFlowContext& gameFlow) {
    // A return to a match doesn't count as launching, so that the match can be resumed before the
    // launch is complete.
    return gameFlow.isAppLaunchInProgress() && !gameFlow.isReturningToMatch();
}

static bool IsPossible(Contexts& contexts, const GameInfoEntity* board) {
    // All three checks are made before the answer, so the log names each reason that applies and
    // not just the first.
    const bool isLaunching = IsLaunching(contexts.gameFlow());
    const bool isPlaying = contexts.gameplay().GetGroup(GameplayMatcher::LevelInfo()).count() > 0;
    if (!board) Log().Warning("RemoveStartLevel because levelInfoE == null");
    if (isLaunching) Log().Warning("RemoveStartLevel because appLaunch not completed!");
    if (isPlaying) Log().Warning("RemoveStartLevel because game already started");
    return board && !isLaunching && !isPlaying;
}

static void StartBlackJack(Contexts& contexts, bool hasCoupon) {
    GameFlowContext& gameFlow = contexts.gameFlow();
    if (hasCoupon) {
        Log().Warning("StartLevelConditionSystem.IsCanPlayLevel: can't play on black jack location via coupon!");
        ShowInfoBubble(contexts.popup(), "Coupons can't be used in the Card Room");
        return gameFlow.RemoveStartLevel();
    }
    // StartLevel stays here, so the rule that unlocks the input on its removal doesn't run. The
    // blocker has to be lifted by hand.
    gameFlow.isOpenLocationInputBlocker(false);
    gameFlow.CreateEntity().isOpenBlackJackLocation(true);
}

static void Start(Contexts& contexts, const LevelInfoComponent& board) {
    GameFlowContext& gameFlow = contexts.gameFlow();
    const bool hasCoupon = !gameFlow.startLevel().CouponId.empty();
    if (board.Type == LocationTypeEnum::BlackJack) return StartBlackJack(contexts, hasCoupon);
    if (board.Type != LocationTypeEnum::Backgammon) return;
    // With a description the player pays there.
    const bool isPaidLater = gameFlow.startLevel().NeedBoardDescriptionPopup || hasCoupon;
    // CanPay is asked last, and only for a board that is started directly, without a coupon and
    // not as a return to a match. If the player can't pay, the choice is dropped.
    if (isPaidLater || gameFlow.isReturningToMatch() ||
        CanPay(contexts, board.Bet, OutOfCoinsCaseEnum::StartLevelNoPregame))
        gameFlow.isStartLoadLevel(true);
    else
        gameFlow.RemoveStartLevel();
}

static void StartIfReady(Contexts& contexts) {
    // Runs on several triggers and may find any of the conditions still open. Leaving early keeps
    // StartLevel for the next trigger; only a board that was ready and then refused is removed.
    GameFlowContext& gameFlow = contexts.gameFlow();
    // The launch's last popup may have led to the board: it is over in a moment.
    if (IsLaunching(gameFlow) && !IsShowingNowOrPending(contexts.popup(), GamePopup::Any)) return;
    // Must be read before the scroll flag is lowered below, or a board that has just been scrolled
    // to would look unready.
    const bool isReady = IsInTheMiddle(contexts);
    // The choice was dropped while the board was still scrolling. Its end then has nothing to
    // start, but the input must be given back.
    if (gameFlow.isBoardScrollAnimationFinished() && !gameFlow.hasStartLevel())
        gameFlow.isOpenLocationInputBlocker(false);
    gameFlow.isBoardScrollAnimationFinished(false);
    if (!gameFlow.hasStartLevel() || !isReady) return;
    // The board is loading already. The end of the launch leads here as well, and mustn't load it again.
    if (gameFlow.isReturningToMatch() && IsPreparingBoard(gameFlow)) return;
    const GameInfoEntity* board = GetLevelInfo(contexts.gameInfo(), gameFlow.startLevel().LevelKey);
    if (IsPossible(contexts, board))
        Start(contexts, board->levelInfo());
    else
        gameFlow.RemoveStartLevel();
}

static void SaveLastPlayed(Contexts& contexts, const std::string& levelKey) {
    const GameInfoEntity* known = GetLevelInfo(contexts.gameInfo(), levelKey);
    if (!known || known->levelInfo().Invite) return;
    const LevelInfoComponent& board = known->levelInfo();
    // The name is the file name without folders and last extension: "boards/paris.png" gives
    // "paris".
    const std::string name = std::filesystem::path(board.ResourcesAtlasUrl).stem();
    contexts.gameFlow().ReplaceLastPlayedLevel(name, board.Index, board.Bet, board.IsSpecial);
}

static void StartLevelConditionFeature(ecs::Feature& start, Contexts& contexts) {
    // Each of these four changes may be the last one missing: the scroll ends, a board is chosen,
    // the state changes or the launch is over. StartIfReady therefore looks at everything anew
    // instead of trusting the trigger.
    start.On("StartLevelConditionSystem", contexts.gameFlow(),
             {GameFlowMatcher::BoardScrollAnimationFinished(), GameFlowMatcher::StartLevel(),
              GameFlowMatcher::GameState(), Removed(GameFlowMatcher::AppLaunchInProgress())},
             [&] { StartIfReady(contexts); });
    start.On("SaveLastPlayedLevelSystem", contexts.matching(), {MatchingMatcher::Matching()},
             [&](const MatchingEntity& entity) { SaveLastPlayed(contexts, entity.matching().LevelKey); });
    start.Add(LoadLevelFeature, contexts);
    start.On("SaveLastOpenedLocationIndexSystem", contexts.gameFlow(), {GameFlowMatcher::StartLevel()},
             [&](const GameFlowEntity& entity) {
                 contexts.gameFlow().ReplaceLastOpenedLocationIndex(entity.startLevel().LevelKey);
             });
}

/// Whatever comes to nothing leaves the lobby as it was.
static void ForgetLevelFeature(ecs::Feature& forget, Contexts& contexts) {
    GameFlowContext& gameFlow = contexts.gameFlow();

    forget.On("RemoveStartLevelWhenDescriptionPopupCloseSystem", contexts.popup(), {PopupMatcher::PopupRequest()},
              [&](const PopupEntity& popup) {
                  // Only the close button counts as giving up. A card closed in another way, for
                  // instance because the game goes on, must keep StartLevel.
                  if (!popup.popupRequest().Show && IsPregamePopup(popup.popupRequest().Alias) &&
                      popup.isPopupClosedByCloseButtonClick() && gameFlow.hasStartLevel())
                      gameFlow.RemoveStartLevel();
              });
    forget.On("RemoveLoadingBoardScreenBlockerSystem", gameFlow, {Removed(GameFlowMatcher::StartLevel())}, [&] {
        gameFlow.isOpenLocationInputBlocker(false);
        gameFlow.isReturningToMatch(false);
    });
    forget.On("RemoveGameplayResourcesLoadingOnBoardDescriptionPopupCloseSystem", contexts.cleanup(),
              {CleanupMatcher::UiPopupPlayAnimation()}, [&](const CleanupEntity& closed) {
                  // StartLevel tells the two kinds of closing apart: if it is gone, the player
                  // gave up and the resource state is reset; if it is still there, loading goes on
                  // undisturbed.
                  if (IsPregamePopup(closed.uiPopupPlayAnimation().Alias) && !gameFlow.hasStartLevel())
                      gameFlow.ReplaceGameplayResourcesState(ResourceState::Clean);
              });
    forget.On("RemoveGameplayResourcesLoadingOnGameStateChangeSystem", gameFlow, {GameFlowMatcher::GameState()}, [&] {
        if (IsInLobbyExtended(gameFlow)) gameFlow.ReplaceGameplayResourcesState(ResourceState::Clean);
    });
}

/// Takes a board from the player's choice to where its pictures are loaded:
///
///     contexts.gameFlow().Put(StartLevelComponent{.LevelKey = board.Index, .NeedBoardDescriptionPopup = true});
///
/// Whatever comes to nothing removes StartLevel again.
void StartLevelFeature(ecs::Feature& features, Contexts& contexts) {
    AddFeatures(features, contexts, {StartScrollBoardsFeature, StartLevelConditionFeature, ForgetLevelFeature});
}

/// Tells when all that the chosen board needs is there, and lets go of it afterwards.
void GameplayResourcesFeature(ecs::Feature& board, Contexts& contexts) {
    GameResourcesContext& resources = contexts.gameResources();

    board.On("WaitForGameplayResourcesSystem", resources,
             {GameResourcesMatcher::BoardResources(), GameResourcesMatcher::CheckersResources(),
              GameResourcesMatcher::LevelMusicResources()},
             [&] {
                 // The parts arrive in any order, and each arrival checks the whole. The checkers
                 // need exactly two entries: with one of them, the board, and the music there, it
                 // is still incomplete.
                 const bool isComplete = resources.GetGroup(GameResourcesMatcher::BoardResources()).count() > 0 &&
                                         resources.GetGroup(GameResourcesMatcher::CheckersResources()).count() == 2 &&
                                         resources.GetGroup(GameResourcesMatcher::LevelMusicResources()).count() > 0;
                 // Parts that arrive after the choice was dropped must not report a board as
                 // ready.
                 if (isComplete && contexts.gameFlow().hasStartLevel())
                     contexts.gameFlow().ReplaceGameplayResourcesState(ResourceState::Downloaded);
             });
    board.Add(CleanupLevelFeature, contexts);
}

}  // namespace game
