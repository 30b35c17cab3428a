#pragma once

#include <functional>
#include <vector>

#include "engine/rx/Subscription.h"
#include "engine/scene/Routine.h"
#include "engine/scene/SceneObject.h"
#include "events/treasure_portal/module/Models.h"

namespace engine {
class Button;
class Image;
class Text;
}  // namespace engine

namespace game {
class CounterComponent;
}

namespace game::treasureportal {

class FeatureConfiguration;
class UIView_TextImageTuple;

/// A level is won: its chest opens, and what was in it flies to where it is counted.
class UIView_WinModal final : public engine::Component {
public:
    static const engine::ComponentClass type;

    /// Of the level of this index, but out of sight. What was won counts when it arrives, though the player has it
    /// already. Then that is confirmed, and the window goes.
    void Init(const FeatureConfiguration& portal, int level, CounterComponent& pickaxes, std::function<void()> confirm);
    void Show();

private:
    struct Flight {
        Reward What;
        engine::Ref<CounterComponent> Counter;
        /// What the player has, with the reward. None for what isn't counted here.
        std::function<std::int64_t()> Total;
    };

    void Add(Flight flight);
    void HoldBack();
    void PlayChestSound();
    engine::Routine CollectRoutine();

    engine::Ref<engine::Text> _header;
    /// Only after the last level.
    engine::Ref<engine::SceneObject> _subheader;
    engine::Ref<engine::Image> _closedChest, _openChest;
    std::vector<engine::Ref<UIView_TextImageTuple>> _resourceViews;
    engine::Ref<engine::Button> _confirm;
    engine::Ref<CounterComponent> _wallet;
    /// With a ParticleMagnet.
    engine::Ref<engine::SceneObject> _resourceFlyingToTarget;

    std::vector<Flight> _flights;
    std::function<void()> _confirmed;
    engine::Subscription _click;
};

}  // namespace game::treasureportal
