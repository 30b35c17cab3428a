/*
 * Explains the first spin wheel prizes to a new player, at most one popup for each prize. The step
 * on an FTUE entity says which word is next; it begins with the wheel hint, is kept in the player
 * preferences between sessions and goes away after the last word. Each frame Follow compares it
 * with the wheel: it opens the word that is due, skips one that has nothing to say and closes the
 * others. A tap in the popup or the collecting of the prize moves the step on through GoOn.
 */
#include <algorithm>
#include <iterator>
#include <optional>

#include "app/EngineServices.h"
#include "app/Features.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/Ftue.h"
#include "contexts/Popup.h"
#include "engine/scene/Stage.h"
#include "gameinfo/FeatureSwitches.h"
#include "popups/EconomyPopup.h"
#include "popups/FtuePopup.h"
#include "popups/PopupRequests.h"
#include "ui/input/HandleViewInputSystem.h"
#include "views/FtueShowXpPopupView.h"
#include "views/FtueStwShowCollectPopupView.h"
#include "views/FtueStwShowDaysInARowPopupView.h"
#include "views/FtueStwShowInviteFriendsPopupView.h"

namespace game {

using Step = FtueSpinWheelWidgetStep;

static bool HasDays(Contexts&, const SpinWheelSpinResultComponent& prize) { return prize.DaysInARow > 0; }

// With the earn-coins switch on, 0 friends are enough; with it off, the prize must count at least
// one.
static bool HasFriends(Contexts& contexts, const SpinWheelSpinResultComponent& prize) {
    return IsEarnCoinsFeatureOn(contexts.gameInfo()) || prize.TotalFriends > 0;
}

/// What there is to say about the first prizes, one at each, as far as it is on the sheet.
static constexpr struct {
    Step When;
    PopupAlias Popup;
    int View;
    bool (*IsThere)(Contexts& contexts, const SpinWheelSpinResultComponent& prize);
} words[] = {
    {Step::DaysInARow, FtuePopup::FtueSpinWheelDaysInARow, ViewsLookup::FtueStwShowDaysInARowPopupViewName, HasDays},
    {Step::InviteFriendsBonus, FtuePopup::FtueSpinWheelInviteFriends,
     ViewsLookup::FtueStwShowInviteFriendsPopupViewName, HasFriends},
    {Step::CollectYourBonus, FtuePopup::FtueSpinWheelCollectBonus, ViewsLookup::FtueStwShowCollectPopupViewName,
     [](Contexts&, const SpinWheelSpinResultComponent&) { return true; }},
};

static FtueEntity* ItemWithStep(FtueContext& ftue) {
    const auto items = ftue.GetGroup(FtueMatcher::SpinWheelWidgetStep()).entities();
    return items.size() > 0 ? &items[0] : nullptr;
}

// The next step is the next number of the enum, so its values must follow the order of the words.
// Removing the last step also makes RememberSpinWheelWidgetStepSystem delete the saved one.
static void GoOn(FtueEntity& item) {
    const Step step = item.spinWheelWidgetStep().Step;
    if (step == Step::CollectYourBonus)
        item.RemoveSpinWheelWidgetStep();
    else
        item.ReplaceSpinWheelWidgetStep(static_cast<Step>(static_cast<int>(step) + 1));
}

/// Null until the wheel has stopped and made room for it.
static PopupEntity* WheelWithPrize(PopupContext& popups) {
    PopupEntity* wheel = GetPopupShowingEntity(popups, EconomyPopup::SpinWheel);
    return wheel && wheel->popupRequest().Show && wheel->hasSpinWheelSpinResult() && !wheel->isSpinWheelSpinInProgress()
               ? wheel
               : nullptr;
}

/// Of the prize that the player looks at.
struct Told {
    float Waited = 0;
    // Empty until a popup has opened for this prize; from then on it bars the other words, even
    // when the step has moved on.
    std::optional<Step> Word{};
};

static void Follow(Contexts& contexts, Told& told) {
    constexpr float patience = .7f;
    FtueEntity* item = ItemWithStep(contexts.ftue());
    const PopupEntity* wheel = WheelWithPrize(contexts.popup());
    const bool isTaken = wheel && wheel->isSpinWheelCollectInProgress();
    // Forgetting here starts the wait anew for the next prize. With frames of .25 seconds, Waited
    // is .25 without a wheel, .5 in the first frame with one and .75 in the second, when the word
    // may open.
    if (!wheel) told = {};
    told.Waited += engine::Stage::current().clock().deltaTime();
    // Whoever takes the prize has understood.
    if (item && told.Word == item->spinWheelWidgetStep().Step && isTaken) GoOn(*item);
    for (const auto& word : words) {
        // The step is read again for each row: GoOn may have removed it just above, and a skipped
        // word can hand over to the next row in the same frame.
        const bool isNext = item && item->hasSpinWheelWidgetStep() && item->spinWheelWidgetStep().Step == word.When &&
                            (!told.Word || told.Word == word.When);
        if (!isNext || !wheel || isTaken || told.Waited < patience)
            ClosePopup(contexts.popup(), word.Popup);
        else if (!word.IsThere(contexts, wheel->spinWheelSpinResult()))
            GoOn(*item);
        else if (OpenPopup(contexts.popup(), word.Popup))
            told.Word = word.When;
    }
}

/// When the hint has led to the wheel, the prizes are explained, too, whenever they come: mostly each on another day.
void SpinWheelWordsFeature(ecs::Feature& feature, Contexts& contexts) {
    static constexpr char nextWord[] = "SpinWheelWidgetStep";
    const auto preferences = [&]() -> IPlayerPrefsService& { return *contexts.dI().playerPrefs(); };
    feature.On("FtueOnSpinWheelWidgetHighlightStepCompleteSystem", contexts.ftue(), {FtueMatcher::FtueItem()},
               [=](FtueEntity& item) {
                   if (item.ftueItem().ActionType != FtueActionType::SpinWheelWidget) return;
                   // A hint that is due sets a step without a word, so nothing is explained yet.
                   // Once it is done, the words begin; if the item has no step, the one saved in
                   // an earlier session is taken up.
                   if (item.ftueItem().NeedToShow)
                       item.ReplaceSpinWheelWidgetStep(Step::SpinWheelWidgetButton);
                   else if (item.hasSpinWheelWidgetStep())
                       item.ReplaceSpinWheelWidgetStep(Step::DaysInARow);
                   else if (preferences().HasKey(nextWord))
                       item.ReplaceSpinWheelWidgetStep(static_cast<Step>(preferences().GetInt(nextWord)));
               });
    feature.On("RememberSpinWheelWidgetStepSystem", contexts.ftue(),
               {AddedOrRemoved(FtueMatcher::SpinWheelWidgetStep())}, [=, &contexts] {
                   if (const FtueEntity* item = ItemWithStep(contexts.ftue()))
                       preferences().SetInt(nextWord, static_cast<int>(item->spinWheelWidgetStep().Step));
                   else
                       preferences().DeleteKey(nextWord);
               });
    auto& told = feature.Keep<Told>();
    feature.EachFrame("FtueRiseHighlightDaysInARowPopupSystem", [&] { Follow(contexts, told); });
}

static void GoOnWithTap(Contexts& contexts, HandleViewInputSystem& on) {
    using namespace ViewsLookup::FtueShowXpPopupView;
    // Both buttons mean the same. The three popups must share these two element numbers with
    // FtueShowXpPopupView.
    for (const int element : {CloseButton, PopupButton})
        on.OnClick(element, [&] {
            if (FtueEntity* item = ItemWithStep(contexts.ftue())) GoOn(*item);
        });
}

static const ViewInput inputs[] = {
    {words[0].View, GoOnWithTap}, {words[1].View, GoOnWithTap}, {words[2].View, GoOnWithTap}};

}  // namespace game
