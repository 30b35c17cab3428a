/*
 * Gives a view access to the shared contexts, an id looked up by its class name, and the inputs in
 * its part of the scene tree.
 */
#include "app/ViewBase.h"

#include "app/ViewsLookup.h"
#include "contexts/Contexts.h"
#include "engine/scene/Fields.h"
#include "engine/scene/SceneObject.h"

namespace game {

const engine::ComponentClass ViewBase::type = engine::Describe<ViewBase>("ViewBase", {{"view-id", &ViewBase::ViewId}});

Contexts& ViewBase::C() { return Contexts::sharedInstance(); }

std::string ViewBase::GetAliasName() const {
    // A class Shop gives ShopView, and ShopView stays as it is.
    std::string name(Component::type().name());
    return name.ends_with("View") ? name : name + "View";
}

int ViewBase::GetAliasId() {
    if (!_alias) _alias = ViewsLookup::GetIdByElement(GetAliasName());
    return *_alias;
}

static void AddInputs(const engine::SceneObject& object, std::vector<IInputBase*>& inputs) {
    for (IInputBase* input : object.GetComponents<IInputBase>()) inputs.push_back(input);
    // A child with its own ViewBase is skipped with all below it.
    for (const engine::SceneObject* child : object.children())
        if (!child->GetComponent<ViewBase>()) AddInputs(*child, inputs);
}

std::vector<IInputBase*> ViewBase::GetChildInputs() const {
    std::vector<IInputBase*> inputs;
    AddInputs(object(), inputs);
    return inputs;
}

}  // namespace game
