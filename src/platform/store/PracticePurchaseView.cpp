#include "platform/store/PracticePurchaseView.h"

#include "app/ViewsLookup.h"
#include "economy/StoreProduct.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Stage.h"
#include "engine/ui/Text.h"
#include "ui/input/HandleViewInputSystem.h"

namespace game {

const engine::ComponentClass PracticePurchaseView::type = engine::Describe<PracticePurchaseView>(
    "PracticePurchaseView", {{"what", &PracticePurchaseView::_what}, {"price", &PracticePurchaseView::_price}}, {},
    &ViewBase::type);

void PracticePurchaseView::Ask(const StoreProduct& product, std::function<void(bool isPaying)> onAnswer) {
    _onAnswer = std::move(onAnswer);
    _what->text(product.LocalizedTitle);
    _price->text(product.LocalizedPriceString);
}

void PracticePurchaseView::Answer(bool isPaying) {
    object().Destroy();
    if (const auto onAnswer = std::exchange(_onAnswer, nullptr)) onAnswer(isPaying);
}

bool PracticePurchaseView::AnswerOpen(bool isPaying) {
    const auto sheets = engine::Stage::current().FindAll<PracticePurchaseView>();
    for (PracticePurchaseView* sheet : sheets) sheet->Answer(isPaying);
    return !sheets.empty();
}

static const ViewInput input(ViewsLookup::PracticePurchaseViewName, [](Contexts&, HandleViewInputSystem& on) {
    on.OnClick(ViewsLookup::PracticePurchaseView::BuyButton, [] { PracticePurchaseView::AnswerOpen(true); });
    on.OnClick(ViewsLookup::PracticePurchaseView::CancelButton, [] { PracticePurchaseView::AnswerOpen(false); });
});

}  // namespace game
