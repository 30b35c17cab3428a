#include "platform/store/PracticePurchaseView.h"

#include "economy/StoreProduct.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Stage.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"

namespace game {

const engine::ComponentClass PracticePurchaseView::type =
    engine::Describe<PracticePurchaseView>("PracticePurchaseView",
                                           {{"what", &PracticePurchaseView::_what},
                                            {"price", &PracticePurchaseView::_price},
                                            {"buy", &PracticePurchaseView::_buy},
                                            {"cancel", &PracticePurchaseView::_cancel}},
                                           {}, &ViewBase::type);

void PracticePurchaseView::OnEnabled() {
    _taps += _buy->clicked([this](engine::Unit) { Answer(true); });
    _taps += _cancel->clicked([this](engine::Unit) { Answer(false); });
}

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

}  // namespace game
