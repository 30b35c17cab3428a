#pragma once

#include "engine/scene/Component.h"

namespace engine {
class Slider;
class Text;
}  // namespace engine

namespace game {

struct PlayerXpDeltaComponent;

/// The player's experience. It can grow through several levels, at one speed.
class XpProgressBarWithLevel final : public engine::Component {
public:
    static const engine::ComponentClass type;

    /// Shows what there was before, for AnimateProgress to go on from.
    void InitProgressData(const PlayerXpDeltaComponent& delta, float tweenXpTime);
    void AnimateProgress();
    /// Shows what there is now, at once.
    void UpdateProgressData(const PlayerXpDeltaComponent& delta);

private:
    /// Of one level, and how many of its points the player has.
    struct Progress {
        int level = 0, xp = 0, largest = 0;

        float share() const;
    };

    void Show(const Progress& progress);

    engine::Ref<engine::Text> _playerLevel, _playerXp;
    engine::Ref<engine::Slider> _xpBar;
    Progress _from, _to;
    float _time = 0;
    int _tween = 0;
};

}  // namespace game
