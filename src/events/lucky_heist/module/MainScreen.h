#pragma once

#include <vector>

#include "engine/Math.h"
#include "engine/scene/Routine.h"
#include "engine/scene/SceneObject.h"

namespace engine {
class ClipPlayer;
class Image;
class Text;
}  // namespace engine

namespace game {
class CountdownView;
}

namespace game::luckyheist {

class AudioManager;
class LuckyHeistConfiguration;

/// The door of the next level, and a fuse as long as the dynamite that has been collected for it.
class MainScreen final : public engine::Component {
public:
    static const engine::ComponentClass type;

    void Show(const LuckyHeistConfiguration& config);
    void Hide() { object().SetActive(false); }
    /// The door stays shut, and the player may try again.
    void ShowFuseOut();

    /// The dynamite that the level costs goes.
    engine::Routine BurnFuse();
    engine::Routine BlowUpDoor();

private:
    void ShowWhatIsCollected();
    /// So much of the fuse is left, from 0 to 1.
    void ShowResource(float held, float fuse);
    void ShowLevels();

    engine::Ref<AudioManager> _audioManager;
    engine::Ref<engine::ClipPlayer> _door;
    engine::Ref<engine::Image> _fuse;
    engine::Ref<engine::Text> _resource;
    /// Of its words, before and when there is enough.
    engine::Color _belowProgress, _completeProgress;
    engine::Ref<engine::SceneObject> _spark, _notEnoughDynamiteMessage, _lightAgain, _levelBubble;
    engine::Ref<CountdownView> _countdownTimer;
    std::vector<engine::SceneObject*> _levelBubbles;
    const LuckyHeistConfiguration* _config = nullptr;
};

}  // namespace game::luckyheist
