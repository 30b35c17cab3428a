#pragma once

#include <vector>

#include "engine/scene/SceneObject.h"

namespace engine {
class CanvasGroup;
class Image;
}  // namespace engine

namespace game::treasureportal {

struct Placement;

/// A tablet of the arch, with the hollow for one treasure.
class UIView_PortalPlacement final : public engine::Component {
public:
    static const engine::ComponentClass type;

    void Init(const Placement& placement);
    /// Its treasure has come, and it begins to shine.
    void TurnOn();
    /// As bright as it can, for the door that is about to open.
    void Glow(float seconds);
    /// Out of the way.
    void AnimateOut();

private:
    void Shine(float from, float to, float seconds);

    engine::Ref<engine::Image> _closed, _opened, _light;
    engine::Ref<engine::CanvasGroup> _group;
};

/// The arch beside the ground: a tablet for each treasure, and the way behind them.
class UIView_PortalPlacements final : public engine::Component {
public:
    static const engine::ComponentClass type;

    void Init(const std::vector<Placement>& placements);
    /// In the level's order; none when no arch has as many.
    const std::vector<UIView_PortalPlacement*>& ActivePlacements() const { return _slots; }
    /// Null when no arch has a place for it.
    UIView_PortalPlacement* GetPlacement(int index) const;
    void ShowOpenedPortal();

private:
    engine::Routine LeaveRoutine();

    /// One for each number of treasures.
    std::vector<engine::Ref<engine::SceneObject>> _doors;
    engine::Ref<engine::Image> _openedPortal;
    std::vector<UIView_PortalPlacement*> _slots;
};

}  // namespace game::treasureportal
