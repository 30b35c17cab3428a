/*
 * Decides from the current dice, the auto-roll setting, the match status and the bets whether the
 * player sees the doubling button and its hint. The data groups all lead to one Update, which
 * works everything out afresh, so the order in which they change doesn't matter. A click on the
 * button goes straight to OfferDouble, while closing the hint rewrites CanDouble and so comes back
 * through Update.
 */
#include "app/DataGroup.h"
#include "contexts/Gameplay.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Text.h"
#include "match/Doubling.h"
#include "match/MatchLevel.h"
#include "match/Turns.h"
#include "ui/input/HandleViewInputSystem.h"
#include "util/Format.h"
#include "util/Numbers.h"
#include "views/GameplayScreenForegroundView.h"

namespace game {
namespace {

/// The button that offers to double while the dice wait to be rolled, and a hint when that is wise.
class GameplayScreenForegroundView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

    // Keeps IsAllow as it is, so the hint goes and the button can stay.
    void CloseDoublePrompt() { C().gameplay().ReplaceCanDouble(C().gameplay().canDouble().IsAllow, false); }

    // Removal must be heard too, or the button would outlive the permission.
    DataGroup<GameplayEntity, CanDoubleComponent> CanDouble{*this, &GameplayScreenForegroundView::Update,
                                                            AddedOrRemoved};
    // Update never reads this value; its arrival is only a reason to look again.
    DataGroup<GameplayEntity, PossibleDoubleCalculatedComponent> PossibleDouble{*this,
                                                                                &GameplayScreenForegroundView::Update};
    DataGroup<GameplayEntity, DiceDropComponent> DiceDrop{*this, &GameplayScreenForegroundView::Update};
    DataGroup<GameplayEntity, AutoRollSettingsComponent> AutoRollSettings{*this, &GameplayScreenForegroundView::Update};
    DataGroup<GameplayEntity, MatchComponent> MatchData{*this, &GameplayScreenForegroundView::Update};

private:
    void Update() {
        GameplayContext& gameplay = C().gameplay();
        const GameplayEntity* dice = GetCurrentDice(gameplay);
        // A roll already asked for closes the offer, even though the dice still say ReadyToDrop.
        const bool isReady = dice && dice->diceDrop().State == DiceDropState::ReadyToDrop && !gameplay.isMakeDiceRoll();
        const bool isAutoRolling = AutoRollSettings && AutoRollSettings->Count > 0;
        const bool isOpen = isReady && !isAutoRolling && MatchIs(gameplay, MatchStatus::Started) && CanDouble;
        // A purse may have been emptied since the turn began.
        const bool isPossible = isOpen && DoubledBet(gameplay) > CurrentBet(gameplay);
        // CanDouble is read only after isPossible, which is false when the component is absent.
        _doubleButton->SetActive(isPossible && CanDouble->IsAllow);
        _doublePrompt->SetActive(isPossible && CanDouble->IsPrompt);
        _price->text(Format("Double\nto {0}", ToPriceFormat(DoubledBet(gameplay))));
    }

    engine::Ref<engine::SceneObject> _doubleButton, _doublePrompt;
    engine::Ref<engine::Text> _price;
};

const engine::ComponentClass GameplayScreenForegroundView::type = engine::Describe<GameplayScreenForegroundView>(
    "GameplayScreenForegroundView",
    {{"button", &GameplayScreenForegroundView::_doubleButton},
     {"price", &GameplayScreenForegroundView::_price},
     {"prompt", &GameplayScreenForegroundView::_doublePrompt}},
    {{"CloseDoublePrompt", &GameplayScreenForegroundView::CloseDoublePrompt}}, &ReactiveViewBase::type);

const ViewInput input(ViewsLookup::GameplayScreenForegroundViewName, [](Contexts& contexts, HandleViewInputSystem& on) {
    on.OnClick(ViewsLookup::GameplayScreenForegroundView::DoubleButton, [&] { OfferDouble(contexts); });
});

}  // namespace
}  // namespace game
