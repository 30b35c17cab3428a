/*
 * Works out what a player may bet at the blackjack tables and keeps the next bet and its chips up
 * to date. Limits go from the purse to each table's level info, and the config takes them from
 * there when the player sits down. Config, balance and session then lead to a default bet, which
 * the slider can move between its ends. Each change of the bet ends in a chips step, from which
 * the heaps on the table are drawn.
 */
#include "app/Features.h"
#include "backend/LocationTypeEnum.h"
#include "contexts/BlackjackCasino.h"
#include "contexts/Contexts.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/Input.h"
#include "contexts/PlayerData.h"
#include "gameflow/GameStates.h"
#include "gameinfo/Profiles.h"
#include "minigames/casino/CasinoBets.h"
#include "util/Logger.h"
#include "views/BlackJackScreenView.h"

namespace game {

/// A table whose own bet is higher keeps its limits, and those after it in the list take them over. Nothing changes
/// where the player sits.
static void CalculateLimits(Contexts& contexts) {
    // Without a balance there is no purse to derive limits from, so the tables stay as they are
    // until the next change wakes this rule.
    if (!contexts.gameInfo().hasPlayerBalance()) return;
    BetLimits limits = CasinoLimits(contexts.gameInfo().playerBalance().Coins);
    BlackjackCasinoContext& table = contexts.blackjackCasino();
    // Cleaning the table leaves its config in place, so the config alone doesn't tell that
    // somebody sits there; the game state is asked as well.
    const std::string played = table.hasBlackJackConfig() && IsIn(contexts.gameFlow(), GameState::BlackJack)
                                   ? table.blackJackConfig().LevelId
                                   : "";
    for (GameInfoEntity& entity : contexts.gameInfo().GetGroup(GameInfoMatcher::LevelInfo()).entities()) {
        const LevelInfoComponent& level = entity.levelInfo();
        // The played table is skipped before its limits are looked at, so it neither gets new ones
        // nor hands its own on.
        if (level.Type != LocationTypeEnum::BlackJack || level.Index == played) continue;
        // The limits carry over from one round to the next, so the order of the group matters.
        // With a purse that gives 200 to 4000, a table with Bet 500 and MaxBet 10000 sets 500 to
        // 10000 for itself and for the tables after it.
        if (limits.Lowest < level.Bet || level.IsChallenge) limits = {level.Bet, level.MaxBet};
        entity.ReplaceBjLevelInfoCalculatedBet(level.Index, limits.Lowest, limits.Highest);
    }
}

/// The bet of the next hand, and its chips.
void BlackjackCasinoBetFeature(ecs::Feature& bets, Contexts& contexts) {
    BlackjackCasinoContext& table = contexts.blackjackCasino();
    PlayerDataContext& player = contexts.playerData();

    bets.On("BlackJackCasinoCalculateMinAndMaxBetSystem", contexts.gameInfo(),
            {GameInfoMatcher::LevelInfo(), GameInfoMatcher::PlayerBalance()}, [&] { CalculateLimits(contexts); });
    bets.On("BlackJackLocationSliderChangeBetSystem", contexts.input(), {InputMatcher::SliderInput()},
            [&](const InputEntity& event) {
                if (event.inputEvent().ElementAlias == ViewsLookup::BlackJackScreenView::BetSlider)
                    table.ReplaceBlackJackLocationNewBet(event.sliderInput().SliderValue);
            });
    bets.On("BlackjackCasinoPlayerBalanceSystem", player, {PlayerDataMatcher::Wallet()},
            [&](const PlayerDataEntity& profile) {
                if (IsPlayerProfileExist(player)) table.ReplaceBlackJackBalance(profile.wallet().Coins);
            });
    // The bet is left alone while a request runs or a hand is on the table, so a balance that
    // changes in mid-hand can't move it. The cleanup's new session is ready to play and wakes this
    // rule again.
    bets.On("BlackjackCasinoCalculateDefaultBetSystem", table,
            {BlackjackCasinoMatcher::BlackJackConfig(), BlackjackCasinoMatcher::BlackJackBalance(),
             BlackjackCasinoMatcher::BlackJackSession()},
            [&] {
                if (!table.hasBlackJackConfig() || !table.hasBlackJackBalance()) return;
                if (table.hasRequestProgress() && table.requestProgress().InProgress) return;
                if (table.hasBlackJackSession() && !table.blackJackSession().ReadyToPlay) return;
                const BlackJackConfigComponent& config = table.blackJackConfig();
                table.Put(CasinoBet({config.MinBet, config.MaxBet}, table.blackJackBalance().Coins,
                                    table.hasBlackJackBet() ? table.blackJackBet().Bet : 0));
            });
    // The slider gives a share, not a sum. BetAt applies it to the ends of the present bet, so
    // nothing happens before a default bet exists.
    bets.On("BlackJackLocationSetNewBetSystem", table, {BlackjackCasinoMatcher::BlackJackLocationNewBet()}, [&] {
        if (table.hasBlackJackBet())
            table.Put(BetAt(table.blackJackLocationNewBet().NewBetPercentage, table.blackJackBet()));
    });
    bets.On("BlackjackCasinoSetChipsStepSystem", table, {BlackjackCasinoMatcher::BlackJackBet()}, [&] {
        const BlackJackBetComponent& bet = table.blackJackBet();
        if (bet.BetMax <= bet.BetMin) Log().Warning("MaxBet or delta can`t equal zero.]");
        const int step = ChipsStepOf(bet);
        // Many bets share one step, so the component is replaced only when the step differs, and
        // the heaps aren't set anew for each small move of the slider.
        if (!table.hasChipsBetStep() || table.chipsBetStep().BetStep != step) table.ReplaceChipsBetStep(step);
    });
}

}  // namespace game
