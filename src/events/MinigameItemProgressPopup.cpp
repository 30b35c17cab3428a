/*
 * Flies an item with its amount from a start to a target and then closes the popup. The base class
 * runs the course of it: it fills in the amount, waits, has the target measured and moves the item
 * by a share that runs from 0 to 1. The two derived views supply only the alias, the length of the
 * flight and the path, and each path must begin at the start for share 0 and end at the target for
 * share 1.
 */
#include <cmath>
#include <numbers>

#include "contexts/Contexts.h"
#include "contexts/Popup.h"
#include "diagnostics/TransformTracker.h"
#include "engine/animation/Ease.h"
#include "engine/animation/Tween.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Text.h"
#include "popups/EventsPopup.h"
#include "popups/PopupRequests.h"
#include "popups/views/PopupView.h"

namespace game {
namespace {

/// What a match has just brought for an event: after a while it flies to where the table counts such things.
class FoundItemsPopupView : public PopupView {
public:
    static const engine::ComponentClass type;

protected:
    // Seconds of the flight alone, without the delay before it.
    virtual float Duration() const = 0;
    /// On the way from the start to the target.
    virtual engine::Vector2 PlaceAt(engine::Vector2 from, engine::Vector2 to, float share) const = 0;

private:
    void PopupUpdated(const PopupRequestComponent& request, PopupEntity& popup) override {
        constexpr float showDelay = 1.5f;
        PopupView::PopupUpdated(request, popup);
        // A request that doesn't show the popup, or one without an amount, starts no flight.
        if (!request.Show || !popup.hasItemsProgression()) return;
        _amountTxt->text("+" + std::to_string(popup.itemsProgression().Amount));
        _item->position(_start->position());
        // Brings back the double size and the full note, which an earlier flight has left at
        // single size and invisible.
        Move(0);
        // Must come before the new tween. Otherwise the flight of an earlier showing would go on
        // moving the same item and could close the popup too soon.
        engine::CancelTweens(object());
        // First comes the delay, then a step without length that measures the target just before
        // it is needed, then the flight. With a flight of 1 second the popup closes 2.5 seconds
        // after it was shown.
        engine::StartTween(object(),
                           {{showDelay, nullptr},
                            {0, [this](float) { _target->RecalculatePosition(); }},
                            {Duration(), [this](float share) { Move(share); }}},
                           [this] { ClosePopup(C().popup(), GetPopupAlias(), *this); });
    }

    /// It gets smaller on the way.
    void Move(float share) {
        // Both ends are read anew at each step, so the flight still arrives if one of them moves
        // meanwhile.
        _item->position(PlaceAt(_start->position().xy(), _target->object().transform().position().xy(), share));
        // From 2 down to 1: at a share of 0.25 the scale is 1.75 and the note has an alpha of
        // 0.75.
        const float scale = 2 - share;
        _item->localScale({scale, scale, 1});
        _note->alpha = 1 - share;
    }

    engine::Ref<engine::Transform> _item, _start;
    engine::Ref<engine::CanvasGroup> _note;
    engine::Ref<engine::Text> _amountTxt;
    engine::Ref<TransformTracker> _target;
};

const engine::ComponentClass FoundItemsPopupView::type =
    engine::Describe<FoundItemsPopupView>("FoundItemsPopupView",
                                          {{"item", &FoundItemsPopupView::_item},
                                           {"start", &FoundItemsPopupView::_start},
                                           {"note", &FoundItemsPopupView::_note},
                                           {"amount", &FoundItemsPopupView::_amountTxt},
                                           {"target", &FoundItemsPopupView::_target}},
                                          {}, &PopupView::type);

/// Pickaxes, in an arc round the centre.
class MinigameItemProgressPopupView final : public FoundItemsPopupView {
public:
    static const engine::ComponentClass type;
    PopupAlias GetPopupAlias() const override { return EventsPopup::MinigameItemProgressPopup; }

private:
    float Duration() const override { return 1; }
    engine::Vector2 PlaceAt(engine::Vector2 from, engine::Vector2 to, float share) const override {
        share = engine::Eased(engine::Ease::InOutQuad, share);
        const engine::Vector2 centre = _center->position().xy();
        // From here on both points are offsets from the centre, which is added again at the end.
        from = from - centre, to = to - centre;
        const float start = std::atan2(from.y, from.x);
        // The remainder brings the turn between minus and plus half a circle, so the item takes
        // the shorter way round. From 170 to -170 degrees the difference is -340, which becomes a
        // turn of 20.
        const float turn = std::remainder(std::atan2(to.y, to.x) - start, 2 * std::numbers::pi_v<float>);
        // The distance from the centre changes along with the angle, so the path also meets a
        // target that is nearer or farther than the start.
        const float angle = start + turn * share, length = std::lerp(engine::Length(from), engine::Length(to), share);
        return centre + engine::Vector2(std::cos(angle), std::sin(angle)) * length;
    }

    engine::Ref<engine::Transform> _center;
};

const engine::ComponentClass MinigameItemProgressPopupView::type = engine::Describe<MinigameItemProgressPopupView>(
    "MinigameItemProgressPopupView", {{"center", &MinigameItemProgressPopupView::_center}}, {},
    &FoundItemsPopupView::type);

/// Dynamites, which are thrown: as high up as it is far down to where they land.
class HeistDynamitePopup final : public FoundItemsPopupView {
public:
    static const engine::ComponentClass type;
    PopupAlias GetPopupAlias() const override { return EventsPopup::HeistCollectDynamitePopup; }

private:
    float Duration() const override { return .66f; }
    engine::Vector2 PlaceAt(engine::Vector2 from, engine::Vector2 to, float share) const override {
        // With a start at 300 and a target at 100 the top is at 500.
        const float top = from.y + std::abs(to.y - from.y);
        // Sideways it starts slowly: half-way through the time it has covered an eighth of the
        // width. The height has two halves that meet at the top: with the numbers above, a share
        // of 0.25 gives 400, and 0.5 gives 500, from where it falls ever faster.
        return {std::lerp(from.x, to.x, engine::Eased(engine::Ease::InCubic, share)),
                share < .5f ? std::lerp(from.y, top, share * 2)
                            : std::lerp(top, to.y, engine::Eased(engine::Ease::InCirc, share * 2 - 1))};
    }
};

const engine::ComponentClass HeistDynamitePopup::type =
    engine::Describe<HeistDynamitePopup>("HeistDynamitePopup", {}, {}, &FoundItemsPopupView::type);

}  // namespace
}  // namespace game
