#pragma once

#include "engine/rx/Subscription.h"
#include "engine/scene/Routine.h"
#include "engine/scene/SceneObject.h"
#include "events/treasure_portal/module/FeatureConfiguration.h"

namespace engine {
class Button;
class ClipPlayer;
}  // namespace engine

namespace game {
class CountdownView;
class CounterComponent;
}  // namespace game

namespace game::treasureportal {

class PlacementFoundAnimation;
class Tutorial;
class UIView_Grid;
class UIView_LevelMap;
class UIView_PortalPlacements;
class UIView_WinModal;

/// One visit to the portal: the player digs, and everything around the ground follows. Whoever ends the visit switches
/// it off, and nothing of it goes on.
class GameplayScreen final : public engine::Component {
public:
    static const engine::ComponentClass type;

    /// Of an event that can be played.
    void Init(FeatureConfiguration& configuration);

private:
    void OnDisabled() override;

    /// The first one of the visit, or the next.
    void InitializeLevel(bool isNext);
    void InitializeButtons();
    /// Who leaves while the arch opens gets the prize first.
    void PressExit();
    /// The only place where the ground is locked and unlocked.
    void UpdateGridLock();

    void OnClickTile(const Point& coordinates);
    void ClickCallbackHandler();
    void PlayerResourcesChangedHandler(const FeatureConfiguration::ResourceChange& change);
    void ShowNoPickaxes();
    void HandlePlacementFound(int index);
    void WinConditionsMetHandler(int level);
    void OnPrizeCollected();
    /// Without waiting for the arch.
    void ShowPrize();
    void ShowInfo();

    engine::Routine ExitOnTimeOver();
    engine::Routine ShowClickBufferingRoutine();
    engine::Routine WelcomeRoutine();
    engine::Routine ShowRewardScreenRoutine();
    engine::Routine ShowReward(int amount);
    engine::Routine NextLevelRoutine();
    engine::Routine Play(std::string clip);

    engine::Ref<FeatureConfiguration> _config;
    engine::Ref<UIView_Grid> _grid;
    engine::Ref<UIView_LevelMap> _levelMap;
    engine::Ref<UIView_PortalPlacements> _portalPlacements;
    engine::Ref<PlacementFoundAnimation> _placementFoundAnimation;
    engine::Ref<Tutorial> _tutorial;
    engine::Ref<CountdownView> _timer;
    engine::Ref<CounterComponent> _resourceCounter;
    engine::Ref<engine::Button> _exit, _info;
    engine::Ref<engine::SceneObject> _hud, _buffering, _panels, _bareGround;
    engine::Ref<engine::ClipPlayer> _transition;
    /// Templates.
    engine::Ref<engine::SceneObject> _tooltip, _infoPanel, _rewardPanel, _winModal;

    /// Between two levels nobody digs.
    bool _duringGameplay = false;
    int _bufferingRoutine = 0, _winRoutine = 0;
    /// From the moment that the server gives it until it is collected.
    engine::Ref<UIView_WinModal> _prize;
    bool _isLeaving = false;
    engine::Ref<engine::SceneObject> _noPickaxes;
    /// Explains or hands out something at the moment.
    engine::Ref<engine::SceneObject> _runtimePanel;
    engine::Subscriptions _subscriptions;
};

}  // namespace game::treasureportal
