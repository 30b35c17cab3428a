/*
 * Gathers one input system for each view and hands them to the feature in ascending order of view
 * id. The constructor first adds the systems that have a class of their own, then those described
 * by ViewInput objects. Both kinds go into one map keyed by view id, so the order of the Add calls
 * does not decide the order in the feature.
 */
#include "ui/input/InputFeature.h"

#include "lobby/BoardDescriptionPopupView.h"
#include "lobby/ExitPopup.h"
#include "lobby/LevelUnlockedPopup.h"
#include "lobby/SpecialBoardsButtonsView.h"
#include "popups/views/ConsentPopups.h"
#include "popups/views/MessagePopups.h"
#include "popups/views/SessionPopups.h"
#include "popups/views/SettingsPopupView.h"
#include "ui/TopBarPanelView.h"
#include "ui/input/HandleViewInputSystem.h"
#include "ui/widgets/FullscreenButtonView.h"

namespace game {
namespace {

class SystemsByView {
public:
    explicit SystemsByView(Contexts& contexts) : _contexts(contexts) {}

    template <class TSystem>
    void Add() {
        auto system = std::make_unique<TSystem>(_contexts);
        const int view = system->view();
        // Assignment replaces what the map already holds for this view: of two systems with the
        // same id, the later one stays.
        _systems[view] = std::move(system);
    }
    void Add(const ViewInput& input) {
        auto system = std::make_unique<HandleViewInputSystem>(_contexts, input.view);
        // The description fills in the system while it is still at hand here; after the next line
        // the map owns it.
        input.describe(_contexts, *system);
        _systems[input.view] = std::move(system);
    }
    void MoveTo(ecs::Feature& feature) {
        // Empties the pointers but leaves their keys in the map, so it comes last and once.
        for (auto& [view, system] : _systems) feature.Add(std::move(system));
    }

private:
    Contexts& _contexts;
    // Sorted by key: views 7, 2 and 5, added in that order, leave as 2, 5, 7.
    std::map<int, std::unique_ptr<HandleViewInputSystem>> _systems;
};

}  // namespace

InputFeature::InputFeature(Contexts& contexts) {
    SystemsByView systems(contexts);
    systems.Add<HandleBoardDescriptionPopupViewInputSystem>();
    systems.Add<HandleExitPopupViewInputSystem>();
    systems.Add<HandleLevelUnlockedPopupViewInputSystem>();
    systems.Add<HandleConnectionLostPopupViewInputSystem>();
    systems.Add<HandleConsentPopupViewInputSystem>();
    systems.Add<HandleInfoModalPopupViewInputSystem>();
    systems.Add<HandleSessionExpiredPopupViewInputSystem>();
    systems.Add<HandleSettingsPopupViewInputSystem>();
    systems.Add<HandleSwitchSessionPopupViewInputSystem>();
    systems.Add<HandleTermsPopupViewInputSystem>();
    systems.Add<HandleWelcomePopupViewInputSystem>();
    systems.Add<HandleSpecialBoardsButtonsViewInputSystem>();
    systems.Add<HandleTopBarPanelViewInputSystem>();
    systems.Add<HandleFullscreenButtonViewInputSystem>();
    for (const ViewInput* input : ViewInput::all()) systems.Add(*input);
    systems.MoveTo(*this);
}

}  // namespace game
