/*
 * Runs the blackjack minigame between the player's taps and the server. A tap arrives as a flagged
 * entity, is checked against session and purse, and becomes a request through Play or Act; the
 * answer is put into the table's context. When a hand has ended, its result is shown before the
 * play is ended. The bet rules work beside this and recalculate the stake whenever config, balance
 * or session change, but not during a hand or while an answer is awaited.
 */
#include "app/Features.h"
#include "backend/Ask.h"
#include "backend/requests/BlackJackDoubleRequest.h"
#include "backend/requests/BlackJackHitRequest.h"
#include "backend/requests/BlackJackPlayRequest.h"
#include "backend/requests/BlackJackSplitRequest.h"
#include "backend/requests/BlackJackStandRequest.h"
#include "backend/requests/BlackjackConfigRequest.h"
#include "contexts/PlayerData.h"
#include "contexts/Popup.h"
#include "contexts/Sound.h"
#include "economy/store/OutOfCoinsCaseEnum.h"
#include "gameflow/CanPay.h"
#include "gameinfo/Profiles.h"
#include "minigames/blackjack/BlackJackBet.h"
#include "minigames/blackjack/Hands.h"
#include "minigames/common/MiniGamePlay.h"
#include "minigames/common/OnConfigNeeded.h"
#include "popups/Bubbles.h"
#include "popups/MinigamesPopup.h"
#include "popups/PopupRequests.h"
#include "util/Enum.h"
#include "util/Format.h"
#include "util/Numbers.h"

namespace game {

// Without a session there is no hand in play, so the keys that depend on one do nothing before the
// config has come.
static bool IsInPlay(BlackjackContext& table) {
    return table.hasBlackJackSession() && !table.blackJackSession().IsEnded;
}

static bool IsWaiting(BlackjackContext& table) {
    return table.hasRequestProgress() && table.requestProgress().InProgress;
}

// Dealing, doubling and splitting are all checked against the same current stake.
static bool CanPayBet(Contexts& contexts) {
    return CanPay(contexts, contexts.blackjack().blackJackBet().Bet, OutOfCoinsCaseEnum::MiniGamesBJ);
}

/// The purse stands still until the player has seen the result; while the hand goes on it shows that the stake is gone.
template <class TRequest>
static void Play(BlackjackContext& table, MiniGamePlay& play, TRequest request, std::function<void()> onRefusal = {}) {
    request.IsNew = true;
    // Raised before the request starts. Until an answer or failure lowers it, onTap drops further
    // taps, so two requests of this game can't overlap.
    table.ReplaceRequestProgress(true);
    play.Start(
        std::move(request), IsWhole,
        [&](const BlackjackGameStateData& state) {
            // Lowered before the new state is put in, because the bet calculation that watches the
            // session gives up while a request is in progress.
            table.ReplaceRequestProgress(false);
            PutGameState(table, state);
            if constexpr (std::same_as<TRequest, BlackJackPlayRequest>) TakeBetOfHand(table);
            // After the last move the play stays open; BlackJackShowResultSystem ends it once the
            // result has been shown.
            if (!state.IsEnded) play.End();
        },
        [&] { table.ReplaceRequestProgress(false); }, std::move(onRefusal));
}

template <class TRequest>
static void Act(BlackjackContext& table, MiniGamePlay& play) {
    // The hand ended with an answer that was lost. If it didn't, the next deal goes on with it.
    Play(table, play, TRequest{.MatchId = table.blackJackSession().Id}, [&] {
        // The flag must be lowered here as well, or the table would take no more taps after the
        // cleanup.
        table.ReplaceRequestProgress(false);
        table.CreateEntity().isBjMakeCleanup(true);
    });
}

static void ShowResult(Contexts& contexts, const ShowResultComponent& shown) {
    const Result result = ResultToShow(shown);
    if (result == Result::Blackjack) {
        // A blackjack pays five halves of the bet: 100 gives 250. Multiplying before dividing
        // loses less to rounding. If no popup could be opened, the amount has nowhere to go and is
        // left out.
        if (PopupEntity* popup = OpenPopup(contexts.popup(), MinigamesPopup::BigWin))
            popup->AddBigWinInfo(BigWinType::Blackjack, shown.Bet * 5 / 2);
    } else {
        std::string word = ToText(result);
        std::ranges::transform(word, word.begin(), ::toupper);
        // Only a win names an amount, the stake and as much again: a bet of 100 shows 200. Other
        // results show their word alone.
        ShowInfoBubble(contexts.popup(),
                       result == Result::Win ? Format("{0}\n{1}", word, ToBalanceFormat(2 * shown.Bet)) : word);
    }
    PlayResultSound(contexts.sound(), result);
}

static void AddBetRules(ecs::Feature& bets, Contexts& contexts) {
    BlackjackContext& table = contexts.blackjack();
    PlayerDataContext& player = contexts.playerData();

    bets.On("BlackJackPlayerBalanceSystem", player, {PlayerDataMatcher::Wallet()},
            [&](const PlayerDataEntity& profile) {
                if (IsPlayerProfileExist(player)) table.ReplaceBlackJackBalance(profile.wallet().Coins);
            });

    // Not while a hand is played.
    bets.On("BlackJackCalculateBetSystem", table,
            {BlackjackMatcher::BlackJackConfig(), BlackjackMatcher::BlackJackBalance(),
             BlackjackMatcher::BlackJackSession()},
            [&] {
                // A change in one of the three triggers this, so the other parts may not be there
                // yet.
                if (!table.hasBlackJackConfig() || !table.hasBlackJackBalance()) return;
                if (IsWaiting(table)) return;
                if (table.hasBlackJackSession() && !table.blackJackSession().ReadyToPlay) return;
                // Before the first bet 0 stands in for it. That lies below the usual stake, so
                // CalculateBlackJackBet chooses the usual one.
                const std::int64_t current = table.hasBlackJackBet() ? table.blackJackBet().Bet : 0;
                table.Put(CalculateBlackJackBet(table.blackJackConfig(), table.blackJackBalance().Coins, current));
            });

    bets.On("BlackJackCanStepBetSystem", table, {BlackjackMatcher::BlackJackBet()}, [&] {
        const BlackJackBetComponent& bet = table.blackJackBet();
        // With a step below 1 both keys are off. At the maximum only minus works, at the minimum
        // only plus.
        table.isBlackJackCanBetPlus(bet.Step >= 1 && bet.Bet < bet.BetMax);
        table.isBlackJackCanBetMinus(bet.Step >= 1 && bet.BetMin < bet.Bet);
    });
}

/// Blackjack in the games chest: one player against the house. The server deals, the house's cards too.
void BlackJackFeature(ecs::Feature& game, Contexts& contexts) {
    BlackjackContext& table = contexts.blackjack();
    // Kept by the feature, since the systems below hold a reference to it and run long after this
    // function has returned.
    auto& play = game.Keep<MiniGamePlay>(contexts, WalletHolder::Blackjack, MiniGamesEnum::BlackJack);

    OnConfigNeeded(game, "BlackJackInitSystem", contexts, [&] {
        if (table.hasBlackJackConfig()) return;
        Ask(contexts, BlackjackConfigRequest(), [&](const BlackjackConfigData& config) {
            // Tested a second time because another question may have been answered in the
            // meantime; a late answer mustn't reset a session that has begun.
            if (table.hasBlackJackConfig()) return;
            table.Put(BlackJackConfigComponent{.MinBet = config.MinBet,
                                               .MaxBet = config.MaxBet,
                                               .Step = config.Step,
                                               .DefaultBet = config.DefaultBet,
                                               .Show = config.Show,
                                               .Popup = config.Popup,
                                               .LevelId = std::to_string(config.LocationId)});
            // A session that has ended and is ready lets the first bet be calculated and the first
            // hand be dealt.
            table.ReplaceBlackJackSession("none", true, true);
        });
    });

    // A tap on a key is an entity with its flag.
    const auto onTap = [&](const char* name, const ecs::MatcherOf<BlackjackEntity>& key, auto act) {
        // The action is captured by copy, as onTap's own parameter is gone when a tap arrives.
        game.On(name, table, {key}, [&, act](BlackjackEntity& tap) {
            // Destroyed before the test, so a tap during a request is lost rather than carried out
            // later.
            tap.Destroy();
            if (!IsWaiting(table)) act();
        });
    };
    onTap("BlackJackMakeBetSystem", BlackjackMatcher::BjMakeBet(), [&] {
        // The session can be read without a test: a bet is calculated only after the config has
        // come, and the session is put in together with it.
        if (table.hasBlackJackBet() && table.blackJackSession().IsEnded && CanPayBet(contexts))
            Play(table, play, BlackJackPlayRequest{.Bet = table.blackJackBet().Bet});
    });
    onTap("BlackJackStandSystem", BlackjackMatcher::BjStand(), [&] {
        if (IsInPlay(table)) Act<BlackJackStandRequest>(table, play);
    });
    onTap("BlackJackHitSystem", BlackjackMatcher::BjMakeHit(), [&] {
        if (IsInPlay(table)) Act<BlackJackHitRequest>(table, play);
    });
    onTap("BlackJackMakeDoubleSystem", BlackjackMatcher::BjMakeDouble(), [&] {
        if (IsInPlay(table) && CanPayBet(contexts)) Act<BlackJackDoubleRequest>(table, play);
    });
    onTap("BlackJackSplitSystem", BlackjackMatcher::BjMakeSplit(), [&] {
        // A split needs the server's leave for these cards and coins for a second stake.
        if (IsInPlay(table) && table.player().CanSplit && CanPayBet(contexts)) Act<BlackJackSplitRequest>(table, play);
    });

    game.On("BlackJackShowResultSystem", table, {BlackjackMatcher::ShowResult()}, [&](BlackjackEntity& entity) {
        ShowResult(contexts, entity.showResult());
        // Of two split hands the left one is shown last; without a split the only result is the
        // last. This is read before the entity is destroyed.
        const bool isLast = entity.showResult().Hand == HandSign::Left || !table.player().Splitted;
        entity.Destroy();
        // Whoever was quick plays the next hand already.
        if (isLast && !IsWaiting(table)) play.End();
    });

    game.On("BlackJackCleanupSystem", table, {BlackjackMatcher::BjMakeCleanup()}, [&](BlackjackEntity& entity) {
        entity.Destroy();
        play.End();
        ClearHands(table);
        // The old id stays, but the session counts as ended and ready, so a bet can be calculated
        // and dealt again.
        table.ReplaceBlackJackSession(table.blackJackSession().Id, true, true);
    });

    game.Add(AddBetRules, contexts);
}

}  // namespace game
