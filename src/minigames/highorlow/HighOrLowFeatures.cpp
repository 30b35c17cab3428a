/*
 * Runs High or Low, from the config through bet and possible win to the end of a round. Changes of
 * config, balance or spins lead to a new bet, and bet, house dice and prize rows lead to the
 * possible win. A tap starts a HolRound, the server's answer puts the player's dice on the table,
 * the end of their animation shows the result, and a timer then throws the house's dice anew. The
 * flag isPlayHolInProgress spans all of this, longer than the MiniGamePlay inside it, which ends
 * when the result is shown.
 */
#include <random>

#include "app/Features.h"
#include "backend/Ask.h"
#include "backend/records/HolConfig.h"
#include "backend/records/HolPlayResponse.h"
#include "backend/records/HolPrize.h"
#include "backend/requests/HolPlayRequest.h"
#include "backend/requests/LoadHolMiniGameConfigRequest.h"
#include "contexts/GameInfo.h"
#include "contexts/Popup.h"
#include "contexts/Sound.h"
#include "economy/store/OutOfCoinsCaseEnum.h"
#include "engine/scene/Stage.h"
#include "gameflow/CanPay.h"
#include "gameinfo/FeatureSwitches.h"
#include "minigames/common/MiniGamePlay.h"
#include "minigames/common/OnConfigNeeded.h"
#include "minigames/highorlow/HolBet.h"
#include "popups/Bubbles.h"
#include "popups/MinigamesPopup.h"
#include "popups/PopupRequests.h"

namespace game {

static void TakeConfig(HighOrLowContext& game, const HolConfig& config) {
    // Several requests may be under way before the first answer comes. Only the first config with
    // prizes is taken, or the prize rows below would be created twice.
    if (config.Prizes.empty() || game.hasBetsConfig()) return;
    game.Put(BetsConfigComponent{.DefaultBetPercent = config.DefaultBetPercent,
                                 .MinBetPercent = config.MinBetPercent,
                                 .MaxBetPercent = config.MaxBetPercent,
                                 .StepPercent = config.StepPercent,
                                 .MinBetAbsolute = config.MinBetAbsolute});
    game.ReplaceSpins(config.Spins);
    for (const HolPrize& prize : config.Prizes)
        game.CreateEntity().AddWinPrizeConfig(prize.Dices, prize.Higher, prize.Lower);
}

/// Never two or twelve: nothing would be left to choose.
static void RollForHouse(HighOrLowContext& game) {
    constexpr int lowest = 3, highest = 11;
    // Seeded once and shared by all throws. Under a stepped clock the seed is fixed, so each run
    // throws the same dice.
    static std::mt19937 random{engine::Stage::current().clock().isStepped() ? 1 : std::random_device()()};
    std::uniform_int_distribution die(1, 6);
    int first, second;
    do {
        first = die(random);
        // Only 1+1 and 6+6 are thrown again, so 34 of the 36 pairs pass.
        second = die(random);
    } while (first + second < lowest || first + second > highest);
    game.ReplaceOpponentDices(first, second);
}

// The house's dice must lie on the table; callers check that first.
static int HouseSum(HighOrLowContext& game) { return game.opponentDices().Dice1 + game.opponentDices().Dice2; }

static void AddBetRules(ecs::Feature& bets, Contexts& contexts) {
    HighOrLowContext& game = contexts.highOrLow();

    OnConfigNeeded(bets, "HolLoadConfigSystem", contexts, [&] {
        if (!game.hasBetsConfig() && IsHolMinigameFeatureOn(contexts.gameInfo()))
            Ask(contexts, LoadHolMiniGameConfigRequest(), [&](const HolConfig& config) { TakeConfig(game, config); });
    });
    const auto calculate = [&] {
        // The three parts may arrive in any order, and the bet waits for the last of them.
        if (game.hasBetsConfig() && game.hasPlayerBalance() && game.hasSpins())
            game.Put(CalculateHolBet(game.betsConfig(), game.spins().Amount >= 1, game.playerBalance().Coins));
    };
    bets.On("HolCalculateBetsSystem", game,
            {HighOrLowMatcher::BetsConfig(), HighOrLowMatcher::PlayerBalance(), HighOrLowMatcher::Spins()}, calculate);
    // Coming to this tab computes the bet anew even if nothing it depends on has changed. The
    // handler outlives this function, so the local calculate is captured by copy.
    bets.On("HolResetBetSystem", contexts.gameFlow(), {GameFlowMatcher::SwitchMiniGame()}, [&, calculate] {
        if (contexts.gameFlow().switchMiniGame().MiniGame == MiniGamesEnum::HighOrLow) calculate();
    });
    bets.On("HolCalculatePotentialWinSystem", game,
            {HighOrLowMatcher::BetsCalculated(), HighOrLowMatcher::OpponentDices(), HighOrLowMatcher::WinPrizeConfig()},
            [&] {
                if (!game.hasBetsCalculated() || !game.hasOpponentDices()) return;
                // Prize rows are kept by the sum of the house's dice: for 3 and 4 the row with
                // Dices 7 is used, and the search ends there.
                for (const HighOrLowEntity& row : game.GetGroup(HighOrLowMatcher::WinPrizeConfig()).entities())
                    if (row.winPrizeConfig().Dices == HouseSum(game))
                        return game.Put(CalculateHolWin(row.winPrizeConfig(), game.betsCalculated().Bet));
            });
}

static bool IsWhole(const HolPlayResponse& answer) {
    // The answer's use relies on this: it reads Dices[0] and Dices[1] unchecked, and ShowResult
    // takes whatever is neither "Win" nor "Tie" for a loss.
    return answer.Dices.size() == 2 &&
           std::ranges::all_of(answer.Dices, [](int die) { return die >= 1 && die <= 6; }) &&
           (answer.Result == "Win" || answer.Result == "Tie" || answer.Result == "Lose");
}

namespace {

/// A play, from the choice of a stone until the house has thrown anew. What it is about doesn't change meanwhile.
class HolRound {
public:
    explicit HolRound(Contexts& contexts) : _contexts(contexts) {}

    void Start(bool isLow) {
        if (_game.isPlayHolInProgress() || !_game.hasPotentialWin() || !_game.hasOpponentDices()) return;
        // Bet and win are copied, because a change of balance during the play computes the bet
        // anew, while ShowResult must compare what was really staked.
        _bet = _game.betsCalculated().Bet;
        _win = isLow ? _game.potentialWin().Low : _game.potentialWin().High;
        // Asked before the flag is set, so a player who can't pay leaves nothing to undo.
        if (!CanPay(_contexts, _bet, OutOfCoinsCaseEnum::MiniGamesHoL)) return;
        _game.isPlayHolInProgress(true);
        _play.Start(
            HolPlayRequest{.Bet = _bet, .OpponentDicesSum = HouseSum(_game), .IsLow = isLow}, IsWhole,
            [this, isLow](const HolPlayResponse& answer) {
                // The result is stored before the dice, so it is there when the end of their
                // animation calls ShowResult.
                _game.ReplacePlayHolResult(answer.CurrentBet, isLow, answer.Result);
                _game.ReplacePlayerDices(answer.Dices[0], answer.Dices[1]);
            },
            [this] { Release(); });
    }

    /// The dice lie: now the purse may know.
    void ShowResult() {
        constexpr int bigWin = 3;
        constexpr double message = 1.5;
        // An earlier round's result isn't removed here, so it proves nothing alone. The running
        // play does: after Leave, a late end of the animation finds none and is dropped.
        if (!_game.hasPlayHolResult() || !_play.isRunning()) return;
        // Gives the wallet free, but the progress flag stays set, so no tap starts a round before
        // the house has thrown anew.
        _play.End();
        const std::string& result = _game.playHolResult().Result;
        const bool isWon = result == "Win", isTie = result == "Tie";
        const auto play = [this](GameSoundKey sound) { _contexts.sound().CreateEntity().AddPlaySound(sound); };
        // With a bet of 100, a win of 300 gets the popup and 299 only the bubble.
        if (isWon && _win >= bigWin * _bet) {
            // If the popup can't be opened, the win is told in the bubble like any other. If it
            // opens, the new throw waits until it is closed.
            if (PopupEntity* popup = OpenPopup(_contexts.popup(), MinigamesPopup::BigWin)) {
                play(GameSoundKey::BigWin);
                return popup->AddBigWinInfo(BigWinType::BigWin, _win);
            }
        }
        ShowInfoBubble(_contexts.popup(), isWon ? "WIN" : isTie ? "TIE" : "LOSE");
        play(isWon ? GameSoundKey::Win : isTie ? GameSoundKey::Tie : GameSoundKey::Lose);
        ThrowAnew(message);
    }

    void ThrowAnew(double delay) {
        // What was closed may have been another game's win.
        if (!_game.isPlayHolInProgress() || _play.isRunning()) return;
        // Release takes the player's dice away and clears the flag before the house throws, so the
        // new dice never lie beside the old ones.
        _next = engine::Stage::current().After(delay, [this] {
            Release();
            RollForHouse(_game);
        });
    }

    /// The player goes elsewhere. What was staked is decided, and the purse will tell.
    void Leave() {
        // The timer goes first, or it would throw for a player who has left. House dice of a round
        // that hasn't begun stay; those of a round in progress are removed, and the next visit
        // throws new ones.
        _next.End();
        if (!_game.isPlayHolInProgress()) return;
        Release();
        _game.RemoveOpponentDices();
    }

private:
    // Shared by failure, timer and Leave. It may come after the play has ended, since End does no
    // harm twice.
    void Release() {
        _play.End();
        if (_game.hasPlayerDices()) _game.RemovePlayerDices();
        _game.isPlayHolInProgress(false);
    }

    Contexts& _contexts;
    // This and _play are initialized from _contexts, which must therefore stay declared above
    // them.
    HighOrLowContext& _game = _contexts.highOrLow();
    MiniGamePlay _play{_contexts, WalletHolder::HighOrLow};
    std::int64_t _bet = 0, _win = 0;
    engine::Subscription _next;
};

}  // namespace

/// High or Low: will the player's dice beat the house's? The house's are thrown here, the player's by the server.
void HighOrLowFeatures(ecs::Feature& features, Contexts& contexts) {
    HighOrLowContext& game = contexts.highOrLow();
    auto& round = features.Keep<HolRound>(contexts);

    features.Add(AddBetRules, contexts);
    features.On("HolSwitchMiniGameSystem", contexts.gameFlow(), {GameFlowMatcher::SwitchMiniGame()}, [&] {
        if (contexts.gameFlow().switchMiniGame().MiniGame != MiniGamesEnum::HighOrLow)
            round.Leave();
        else if (!game.hasOpponentDices())
            RollForHouse(game);
    });
    OnPopupClosed(features, "HolCloseMiniGamesPopupSystem", contexts, {MinigamesPopup::MiniGames},
                  [&] { round.Leave(); });

    features.On("HolPlayGameSystem", game, {HighOrLowMatcher::PlayHol()}, [&](HighOrLowEntity& tap) {
        // The choice is read before the entity is destroyed, as the component goes with it.
        const bool isLow = tap.playHol().IsLow;
        tap.Destroy();
        round.Start(isLow);
    });
    features.On("HolDiceAnimationCompletedSystem", game, {HighOrLowMatcher::PlayerDiceAnimationCompleted()},
                [&](HighOrLowEntity& event) {
                    event.Destroy();
                    round.ShowResult();
                });
    // After a big win this sets off the new throw instead of ShowResult, half a second after the
    // popup closes.
    OnPopupClosed(features, "HolResultPopupClosedSystem", contexts, {MinigamesPopup::BigWin},
                  [&] { round.ThrowAnew(.5); });
}

}  // namespace game
