#include <cmath>
#include <numbers>

#include "contexts/Contexts.h"
#include "contexts/Popup.h"
#include "engine/animation/Tween.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Text.h"
#include "popups/PopupRequests.h"
#include "popups/views/PopupView.h"
#include "util/TransformTracker.h"

namespace game {
namespace {

/// What a match has just brought for an event: after a while it flies to where the table counts such things.
class MinigameItemProgressPopupView final : public PopupView {
public:
    static const engine::ComponentClass type;
    PopupAlias GetPopupAlias() const override { return _alias; }

private:
    static constexpr float ShowDelay = 1.5f, Duration = 1;

    void PopupUpdated(const PopupRequestComponent& request, PopupEntity& popup) override {
        PopupView::PopupUpdated(request, popup);
        if (!request.Show || !popup.hasItemsProgression()) return;
        _amountTxt->text("+" + std::to_string(popup.itemsProgression().Amount));
        _item->position(_start->position());
        Move(0);
        engine::CancelTweens(object());
        engine::StartTween(object(),
                           {{ShowDelay, nullptr},
                            {0, [this](float) { _target->RecalculatePosition(); }},
                            {Duration, [this](float share) { Move(share); }, engine::Ease::InOutQuad}},
                           [this] { ClosePopup(C().popup(), _alias, *this); });
    }

    /// In an arc round the centre, and smaller on the way.
    void Move(float share) {
        const engine::Vector2 centre = _center->position().xy(), from = _start->position().xy() - centre,
                              to = _target->object().transform().position().xy() - centre;
        const float start = std::atan2(from.y, from.x);
        const float turn = std::remainder(std::atan2(to.y, to.x) - start, 2 * std::numbers::pi_v<float>);
        const float angle = start + turn * share, length = std::lerp(engine::Length(from), engine::Length(to), share);
        _item->position(centre + engine::Vector2(std::cos(angle), std::sin(angle)) * length);
        const float scale = 2 - share;
        _item->localScale({scale, scale, 1});
        _note->alpha = 1 - share;
    }

    PopupAlias _alias{};
    engine::Ref<engine::Transform> _item, _start, _center;
    engine::Ref<engine::CanvasGroup> _note;
    engine::Ref<engine::Text> _amountTxt;
    engine::Ref<TransformTracker> _target;
};

const engine::ComponentClass MinigameItemProgressPopupView::type =
    engine::Describe<MinigameItemProgressPopupView>("MinigameItemProgressPopupView",
                                                    {{"alias", &MinigameItemProgressPopupView::_alias},
                                                     {"item", &MinigameItemProgressPopupView::_item},
                                                     {"start", &MinigameItemProgressPopupView::_start},
                                                     {"center", &MinigameItemProgressPopupView::_center},
                                                     {"note", &MinigameItemProgressPopupView::_note},
                                                     {"amount", &MinigameItemProgressPopupView::_amountTxt},
                                                     {"target", &MinigameItemProgressPopupView::_target}},
                                                    {}, &PopupView::type);

}  // namespace
}  // namespace game
