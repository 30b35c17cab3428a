/*
 * Runs a visit to the blackjack table from sitting down to leaving. A tap becomes a flagged
 * entity, passes the checks, and goes out as a request; the answer is put into the table's
 * context, where changes of the session wake the rules for keys, offers and exits. A session is in
 * play, then ended while results are shown, then clear again after a cleanup. That cleanup also
 * prepares the table for the first hand, so it has to run before any tap is handled.
 */
#include "app/Features.h"
#include "backend/Ask.h"
#include "backend/records/RecordValues.h"
#include "backend/requests/BlackJackCasinoDoubleRequest.h"
#include "backend/requests/BlackJackCasinoHitRequest.h"
#include "backend/requests/BlackJackCasinoLeaveRequest.h"
#include "backend/requests/BlackJackCasinoSplitRequest.h"
#include "backend/requests/BlackjackCasinoPlayRequest.h"
#include "backend/requests/BlackjackCasinoStandRequest.h"
#include "backend/requests/Signatures.h"
#include "contexts/Challenge.h"
#include "contexts/GameInfo.h"
#include "economy/store/CoinStoreClickSource.h"
#include "economy/store/HeavyLoss.h"
#include "economy/store/OpenCoinsStore.h"
#include "economy/store/OutOfCoinsCaseEnum.h"
#include "engine/scene/Stage.h"
#include "gameflow/CanPay.h"
#include "gameflow/GameStates.h"
#include "gameflow/OnGameState.h"
#include "gameinfo/LevelInfos.h"
#include "gameinfo/Profiles.h"
#include "minigames/blackjack/Hands.h"
#include "minigames/casino/CasinoTable.h"
#include "minigames/common/MiniGamePlay.h"
#include "popups/AfterPopups.h"
#include "popups/MinigamesPopup.h"
#include "popups/PopupRequests.h"
#include "util/Logger.h"

namespace game {

// FeatureRules is a function type: this declares two functions that are defined in files of their
// own, and their parameters have to match it.
FeatureRules BlackjackCasinoBetFeature, BlackjackCasinoResultsFeature;

// Together with IsClear this splits a hand into three phases: in play, ended with results still
// showing, and clear. In the middle phase both return false, and without a session they do too.
static bool IsInPlay(BlackjackCasinoContext& table) {
    return table.hasBlackJackSession() && !table.blackJackSession().IsEnded;
}

static bool IsClear(BlackjackCasinoContext& table) {
    return table.hasBlackJackSession() && table.blackJackSession().IsEnded && table.blackJackSession().ReadyToPlay;
}

// A deal, a double and a split all ask for the same sum, the present bet. The conditions below
// call this last, so it isn't reached when the state of the table already forbids the move. It
// needs a BlackJackBet to be there.
static bool CanPayBet(Contexts& contexts) {
    return CanPay(contexts, contexts.blackjackCasino().blackJackBet().Bet, OutOfCoinsCaseEnum::CasinoBJ);
}

/// The server may have closed it while the player sits there: a hand can be played to its end.
static LevelInfoComponent Board(Contexts& contexts) {
    const std::string& index = contexts.blackjackCasino().blackJackConfig().LevelId;
    const GameInfoEntity* board = GetLevelInfo(contexts.gameInfo(), index);
    // A level that can't be found gives a component with only its Index filled in, so the requests
    // can still be built; their other level values are then the defaults.
    return board ? board->levelInfo() : LevelInfoComponent{.Index = index};
}

/// A table that isn't known, or has no limits yet, leads back to the lobby.
static void SitDown(Contexts& contexts) {
    GameFlowContext& gameFlow = contexts.gameFlow();
    BlackjackCasinoContext& table = contexts.blackjackCasino();
    if (!gameFlow.hasStartLevel()) return;
    // This has to be a copy, as the component that holds the key is removed on the next line.
    const std::string key = gameFlow.startLevel().LevelKey;
    gameFlow.RemoveStartLevel();
    const GameInfoEntity* board = GetLevelInfo(contexts.gameInfo(), key);
    if (!board) return Log().Warning("BlackjackCasinoInitSystem.Execute: no such level info {0}", key);
    // The limits are written by CalculateLimits, which needs a purse first. Until it has run, the
    // table can't be opened.
    if (!board->hasBjLevelInfoCalculatedBet())
        return Log().Warning("BlackjackCasinoInitSystem.Execute: no such bet {0}", key);
    const BjLevelInfoCalculatedBetComponent& limits = board->bjLevelInfoCalculatedBet();
    gameFlow.ReplaceGameState(GameState::BlackJack);
    // The limits are copied here and hold for the whole visit, because CalculateLimits passes over
    // the table that is being played. A purse that shrinks later narrows the bet in CasinoBet, not
    // this config.
    table.Put(BlackJackConfigComponent{.MinBet = limits.MinBet,
                                       .MaxBet = limits.MaxBet,
                                       .Step = 1,
                                       .DefaultBet = limits.MinBet,
                                       .Show = true,
                                       .LevelId = limits.Index});
    // The cleanup does the setting up too: it puts the session and the split popup component,
    // which the rules for taps read without asking whether they exist.
    table.CreateEntity().isBjMakeCleanup(true);
}

// Sends one request and handles its three outcomes: an answer to use, another try, and a refusal.
// A win or tie in either hand keeps the play open after the answer, so that the purse waits for
// the results; the cleanup then ends it. With neither, the play ends at once.
template <class TRequest>
static void Play(Contexts& contexts, MiniGamePlay& play, TRequest request, std::function<void()> onAnswer,
                 std::function<void()> onRefusal = {}) {
    BlackjackCasinoContext& table = contexts.blackjackCasino();
    table.ReplaceRequestProgress(true);
    // The callback may run after Play has returned, so onAnswer, a parameter of this call, is
    // copied into it. The other captures refer to objects from outside the call.
    const auto use = [&, onAnswer](const BlackjackGameStateData& state) {
        table.ReplaceRequestProgress(false);
        // The new state goes in before onAnswer runs, because the callbacks read it: the deal
        // looks at the player's Splitted there.
        PutGameState(table, state);
        onAnswer();
        // What was won shows when the player has been told.
        if (!HasWinOrTie(state.Player.RightHand) && !HasWinOrTie(state.Player.LeftHand)) play.End();
    };
    // The player gets back the choice that was made. For a split that is the popup, which the tap
    // had hidden; for the other moves it is the keys.
    const auto tryAgain = [&] {
        table.ReplaceRequestProgress(false);
        if constexpr (std::same_as<TRequest, BlackJackCasinoSplitRequest>)
            table.ReplaceBlackJackCasinoShowSplitPopup(true, true);
        else
            table.isFreezeUI(false);
    };
    play.Start(std::move(request), IsWhole, use, tryAgain, std::move(onRefusal));
}

// Sends a move within a running hand: stand, hit, double or split. The hand is named by the
// session's Id, so a session must exist. Unlike a deal, a refused move clears the table.
template <class TRequest>
static void Act(
    Contexts& contexts, MiniGamePlay& play, std::function<void()> onAnswer = [] {}) {
    BlackjackCasinoContext& table = contexts.blackjackCasino();
    // The hand ended with an answer that was lost. If it didn't, the next deal goes on with it.
    TRequest request{.MatchId = table.blackJackSession().Id, .BenchmarkId = Board(contexts).BenchmarkId};
    Play(contexts, play, std::move(request), std::move(onAnswer), [&] { table.CreateEntity().isBjMakeCleanup(true); });
}

static void AddHandRules(ecs::Feature& hands, Contexts& contexts) {
    BlackjackCasinoContext& table = contexts.blackjackCasino();
    // The rules below hold play by reference and run long after this function has returned, so the
    // feature keeps it instead of the stack.
    auto& play = hands.Keep<MiniGamePlay>(contexts, WalletHolder::BlackjackCasino);

    // A tap on a key is an entity with its flag. What isn't possible wakes the keys again.
    const auto onTap = [&](const char* name, const ecs::MatcherOf<BlackjackCasinoEntity>& key, auto canAct, auto act) {
        // The name canAct and act are parameters of onTap and are copied, since the rule outlives
        // the call that adds it.
        hands.On(name, table, {key}, [&, canAct, act](BlackjackCasinoEntity& tap) {
            // The tap goes first, on every path, so that it can't be handled twice.
            tap.Destroy();
            // A tap during a request is dropped and the keys stay as they are; the outcome of that
            // request decides when they wake.
            if (table.hasRequestProgress() && table.requestProgress().InProgress) return;
            if (canAct())
                act();
            else  // A pair that can't be paid for stays on offer.
                table.isFreezeUI(table.blackJackCasinoShowSplitPopup().ShowPopup);
        });
    };
    using Matcher = BlackjackCasinoMatcher;
    // A deal needs a clear table, so a tap while the last hand's results are still showing starts
    // nothing.
    onTap(
        "BlackjackCasinoMakeBetSystem", Matcher::BjMakeBet(), [&] { return IsClear(table) && CanPayBet(contexts); },
        [&] {
            BlackjackCasinoPlayRequest request{.LocationId = GetRealLevelIndex(Board(contexts)),
                                               .Bet = table.blackJackBet().Bet,
                                               .BenchmarkId = Board(contexts).BenchmarkId};
            // The key is made from the request itself, so the other fields have to be filled
            // before this line.
            request.ActionKey = ActionKey(request);
            Play(contexts, play, std::move(request), [&] {
                TakeBetOfHand(table);
                table.CreateEntity().isBlackjackCasinoDealMade(true);
                // One that was cut off may have been split: its chips part once they lie there.
                if (table.player().Splitted)
                    engine::Stage::current()
                        .After(1,
                               [&] {
                                   // In ChipsBetView the deal's glide takes .9 seconds, so after
                                   // one second the heaps lie still and can be piled up. Splitted
                                   // is read again because the table may have been cleared in the
                                   // meantime.
                                   if (table.player().Splitted) table.CreateEntity().isBlackjackCasinoSplitMade(true);
                               })
                        .Forget();
            });
        });
    // Standing and hitting cost nothing more, so unlike a double or a split they don't ask whether
    // the bet can be paid.
    onTap(
        "BlackjackCasinoStandSystem", Matcher::BjStand(), [&] { return IsInPlay(table); },
        [&] { Act<BlackjackCasinoStandRequest>(contexts, play); });
    onTap(
        "BlackjackCasinoHitSystem", Matcher::BjMakeHit(), [&] { return IsInPlay(table); },
        [&] { Act<BlackJackCasinoHitRequest>(contexts, play); });
    onTap(
        "BlackjackCasinoMakeDoubleSystem", Matcher::BjMakeDouble(),
        [&] { return IsInPlay(table) && CanPayBet(contexts); },
        [&] {
            // The active hand is noted before the request goes out, since the answer replaces the
            // player's state and may name another. After a split, the chips views use this sign to
            // find the heap that moves.
            const HandSign doubled = table.player().ActiveHand;
            Act<BlackJackCasinoDoubleRequest>(
                contexts, play, [&, doubled] { table.CreateEntity().AddBlackjackCasinoDoubleMade(doubled); });
        });
    onTap(
        "BlackjackCasinoSplitSystem", Matcher::BjMakeSplit(),
        [&] { return IsInPlay(table) && table.player().CanSplit && CanPayBet(contexts); },
        [&] {
            // The popup is hidden but still counts as shown for this hand. If the request has to
            // be tried again, Play brings it back.
            table.ReplaceBlackJackCasinoShowSplitPopup(false, true);
            Act<BlackJackCasinoSplitRequest>(contexts, play,
                                             [&] { table.CreateEntity().isBlackjackCasinoSplitMade(true); });
        });

    // The keys wake when the cards lie there. A pair is offered to be split first, once a hand.
    hands.On("BlackjackCasinoShowSplitPopupSystem", table, {Matcher::BlackJackSession()}, [&] {
        // A hand that has ended doesn't wake the keys here; they stay as they are until the
        // cleanup.
        if (!IsInPlay(table)) return;
        // AlreadyShownThisMatch is set with the offer and goes back to false in the cleanup, so a
        // later change of the session in the same hand doesn't bring up the question again.
        const bool isOffered = table.player().CanSplit && !table.blackJackCasinoShowSplitPopup().AlreadyShownThisMatch;
        engine::Stage::current()
            .After(isOffered ? 1.5 : 1,
                   [&, isOffered, hand = table.blackJackSession().Id] {
                       // A second or more has passed, and the table may have been cleared or a new
                       // hand dealt. The Id noted at the start keeps an old timer from waking the
                       // keys of another hand.
                       if (table.blackJackSession().Id != hand) return;
                       if (isOffered)
                           table.ReplaceBlackJackCasinoShowSplitPopup(true, true);
                       else
                           table.isFreezeUI(false);
                   })
            .Forget();
    });

    // Brings the table back to its state before a deal. It runs on sitting down, after the last
    // result, after a refused move and on leaving, so it must work in any phase of a hand.
    hands.On("BlackjackCasinoCleanupSystem", table, {Matcher::BjMakeCleanup()}, [&] {
        // A hand with a win or a tie left the play open in Play; it ends here at the latest, also
        // when the player leaves before the results are through.
        play.End();
        // The signals of the last hand go, with the one that asked for this cleanup among them. A
        // ShowResult left behind would be taken for a result of the next hand.
        for (const auto& matcher : {Matcher::BjMakeCleanup(), Matcher::HighlightedHand(), Matcher::ShowResult(),
                                    Matcher::BlackjackCasinoDealMade(), Matcher::BlackjackCasinoDoubleMade(),
                                    Matcher::BlackjackCasinoSplitMade(), Matcher::AnimateChipsResult()})
            for (BlackjackCasinoEntity& entity : table.GetGroup(matcher).entities()) entity.Destroy();
        ClearHands(table);
        // Both flags are true, which is what IsClear asks for: a new deal is allowed, the heaps go
        // back to their places and the default bet is worked out again. Timers that noted the old
        // Id no longer match.
        table.ReplaceBlackJackSession("none", true, true);
        table.ReplaceRequestProgress(false);
        table.ReplaceBlackJackCasinoShowSplitPopup(false, false);
        // A result that was due is called off, so the clean table doesn't start another round of
        // results.
        table.isReadyToShowResult(false);
        table.isFreezeUI(false);
    });
}

/// Who has lost much of the purse with a hand is offered coins, once a visit.
static void AddOfferRules(ecs::Feature& offer, Contexts& contexts) {
    BlackjackCasinoContext& table = contexts.blackjackCasino();
    offer.On("BlackjackCasinoDropPotentialRuleSystem", table, {BlackjackCasinoMatcher::BlackJackSession()}, [&] {
        // Only the phase between the end of a hand and the cleanup is of interest: the results are
        // known then and the hands still lie there.
        if (IsInPlay(table) || IsClear(table)) return;
        // After a split both hands can add to the loss: two lost hands with a bet of 500 make
        // 1000.
        std::int64_t lost = 0;
        for (const BlackjackCasinoEntity& hand : HandsOn(table))
            if (hand.hand().Result == Result::Lose || hand.hand().Result == Result::Bust) lost += hand.hand().Bet;
        if (IsHeavyLoss(lost, Coins(contexts.playerData()))) contexts.gameInfo().isDropPotential(true);
    });
    // The loss is noted while the results still show, but the offer waits for a clear table with
    // its keys awake, so it doesn't cover the results.
    AfterPopups(
        offer, "BlackjackCasinoOpenDropPotentialSystem", contexts,
        [&] {
            return IsIn(contexts.gameFlow(), GameState::BlackJack) && IsClear(table) && !table.isFreezeUI() &&
                   contexts.gameInfo().isDropPotential();
        },
        [&] {
            // The flag is lowered whether or not the store opens. Otherwise a second heavy loss in
            // the same visit would leave it up and the condition would stay true.
            contexts.gameInfo().isDropPotential(false);
            if (!table.isDropPotentialAlreadyShown()) OpenCoinsStore(contexts, CoinStoreClickSource::DROP_POTENTIAL);
            table.isDropPotentialAlreadyShown(true);
        });
    // Both flags start afresh with the visit, so a loss noted earlier brings no offer and a new
    // one may be made.
    OnGameState(offer, "BlackjackCasinoDropPotentialCleanupSystem", contexts, GameState::BlackJack, [&] {
        contexts.gameInfo().isDropPotential(false);
        table.isDropPotentialAlreadyShown(false);
    });
}

/// The Card Room: blackjack at a table of its own.
void BlackjackCasinoFeature(ecs::Feature& casino, Contexts& contexts) {
    BlackjackCasinoContext& table = contexts.blackjackCasino();

    casino.On("OpenBlackjackLocationSystem", contexts.gameFlow(), {GameFlowMatcher::OpenBlackJackLocation()},
              [&](GameFlowEntity& entity) {
                  entity.Destroy();
                  SitDown(contexts);
              });
    // Whoever sits down stays, however the last visit ended.
    OnGameState(casino, "EnterBlackjackCasinoSystem", contexts, GameState::BlackJack,
                [&] { table.isReadyToExitBlackjackChallenge(false); });
    // Every way leads out: to the lobby, to the challenge's road, to a friend's match. A hand that nobody has given up
    // waits for the next deal.
    casino.On("CloseBlackjackLocationSystem", contexts.gameFlow(), {GameFlowMatcher::GameState()}, [&] {
        // A session exists from the first time somebody sat down, so changes of the game state
        // before that ask for no cleanup.
        if (table.hasBlackJackSession() && IsNotIn(contexts.gameFlow(), GameState::BlackJack))
            table.CreateEntity().isBjMakeCleanup(true);
    });

    casino.Add(BlackjackCasinoResultsFeature, contexts);
    casino.Add(AddHandRules, contexts);
    casino.Add(AddOfferRules, contexts);
    casino.Add(BlackjackCasinoBetFeature, contexts);

    // Closing the question isn't enough to leave: the exit must have been marked as under way. The
    // mark is taken away, so that closing the popup another time doesn't lead out by itself.
    OnPopupClosed(casino, "BlackjackCasinoExitSystem", contexts, {MinigamesPopup::LeaveBlackjackConfirmation}, [&] {
        if (!table.isExitBlackjackProcessing()) return;
        table.isExitBlackjackProcessing(false);
        table.isBlackjackCasinoExitNow(true);
    });
    // The answer was on its way when the player was asked: nothing is at stake any more.
    casino.On("CloseLeaveQuestionSystem", table, {BlackjackCasinoMatcher::BlackJackSession()}, [&] {
        if (!IsInPlay(table)) ClosePopup(contexts.popup(), MinigamesPopup::LeaveBlackjackConfirmation);
    });
    casino.On("BlackjackCasinoChallengeExitSystem", table, {BlackjackCasinoMatcher::BlackJackSession()}, [&] {
        // The wish to leave for the challenge waits until the table is clear, so that the results
        // of the last hand are shown first. The cleanup's new session wakes this rule.
        if (!table.isReadyToExitBlackjackChallenge() || !IsClear(table)) return;
        table.isReadyToExitBlackjackChallenge(false);
        table.isBlackjackCasinoExitNow(true);
    });
    casino.On("BlackjackCasinoExitNowSystem", table, {BlackjackCasinoMatcher::BlackjackCasinoExitNow()}, [&] {
        table.isBlackjackCasinoExitNow(false);
        // The server settles a hand that is left.
        Tell(contexts, BlackJackCasinoLeaveRequest{.MatchId = table.blackJackSession().Id,
                                                   .BenchmarkId = Board(contexts).BenchmarkId});
        // The way out comes after the request: leaving the state BlackJack brings a cleanup, and
        // that replaces the session's Id, which the request needs, with "none".
        if (IsInChallengeLocation(contexts))
            contexts.challenge().isTryOpenChallengeScreen(true);
        else
            ReturnToLobby(contexts.gameFlow());
    });
}

}  // namespace game
