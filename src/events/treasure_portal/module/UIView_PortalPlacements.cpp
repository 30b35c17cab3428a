/*
 * Shows a set of tablets that light up as treasures are found, then clears them away while a
 * picture fades in. Init picks the door whose number of tablets equals the number of placements
 * and keeps those tablets in _slots, which setup, lookup and departure all go by. TurnOn and Glow
 * raise a tablet's light in two stages. ShowOpenedPortal runs the departure and the fade side by
 * side, and a new Init stops both before it sets up again.
 */
#include "events/treasure_portal/module/UIView_PortalPlacements.h"

#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "engine/Log.h"
#include "engine/animation/Tween.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Routine.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "events/treasure_portal/module/Models.h"
#include "resources/ISoundManager.h"
#include "util/Format.h"

namespace game::treasureportal {

const engine::ComponentClass UIView_PortalPlacement::type =
    engine::Describe<UIView_PortalPlacement>("UIView_PortalPlacement", {{"closed", &UIView_PortalPlacement::_closed},
                                                                        {"opened", &UIView_PortalPlacement::_opened},
                                                                        {"light", &UIView_PortalPlacement::_light},
                                                                        {"group", &UIView_PortalPlacement::_group}});

const engine::ComponentClass UIView_PortalPlacements::type = engine::Describe<UIView_PortalPlacements>(
    "UIView_PortalPlacements",
    {{"doors", &UIView_PortalPlacements::_doors}, {"opened-portal", &UIView_PortalPlacements::_openedPortal}});

/// Of a tablet whose treasure has come.
constexpr float Shining = .7f;

void UIView_PortalPlacement::Init(const Placement& placement) {
    // A tween still running would go on writing over the light, scale or alpha set below.
    engine::CancelTweens(object());
    transform().localScale({1, 1, 1});
    _group->alpha = 1;
    _closed->sprite(placement.ClosedView);
    _opened->sprite(placement.OpenedView);
    _opened->object().SetActive(placement.IsFound);
    _light->object().SetActive(true);
    // The light stays active and is dimmed by alpha alone, because that is all Shine changes. A
    // treasure found earlier starts at 0.7, where TurnOn would have ended.
    _light->alpha(placement.IsFound ? Shining : 0);
}

void UIView_PortalPlacement::TurnOn() {
    Contexts::sharedInstance().dI().soundManager()->PlayOnce("treasure_placed", SoundGroup::SoundEffect);
    _opened->object().SetActive(true);
    Shine(0, Shining, 1);
}

// Starts from 0.7 whatever the light's present alpha, so it joins on smoothly once TurnOn has run
// its second, or when Init showed the tablet as found.
void UIView_PortalPlacement::Glow(float seconds) { Shine(Shining, 1, seconds); }

void UIView_PortalPlacement::Shine(float from, float to, float seconds) {
    engine::StartTween(object(), {{seconds, [=, this](float share) { _light->alpha(engine::Lerp(from, to, share)); }}});
}

void UIView_PortalPlacement::AnimateOut() {
    constexpr float leaving = .35f, smallest = .6f;
    // At a share of 0.5 the scale is 0.8 and the alpha 0.5. InBack dips below 0 at first, so the
    // tablet swells a little before it shrinks.
    const auto leave = [this](float share) {
        const float scale = engine::Lerp(1.f, smallest, share);
        transform().localScale({scale, scale, 1});
        _group->alpha = 1 - share;
    };
    engine::StartTween(object(), {{leaving, leave, engine::Ease::InBack}});
}

void UIView_PortalPlacements::Init(const std::vector<Placement>& placements) {
    _slots.clear();
    engine::CancelTweens(object());
    _openedPortal->alpha(0);
    // LeaveRoutine walks _slots over several frames, so it must not resume once they are filled
    // anew.
    StopRoutines();
    for (const auto& door : _doors) {
        const auto slots = door->GetComponentsInChildren<UIView_PortalPlacement>(true);
        // The first match wins: once _slots is filled, later doors are switched off even if they
        // have as many tablets.
        const bool isIt = _slots.empty() && slots.size() == placements.size();
        door->SetActive(isIt);
        if (isIt) _slots = slots;
    }
    if (_slots.empty())
        engine::LogError(
            Format("Cannot initialize portal placements as there is no portal door view that corresponds "
                   "to the number of placements ({0}) configured.",
                   placements.size()));
    // Either both lists are equally long here or _slots is empty, so placements[i] stays in range.
    for (std::size_t i = 0; i < _slots.size(); ++i) _slots[i]->Init(placements[i]);
}

UIView_PortalPlacement* UIView_PortalPlacements::GetPlacement(int index) const {
    // After a failed match _slots is empty, so any index from 0 up gives null and callers have to
    // check.
    return index < static_cast<int>(_slots.size()) ? _slots[index] : nullptr;
}

void UIView_PortalPlacements::ShowOpenedPortal() {
    constexpr float opening = .8f;
    StartRoutine(LeaveRoutine());
    engine::StartTween(object(), {{opening, [this](float share) { _openedPortal->alpha(share); }}});
}

/// One after the other.
engine::Routine UIView_PortalPlacements::LeaveRoutine() {
    // A tablet starts every 0.2 seconds and takes 0.35, so neighbours overlap: of 4, the last
    // starts at about 0.6 and is gone at 0.95.
    for (UIView_PortalPlacement* slot : _slots) {
        slot->AnimateOut();
        co_await engine::Seconds(.2);
    }
}

}  // namespace game::treasureportal
