/*
 * Decides when the next spin starts and how many are left. Paid runs and free spins share one
 * counter, and the FreeSpins component tells which of the two it counts. Pressing and releasing
 * the button raises the SlotsSpin flag or starts a run; after a spin CountSpin lowers the counter
 * and sets a delay, at whose end the frame system raises the flag again. PauseSpins breaks off a
 * run but leaves free spins their count.
 */
#include "app/EngineServices.h"
#include "app/Features.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/PlayerData.h"
#include "contexts/Slots.h"
#include "engine/scene/Stage.h"
#include "gameinfo/Profiles.h"
#include "minigames/slots/Reels.h"
#include "minigames/slots/Spins.h"
#include "util/Format.h"

namespace game {

constexpr float AutoSpinDelay = 1, HoldSpinDelay = .7f;

bool IsSpinInProgress(SlotsContext& slots) {
    // The component stays after a spin with the value false, so its presence alone says nothing.
    return slots.hasSlotsSpinInProgress() && slots.slotsSpinInProgress().Value;
}

static bool HasSpinsLeft(SlotsContext& slots) {
    return slots.hasSlotsAutoSpinAmount() && slots.slotsAutoSpinAmount().Amount > 0;
}

bool HasAnyFreeSpins(SlotsContext& slots) { return slots.hasFreeSpins() && HasSpinsLeft(slots); }

bool IsAutoSpins(SlotsContext& slots) { return slots.isSlotsAutoSpin() && HasSpinsLeft(slots); }

void PauseSpins(SlotsContext& slots) {
    slots.isSlotsAutoSpin(false);
    if (slots.hasSlotsAutoSpinDelay()) slots.RemoveSlotsAutoSpinDelay();
    // Free spins are still owed to the player, so their count outlasts the pause and ReleaseSpin
    // can go on from it.
    if (slots.hasSlotsAutoSpinAmount() && !slots.hasFreeSpins()) slots.RemoveSlotsAutoSpinAmount();
}

static void StartSpins(SlotsContext& slots, int amount) {
    // A run that is already going keeps its count instead of starting over.
    if (!slots.isSlotsAutoSpin()) slots.ReplaceSlotsAutoSpinAmount(amount);
    slots.isSlotsAutoSpin(true);
    slots.isSlotsSpin(true);
}

void CountSpin(SlotsContext& slots) {
    if (!slots.hasSlotsAutoSpinAmount()) return;
    const int left = slots.slotsAutoSpinAmount().Amount - 1;
    if (left > 0) {
        slots.ReplaceSlotsAutoSpinAmount(left);
        slots.ReplaceSlotsAutoSpinDelay(AutoSpinDelay);
    } else {
        // This has to come before PauseSpins, which keeps the counter as long as there are free
        // spins. The other way round a count of 1 would be left after the last of them.
        if (slots.hasFreeSpins()) slots.RemoveFreeSpins();
        PauseSpins(slots);
    }
}

/// Where the stake of the free spins is kept until the game is played again.
static std::string Key(Contexts& contexts, const char* format) {
    return Format(format, PlayerProfile(contexts.playerData()).id().Value);
}
constexpr char FreeSpinsBetFormat[] = "{0}_freeSpinsBet", LinesAmountFormat[] = "{0}_linesAmount";

void WinFreeSpins(Contexts& contexts, std::int64_t bet, int lines) {
    SlotsContext& slots = contexts.slots();
    // Read before FreeSpins is replaced, or the rest of a paid run would pass for free spins. With
    // 10 won, 3 free ones left make 13, but 5 paid ones left still make 10.
    const int left = HasAnyFreeSpins(slots) ? slots.slotsAutoSpinAmount().Amount : 0;
    const int won = slots.slotsFreeSpinsConfig().Amount;
    if (won <= 0) return;
    slots.ReplaceFreeSpins(bet, lines);
    slots.ReplaceSlotsAutoSpinAmount(left + won);
    // The player is told of them first.
    slots.ReplaceSlotsAutoSpinDelay(2 * AutoSpinDelay);
    // If the player has left the machine, the spins wait until he starts them himself.
    slots.isSlotsAutoSpin(slots.isSlotsMiniGameActive());
    IPlayerPrefsService& preferences = *contexts.dI().playerPrefs();
    // OweFreeSpins is told only the amount, so the stake has to be kept here. The bet has 64 bits
    // and is stored as text.
    preferences.SetString(Key(contexts, FreeSpinsBetFormat), std::to_string(bet));
    preferences.SetInt(Key(contexts, LinesAmountFormat), lines);
}

void OweFreeSpins(Contexts& contexts, int amount) {
    SlotsContext& slots = contexts.slots();
    if (amount <= 0) {
        // Without free spins there is nothing to end, and a paid run goes on undisturbed.
        if (!slots.hasFreeSpins()) return;
        slots.RemoveFreeSpins();
        return PauseSpins(slots);
    }
    const IPlayerPrefsService& preferences = *contexts.dI().playerPrefs();
    // A stake that is already in the context takes precedence over the stored one. Text that isn't
    // a number gives a bet of 0, which CalculateBets raises to at least 1.
    if (!slots.hasFreeSpins())
        slots.ReplaceFreeSpins(std::atoll(preferences.GetString(Key(contexts, FreeSpinsBetFormat)).c_str()),
                               preferences.GetInt(Key(contexts, LinesAmountFormat), slots.linesAmountConfig().Value));
    slots.ReplaceSlotsAutoSpinAmount(amount);
}

void PressSpin(SlotsContext& slots) {
    // Settled at the press, so a spin that ends before the release doesn't turn a wish to stop
    // into a new spin.
    slots.isSlotsCanStopSpin(IsSpinInProgress(slots));
    slots.ReplaceSlotsButtonDownCounter(0);
}

/// Before the answer nothing can be stopped, and free spins go on.
static void StopSpin(SlotsContext& slots) {
    // A paid run ends here even before the answer, free spins are paused only after it.
    if (!slots.isSpinSlotsRequestInProgress() || !slots.hasFreeSpins()) PauseSpins(slots);
    StopReels(slots);
}

void ReleaseSpin(SlotsContext& slots) {
    // Whoever has held it long enough has had his answer.
    if (!slots.hasSlotsButtonDownCounter()) return;
    const bool isHeld = slots.slotsButtonDownCounter().Time >= HoldSpinDelay;
    // Without the counter a later release does nothing, so a long hold isn't answered twice.
    slots.RemoveSlotsButtonDownCounter();
    if (slots.isSlotsCanStopSpin())
        StopSpin(slots);
    else if (HasAnyFreeSpins(slots))
        StartSpins(slots, slots.slotsAutoSpinAmount().Amount);
    else if (isHeld && slots.hasSlotsAutoSpinConfig())
        StartSpins(slots, slots.slotsAutoSpinConfig().Amount);
    else
        slots.isSlotsSpin(true);
}

/// Runs of spins: paid ones while the player likes, and those that the machine gives.
void SlotsAutoSpinFeature(ecs::Feature& spins, Contexts& contexts) {
    SlotsContext& slots = contexts.slots();
    const auto frameTime = [] { return engine::Stage::current().clock().deltaTime(); };

    spins.EachFrame("SlotsAutoSpinDelayTickSystem", [&slots, frameTime] {
        // The delay runs only in a run, so free spins won by a player who has left don't start by
        // themselves.
        if (!slots.isSlotsAutoSpin() || !slots.hasSlotsAutoSpinDelay()) return;
        const float left = slots.slotsAutoSpinDelay().Delay - frameTime();
        slots.ReplaceSlotsAutoSpinDelay(left);
        if (left > 0) return;
        slots.RemoveSlotsAutoSpinDelay();
        slots.isSlotsSpin(true);
    });
    spins.EachFrame("SlotsButtonDownTickTimerSystem", [&slots, frameTime] {
        if (!slots.hasSlotsButtonDownCounter()) return;
        const float time = slots.slotsButtonDownCounter().Time + frameTime();
        slots.ReplaceSlotsButtonDownCounter(time);
        // The run starts after .7 seconds though the button is still down.
        if (time >= HoldSpinDelay) ReleaseSpin(slots);
    });
}

}  // namespace game
