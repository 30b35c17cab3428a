/*
 * Shows the sheet on which a player pays or declines, and hands the answer to whoever asked. Ask
 * fills in the picture and texts and keeps the callback. A tap on either button, or AnswerOpen
 * from outside, ends in Answer, which removes the sheet and passes the choice on.
 */
#include "platform/store/PracticePurchaseView.h"

#include "engine/scene/Fields.h"
#include "engine/scene/Stage.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "platform/store/PracticeProduct.h"

namespace game {

const engine::ComponentClass PracticePurchaseView::type =
    engine::Describe<PracticePurchaseView>("PracticePurchaseView",
                                           {{"picture", &PracticePurchaseView::_picture},
                                            {"what", &PracticePurchaseView::_what},
                                            {"price", &PracticePurchaseView::_price},
                                            {"buy", &PracticePurchaseView::_buy},
                                            {"cancel", &PracticePurchaseView::_cancel}},
                                           {}, &ViewBase::type);

void PracticePurchaseView::OnEnabled() {
    _taps += _buy->clicked([this](engine::Unit) { Answer(true); });
    _taps += _cancel->clicked([this](engine::Unit) { Answer(false); });
}

void PracticePurchaseView::Ask(const PracticeProduct& product, const std::string& price,
                               std::function<void(bool isPaying)> onAnswer) {
    _onAnswer = std::move(onAnswer);
    _picture->sprite(engine::Sprite::Find(product.Picture));
    _what->text(product.Title);
    _price->text(price);
}

void PracticePurchaseView::Answer(bool isPaying) {
    object().Destroy();
    // The callback is taken out of the field before it is called, so it runs at most once for each
    // Ask: a second Answer finds nothing to call. The local copy also stays alive while it runs.
    if (const auto onAnswer = std::exchange(_onAnswer, nullptr)) onAnswer(isPaying);
}

bool PracticePurchaseView::AnswerOpen(bool isPaying) {
    const auto sheets = engine::Stage::current().FindAll<PracticePurchaseView>();
    // Goes the same way as a tap, so the one who asked can't tell the difference.
    for (PracticePurchaseView* sheet : sheets) sheet->Answer(isPaying);
    return !sheets.empty();
}

}  // namespace game
