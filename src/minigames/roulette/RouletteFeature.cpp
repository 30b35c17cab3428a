/*
 * Runs a round of roulette between the cloth, the server and the purse. A play request blocks the
 * table and sends the bets; the answer is stored as a response, and when the stopped ball is
 * reported, the result pops up and the table is released. Bet limits are recalculated whenever
 * bets, config, response or wallet change. A player who leaves meanwhile frees the table at once,
 * while a play that is still unanswered goes on.
 */
#include "app/Features.h"
#include "backend/Ask.h"
#include "backend/requests/RouletteConfigRequest.h"
#include "backend/requests/RoulettePlayRequest.h"
#include "contexts/PlayerData.h"
#include "contexts/Popup.h"
#include "contexts/Sound.h"
#include "gameinfo/Profiles.h"
#include "gameinfo/WalletHolds.h"
#include "minigames/common/MiniGamePlay.h"
#include "minigames/common/OnConfigNeeded.h"
#include "minigames/roulette/RouletteBets.h"
#include "minigames/roulette/RouletteTable.h"
#include "popups/MinigamesPopup.h"
#include "popups/PopupRequests.h"
#include "util/Enum.h"

namespace game {

static std::vector<BetData> BetsToSend(RouletteContext& roulette) {
    std::vector<BetData> bets;
    // A bet under edit goes out with its set amount; its draft is not sent.
    for (const RouletteEntity& entity : roulette.GetGroup(RouletteMatcher::Bet()).entities())
        if (const BetComponent& bet = entity.bet(); !bet.IsNew)
            bets.push_back({bet.Bet, ToText(BetTypeOf(bet.Mask)), NumbersOf(bet.Mask)});
    return bets;
}

static bool IsStraightHit(RouletteContext& roulette) {
    return std::ranges::any_of(roulette.GetGroup(RouletteMatcher::Bet()).entities(), [&](const RouletteEntity& bet) {
        // A straight bet has just the bit of its number: for 7 that is 128. A split over 7 has
        // more bits set and doesn't match.
        return bet.bet().Mask == 1 << roulette.roulettePlayResponse().Number;
    });
}

/// A number that was bet on by itself is a great win.
static void ShowResult(Contexts& contexts) {
    RouletteContext& roulette = contexts.roulette();
    if (!roulette.hasRoulettePlayResponse()) return;
    if (!IsStraightHit(roulette)) {
        // Needs the response to be in place still, as the popup reads number and amounts from it.
        OpenPopup(contexts.popup(), MinigamesPopup::ReuletteWinResult);
    } else if (PopupEntity* popup = OpenPopup(contexts.popup(), MinigamesPopup::BigWin)) {
        popup->AddBigWinInfo(BigWinType::Straight, roulette.roulettePlayResponse().WinAmount);
        contexts.sound().CreateEntity().AddPlaySound(GameSoundKey::BigWin);
    }
}

/// Roulette with twelve numbers. The server draws; the purse moves when the ball has stopped.
void RouletteFeature(ecs::Feature& game, Contexts& contexts) {
    RouletteContext& roulette = contexts.roulette();
    auto& play = game.Keep<MiniGamePlay>(contexts, WalletHolder::Roulette, MiniGamesEnum::MiniRoulette);
    // Handlers that run after this function has returned carry a copy of this local.
    const auto release = [&] {
        roulette.isBlockUi(false);
        play.End();
    };

    OnConfigNeeded(game, "RouletteInitSystem", contexts, [&] {
        if (roulette.hasRouletteConfig()) return;
        Ask(contexts, RouletteConfigRequest(), [&](const RouletteConfigData& config) {
            roulette.ReplaceRouletteConfig(config.MinBet, config.MinBetAbs, config.MaxBet, config.DefaultBet,
                                           config.Step);
        });
    });
    game.On("RoulettePlaySystem", roulette, {RouletteMatcher::RoulettePlayRequest()}, [&, release] {
        // The request is taken back first, so one request starts one play.
        roulette.isRoulettePlayRequest(false);
        roulette.isBlockUi(true);
        play.Start(
            RoulettePlayRequest{.Bets = BetsToSend(roulette)},
            [](const RouletteGameStateData& state) { return state.Number >= 0 && state.Number <= 12; },
            [&](const RouletteGameStateData& state) {
                roulette.ReplaceRoulettePlayResponse(state.Number, state.WinAmount, state.RefundAmount);
                // An unblocked table means the player has left and nobody waits for the ball, so
                // the play ends here. Otherwise it ends when the result is shown.
                if (!roulette.isBlockUi()) play.End();
            },
            release);
    });
    game.On("RouletteShowRegularResultSystem", roulette, {RouletteMatcher::RouletteShowWinLosePopup()},
            [&, release](RouletteEntity& stopped) {
                stopped.Destroy();
                ShowResult(contexts);
                release();
            });

    const auto recalculate = [&] {
        if (!roulette.hasRouletteConfig() || !IsPlayerProfileExist(contexts.playerData())) return;
        // What the last spin has cost is gone from the purse already.
        const std::int64_t reserved = roulette.hasRoulettePlayResponse() ? 0 : TotalBet(roulette);
        roulette.Put(CalculateBetProps(roulette.rouletteConfig(), Coins(contexts.playerData()), reserved));
    };
    // BetProps is not among the triggers, so putting it doesn't set off another round.
    game.On("RouletteStepAndBetRecalculationOnBetChangeSystem", roulette,
            {AddedOrRemoved(RouletteMatcher::Bet()), RouletteMatcher::RouletteConfig(),
             AddedOrRemoved(RouletteMatcher::RoulettePlayResponse())},
            recalculate);
    // The wallet lives in another context and needs a registration of its own.
    game.On("RouletteStepAndBetRecalculationOnWalletChangeSystem", contexts.playerData(), {PlayerDataMatcher::Wallet()},
            recalculate);

    // Whoever goes elsewhere doesn't wait for the ball, and leaves only what was set.
    const auto leave = [&, release] {
        CancelBet(roulette);
        // With a number drawn the play is over for this player. Without one only the hold on the
        // wallet and the block go; the play keeps running, and its answer ends it above.
        if (roulette.hasRoulettePlayResponse()) return release();
        roulette.isBlockUi(false);
        ReleaseWallet(contexts.gameInfo(), WalletHolder::Roulette);
    };
    // Whoever comes back before the number is drawn waits for it.
    const auto comeBack = [&] {
        // Nothing to wait for if the answer came in the meantime, as it has ended the play by
        // then.
        if (!play.isRunning()) return;
        HoldWallet(contexts.gameInfo(), WalletHolder::Roulette);
        roulette.isBlockUi(true);
    };
    game.On("RouletteOnPopupChangeTabSystem", contexts.gameFlow(), {GameFlowMatcher::SwitchMiniGame()},
            [=](const GameFlowEntity& entity) {
                if (entity.switchMiniGame().MiniGame == MiniGamesEnum::MiniRoulette)
                    comeBack();
                else
                    leave();
            });
    // Closing the games popup counts as leaving, just like a switch to another game.
    OnPopupClosed(game, "RouletteOnPopupOpenCloseSystem", contexts, {MinigamesPopup::MiniGames}, leave);
}

}  // namespace game
