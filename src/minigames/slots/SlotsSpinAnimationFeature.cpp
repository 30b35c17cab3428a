/*
 * Turns three reels of four symbols each, the first of them above the window. StartReels sets them
 * going, and they run on with random symbols until LandReels hands over the result; from then on
 * each counts its cells, slows down, takes in its own three and halts. StopReels shortens that
 * count, and HaltReels breaks off at once. The state lives in components of the reel entities,
 * which SlotsAnimateSpinningSystem moves on every frame.
 */
#include <algorithm>
#include <random>

#include "app/Features.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/DeviceInfo.h"
#include "contexts/Slots.h"
#include "engine/audio/AudioSource.h"
#include "engine/scene/Stage.h"
#include "minigames/slots/Reels.h"
#include "minigames/slots/Spins.h"
#include "resources/ISoundManager.h"
#include "resources/SoundsEnum.h"

namespace game {

constexpr int ReelsAmount = 3, ReelIconsAmount = 4, IconsAmount = 8;
/// In cells a second.
constexpr float Speeds[] = {10, 6, 4.5f, 2};
/// Once its symbols are known, a reel counts how often one leaves the window: then it slows down, takes its own, stops.
constexpr int SlowerAt[] = {15, 17, 19}, FinalSymbolsLimit = 17, SpinLimit = 20;
constexpr float ReelWheelStartDelay = .25f, SoundDelay = .1f;
constexpr int SlowestRateWithSound = 10;

static int AnySymbol() {
    static std::mt19937 random{std::random_device()()};
    return std::uniform_int_distribution(1, IconsAmount)(random);
}

static auto SpinningReels(SlotsContext& slots) { return slots.GetGroup(SlotsMatcher::SlotsReelSpinning()).entities(); }

bool AreReelsStill(SlotsContext& slots) { return slots.GetGroup(SlotsMatcher::SlotsReelSpinning()).count() == 0; }

static void Silence(Contexts& contexts, SlotsEntity& reel) {
    if (!reel.hasSlotsReelSound()) return;
    contexts.dI().soundManager()->ReleaseAudioSource(reel.slotsReelSound().Audio.get(), true);
    reel.RemoveSlotsReelSound();
}

void SilenceReels(Contexts& contexts) {
    for (SlotsEntity& reel : SpinningReels(contexts.slots())) Silence(contexts, reel);
}

static void Halt(Contexts& contexts, SlotsEntity& reel) {
    Silence(contexts, reel);
    reel.ReplaceSlotsReel(reel.slotsReel().Id, reel.slotsReel().Symbols, 0);
    // Left in place, they would make the next spin count from its first cell instead of waiting
    // for LandReels.
    if (reel.hasSlotsReelFinalSymbols()) reel.RemoveSlotsReelFinalSymbols();
    reel.RemoveSlotsReelSpinning();
}

void HaltReels(Contexts& contexts) {
    for (SlotsEntity& reel : SpinningReels(contexts.slots())) Halt(contexts, reel);
}

void LandReels(SlotsContext& slots, const std::vector<int>& matrix) {
    for (SlotsEntity& reel : SpinningReels(slots)) {
        const int column = reel.slotsReel().Id;
        // The matrix holds nine symbols row by row, so reel 1 takes numbers 1, 4 and 7, from top
        // to bottom.
        reel.ReplaceSlotsReelFinalSymbols({matrix[column], matrix[column + 3], matrix[column + 6]});
    }
}

void StopReels(SlotsContext& slots) {
    for (SlotsEntity& reel : SpinningReels(slots)) {
        if (!reel.hasSlotsReelFinalSymbols()) continue;
        const auto [delay, speed, count] = reel.slotsReelSpinning();
        // Past 20 no slowing step is left: a reel that has taken none of its symbols yet takes
        // them at 21, 22 and 23 and halts at 24, all at the speed it has now.
        reel.ReplaceSlotsReelSpinning(delay, speed, std::max(count, SpinLimit));
    }
}

void StartReels(Contexts& contexts) {
    for (SlotsEntity& reel : contexts.slots().GetGroup(SlotsMatcher::SlotsReel()).entities()) {
        const auto place = static_cast<float>(reel.slotsReel().Id);
        reel.ReplaceSlotsReelSpinning(place * ReelWheelStartDelay, 0, 0);
        reel.ReplaceSlotsReelSound(contexts.dI().soundManager()->Play(SoundsEnum::RollSoundId, SoundGroup::SoundEffect,
                                                                      true, false, place * SoundDelay));
    }
}

/// The lowest symbol has left the window, and the next one waits above it. False: that was the last.
static bool Wrap(SlotsEntity& reel, std::vector<int>& symbols, SlotsReelSpinningComponent& spinning) {
    std::ranges::rotate(symbols, symbols.end() - 1);
    symbols.front() = AnySymbol();
    if (!reel.hasSlotsReelFinalSymbols()) return true;
    ++spinning.SpinCounter;
    std::vector<int> own = reel.slotsReelFinalSymbols().FinalSymbols;
    if (own.empty() && spinning.SpinCounter >= SpinLimit) return false;
    if (!own.empty() && spinning.SpinCounter >= FinalSymbolsLimit) {
        // The lowest comes first, since it has the longest way down: for 1, 2, 3 the counts 17, 18
        // and 19 bring in 3, 2 and 1, and at 20 a random symbol pushes all three into the window.
        symbols.front() = own.back();
        own.pop_back();
        reel.ReplaceSlotsReelFinalSymbols(own);
    }
    // In a full run 15 cells pass at 10 a second, two at 6, two at 4.5 and the last at 2, about
    // 2.8 seconds in all.
    if (std::ranges::count(SlowerAt, spinning.SpinCounter)) ++spinning.CurrentSpeed;
    return true;
}

static void Turn(Contexts& contexts, SlotsEntity& reel, float seconds) {
    SlotsReelSpinningComponent spinning = reel.slotsReelSpinning();
    SlotsReelComponent turned = reel.slotsReel();
    const float waited = std::min(spinning.Delay, seconds);
    spinning.Delay -= waited;
    // What is left of a frame after the delay already turns the reel: with .05 seconds to wait in
    // a frame of .1, it moves half a cell at speed 10.
    turned.Turn += (seconds - waited) * Speeds[spinning.CurrentSpeed];
    bool goesOn = true;
    for (; goesOn && turned.Turn >= 1; --turned.Turn) goesOn = Wrap(reel, turned.Symbols, spinning);
    reel.Put(turned);
    reel.Put(spinning);
    if (spinning.SpinCounter >= FinalSymbolsLimit) Silence(contexts, reel);
    // Only after both Puts, or they would bring back the spinning component and the leftover turn
    // that Halt takes away.
    if (!goesOn) Halt(contexts, reel);
}

void SlotsSpinAnimationFeature(ecs::Feature& reels, Contexts& contexts) {
    SlotsContext& slots = contexts.slots();

    reels.AtStart("SlotsInitializeSystem", [&] {
        for (int id = 0; id < ReelsAmount; ++id) {
            std::vector<int> symbols(ReelIconsAmount);
            std::ranges::generate(symbols, AnySymbol);
            slots.CreateEntity().AddSlotsReel(id, std::move(symbols), 0);
        }
    });
    reels.EachFrame("SlotsAnimateSpinningSystem", [&] {
        const float seconds = engine::Stage::current().clock().deltaTime();
        for (SlotsEntity& reel : SpinningReels(slots)) Turn(contexts, reel, seconds);
    });
    reels.On("SlotsStopSpinningSoundSystem", contexts.deviceInfo(), {DeviceInfoMatcher::CurrentFrameRate()}, [&] {
        // A silenced reel keeps turning and stays mute until StartReels gives it a new sound.
        if (contexts.deviceInfo().currentFrameRate().Value < SlowestRateWithSound) SilenceReels(contexts);
    });
}

}  // namespace game
