/*
 * Keeps the tree in which an object is owned by its parent's child list or, at the top, by its
 * scene's root list. Switching, reparenting and creating end in Update, which compares whether the
 * object should be live with whether it is, and passes a change on to components and children.
 * Destruction switches the object off, hands its ownership to the stage and then ends its life, so
 * that Refs read as absent while the memory is still there.
 */
#include "engine/scene/SceneObject.h"

#include <algorithm>
#include <stdexcept>

#include "engine/scene/ComponentClass.h"
#include "engine/scene/Guarded.h"
#include "engine/scene/StageParts.h"

namespace engine {

SceneObject::SceneObject(std::string name, Scene& scene, SceneObject* parent)
    : _name(std::move(name)), _scene(&scene), _parent(parent), _transform(*this) {
    // Copied once: a later change of the parent's layer doesn't reach this object.
    if (parent) _layer = parent->_layer;
}

SceneObject::~SceneObject() = default;

SceneObject& SceneObject::Create(std::string name, SceneObject* parent) {
    SceneObject& object = Make(std::move(name), parent ? *parent->_scene : Stage::current().activeScene(), parent);
    object.Update();
    return object;
}

SceneObject& SceneObject::Make(std::string name, Scene& scene, SceneObject* parent) {
    Siblings& siblings = parent ? parent->_children : scene._roots;
    return *siblings.emplace_back(new SceneObject(std::move(name), scene, parent));
}

SceneObject::Siblings& SceneObject::siblings() const { return _parent ? _parent->_children : _scene->_roots; }

std::string SceneObject::path() const { return _parent ? _parent->path() + "/" + _name : _name; }

void SceneObject::MoveTo(Scene& scene) {
    _scene = &scene;
    for (const auto& child : _children) child->MoveTo(scene);
}

void SceneObject::parent(SceneObject* parent, bool keepWorldPlace) {
    // Checked before anything moves, as an object below itself would be cut off from the tree and
    // own itself.
    for (const SceneObject* object = parent; object; object = object->_parent)
        if (object == this) throw std::logic_error(path() + " can't be moved below itself");
    if (parent == _parent || !_scene) return;
    // World values depend on the parent, so they are read before it changes.
    const Vector3 position = _transform.position(), angles = _transform.angles(), scale = _transform.worldScale();

    Siblings& old = siblings();
    const auto place = old.begin() + siblingIndex();
    // Holds the object while it is in neither list; erasing the owning pointer itself would delete
    // it.
    std::unique_ptr<SceneObject> self = std::move(*place);
    old.erase(place);
    // Must precede the next call of siblings(), which picks the list by _parent. Without a parent
    // the object joins the roots of the scene it is already in.
    _parent = parent;
    if (parent) MoveTo(*parent->_scene);
    siblings().push_back(std::move(self));
    _transform.Resized();

    if (keepWorldPlace) {
        const Vector3 outer = parent ? parent->_transform.worldScale() : Vector3(1, 1, 1);
        // A world scale of 2 below a parent of scale 4 gives a local scale of 0.5. Below a scale
        // of 0 the world value is taken as it is, to avoid dividing by zero.
        const auto share = [](float inner, float outer) { return outer == 0 ? inner : inner / outer; };
        _transform.localScale({share(scale.x, outer.x), share(scale.y, outer.y), share(scale.z, outer.z)});
        _transform.angles(angles);
        _transform.position(position);
    }
    Update();
}

SceneObject::List SceneObject::children() const {
    List list;
    for (const auto& child : _children) list.push_back(child.get());
    return list;
}

SceneObject* SceneObject::Child(int index) const {
    return index >= 0 && index < childCount() ? _children[index].get() : nullptr;
}

// Searches depth first, so a match deep below the first child comes before a second child of that
// name. A path may begin at any depth: if "Panel" matches but has no "Title" below it, the search
// for "Panel/Title" goes on inside that Panel and then among its siblings.
SceneObject* SceneObject::Find(std::string_view path) const {
    const std::size_t slash = path.find('/');
    const std::string_view first = path.substr(0, slash);
    for (const auto& child : _children) {
        if (child->_name == first) {
            if (slash == path.npos) return child.get();
            if (SceneObject* found = child->Find(path.substr(slash + 1))) return found;
        }
        if (SceneObject* found = child->Find(path)) return found;
    }
    return nullptr;
}

int SceneObject::siblingIndex() const {
    const Siblings& all = siblings();
    const auto isThis = [this](const auto& sibling) { return sibling.get() == this; };
    return static_cast<int>(std::find_if(all.begin(), all.end(), isThis) - all.begin());
}

void SceneObject::siblingIndex(int index) {
    Siblings& all = siblings();
    const auto from = all.begin() + siblingIndex();
    const auto to = all.begin() + std::clamp(index, 0, static_cast<int>(all.size()) - 1);
    // Moving b in a, b, c, d to index 3 rotates b, c, d by one and gives a, c, d, b.
    if (from < to) std::rotate(from, from + 1, to + 1);
    if (to < from) std::rotate(to, from, from + 1);
}

// Doesn't ask whether the scene is loaded, so this can be true while _isLive is still false.
bool SceneObject::activeInHierarchy() const {
    return _isActive && (_parent ? _parent->activeInHierarchy() : _scene != nullptr);
}

void SceneObject::SetActive(bool value) {
    _isActive = value;
    Update();
}

void SceneObject::Update() {
    const bool shouldLive = _isActive && (_parent ? _parent->_isLive : _scene && _scene->isLoaded());
    if (shouldLive == _isLive) return;
    // Set before the hooks run: if one switches the object back, the nested Update sees the change
    // and handles it, and the loops below stop.
    _isLive = shouldLive;
    // Hooks may change all of this: each step looks at how things stand by then.
    for (std::size_t i = 0; i < _components.size() && _isLive == shouldLive; ++i) _components[i]->Update();
    for (SceneObject* child : children())
        if (_isLive == shouldLive && child->_parent == this) child->Update();
}

Component& SceneObject::Add(const ComponentClass& type) {
    Component& component = *_components.emplace_back(type.Create());
    // Owner and class have to be in place before Update, whose hooks may ask for them.
    component._object = this;
    component._class = &type;
    component.Update();
    return component;
}

void SceneObject::Remove(Component& component) {
    component.EndExistence();
    const auto place = std::ranges::find(_components, &component, &std::unique_ptr<Component>::get);
    // Ownership passes to the stage, so the component isn't deleted while one of its own methods
    // may still be running.
    Stage::current()._parts->destroyedComponents.push_back(std::move(*place));
    _components.erase(place);
}

void SceneObject::TellResized() {
    for (std::size_t i = 0; i < _components.size() && _isLive; ++i) {
        Component& component = *_components[i];
        // Only running components are told, and an exception from one doesn't keep the next from
        // being told.
        if (!component._isRunning) continue;
        if (auto* hook = dynamic_cast<ResizeHook*>(&component))
            Guarded(component, "OnResized", [&] { hook->OnResized(); });
    }
}

// Only queues the object, which stays in the tree and live until the queue is worked off.
void SceneObject::Destroy() { Stage::current()._parts->doomedObjects.emplace_back(*this); }

void SceneObject::DestroyAfter(float seconds) {
    // Captures a Ref instead of this, as the object may be destroyed before the time is up.
    const auto destroy = [self = Ref(*this)] {
        if (self) self->Destroy();
    };
    Stage::current().After(seconds, destroy).Forget();
}

void SceneObject::DestroyNow() {
    // A destroyed object has no scene, so a second call does nothing.
    if (!_scene) return;
    _isActive = false;
    // Switches everything below off while the object still has its place in the tree.
    Update();
    Siblings& all = siblings();
    // Looked up after Update, since hooks may have reordered the siblings.
    const auto place = all.begin() + siblingIndex();
    Stage::current()._parts->destroyedObjects.push_back(std::move(*place));
    all.erase(place);
    EndExistence();
    _parent = nullptr;
}

void SceneObject::EndExistence() {
    // Components and children go first, while this object's scene is still set and Refs to it
    // still resolve.
    for (std::size_t i = 0; i < _components.size(); ++i) _components[i]->EndExistence();
    for (SceneObject* child : children()) child->EndExistence();
    _scene = nullptr;
    _transform.EndLife();
    EndLife();
}

}  // namespace engine
