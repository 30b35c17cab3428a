/*
 * Answers taps on gifts and remembers which of them have been looked into. LookIntoGift opens
 * either the popup for collecting or the tooltip, for which it leaves the anchor and the selected
 * step; Discover then marks the step and saves the marks. GiftsFeature closes the tooltip at the
 * next press or scroll, and restores the marks when the challenge's configuration changes.
 */
#include "app/EngineServices.h"
#include "app/Features.h"
#include "backend/records/Json.h"
#include "challenge/ChallengeState.h"
#include "challenge/DiscoveredGiftData.h"
#include "challenge/path/Gifts.h"
#include "contexts/Challenge.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/Input.h"
#include "contexts/Popup.h"
#include "contexts/private/AnchorViewParams.h"
#include "engine/ui/EventReceiver.h"
#include "popups/ChallengePopup.h"
#include "popups/PopupRequests.h"
#include "util/Logger.h"
#include "util/PlayerPrefsEnum.h"

namespace game {

static void Discover(Contexts& contexts, ChallengeEntity& benchmark) {
    if (benchmark.isGiftDiscovered()) return;
    // Marked before the group is read below, so that this step is in the saved list too. The list
    // is written whole each time: with 3 known and 5 tapped it holds both.
    benchmark.isGiftDiscovered(true);
    ChallengeContext& challenge = contexts.challenge();
    DiscoveredGiftData data{static_cast<int>(challenge.challengeConfig().Id), {}};
    for (const ChallengeEntity& entity : challenge.GetGroup(ChallengeMatcher::GiftDiscovered()).entities())
        data.DiscoveredBenchmarkIds.push_back(entity.benchmark().Id);
    IPlayerPrefsService& preferences = *contexts.dI().playerPrefs();
    preferences.SetString(PlayerPrefsEnum::ChallengeDiscoveredGiftsData, WriteJson(data));
    preferences.Save();
}

void LookIntoGift(Contexts& contexts, const InputEventComponent& tap, engine::Vector2 bias) {
    ChallengeEntity* benchmark = FindBenchmark(contexts.challenge(), tap.ViewId);
    if (benchmark && IsOneOf(benchmark->benchmark(), {BenchmarkStatus::PendingPrizeClaim})) {
        OpenPopup(contexts.popup(), ChallengePopup::ChallengeCollect);
        return;
    }
    // The cast gives null for a tap without pointer data. The touched object is needed for the
    // rectangle beside which the label stands.
    const auto* pointer = dynamic_cast<const engine::PointerInputData*>(tap.Data.get());
    if (!benchmark || !pointer || !pointer->touched) return;
    PopupEntity* popup = OpenPopup(contexts.popup(), ChallengePopup::ChallengeTooltip);
    // Without a popup nothing is selected, and the gift stays undiscovered.
    if (!popup) return;
    const engine::Rectangle gift = pointer->touched->transform().worldRectangle();
    popup->Put(AnchorViewParamsComponent{gift.width, bias, gift.center()});
    // The closing system acts on this selection, so without it the tooltip would stay open at the
    // next press.
    contexts.challenge().ReplaceSelectedBenchmark(benchmark->benchmark().Id);
    Discover(contexts, *benchmark);
}

/// Those of another challenge are forgotten.
static void LoadDiscovered(Contexts& contexts) try {
    IPlayerPrefsService& preferences = *contexts.dI().playerPrefs();
    const std::string text = preferences.GetString(PlayerPrefsEnum::ChallengeDiscoveredGiftsData);
    if (text.empty()) return;
    const auto data = ReadJson<DiscoveredGiftData>(text);
    if (data.ChallengeId != static_cast<int>(contexts.challenge().challengeConfig().Id))
        return preferences.DeleteKey(PlayerPrefsEnum::ChallengeDiscoveredGiftsData);
    // Marks just the steps that exist by now; ids without a step are passed over.
    for (const int id : data.DiscoveredBenchmarkIds)
        if (ChallengeEntity* benchmark = FindBenchmark(contexts.challenge(), id)) benchmark->isGiftDiscovered(true);
} catch (const std::exception& failure) {
    Log().Warning("What is known of the challenge's gifts can't be read: {0}", failure.what());
}

/// The player may look into the gifts on the road before they are won.
void GiftsFeature(ecs::Feature& gifts, Contexts& contexts) {
    ChallengeContext& challenge = contexts.challenge();

    gifts.On("ChallengeCloseBenchmarkTooltipSystem", contexts.input(),
             {InputMatcher::MouseDown(), InputMatcher::MouseScroll()}, [&] {
                 // Presses and scrolls are frequent, and without a selected step there is no
                 // tooltip to close.
                 if (!challenge.hasSelectedBenchmark()) return;
                 ClosePopup(contexts.popup(), ChallengePopup::ChallengeTooltip);
                 challenge.RemoveSelectedBenchmark();
             });
    gifts.On("LoadDiscoveredGiftSystem", challenge, {ChallengeMatcher::ChallengeConfig()},
             [&] { LoadDiscovered(contexts); });
}

}  // namespace game
