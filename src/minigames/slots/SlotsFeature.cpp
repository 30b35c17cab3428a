/*
 * Runs the slot machine from its configuration to the win. The rules in SlotsFeature pass the
 * SlotsSpin flag to Spin, which takes the stake, starts the reels and asks the server; Land or
 * Fail takes the outcome, and when the last reel stands still End counts the spin, grants free
 * spins and shows the win. The mark of a spin in progress lasts from Spin to End and keeps a
 * second one out. TakeOver fills the context from the server's configuration, at first and again
 * after a failed spin.
 */
#include <algorithm>

#include "app/Features.h"
#include "backend/Ask.h"
#include "backend/records/SlotsConfig.h"
#include "backend/records/SlotsResult.h"
#include "backend/requests/LoadSlotsMiniGameConfigRequest.h"
#include "backend/requests/SpinSlotsRequest.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/PlayerData.h"
#include "contexts/Popup.h"
#include "contexts/Slots.h"
#include "economy/store/OutOfCoinsCaseEnum.h"
#include "gameflow/CanPay.h"
#include "gameinfo/FeatureSwitches.h"
#include "gameinfo/Profiles.h"
#include "gameinfo/WalletHolds.h"
#include "minigames/common/MiniGamePlay.h"
#include "minigames/common/OnConfigNeeded.h"
#include "minigames/slots/Bets.h"
#include "minigames/slots/Reels.h"
#include "minigames/slots/Spins.h"
#include "popups/MinigamesPopup.h"
#include "popups/PopupRequests.h"
#include "resources/ISoundManager.h"
#include "resources/SoundsEnum.h"

namespace game {

static void TakeOver(Contexts& contexts, const SlotsConfig& config) {
    // Nothing is stored then, so BetsConfig stays absent and the next need for the configuration
    // asks again.
    if (config.Slots.empty()) return;
    SlotsContext& slots = contexts.slots();
    // The percentages become fractions, 5 turns into .05, as Bets.cpp multiplies coins by them.
    slots.Put(BetsConfigComponent{.DefaultBetPercent = config.DefaultBetPercent / 100,
                                  .MinBetPercent = config.MinBetPercent / 100,
                                  .MaxBetPercent = config.MaxBetPercent / 100,
                                  .StepPercent = config.StepPercent / 100,
                                  .MinBetAbsolute = config.MinBetAbsolute});
    // After a failed spin the configuration is taken over once more, and the symbols would
    // otherwise be there twice.
    for (SlotsEntity& symbol : slots.GetGroup(SlotsMatcher::SlotsPaytableItem()).entities()) symbol.Destroy();
    for (const Slot& symbol : config.Slots)
        slots.CreateEntity().AddSlotsPaytableItem(symbol.Id, symbol.Type, symbol.X2, symbol.X3);
    slots.ReplaceLinesAmountConfig(config.Lines);
    slots.ReplaceSlotsAutoSpinConfig(config.AutoSpins);
    slots.ReplaceSlotsFreeSpinsConfig(config.Scatters);
    // Comes last because it falls back on the number of lines that was stored just above.
    OweFreeSpins(contexts, config.FreeSpins);
}

// Symbols and lines are both counted from 1, so a line with the index 0 or 10 is refused. A result
// without lines passes, since a spin may win nothing.
static bool IsWhole(const SlotsResult& result) {
    const auto isSymbol = [](int number) { return number >= 1 && number <= 8; };
    const auto isLine = [](const SlotsLine& line) { return line.Index >= 1 && line.Index <= LinesInMachine; };
    return result.Matrix.size() == 9 && std::ranges::all_of(result.Matrix, isSymbol) &&
           std::ranges::all_of(result.Lines, isLine);
}

static void ShowWin(Contexts& contexts, const SlotsSpinResultComponent& result) {
    // The last line alone decides, and whether there is one has to be asked before back().
    const bool isBig = !result.WinLines.empty() && result.WinLines.back().Type != 1;
    // Scatters go first: a spin that brings both opens only the popup for free spins, while the
    // sound still follows isBig.
    if (result.ScattersWin) {
        OpenPopup(contexts.popup(), MinigamesPopup::FreeSpins);
    } else if (isBig) {
        // Otherwise the run would spin on behind the popup.
        PauseSpins(contexts.slots());
        if (PopupEntity* popup = OpenPopup(contexts.popup(), MinigamesPopup::BigWin))
            popup->AddBigWinInfo(BigWinType::BigWin, result.WinAmount);
    }
    if (!result.WinLines.empty())
        contexts.dI().soundManager()->PlayOnce(isBig ? SoundsEnum::BigWinSoundId : SoundsEnum::WinSoundId,
                                               SoundGroup::SoundEffect);
}

namespace {

/// One spin after the other, each from its stake to its win.
class SlotMachine {
public:
    explicit SlotMachine(Contexts& contexts) : _contexts(contexts) {}

    void Spin() {
        if (IsSpinInProgress(_slots) || !_slots.isSlotsMiniGameActive() || !TotalBet(_slots)) return;
        // Free spins never get to Pay. When a payment fails the run ends, rather than trying again
        // after the next delay.
        if (!HasAnyFreeSpins(_slots) && !Pay()) return PauseSpins(_slots);
        // The bet may be fitted anew while the reels turn, since the purse has changed. End grants
        // free spins at this stake, not at the later one.
        _stake = {.Lines = _slots.linesAmount().Amount, .Bet = _slots.betsCalculated().Bet};
        // End takes a missing result for a failed spin, so the previous one must not remain.
        if (_slots.hasSlotsSpinResult()) _slots.RemoveSlotsSpinResult();
        _slots.isSpinSlotsRequestInProgress(true);
        _slots.ReplaceSlotsSpinInProgress(true);
        StartReels(_contexts);
        _play.Start(
            _stake, IsWhole, [this](const SlotsResult& result) { Land(result); }, [this] { Fail(); });
    }

    /// All reels stand still.
    void End() {
        _play.End();
        _slots.ReplaceSlotsSpinInProgress(false);
        // After Fail there is no result: the spin isn't taken off the run, and no win is shown.
        if (!_slots.hasSlotsSpinResult()) return;
        const SlotsSpinResultComponent result = _slots.slotsSpinResult();
        // The finished spin is counted before new ones are granted. In the other order, 10 free
        // spins won by a paid spin would at once be 9.
        CountSpin(_slots);
        if (result.ScattersWin) WinFreeSpins(_contexts, _stake.Bet, _stake.Lines);
        // Free spins are granted even to a player who has left, but he is spared the popup and the
        // sound.
        if (_slots.isSlotsMiniGameActive()) ShowWin(_contexts, result);
    }

private:
    bool Pay() {
        const std::int64_t price = TotalBet(_slots);
        if (!CanPay(_contexts, price, OutOfCoinsCaseEnum::MiniGamesSlots)) return false;
        // Raised only for spins within a run, and lowered by Answered whichever way the request
        // ends.
        _contexts.gameInfo().isUpdateBalanceImmediately(_slots.isSlotsAutoSpin());
        PlayerDataEntity& player = PlayerProfile(_contexts.playerData());
        // The stake leaves the wallet before the server is asked.
        player.ReplaceWallet(player.wallet().Coins - price);
        return true;
    }

    void Land(const SlotsResult& result) {
        Answered();
        // Stored before the reels are told to land, because their standing still leads to End,
        // which reads it.
        _slots.ReplaceSlotsSpinResult(result.Matrix, result.Lines, result.WinAmount, result.ScattersWin);
        LandReels(_slots, result.Matrix);
    }

    /// Only the server knows what has become of the spin.
    void Fail() {
        Answered();
        // The halted reels lead to End as well. With the run paused and no result stored, nothing
        // starts the next spin.
        PauseSpins(_slots);
        HaltReels(_contexts);
        // The configuration also tells how many free spins are owed, and TakeOver sets the count
        // right by it.
        Ask(_contexts, LoadSlotsMiniGameConfigRequest(),
            [this](const SlotsConfig& config) { TakeOver(_contexts, config); });
    }

    void Answered() {
        _slots.isSpinSlotsRequestInProgress(false);
        _contexts.gameInfo().isUpdateBalanceImmediately(false);
    }

    Contexts& _contexts;
    // Members are initialized in the order of their declaration, so _contexts has to stand before
    // this one and _play.
    SlotsContext& _slots = _contexts.slots();
    MiniGamePlay _play{_contexts, WalletHolder::Slots, MiniGamesEnum::Slots};
    SpinSlotsRequest _stake;
};

}  // namespace

// FeatureRules is a function type, so this declares two functions that are defined elsewhere.
FeatureRules SlotsSpinAnimationFeature, SlotsAutoSpinFeature;

/// The slot machine: lines, wins and free spins.
void SlotsFeature(ecs::Feature& feature, Contexts& contexts) {
    SlotsContext& slots = contexts.slots();
    GameFlowContext& gameFlow = contexts.gameFlow();
    // The rules below capture the machine by reference, so it has to live as long as the feature.
    auto& machine = feature.Keep<SlotMachine>(contexts);
    // Used both when the player switches to another game and when the popup closes. The rules take
    // a copy of it, as this local is gone once SlotsFeature returns.
    const auto leave = [&] {
        slots.isSlotsMiniGameActive(false);
        // A button that is still held would otherwise start a run after the player has left.
        if (slots.hasSlotsButtonDownCounter()) slots.RemoveSlotsButtonDownCounter();
        PauseSpins(slots);
        StopReels(slots);
        // The answer may take a while.
        SilenceReels(contexts);
        ReleaseWallet(contexts.gameInfo(), WalletHolder::Slots);
    };

    AddFeatures(feature, contexts, {SlotsSpinAnimationFeature, SlotsAutoSpinFeature});
    OnConfigNeeded(feature, "SlotsLoadConfigSystem", contexts, [&] {
        // The profile is needed because the stake of owed free spins is stored under its id.
        if (slots.hasBetsConfig() || !IsSlotsMinigameFeatureOn(contexts.gameInfo()) ||
            !IsPlayerProfileExist(contexts.playerData()))
            return;
        // An answer that comes late doesn't know of the free spins that were won meanwhile.
        Ask(contexts, LoadSlotsMiniGameConfigRequest(), [&](const SlotsConfig& config) {
            // If two requests were under way, the second answer finds the configuration in place
            // and is dropped.
            if (!slots.hasBetsConfig()) TakeOver(contexts, config);
        });
    });
    feature.On("SlotsSwitchMiniGameSystem", gameFlow, {GameFlowMatcher::SwitchMiniGame()}, [&, leave] {
        if (gameFlow.switchMiniGame().MiniGame != MiniGamesEnum::Slots) return leave();
        slots.isSlotsMiniGameActive(true);
        // Whoever comes back while the reels turn waits for them.
        if (IsSpinInProgress(slots)) HoldWallet(contexts.gameInfo(), WalletHolder::Slots);
    });
    OnPopupClosed(feature, "SlotsCloseMiniGamesPopupSystem", contexts, {MinigamesPopup::MiniGames}, leave);
    // The end of free spins counts too: the bet has to fit the purse again once spins are paid
    // for.
    feature.On("SlotsCalculateBetsSystem", slots,
               {SlotsMatcher::BetsConfig(), SlotsMatcher::PlayerBalance(), SlotsMatcher::FreeSpins(),
                Removed(SlotsMatcher::FreeSpins())},
               [&] { FitBets(slots); });
    feature.On("SlotsSpinSystem", slots, {SlotsMatcher::SlotsSpin()}, [&] {
        // Lowered before the spin, so that raising it again counts as a new wish.
        slots.isSlotsSpin(false);
        machine.Spin();
    });
    // Each reel that stops gets here, but only the last one finds all of them still.
    feature.On("SlotsReelCompleteSpinSystem", slots, {Removed(SlotsMatcher::SlotsReelSpinning())}, [&] {
        if (IsSpinInProgress(slots) && AreReelsStill(slots)) machine.End();
    });
}

}  // namespace game
