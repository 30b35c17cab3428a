/*
 * Asks which of two dice a checker should move by when either might do. The view draws both dice,
 * enables those for which the popup's action holds a matching single-die pass, and sets the panel
 * next to the stack. A click reaches Choose, which looks the pass up again through the same
 * FindPass and writes it as a pass attempt to the gameplay context. View and click handlers share
 * no fields; both read the popup entity.
 */
#include "contexts/Gameplay.h"
#include "contexts/Popup.h"
#include "contexts/private/DiceSelectPopup.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Image.h"
#include "engine/ui/Screen.h"
#include "popups/MatchPopup.h"
#include "popups/PopupRequests.h"
#include "popups/views/PopupView.h"
#include "ui/input/ButtonInput.h"
#include "ui/input/HandleViewInputSystem.h"
#include "util/Format.h"
#include "views/DicesSelectPopupView.h"

namespace game {
namespace {

/// The pass from the popup's point that takes just that die; null when there is none.
const Pass* FindPass(const PopupEntity& popup, int value) {
    // The result points into the action's own list, so use it before that action is replaced.
    const std::vector<Pass>& passes = popup.action().AvailablePasses;
    const auto pass = std::ranges::find_if(passes, [&](const Pass& pass) {
        // UsedValues must equal a list of one. For die 3 a pass with {3} matches, while {3, 5} or
        // {3, 3} doesn't.
        return pass.From == popup.Find<DiceSelectPopupComponent>()->PointId && pass.UsedValues == std::vector{value};
    });
    return pass == passes.end() ? nullptr : &*pass;
}

// The member pointer tells which die was clicked, so one function serves both buttons. Without a
// popup, an action, a dice drop or a fitting pass the click does nothing.
void Choose(Contexts& contexts, int DiceDropComponent::*die) {
    const PopupEntity* popup = GetPopupShowingEntity(contexts.popup(), MatchPopup::DiceSelect);
    if (!popup || !popup->hasAction() || !popup->hasDiceDrop()) return;
    if (const Pass* pass = FindPass(*popup, popup->diceDrop().*die))
        contexts.gameplay().ReplacePassAttempt(pass->From, pass->To);
}

/// Both dice beside a stack that the player holds: which of them is to move the checker?
class DicesSelectPopup final : public PopupView {
public:
    static const engine::ComponentClass type;

    PopupAlias GetPopupAlias() const override { return MatchPopup::DiceSelect; }

private:
    void PopupUpdated(const PopupRequestComponent& request, PopupEntity& popup) override {
        if (request.Show && popup.hasDiceDrop() && popup.hasAction() && popup.hasPointRect()) {
            const auto show = [&](engine::Image& die, ButtonInput& button, int value) {
                die.sprite(engine::Sprite::Find(Format("dice/ivory-{0}", value)));
                const bool isPossible = FindPass(popup, value);
                // The same test as in Choose, so a die looks playable just when a click on it
                // would find a pass.
                button.SetInteractable(isPossible, isPossible);
                die.alpha(isPossible ? 1 : .45f);
            };
            show(*_firstDice, *_firstButton, popup.diceDrop().Dice1Num);
            show(*_secondDice, *_secondButton, popup.diceDrop().Dice2Num);

            const engine::Screen& screen = engine::Screen::current();
            const engine::Rectangle stack = popup.pointRect().ScreenRect;
            // The panel goes to the side facing the middle of the screen. With a height of 1000, a
            // stack centred at y 300 gets it past top(), one centred at 700 gets it past y.
            const bool isAbove = stack.center().y <= static_cast<float>(screen.height) / 2;
            const engine::Vector2 place = screen.ToWorld({stack.center().x, isAbove ? stack.top() : stack.y});
            _panel->position({place.x, place.y + (isAbove ? 1.f : -1.f) * _panel->size().y * .6f, 0});
        }
        // The base class is told of requests to hide as well, and when showing, only after dice
        // and place are set.
        PopupView::PopupUpdated(request, popup);
    }

    engine::Ref<engine::Image> _firstDice, _secondDice;
    engine::Ref<ButtonInput> _firstButton, _secondButton;
    engine::Ref<engine::Transform> _panel;
};

const engine::ComponentClass DicesSelectPopup::type =
    engine::Describe<DicesSelectPopup>("DicesSelectPopup",
                                       {{"first", &DicesSelectPopup::_firstDice},
                                        {"second", &DicesSelectPopup::_secondDice},
                                        {"first-button", &DicesSelectPopup::_firstButton},
                                        {"second-button", &DicesSelectPopup::_secondButton},
                                        {"panel", &DicesSelectPopup::_panel}},
                                       {}, &PopupView::type);

const ViewInput input(ViewsLookup::DicesSelectPopupViewName, [](Contexts& contexts, HandleViewInputSystem& on) {
    on.OnClick(ViewsLookup::DicesSelectPopupView::FirstDice, [&] { Choose(contexts, &DiceDropComponent::Dice1Num); });
    on.OnClick(ViewsLookup::DicesSelectPopupView::SecondDice, [&] { Choose(contexts, &DiceDropComponent::Dice2Num); });
});

}  // namespace
}  // namespace game
