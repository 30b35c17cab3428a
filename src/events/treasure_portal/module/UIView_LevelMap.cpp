/*
 * Builds a vertical list with one entry per level and scrolls it to the player's current one. Init
 * empties the list, copies one of two alternating patterns for each level, and gives each copy its
 * chest pictures, its rewards and the name of the animation that fits its place before, at or
 * after the current level. A tap on an entry puts up a copy of its tooltip, filled from the
 * rewards handed over at Init. Scrolling comes last, since it needs the finished list.
 */
#include "events/treasure_portal/module/UIView_LevelMap.h"

#include <algorithm>

#include "engine/animation/Animator.h"
#include "engine/animation/Tween.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Layout.h"
#include "engine/ui/ScrollView.h"
#include "events/treasure_portal/module/FeatureConfiguration.h"
#include "events/treasure_portal/module/UIView_TextImageTuple.h"
#include "ui/widgets/UIView_Tooltip.h"
#include "util/Format.h"
#include "util/Numbers.h"

namespace game::treasureportal {
namespace {

/// What is in a chest, told for a while.
class UIView_RewardsTooltip final : public engine::Component {
public:
    static const engine::ComponentClass type;

    void Init(const std::vector<Reward>& rewards) {
        constexpr int lifeSpan = 3;
        // Walks the views, not the rewards: with three views and two rewards the third view is
        // hidden, and rewards beyond the last view are left out.
        for (std::size_t i = 0; i < _rewards.size(); ++i) {
            _rewards[i]->object().SetActive(i < rewards.size());
            if (i < rewards.size()) _rewards[i]->Init(rewards[i].View, ToBalanceFormat(rewards[i].Amount));
        }
        object().GetComponent<UIView_Tooltip>()->Show(lifeSpan, "");
    }

private:
    std::vector<engine::Ref<UIView_TextImageTuple>> _rewards;
};

const engine::ComponentClass UIView_RewardsTooltip::type =
    engine::Describe<UIView_RewardsTooltip>("UIView_RewardsTooltip", {{"rewards", &UIView_RewardsTooltip::_rewards}});

/// A hill with its chest, and the steps that lead there.
class UIView_LevelMapElement final : public engine::Component {
public:
    static const engine::ComponentClass type;

    void Init(const ChestViews& chest, const std::vector<Reward>& rewards, std::string_view state, bool isFirst) {
        // Nothing lies before the first hill, so no steps lead to it.
        _steps->SetActive(!isFirst);
        _island->sprite(chest.Island);
        _closedChest->sprite(chest.Closed);
        _openChest->sprite(chest.Open);
        object().GetComponent<engine::Animator>()->Play(state);
        // The rewards are captured by value, so a later tap doesn't depend on the list that was
        // passed in. Each tap fills a fresh copy and leaves the pattern as it is.
        _click = _button->clicked([this, rewards](engine::Unit) {
            _tooltip->Copy(_tooltip->parent()).GetComponent<UIView_RewardsTooltip>()->Init(rewards);
        });
    }

private:
    engine::Ref<engine::Image> _island, _closedChest, _openChest;
    engine::Ref<engine::Button> _button;
    engine::Ref<engine::SceneObject> _steps, _tooltip;
    engine::Subscription _click;
};

const engine::ComponentClass UIView_LevelMapElement::type = engine::Describe<UIView_LevelMapElement>(
    "UIView_LevelMapElement", {{"island", &UIView_LevelMapElement::_island},
                               {"closed-chest", &UIView_LevelMapElement::_closedChest},
                               {"open-chest", &UIView_LevelMapElement::_openChest},
                               {"button", &UIView_LevelMapElement::_button},
                               {"steps", &UIView_LevelMapElement::_steps},
                               {"tooltip", &UIView_LevelMapElement::_tooltip}});

}  // namespace

const engine::ComponentClass UIView_LevelMap::type = engine::Describe<UIView_LevelMap>(
    "UIView_LevelMap",
    {{"right", &UIView_LevelMap::_right}, {"left", &UIView_LevelMap::_left}, {"scroll", &UIView_LevelMap::_scroll}});

// With 3 as the current index and animation on, 0 and 1 are Completed, 2 is Won, 3 is Reached and
// 4 is Ahead. Without animation 2 is Completed as well and 3 is Current.
static const char* StateOf(int level, int current, bool animate) {
    if (level > current) return "Ahead";
    if (level == current) return animate ? "Reached" : "Current";
    return animate && level == current - 1 ? "Won" : "Completed";
}

void UIView_LevelMap::Init(const FeatureConfiguration& portal, bool animate) {
    engine::SceneObject& root = _scroll->content()->object();
    for (engine::SceneObject* child : root.children()) child->DestroyNow();
    // From the top down.
    for (int level = portal.TotalLevels - 1; level >= 0; --level) {
        // Index 0 takes the right pattern, 1 the left, 2 the right again. The object names count
        // from 1.
        engine::SceneObject& hill = (level % 2 ? _left : _right)->Copy(&root);
        hill.name(Format("LevelMapElement_{0}", level + 1));
        hill.SetActive(true);
        hill.GetComponent<UIView_LevelMapElement>()->Init(
            portal.Chests[level], portal.Rewards[level], StateOf(level, portal.CurrentLevelIndex, animate), level == 0);
    }
    // A share of the whole way: with 5 levels and index 2 it is 2 / 4 = 0.5. The max keeps a
    // single level from dividing by zero.
    ScrollTo(static_cast<float>(portal.CurrentLevelIndex) / static_cast<float>(std::max(1, portal.TotalLevels - 1)),
             animate);
}

void UIView_LevelMap::ScrollTo(float height, bool animate) {
    constexpr float seconds = .5f;
    // The hills were only just put in, so they are laid out before the position is read or set.
    engine::LayoutRule::ArrangeAll();
    // The start is read once, before anything moves. Share 0 is that start and share 1 the target,
    // so a single call with 1 jumps there.
    const auto move = [this, from = _scroll->normalizedPosition().y, height](float share) {
        _scroll->normalizedPosition({0, engine::Lerp(from, height, share)});
    };
    if (animate)
        engine::StartTween(object(), {{seconds, move, engine::Ease::InOutSine}});
    else
        move(1);
}

}  // namespace game::treasureportal
