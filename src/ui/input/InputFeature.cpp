#include "ecs/Systems.h"
#include "match_views/DicesSelectPopup.h"
#include "match_views/DoublePopups.h"
#include "match_views/GameplayScreenForegroundView.h"
#include "match_views/HandlePointViewInputSystem.h"
#include "match_views/InGameMenuView.h"
#include "match_views/OpponentLeftPopupView.h"
#include "match_views/ResignPopupView.h"
#include "match_views/TurnButtons.h"
#include "multiplayer/MatchingPopupView.h"
#include "ui/input/HandleViewInputSystem.h"

namespace game {
namespace {

class SystemsByView {
public:
    explicit SystemsByView(Contexts& contexts) : _contexts(contexts) {}

    template <class TSystem>
    void Add() {
        auto system = std::make_unique<TSystem>(_contexts);
        const int view = system->view();
        _systems[view] = std::move(system);
    }
    void Add(const ViewInput& input) {
        auto system = std::make_unique<HandleViewInputSystem>(_contexts, input.view);
        input.describe(_contexts, *system);
        _systems[input.view] = std::move(system);
    }
    void MoveTo(ecs::Feature& feature) {
        for (auto& [view, system] : _systems) feature.Add(std::move(system));
    }

private:
    Contexts& _contexts;
    std::map<int, std::unique_ptr<HandleViewInputSystem>> _systems;
};

}  // namespace

/// What the elements of all views are for.
void InputFeature(ecs::Feature& inputs, Contexts& contexts) {
    // One line a view, wherever it stands: systems.Add<HandleResignPopupViewInputSystem>();
    SystemsByView systems(contexts);
    systems.Add<HandleAutoRollToggleViewInputSystem>();
    systems.Add<HandleDicesSelectPopupViewInputSystem>();
    systems.Add<HandleDoubleOfferPopupViewInputSystem>();
    systems.Add<HandleGameplayScreenForegroundViewInputSystem>();
    systems.Add<HandleInGameMenuViewInputSystem>();
    systems.Add<HandleOpponentLeftPopupViewInputSystem>();
    systems.Add<HandlePointViewInputSystem>();
    systems.Add<HandleResignPopupViewInputSystem>();
    systems.Add<HandleRollButtonViewInputSystem>();
    systems.Add<HandleUndoButtonViewInputSystem>();
    systems.Add<HandleMatchingPopupViewInputSystem>();
    for (const ViewInput* input : ViewInput::all()) systems.Add(*input);
    systems.MoveTo(inputs);
}

}  // namespace game
