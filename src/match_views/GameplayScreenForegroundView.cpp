#include "match_views/GameplayScreenForegroundView.h"

#include "app/ViewsLookup.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Text.h"
#include "match/Doubling.h"
#include "match/Turns.h"
#include "util/Format.h"

namespace game {

const engine::ComponentClass GameplayScreenForegroundView::type =
    engine::Describe<GameplayScreenForegroundView>("GameplayScreenForegroundView",
                                                   {{"button", &GameplayScreenForegroundView::_doubleButton},
                                                    {"multiplier", &GameplayScreenForegroundView::_multiplier}},
                                                   {}, &ReactiveViewBase::type);

void GameplayScreenForegroundView::Update() {
    GameplayContext& gameplay = C().gameplay();
    const GameplayEntity* dice = GetCurrentDice(gameplay);
    const bool isReady = dice && dice->diceDrop().State == DiceDropState::ReadyToDrop && !gameplay.isMakeDiceRoll();
    const bool isAutoRolling = AutoRollSettings && AutoRollSettings->Count > 0;
    _doubleButton->SetActive(isReady && !isAutoRolling && MatchIs(gameplay, MatchStatus::Started) && CanDouble &&
                             CanDouble->IsAllow);
    const int step = gameplay.hasDoubleInfo() ? gameplay.doubleInfo().Step : 0;
    _multiplier->text(Format("Double × {0}", 2 << step));
}

HandleGameplayScreenForegroundViewInputSystem::HandleGameplayScreenForegroundViewInputSystem(Contexts& contexts)
    : HandleViewInputSystem(contexts, ViewsLookup::GameplayScreenForegroundViewName) {
    OnClick(ViewsLookup::GameplayScreenForegroundView::DoubleButton, [&] { OfferDouble(contexts); });
}

}  // namespace game
