#include "lobby/TopBarView.h"

#include "engine/scene/Fields.h"
#include "engine/scene/Stage.h"
#include "popups/PopupRequests.h"

namespace game {

const engine::ComponentClass TopBarView::type = engine::Describe<TopBarView>(
    "TopBarView", {{"panel", &TopBarView::_panel}, {"states", &TopBarView::_activeInStates}}, {},
    &ReactiveViewBase::type);

void TopBarView::UpdatedState() {
    _turningOff.End();
    _panel->SetActive(std::ranges::count(_activeInStates, State->State) > 0);
}

void TopBarView::UpdatedOpened() {
    if (Opened->Show && AreEquals(Opened->Alias, BackBluredPopups))
        _turningOff = engine::Stage::current().After(1, [this] { _panel->SetActive(false); });
}

void TopBarView::UpdatedClosed() {
    if (State && AreEquals(Closed->Alias, BackBluredPopups)) UpdatedState();
}

}  // namespace game
