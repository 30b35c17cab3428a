/*
 * Turns engine events on a control into InputEvent entities addressed to its view. Receives
 * chooses the kinds and OnEvent converts them. PushEvent creates an entity only if there is a
 * view, the control is interactable, input isn't blocked and the type is wanted. Some elements
 * then block all input for a number of frames.
 */
#include "ui/input/InputBase.h"

#include <algorithm>
#include <string_view>

#include "app/ViewsLookup.h"
#include "contexts/Contexts.h"
#include "contexts/Input.h"
#include "engine/scene/Fields.h"
#include "ui/input/HandleViewInputSystem.h"
#include "ui/input/InputBlocking.h"

namespace game {

const engine::ComponentClass InputBase::type =
    engine::Describe<InputBase>("InputBase", {{"element", &InputBase::ElementAlias}});

// Receives and OnEvent cast one enum to the other by number, so their values have to stay in step.
static_assert(static_cast<int>(InputEventType::Cancel) == static_cast<int>(engine::EventKind::Cancel));

// clang-format off
static constexpr std::pair<std::string_view, int> blockers[] = {
    {"BlackjackGameButton", 6}, {"HLGameButton", 6}, {"RoulletGameButton", 6}, {"SlotsGameButton", 6},
    {"QuestsButton", 4}, {"ItemsStoreButton", 4}, {"FreeCoinsButton", 4}, {"BuyCoins", 4},
    {"SettingsButton", 4}, {"FbLogInToggle", 60}, {"AppleSignInLogInToggle", 60}, {"GgsLogInToggle", 60},
    {"LogInFacebook", 60}, {"SignInWithApple", 60}, {"PlayAsGuest", 60}
};
// clang-format on

/// How many frames all input stops after a tap on the element.
static int FramesToBlockAfter(std::string_view element) {
    // "BuyCoins" gives 4; a name that isn't listed gives 0, which blocks nothing.
    const auto blocker = std::ranges::find(blockers, element, [](const auto& blocker) { return blocker.first; });
    return blocker == std::end(blockers) ? 0 : blocker->second;
}

static InputContext& Input() { return Contexts::sharedInstance().input(); }

/// Views without a name leave their elements to the one that they stand in.
static ViewBase* ViewOf(const engine::SceneObject& element) {
    ViewBase* nearest = element.GetComponentInParent<ViewBase>();
    for (ViewBase* view = nearest; view;) {
        if (view->GetAliasId() != ViewsLookup::UnknownAliasId) return view;
        // Goes on from the parent, or the same nameless view would be found again. If no view
        // above has a name, the nearest one is returned, which may be null.
        const engine::SceneObject* above = view->object().parent();
        view = above ? above->GetComponentInParent<ViewBase>() : nullptr;
    }
    return nearest;
}

ViewBase* InputBase::View() const {
    // The view is looked up once and kept, so an element that moves under another view still
    // reports to the first. A null isn't kept but looked up again.
    if (!_view) _view = ViewOf(object());
    return _view.get();
}

int InputBase::ViewAlias() const { return View() ? View()->GetAliasId() : ViewsLookup::UnknownAliasId; }

bool InputBase::Reports(InputEventType type) const {
    return type == InputEventType::PointerClick ||
           IsHandled(ViewAlias(), ViewsLookup::GetIdByElement(ElementAlias), type);
}

bool InputBase::Receives(engine::EventKind kind) const {
    // Whatever it reports, others ask which element was touched last.
    return kind == engine::EventKind::Select || Reports(static_cast<InputEventType>(kind));
}

void InputBase::OnEvent(engine::EventKind kind, const engine::EventData& data) {
    PushEvent(static_cast<InputEventType>(kind), data);
}

bool InputBase::Accepts(InputEventType type, const engine::EventData& data) const {
    // Pointer input counts only with button 0. Events with other data, or with none, skip this
    // test.
    const auto* pointer = dynamic_cast<const engine::PointerInputData*>(data.get());
    if (pointer && pointer->button != 0) return false;
    return Interactable && !IsInputBlocked(Input()) && Reports(type);
}

InputEntity* InputBase::PushEvent(InputEventType type, const engine::EventData& data) {
    if (!View() || !Accepts(type, data)) return nullptr;
    // Set only after Accepts, which would otherwise refuse this very event. One from
    // "SettingsButton" is still reported, and the block of 4 frames meets those that follow.
    if (const int frames = FramesToBlockAfter(ElementAlias)) BlockInput(Input(), ElementAlias, frames);
    InputEntity& event = Input().CreateEntity();
    event.AddInputEvent(ViewAlias(), View()->ViewId, ViewsLookup::GetIdByElement(ElementAlias), type, data);
    return &event;
}

void InputBase::Block(bool isUsable) {
    auto& before = TempInteractableValueForBlockEverythingFeature;
    // Only the first Block saves the value. If Interactable was true, Block(false), Block(true)
    // and Block(false) in a row still let Unblock restore true.
    if (!before) before = Interactable;
    Interactable = isUsable;
}

void InputBase::Unblock() {
    // Emptied so that the next Block saves afresh. Without a saved value Interactable stays as it
    // is, so Unblock does no harm to an element that was never blocked.
    if (const auto before = std::exchange(TempInteractableValueForBlockEverythingFeature, {})) Interactable = *before;
}

}  // namespace game
