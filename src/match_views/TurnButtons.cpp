#include "match_views/TurnButtons.h"

#include "app/Timers.h"
#include "app/ViewsLookup.h"
#include "contexts/Ftue.h"
#include "contexts/Timers.h"
#include "engine/animation/Tween.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "ftue/FtueItems.h"
#include "match/MatchTimes.h"
#include "match/Turns.h"
#include "ui/input/HandleViewInputSystem.h"
#include "ui/input/InputBlocking.h"

namespace game {

static constexpr int AutoRollTimes = 10;

const engine::ComponentClass RollButtonView::type = engine::Describe<RollButtonView>(
    "RollButtonView", {{"button", &RollButtonView::_rollButton}}, {}, &ReactiveViewBase::type);

void RollButtonView::Update() { _rollButton->SetActive(bool{ShowRollButtonData}); }

static const ViewInput rollInput(ViewsLookup::RollButtonViewName, [](Contexts& contexts, HandleViewInputSystem& on) {
    on.OnClick(ViewsLookup::RollButtonView::RollButton, [&gameplay = contexts.gameplay()] {
        gameplay.ReplaceCanDouble(false, false);
        gameplay.isMakeDiceRoll(true);
    });
});

const engine::ComponentClass UndoButtonView::type = engine::Describe<UndoButtonView>(
    "UndoButtonView", {{"button", &UndoButtonView::_undoButton}}, {}, &ReactiveViewBase::type);

void UndoButtonView::Update() {
    GameplayContext& gameplay = C().gameplay();
    _undoButton->SetActive(IsMoveBy(gameplay, GameplayPlayerType::Player) && !gameplay.isAutoPlaying() &&
                           !IsGuided(C().ftue()) && !GetPassesOfCurrentMove(gameplay).empty());
}

static const ViewInput undoInput(ViewsLookup::UndoButtonViewName, [](Contexts& contexts, HandleViewInputSystem& on) {
    on.OnClick(ViewsLookup::UndoButtonView::UndoButton, [&] {
        contexts.gameplay().isMakeUndoMove(true);
        CancelTimer(contexts.timers(), TimerName::TurnAutoComplete);
    });
});

const engine::ComponentClass DoneButtonView::type = engine::Describe<DoneButtonView>(
    "DoneButtonView", {{"button", &DoneButtonView::_doneButton}, {"outline", &DoneButtonView::_outline}},
    {{"Complete", &DoneButtonView::Complete}}, &ReactiveViewBase::type);

void DoneButtonView::Update() {
    const bool isShown = Waiting && !C().gameplay().isAutoPlaying() && !IsGuided(C().ftue());
    _doneButton->SetActive(isShown);
    engine::CancelTween(_tween);
    const auto waitingTime = static_cast<float>(MatchTimes::DoneButtonAutoCompleteDelay.totalSeconds());
    if (isShown)
        _tween =
            engine::StartTween(object(), {{waitingTime, [this](float share) { _outline->fillAmount = 1 - share; }}});
}

void DoneButtonView::Complete() {
    if (IsInputBlocked(C().input())) return;
    const GameplayEntity* step = GetLastActionEntity(C().gameplay());
    if (step && step->isWaitForStepAccepted()) CompleteTimer(C().timers(), TimerName::TurnAutoComplete);
}

const engine::ComponentClass AutoRollToggleView::type = engine::Describe<AutoRollToggleView>(
    "AutoRollToggleView", {{"badge", &AutoRollToggleView::_badge}, {"count", &AutoRollToggleView::_rollsCountLabel}},
    {}, &ReactiveViewBase::type);

void AutoRollToggleView::Update() {
    const int count = AutoRollSettings ? AutoRollSettings->Count : 0;
    _badge->SetActive(count > 0);
    _rollsCountLabel->text(std::to_string(count));
}

static const ViewInput autoRollInput(ViewsLookup::AutoRollToggleViewName, [](Contexts& contexts,
                                                                             HandleViewInputSystem& on) {
    on.OnClick(ViewsLookup::AutoRollToggleView::OnOffToggle, [&gameplay = contexts.gameplay()] {
        if (gameplay.hasAutoRollSettings() && gameplay.autoRollSettings().Count > 0)
            gameplay.ReplaceAutoRollSettings(0, AutoRollStatus::Off);
        else
            gameplay.ReplaceAutoRollSettings(AutoRollTimes, AutoRollStatus::On);
    });
});

}  // namespace game
