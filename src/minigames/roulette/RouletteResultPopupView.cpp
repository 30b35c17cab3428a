/*
 * Shows the result of a spin for a short while: the number on a disc of its colour, and either the
 * win, the refund or neither. It reads the play response from the Roulette context once, when the
 * view is enabled, plays a matching sound and then closes itself by timer.
 */
#include "contexts/Popup.h"
#include "contexts/Roulette.h"
#include "contexts/Sound.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Stage.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "minigames/roulette/RouletteTable.h"
#include "popups/MinigamesPopup.h"
#include "popups/PopupRequests.h"
#include "popups/views/PopupView.h"
#include "util/Format.h"
#include "util/Numbers.h"

namespace game {
namespace {

/// The number, with what it brings or gives back.
class RouletteResultPopupView final : public PopupView {
public:
    static const engine::ComponentClass type;
    // The same alias under which the roulette feature opens the popup; the timer below closes it
    // by this one too.
    PopupAlias GetPopupAlias() const override { return MinigamesPopup::ReuletteWinResult; }

private:
    void ViewEnable() override {
        // Without a response nothing is filled in and no timer is started.
        if (!C().roulette().hasRoulettePlayResponse()) return;
        // Bound by position: the order must stay that of the component's fields, number, win,
        // refund.
        const auto [number, won, refund] = C().roulette().roulettePlayResponse();
        const FieldColor color = ColorOf(number);
        _square->sprite(engine::Sprite::Find(color == FieldColor::Green ? "roulette/disc-green"
                                             : color == FieldColor::Red ? "roulette/disc-red"
                                                                        : "roulette/disc-black"));
        _value->text(std::to_string(number));
        _win->SetActive(won > 0);
        _winAmount->text(Format("+{0}", ToBalanceFormat(won)));
        // A win hides the refund. A win of 0 with a refund of 25 shows the refund, yet still plays
        // the losing sound.
        _refund->SetActive(won <= 0 && refund > 0);
        _refundAmount->text(ToPriceFormat(refund));
        C().sound().CreateEntity().AddPlaySound(won > 0 ? GameSoundKey::Win : GameSoundKey::Lose);
        // Started anew each time the view is enabled; the new handle takes the place of the last
        // one.
        _closing = engine::Stage::current().After(2, [this] { ClosePopup(C().popup(), GetPopupAlias(), *this); });
    }

    engine::Ref<engine::Image> _square;
    engine::Ref<engine::Text> _value, _winAmount, _refundAmount;
    engine::Ref<engine::SceneObject> _win, _refund;
    engine::Subscription _closing;
};

const engine::ComponentClass RouletteResultPopupView::type =
    engine::Describe<RouletteResultPopupView>("RouletteResultPopupView",
                                              {{"square", &RouletteResultPopupView::_square},
                                               {"value", &RouletteResultPopupView::_value},
                                               {"win", &RouletteResultPopupView::_win},
                                               {"win-amount", &RouletteResultPopupView::_winAmount},
                                               {"refund", &RouletteResultPopupView::_refund},
                                               {"refund-amount", &RouletteResultPopupView::_refundAmount}},
                                              {}, &PopupView::type);

}  // namespace
}  // namespace game
