/*
 * Presents the rewards of a won level and lets the counters catch up with what the player already
 * has. Init keeps one flight for each reward with a picture, together with its counter and a way
 * to read the total, and sets the counters back by the reward. Show reveals the window and sets
 * them back again. A tap on confirm starts CollectRoutine, which sends the flights off in turn,
 * lets the counters rise, takes the window away and calls the callback. A window serves once, as
 * _flights is only added to.
 */
#include "events/treasure_portal/module/UIView_WinModal.h"

#include <algorithm>

#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "engine/Log.h"
#include "engine/animation/Animator.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "events/treasure_portal/module/FeatureConfiguration.h"
#include "events/treasure_portal/module/UIView_TextImageTuple.h"
#include "gameinfo/Profiles.h"
#include "resources/ISoundManager.h"
#include "ui/particles/ParticleMagnet.h"
#include "util/CounterComponent.h"
#include "util/Format.h"
#include "util/Numbers.h"

namespace game::treasureportal {

const engine::ComponentClass UIView_WinModal::type =
    engine::Describe<UIView_WinModal>("UIView_WinModal",
                                      {{"header", &UIView_WinModal::_header},
                                       {"subheader", &UIView_WinModal::_subheader},
                                       {"closed-chest", &UIView_WinModal::_closedChest},
                                       {"open-chest", &UIView_WinModal::_openChest},
                                       {"rewards", &UIView_WinModal::_resourceViews},
                                       {"confirm", &UIView_WinModal::_confirm},
                                       {"wallet", &UIView_WinModal::_wallet},
                                       {"flight", &UIView_WinModal::_resourceFlyingToTarget}},
                                      {{"PlayChestSound", &UIView_WinModal::PlayChestSound}});

// Has to run before Show. The pickaxe total reads portal through a reference, so portal must
// outlive the window's flights.
void UIView_WinModal::Init(const FeatureConfiguration& portal, int level, CounterComponent& pickaxes,
                           std::function<void()> confirm) {
    static constexpr const char* headers[] = {"The way is open!", "Well dug!", "On to the next hill!"};
    object().SetActive(false);
    const bool isFinal = portal.IsFeatureCompleted();
    // The headers take turns: level index 4 gives 4 % 3 = 1, the second of them.
    _header->text(isFinal ? "The last door!" : headers[level % std::size(headers)]);
    _subheader->SetActive(isFinal);
    _closedChest->sprite(portal.Chests[level].Closed);
    _openChest->sprite(portal.Chests[level].Open);
    // All are switched off first, and Add switches on just those it fills.
    for (const auto& view : _resourceViews) view->object().SetActive(false);
    for (const Reward& reward : portal.Rewards[level]) {
        if (!reward.View) continue;
        if (reward.Type == RewardType::Coins) {
            Add({reward, _wallet, [] { return Coins(Contexts::sharedInstance().playerData()); }});
        } else if (reward.Type == RewardType::Pickaxes) {
            Add({reward, pickaxes, [&portal] { return portal.PlayerResourcesLeft(); }});
        } else {
            engine::LogWarning(
                Format("No particle target was placed for resource of type {0}, hence the resource will "
                       "fly to the default location",
                       reward.Type));
            // With no Total, HoldBack and CollectRoutine leave the number alone, though the
            // particles still fly to the pickaxe counter.
            Add({reward, pickaxes, {}});
        }
    }
    if (_flights.empty())
        engine::LogWarning(
            "Could not parse amount of rewards since the no. of rewards is not supported. Reverting to show 0 rewards. "
            "Did you send more than 3 rewards? Do all rewards have defined sprites?");
    HoldBack();
    _confirmed = std::move(confirm);
    _click = _confirm->clicked([this](engine::Unit) {
        // A second tap would start a second routine, and with it a second confirmation.
        _confirm->interactable(false);
        StartRoutine(CollectRoutine());
    });
}

// The number of flights so far picks the view, so a skipped reward leaves no gap and view i
// belongs to flight i. There must be a view for every reward that gets here.
void UIView_WinModal::Add(Flight flight) {
    UIView_TextImageTuple& view = *_resourceViews[_flights.size()];
    view.object().SetActive(true);
    view.Init(flight.What.View, ToBalanceFormat(flight.What.Amount));
    _flights.push_back(std::move(flight));
}

// Total already includes the reward: with 120 coins after winning 50, the counter goes to 70 at
// once. It stops at 0 if less is left than was won.
void UIView_WinModal::HoldBack() {
    for (const Flight& flight : _flights)
        if (flight.Total) flight.Counter->CountTo(std::max<std::int64_t>(0, flight.Total() - flight.What.Amount), 0);
}

void UIView_WinModal::Show() {
    object().SetActive(true);
    // The totals are read afresh, as they may have changed since Init.
    HoldBack();
    object().GetComponent<engine::Animator>()->SetBool("Show", true);
}

void UIView_WinModal::PlayChestSound() {
    Contexts::sharedInstance().dI().soundManager()->PlayOnce("chest_open", SoundGroup::SoundEffect);
}

engine::Routine UIView_WinModal::CollectRoutine() {
    constexpr std::int64_t most = 20;
    for (std::size_t i = 0; i < _flights.size(); ++i) {
        // The callback holds this reference until it is called, so _flights must not change while
        // particles are under way.
        const Flight& flight = _flights[i];
        const auto count = [&flight] {
            if (flight.Total) flight.Counter->CountTo(flight.Total(), .5f);
        };
        // The amount sets the number of particles up to 20: 5 sends 5, 500 sends 20. The counter
        // goes to the full total either way.
        FlyTo(flight.Counter->transform(), *_resourceFlyingToTarget, object(),
              _resourceViews[i]->transform().position(), static_cast<int>(std::min(flight.What.Amount, most)),
              flight.What.View, count);
        co_await engine::Seconds(.2);
    }
    // With three flights, the window starts to leave 3 * 0.2 + 1.5 = 2.1 seconds after the tap.
    co_await engine::Seconds(1.5);
    object().GetComponent<engine::Animator>()->SetBool("Show", false);
    // The delay leaves time for the hiding animation, and the window still exists while _confirmed
    // runs.
    object().DestroyAfter(.3f);
    _confirmed();
}

}  // namespace game::treasureportal
