#include "match_views/GameplayScreenForegroundView.h"

#include "app/ViewsLookup.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Text.h"
#include "match/Doubling.h"
#include "match/Turns.h"
#include "ui/input/HandleViewInputSystem.h"
#include "util/Format.h"

namespace game {

const engine::ComponentClass GameplayScreenForegroundView::type = engine::Describe<GameplayScreenForegroundView>(
    "GameplayScreenForegroundView",
    {{"button", &GameplayScreenForegroundView::_doubleButton},
     {"multiplier", &GameplayScreenForegroundView::_multiplier},
     {"prompt", &GameplayScreenForegroundView::_doublePrompt}},
    {{"CloseDoublePrompt", &GameplayScreenForegroundView::CloseDoublePrompt}}, &ReactiveViewBase::type);

void GameplayScreenForegroundView::Update() {
    GameplayContext& gameplay = C().gameplay();
    const GameplayEntity* dice = GetCurrentDice(gameplay);
    const bool isReady = dice && dice->diceDrop().State == DiceDropState::ReadyToDrop && !gameplay.isMakeDiceRoll();
    const bool isAutoRolling = AutoRollSettings && AutoRollSettings->Count > 0;
    const bool isOpen = isReady && !isAutoRolling && MatchIs(gameplay, MatchStatus::Started) && CanDouble;
    _doubleButton->SetActive(isOpen && CanDouble->IsAllow);
    _doublePrompt->SetActive(isOpen && CanDouble->IsPrompt);
    const int step = gameplay.hasDoubleInfo() ? gameplay.doubleInfo().Step : 0;
    _multiplier->text(Format("Double × {0}", 2 << step));
}

void GameplayScreenForegroundView::CloseDoublePrompt() {
    C().gameplay().ReplaceCanDouble(C().gameplay().canDouble().IsAllow, false);
}

static const ViewInput input(ViewsLookup::GameplayScreenForegroundViewName, [](Contexts& contexts,
                                                                               HandleViewInputSystem& on) {
    on.OnClick(ViewsLookup::GameplayScreenForegroundView::DoubleButton, [&] { OfferDouble(contexts); });
});

}  // namespace game
