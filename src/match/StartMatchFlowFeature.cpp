/*
 * Leads from a found match to a board that can be played on. Matching starts the flow, and a step
 * that is done calls RequestNextStep, whose entity makes GoOn raise StartMatchFlow by one; rules
 * made by OnStep act on the new state. At Ready the server is asked for the match, and its
 * OnMatchStart lets StartMatch clear the old board, build the new one and send ready. That last
 * message is held back while the player reads a tutorial. Further rules ask for the match again
 * when its state may have been missed.
 */
#include <algorithm>

#include "app/Features.h"
#include "backend/hubs/HubCalls.h"
#include "backend/hubs/SignalrManager.h"
#include "backend/records/CollectAttributes.h"
#include "backend/records/CollectMessageData.h"
#include "backend/records/ConfigSignature.h"
#include "backend/records/UserInfo.h"
#include "backend/records/Wb.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/GameResources.h"
#include "contexts/Gameplay.h"
#include "contexts/PlayerData.h"
#include "contexts/Popup.h"
#include "engine/scene/Stage.h"
#include "ftue/FtueItems.h"
#include "gameinfo/FeatureSwitches.h"
#include "gameinfo/PlayerInfos.h"
#include "match/Board.h"
#include "match/GameplayUtils.h"
#include "match/MatchLevel.h"
#include "match/Turns.h"
#include "popups/AfterPopups.h"
#include "popups/FtuePopup.h"
#include "popups/GamePopup.h"
#include "popups/MatchPopup.h"
#include "popups/PlatformPopup.h"
#include "popups/PopupRequests.h"
#include "util/Logger.h"

namespace game {

// The request is an entity of its own, so a step can ask to go on without knowing which step
// follows.
static void RequestNextStep(GameplayContext& gameplay) {
    gameplay.CreateEntity().isReadyToNextStepOfStartMatchFlow(true);
}

static bool IsAt(GameplayContext& gameplay, StartMatchState step) {
    return gameplay.hasStartMatchFlow() && gameplay.startMatchFlow().State == step;
}

/// A rule for a step of the flow.
static void OnStep(ecs::Feature& start, std::string name, GameplayContext& gameplay, StartMatchState step,
                   std::function<void()> handler) {
    // The state is compared when the rule runs. A flow that has moved on by then doesn't start the
    // handler of the earlier step.
    start.On(std::move(name), gameplay, {GameplayMatcher::StartMatchFlow()},
             [&gameplay, step, handler = std::move(handler)] {
                 if (IsAt(gameplay, step)) handler();
             });
}

// Without a flow the first request leads to Init, a later one to the following value. The cast
// relies on the values of StartMatchState running without gaps up to Ready.
static void GoOn(GameplayContext& gameplay) {
    StartMatchState step = StartMatchState::Init;
    if (gameplay.hasStartMatchFlow()) {
        step = gameplay.startMatchFlow().State;
        // Ready is the last step. Returning before the component is replaced keeps a late request
        // from running the handler for Ready, and with it AskForMatch, once more.
        if (step == StartMatchState::Ready) return;
        step = static_cast<StartMatchState>(static_cast<int>(step) + 1);
    }
    gameplay.ReplaceStartMatchFlow(step);
    Log().Info("StartMatchFlow state: {0}", step);
}

static CollectMessageData Welcome(std::int64_t amount) {
    return {{CollectAttachmentData{
        .MessageType = CollectMessageType::WelcomeBonus,
        .CollectType = CollectType::Instant,
        .CollectBehavior = CollectBehavior::OneByOne,
        .Title = "Welcome!",
        .Description = "Your Welcome Bonus is ready for you!",
        .Items = {{.Amount = amount, .Type = ItemType::Coins, .Title = "coins"}},
        .Attributes = std::make_shared<CollectAttributes>(CollectAttributes{.SourceId = "welcome bonus"}),
    }}};
}

// Both ways out have to lead on, or the flow would stand still at this step: without a bonus the
// next step is requested at once, with one CompleteWelcomeBonusSystem does it after the popups.
static void OfferWelcomeBonus(Contexts& contexts) {
    GameInfoContext& gameInfo = contexts.gameInfo();
    const GameInfoEntity* player = PlayerEntity(gameInfo);
    if (!player || !player->playerInfo().IsNew || !HasValidWelcomeConfig(gameInfo) ||
        !IsBackgammonTutorialFeatureOn(gameInfo))
        return RequestNextStep(contexts.gameplay());
    // The pointers are followed without a check of their own, so this has to stay behind the test
    // of HasValidWelcomeConfig.
    const std::int64_t amount = FindConfig(gameInfo)->UserInfo->Wb->Amount;
    CollectMessageData rewards = Welcome(amount);
    // What has come on the way here isn't lost.
    if (GameFlowContext& gameFlow = contexts.gameFlow(); gameFlow.hasUpdateCollectMessageData())
        std::ranges::copy(gameFlow.updateCollectMessageData().UpdateCollectMessage->Attachments,
                          std::back_inserter(rewards.Attachments));
    // The welcome bonus was put in first and earlier attachments were copied behind it. The
    // replaced component therefore holds both, with the bonus in front.
    contexts.gameFlow().ReplaceUpdateCollectMessageData(std::make_shared<CollectMessageData>(std::move(rewards)));
    ClosePopup(contexts.popup(), GamePopup::Waiting);
}

/// Without certain messages a match would stand still.
static bool IsNeeded(const std::string& method) {
    static constexpr std::string_view Needed[] = {"Started", "TurnStarted", "OpponentMove", "DoubleRequest",
                                                  "DoubleResponse"};
    // The whole name has to match, upper and lower case included. A message with another name
    // doesn't lead to a new question to the server.
    return std::ranges::count(Needed, method) > 0;
}

// Clears the gameplay context before a board is built, apart from entities marked to stay. One
// that has died in the course of the sweep is passed over.
static void SweepOut(GameplayContext& gameplay) {
    for (GameplayEntity& entity : gameplay.entities())
        if (entity.isAlive() && !entity.isNotDestroyableDuringGameplay()) entity.Destroy();
}

// A place starts with no checkers. Its index decides whether it is a bar or an out place; the
// points of the board are neither.
static void AddPlace(GameplayContext& gameplay, int index, GameplayPlayerType owner) {
    GameplayEntity& place = gameplay.CreateEntity();
    place.AddIndex(index);
    // Before the point: that is when the views look at the place.
    place.isBar(index == Board::AllyBarIndex || index == Board::EnemyBarIndex);
    place.isOut(index == Board::AllyOutIndex || index == Board::EnemyOutIndex);
    place.AddPoint(owner, 0);
}

static void InitLevel(GameplayContext& gameplay, const Board& board) {
    using enum GameplayPlayerType;
    for (int i = 0; i < Board::TotalPoints; ++i) AddPlace(gameplay, i, None);
    AddPlace(gameplay, Board::AllyBarIndex, Player);
    AddPlace(gameplay, Board::EnemyBarIndex, Opponent);
    AddPlace(gameplay, Board::AllyOutIndex, Player);
    AddPlace(gameplay, Board::EnemyOutIndex, Opponent);
    // Has to follow the places: they were made with a count of 0, and this gives them their
    // checkers.
    SetBoard(gameplay, board);
    for (const GameplayPlayerType side : {Opponent, Player})
        gameplay.CreateEntity().AddPipCounter(side, CountPips(board, side));
    // From here on the state of an earlier match is overwritten: no hover, no double, closed menu,
    // no auto roll.
    gameplay.ReplacePointHover(Board::AllyBarIndex, false);
    gameplay.Put(DoubleInfoComponent());
    gameplay.ReplaceCanDouble(false, false);
    gameplay.ReplaceGameMenu(false);
    gameplay.ReplaceAutoRollSettings(0, AutoRollStatus::None);
}

// Any set whose color isn't the player's goes to the opponent. StarterPopupFeature later looks up
// a side's checkers by this mark.
static void AssignCheckers(GameResourcesContext& resources, CheckerColor playerColor) {
    for (GameResourcesEntity& set : resources.GetGroup(GameResourcesMatcher::CheckersResources()).entities()) {
        CheckersResourcesComponent checkers = set.checkersResources();
        checkers.GameplayPlayerType =
            checkers.CheckerColor == playerColor ? GameplayPlayerType::Player : GameplayPlayerType::Opponent;
        set.Put(checkers);
    }
}

/// The first turn waits until the player knows the rules of such boards. Newcomers hear of them later.
static bool IsAgainstTheClockTutorial(Contexts& contexts) {
    const GameInfoEntity* player = PlayerEntity(contexts.gameInfo());
    // Needs a board against the clock, a known player who isn't new, and a tutorial that is still
    // to be shown. Without a player entity nobody is waited for.
    return IsAgainstTheClockLocation(contexts.gameplay()) && player && !player->playerInfo().IsNew &&
           NeedToShow(contexts.ftue(), FtueActionType::AgainstTheClock);
}

/// isReading: whether the server has to wait for the player.
static void StartMatch(Contexts& contexts, const OnMatchStartComponent& match, bool& isReading) {
    GameplayContext& gameplay = contexts.gameplay();
    const BoardState state{match.BarPlayer, match.OffPlayer, match.BarOpponent, match.OffOpponent, match.Points};
    // Checked before anything is swept out. An impossible board leaves the present one and
    // isReading as they are, and no ready is sent.
    if (!IsValid(state)) return Log().Error("Match {0} starts with an impossible board.", match.MatchId);

    SweepOut(gameplay);
    InitLevel(gameplay, Board(state));
    AssignCheckers(contexts.gameResources(), match.Color);
    // White moves first. A player with black checkers gets a move order that begins with the
    // opponent.
    const bool isFirst = match.Color == CheckerColor::White;
    gameplay.ReplaceMoveOrder(isFirst ? GameplayPlayerType::Player : GameplayPlayerType::Opponent,
                              MoveOrderComponent::StartValue);
    // Comes after the move order and the checkers because the rule on Match in StarterPopupFeature
    // reads both to tell who starts.
    gameplay.ReplaceMatch(match.MatchId, MatchStatus::Started, match.Color, match.IsFree);
    contexts.playerData().isMakeOpponentRankUpdate(true);
    // Whether a double still waits for the player's answer, the server tells anew. An old answer would stop the dice.
    for (const PopupAlias alias : {GamePopup::Waiting, MatchPopup::DoubleOffer, MatchPopup::DoubleOfferTimer})
        ClosePopup(contexts.popup(), alias);
    for (PopupEntity& answer : contexts.popup().GetGroup(PopupMatcher::DoubleOfferPopupStatus()).entities())
        answer.Destroy();
    // Matters just when the player has the first turn; if the opponent starts, ready goes out at
    // once. Setting it at each start also clears a true left over from an earlier match.
    isReading = isFirst && IsAgainstTheClockTutorial(contexts);
    if (!isReading) SendReady(contexts.backend());
}

FeatureRules NecessaryPopupsFeature;

/// From the match that was found to the board with its checkers, step by step (StartMatchFlow).
void StartMatchFlowFeature(ecs::Feature& start, Contexts& contexts) {
    GameplayContext& gameplay = contexts.gameplay();

    start.On("StartMatchFlowSystem", gameplay, {GameplayMatcher::Matching()}, [&] { RequestNextStep(gameplay); });
    start.On("StartMatchFlowControlSystem", gameplay, {GameplayMatcher::ReadyToNextStepOfStartMatchFlow()}, [&] {
        // All requests are removed before a single step is taken, so two that arrive together move
        // the flow on by one and don't skip a step.
        for (GameplayEntity& request : gameplay.GetGroup(GameplayMatcher::ReadyToNextStepOfStartMatchFlow()).entities())
            request.Destroy();
        GoOn(gameplay);
    });
    OnStep(start, "InitStartMatchFlowSystem", gameplay, StartMatchState::Init, [&] { RequestNextStep(gameplay); });
    start.Add(NecessaryPopupsFeature, contexts);
    OnStep(start, "RiseCollectWelcomeBonusSystem", gameplay, StartMatchState::ShowWelcomeBonus,
           [&] { OfferWelcomeBonus(contexts); });
    AfterPopups(
        start, "CompleteWelcomeBonusSystem", contexts,
        [&] { return IsAt(gameplay, StartMatchState::ShowWelcomeBonus); }, [&] { RequestNextStep(gameplay); });
    OnStep(start, "MatchStarterSystem", gameplay, StartMatchState::Ready, [&] {
        // Matching may have gone while popups were open. Then there is no match to ask for.
        if (gameplay.hasMatching()) AskForMatch(contexts);
    });

    // If a message can't be read, the server tells where the match stands.
    auto& nonsense = start.Keep<engine::Subscription>();
    auto& question = start.Keep<engine::Subscription>();
    // A connection that had to be made anew knows nothing of the match: the server is asked for it again.
    auto& lines = start.Keep<engine::Subscription>();
    // Remembers whether the last gameplay connection state was Init. It is kept by the feature, as
    // the handler uses it long after this function has returned.
    auto& isNew = start.Keep<bool>();
    start.AtStart("AskForMatchSystem", [&] {
        SignalrManager& hubs = *contexts.dI().signalRManager();
        lines = hubs.ConnectionStatus([&](const ConnectionInfo& line) {
            if (line.Type != SignalrConnectionType::Gameplay) return;
            // The exchange stands first so that each gameplay state is remembered even if the rest
            // fails. It yields the state before: Init directly followed by Connected asks again in
            // a started match, Connected after another state doesn't.
            if (std::exchange(isNew, line.State == ConnectionState::Init) && line.State == ConnectionState::Connected &&
                MatchIs(gameplay, MatchStatus::Started))
                AskForMatch(contexts);
        });
        // The question is put off a little, which leaves time for a result or another message to
        // arrive before the match is asked for again.
        nonsense = hubs.gameplayHub.OnNonsense([&](const std::string& method) {
            if (!IsNeeded(method)) return;
            // Behind a result it is the next match, which begins unseen.
            question = engine::Stage::current().After(1, [&, isNext = gameplay.hasMatchResult()] {
                // isNext was taken when the message failed. If a result has come or gone since
                // then, the message belonged to a match that is no longer the current one, and
                // nothing is asked.
                if (gameplay.hasMatching() && gameplay.hasMatchResult() == isNext) AskForMatch(contexts);
            });
        });
    });

    // Whoever was on another device meanwhile may have moved there.
    OnPopupClosed(start, "AskForMatchSystem", contexts, {PlatformPopup::SwitchSessionPopup}, [&] {
        // Before the start or after the end there is no position to catch up with.
        if (MatchIs(gameplay, MatchStatus::Started)) AskForMatch(contexts);
    });

    // Shared by the two rules below: StartMatch sets it, and closing the tutorial clears it.
    auto& isReading = start.Keep<bool>();
    // Older turn starts are removed even if the match itself isn't taken up. Those created after
    // this event stay, as they belong to the match that starts here.
    start.On("MatchStartHandleSystem", contexts.backend(), {BackendMatcher::OnMatchStart()},
             [&](const BackendEntity& event) {
                 // It tells again whose turn it is.
                 for (BackendEntity& turn : contexts.backend().GetGroup(BackendMatcher::OnTurnStart()).entities())
                     if (turn.creationIndex() < event.creationIndex()) turn.Destroy();
                 // A start that arrives without Matching, or after the player has left, must not
                 // build a board.
                 if (gameplay.hasMatching() && !HasPlayerLeft(contexts))
                     StartMatch(contexts, event.onMatchStart(), isReading);
             });
    OnPopupClosed(start, "SendReadyWhenAgainstTheClockFtueClosed", contexts, {FtuePopup::FtueAgainstTheClock}, [&] {
        // The exchange sends ready once for each wait. Closing the same popup when no match waits
        // for it sends nothing.
        if (std::exchange(isReading, false)) SendReady(contexts.backend());
    });
}

}  // namespace game
