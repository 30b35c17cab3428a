#include "ui/input/InputBase.h"

#include "app/ViewsLookup.h"
#include "contexts/Contexts.h"
#include "contexts/Input.h"
#include "engine/scene/Fields.h"
#include "ui/input/InputBlocking.h"
#include "ui/input/InputTables.h"

namespace game {

const engine::ComponentClass InputBase::type = engine::Describe<InputBase>(
    "InputBase", {{"element", &InputBase::ElementAlias}, {"close", &InputBase::IsCloseBehaviour}});

static_assert(static_cast<int>(InputEventType::Cancel) == static_cast<int>(engine::EventKind::Cancel));

static InputContext& Input() { return Contexts::sharedInstance().input(); }

ViewBase* InputBase::View() {
    if (!_view) _view = object().GetComponentInParent<ViewBase>();
    return _view.get();
}

int InputBase::ViewAlias() { return View() ? View()->GetAliasId() : ViewsLookup::UnknownAliasId; }

void InputBase::OnCreated() { Mask = EventsMaskOf(ViewAlias(), ViewsLookup::GetIdByElement(ElementAlias)); }

bool InputBase::Receives(engine::EventKind kind) const {
    // Whatever it reports, others ask which element was touched last.
    return kind == engine::EventKind::Select || (Mask >> static_cast<int>(kind) & 1) != 0;
}

void InputBase::OnEvent(engine::EventKind kind, const engine::EventData& data) {
    const auto type = static_cast<InputEventType>(kind);
    if (type == InputEventType::BeginDrag) _isDragInProgress = true;
    if (type == InputEventType::EndDrag) _isDragInProgress = false;
    PushEvent(type, data);
}

void InputBase::OnApplicationFocus(bool focused) {
    if (focused || !std::exchange(_isDragInProgress, false)) return;
    PushEvent(InputEventType::EndDrag, std::make_shared<engine::InputEventData>());
}

bool InputBase::Accepts(InputEventType type, const engine::EventData& data) const {
    const auto* pointer = dynamic_cast<const engine::PointerInputData*>(data.get());
    if (pointer && pointer->button != 0) return false;
    return Interactable && !IsInputBlocked(Input()) && (Mask >> static_cast<int>(type) & 1) != 0;
}

InputEntity* InputBase::PushEvent(InputEventType type, const engine::EventData& data) {
    if (!View() || !Accepts(type, data)) return nullptr;
    if (const int frames = FramesToBlockAfter(ElementAlias)) BlockInput(Input(), ElementAlias, frames);
    InputEntity& event = Input().CreateEntity();
    event.AddInputEvent(ViewAlias(), View()->ViewId, ViewsLookup::GetIdByElement(ElementAlias), type, data);
    return &event;
}

void InputBase::Block(bool isUsable) {
    auto& before = TempInteractableValueForBlockEverythingFeature;
    if (!before) before = Interactable;
    Interactable = isUsable;
}

void InputBase::Unblock() {
    if (const auto before = std::exchange(TempInteractableValueForBlockEverythingFeature, {})) Interactable = *before;
}

}  // namespace game
