/*
 * Shows the turn's buttons when the state allows them and turns presses into requests. The views
 * only watch the gameplay and timer groups and switch their objects on or off. Presses go the
 * other way: roll, undo and auto-roll through the ViewInput objects at the end, done through the
 * Complete action of its view. Undo and done meet at the TurnAutoComplete timer, which undo
 * cancels and done completes early.
 */
#include "app/DataGroup.h"
#include "app/Timers.h"
#include "contexts/Ftue.h"
#include "contexts/Gameplay.h"
#include "contexts/Timers.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "ftue/FtueItems.h"
#include "match/MatchTimes.h"
#include "match/Turns.h"
#include "ui/input/HandleViewInputSystem.h"
#include "ui/input/InputBlocking.h"
#include "views/AutoRollToggleView.h"
#include "views/RollButtonView.h"
#include "views/UndoButtonView.h"

/// What the player presses in a turn: roll, take back, done.
namespace game {
namespace {

constexpr int AutoRollTimes = 10;

class RollButtonView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

    DataGroup<GameplayEntity, ShowRollButtonComponent> ShowRollButtonData{*this, &RollButtonView::Update,
                                                                          AddedOrRemoved};

private:
    // The button follows the mere presence of the component, so the group has to report removals
    // as well.
    void Update() { _rollButton->SetActive(bool{ShowRollButtonData}); }

    engine::Ref<engine::SceneObject> _rollButton;
};

const engine::ComponentClass RollButtonView::type = engine::Describe<RollButtonView>(
    "RollButtonView", {{"button", &RollButtonView::_rollButton}}, {}, &ReactiveViewBase::type);

/// There while the player has moved something in this turn.
class UndoButtonView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

    // Each group here can change the answer of Update. Removed passes count too: when the last
    // pass of the move is taken back, the button must go.
    DataGroup<GameplayEntity, PassComponent> Passes{*this, &UndoButtonView::Update, AddedOrRemoved};
    DataGroup<GameplayEntity, TurnCompleteComponent> TurnComplete{*this, &UndoButtonView::Update, AddedOrRemoved};
    DataGroup<GameplayEntity, MoveOrderComponent> MoveOrder{*this, &UndoButtonView::Update};
    DataGroup<GameplayEntity, AutoPlayingComponent> AutoPlaying{*this, &UndoButtonView::Update, AddedOrRemoved};
    DataGroup<GameplayEntity, MatchComponent> Match{*this, &UndoButtonView::Update};

private:
    void Update() {
        GameplayContext& gameplay = C().gameplay();
        // All conditions must hold together. An automatic or guided turn hides the button even if
        // the player has passes to take back.
        _undoButton->SetActive(MatchIs(gameplay, MatchStatus::Started) &&
                               IsMoveBy(gameplay, GameplayPlayerType::Player) && !gameplay.isAutoPlaying() &&
                               !IsGuided(C().ftue()) && !GetPassesOfCurrentMove(gameplay).empty());
    }

    engine::Ref<engine::SceneObject> _undoButton;
};

const engine::ComponentClass UndoButtonView::type = engine::Describe<UndoButtonView>(
    "UndoButtonView", {{"button", &UndoButtonView::_undoButton}}, {}, &ReactiveViewBase::type);

/// Ends the turn at once; its bar says how long the turn still waits.
class DoneButtonView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

    // Bound by name as an action and not through a ViewInput, so it checks the input block itself.
    // It completes the timer instead of ending the turn directly, and only while the last step
    // waits to be accepted; at other times a press has no effect.
    void Complete() {
        if (IsInputBlocked(C().input())) return;
        const GameplayEntity* step = GetLastActionEntity(C().gameplay());
        if (step && step->isWaitForStepAccepted()) CompleteTimer(C().timers(), TimerName::TurnAutoComplete);
    }

    DataGroup<GameplayEntity, WaitForStepAccepted> Waiting{*this, &DoneButtonView::Update, AddedOrRemoved};
    DataGroup<TimersEntity, TimeLeft> Left{
        *this, &DoneButtonView::ShowTimeLeft, ecs::GroupEvent::Added, [](const TimersEntity& timer) {
            // Other timers report their time as well, so only the one that completes the turn may
            // move the bar. The type is tested for presence before it is read.
            return timer.hasTimerType() && timer.timerType().Value == TimerName::TurnAutoComplete;
        }};

private:
    void Update() {
        _doneButton->SetActive(Waiting && !C().gameplay().isAutoPlaying() && !IsGuided(C().ftue()));
        // Starts the bar full again, so a new wait doesn't begin with the rest of the last one.
        _outline->fillAmount = 1;
    }

    void ShowTimeLeft() {
        // The share of the delay that is left: with a delay of 8 seconds and 2 left, the bar is
        // filled to 0.25. The delay must not be zero.
        _outline->fillAmount =
            static_cast<float>(Left->Value.totalSeconds() / MatchTimes::DoneButtonAutoCompleteDelay.totalSeconds());
    }

    engine::Ref<engine::SceneObject> _doneButton;
    engine::Ref<engine::Image> _outline;
};

const engine::ComponentClass DoneButtonView::type = engine::Describe<DoneButtonView>(
    "DoneButtonView", {{"button", &DoneButtonView::_doneButton}, {"outline", &DoneButtonView::_outline}},
    {{"Complete", &DoneButtonView::Complete}}, &ReactiveViewBase::type);

/// Rolls by itself for the next ten turns.
class AutoRollToggleView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

    DataGroup<GameplayEntity, AutoRollSettingsComponent> AutoRollSettings{*this, &AutoRollToggleView::Update,
                                                                          AddedOrRemoved};

private:
    void Update() {
        // No settings count as zero, which hides the badge. With 7 rolls left the badge shows 7.
        const int count = AutoRollSettings ? AutoRollSettings->Count : 0;
        _badge->SetActive(count > 0);
        _rollsCountLabel->text(std::to_string(count));
    }

    engine::Ref<engine::SceneObject> _badge;
    engine::Ref<engine::Text> _rollsCountLabel;
};

const engine::ComponentClass AutoRollToggleView::type = engine::Describe<AutoRollToggleView>(
    "AutoRollToggleView", {{"badge", &AutoRollToggleView::_badge}, {"count", &AutoRollToggleView::_rollsCountLabel}},
    {}, &ReactiveViewBase::type);

const ViewInput rollInput(ViewsLookup::RollButtonViewName, [](Contexts& contexts, HandleViewInputSystem& on) {
    on.OnClick(ViewsLookup::RollButtonView::RollButton, [&gameplay = contexts.gameplay()] {
        // Set before the roll is requested, so whatever answers the request already finds
        // CanDouble at false.
        gameplay.ReplaceCanDouble(false, false);
        gameplay.isMakeDiceRoll(true);
    });
});

const ViewInput undoInput(ViewsLookup::UndoButtonViewName, [](Contexts& contexts, HandleViewInputSystem& on) {
    on.OnClick(ViewsLookup::UndoButtonView::UndoButton, [&] {
        contexts.gameplay().isMakeUndoMove(true);
        // Without this the timer could still run out and complete the turn although the player has
        // just taken a move back.
        CancelTimer(contexts.timers(), TimerName::TurnAutoComplete);
    });
});

const ViewInput autoRollInput(ViewsLookup::AutoRollToggleViewName, [](Contexts& contexts, HandleViewInputSystem& on) {
    on.OnClick(ViewsLookup::AutoRollToggleView::OnOffToggle, [&gameplay = contexts.gameplay()] {
        // The count decides, not the status: settings with a count of 0 are treated as off. A
        // press with 4 rolls left sets 0, and the next press starts again at AutoRollTimes.
        if (gameplay.hasAutoRollSettings() && gameplay.autoRollSettings().Count > 0)
            gameplay.ReplaceAutoRollSettings(0, AutoRollStatus::Off);
        else
            gameplay.ReplaceAutoRollSettings(AutoRollTimes, AutoRollStatus::On);
    });
});

}  // namespace
}  // namespace game
