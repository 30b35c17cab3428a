/*
 * Shows the prize strips and the single safes, with the scene objects themselves holding the
 * state: a strip's active tiles are its count of finds. Init therefore has to run before a level's
 * first GainReward, or tiles from the level before would still count.
 */
#include "events/lucky_heist/module/RewardViews.h"

#include <algorithm>

#include "engine/scene/Fields.h"
#include "events/lucky_heist/module/LuckyHeistConfiguration.h"

namespace game::luckyheist {

const engine::ComponentClass UIView_RewardStrip::type = engine::Describe<UIView_RewardStrip>(
    "UIView_RewardStrip", {{"description", &UIView_RewardStrip::_rewardDescription},
                           {"reward", &UIView_RewardStrip::_rewardIcon},
                           {"tiles", &UIView_RewardStrip::_tiles},
                           {"won", &UIView_RewardStrip::_winBG}});

const engine::ComponentClass UIView_SelectableRewardGridObject::type =
    engine::Describe<UIView_SelectableRewardGridObject>(
        "UIView_SelectableRewardGridObject", {{"states", &UIView_SelectableRewardGridObject::_animator},
                                              {"button", &UIView_SelectableRewardGridObject::_button},
                                              {"reward", &UIView_SelectableRewardGridObject::_rewardIcon},
                                              {"missed", &UIView_SelectableRewardGridObject::_missedRewardIcon}});

void UIView_RewardStrip::Init(std::int64_t amount) {
    _rewardDescription->text(FormatNumberHeist(amount));
    for (const auto& tile : _tiles) tile->SetActive(false);
    _winBG->SetActive(false);
}

void UIView_RewardStrip::GainReward() {
    // Tiles light up in list order. Once all are lit, a further reward changes nothing.
    const auto next = std::ranges::find_if(_tiles, [](const auto& tile) { return !tile->activeSelf(); });
    if (next != _tiles.end()) (*next)->SetActive(true);
}

// The flag picks both the image that gets the reward and the animation trigger, so the two have to
// match in the scene. Either way the safe can no longer be pressed.
void UIView_SelectableRewardGridObject::Open(const engine::SpritePtr& reward, bool isSafeClicked) {
    (isSafeClicked ? _rewardIcon : _missedRewardIcon)->sprite(reward);
    _animator->SetTrigger(isSafeClicked ? "safeClicked" : "safeNotClicked");
    interactable(false);
}

}  // namespace game::luckyheist
