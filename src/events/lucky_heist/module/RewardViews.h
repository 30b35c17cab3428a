#pragma once

#include <vector>

#include "engine/animation/Animator.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

namespace game::luckyheist {

/// What three safes of a kind are worth, and how many have been found.
class UIView_RewardStrip final : public engine::Component {
public:
    static const engine::ComponentClass type;

    void Init(std::int64_t amount);
    void GainReward();
    void Win() { _winBG->SetActive(true); }
    /// What lies in a safe of this kind.
    const engine::SpritePtr& rewardIcon() const { return _rewardIcon; }

private:
    engine::Ref<engine::Text> _rewardDescription;
    engine::SpritePtr _rewardIcon;
    /// Each of them is there once it is got.
    std::vector<engine::Ref<engine::SceneObject>> _tiles;
    engine::Ref<engine::SceneObject> _winBG;
};

/// A safe. It is closed whenever its screen appears.
class UIView_SelectableRewardGridObject final : public engine::Component {
public:
    static const engine::ComponentClass type;

    /// By the player, or for him to see what he has missed.
    void Open(const engine::SpritePtr& reward, bool isSafeClicked);
    void Win() { _animator->SetTrigger("SafeWon"); }
    void interactable(bool value) { _button->interactable(value); }

private:
    engine::Ref<engine::Animator> _animator;
    engine::Ref<engine::Button> _button;
    engine::Ref<engine::Image> _rewardIcon, _missedRewardIcon;
};

}  // namespace game::luckyheist
