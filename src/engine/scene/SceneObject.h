#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/scene/Component.h"
#include "engine/scene/Transform.h"

namespace engine {

class Scene;
class ViewBuilder;
struct ViewNode;

/// A node of the scene tree. Its components give it looks and behaviour.
class SceneObject final : public Referable {
public:
    using List = std::vector<SceneObject*>;

    /// A new object at the end of the parent's children, or at the top of the active scene.
    static SceneObject& Create(std::string name, SceneObject* parent = nullptr);
    ~SceneObject();

    const std::string& name() const { return _name; }
    void name(std::string name) { _name = std::move(name); }
    /// "root/.../name"
    std::string path() const;
    /// Decides which cameras see it; children of a new layer keep theirs.
    const std::string& layer() const { return _layer; }
    void layer(std::string layer) { _layer = std::move(layer); }

    Transform& transform() { return _transform; }

    /// Null once it has been destroyed.
    Scene* scene() const { return _scene; }
    SceneObject* parent() const { return _parent; }
    void parent(SceneObject* parent, bool keepWorldPlace = false);
    /// A copy, so that a loop over it may change the tree.
    List children() const;
    int childCount() const { return static_cast<int>(_children.size()); }
    SceneObject* Child(int index) const;
    /// The first descendant of that name or path ("Panel/Title"), inactive ones included.
    SceneObject* Find(std::string_view path) const;
    int siblingIndex() const;
    void siblingIndex(int index);

    bool activeSelf() const { return _isActive; }
    bool activeInHierarchy() const;
    void SetActive(bool value);

    template <class T>
    T& AddComponent() {
        return dynamic_cast<T&>(Add(T::type));
    }
    Component& Add(const ComponentClass& type);

    /// Components are found by class or by interface, in the order in which they were added.
    template <class T>
    T* GetComponent() const;
    template <class T>
    std::vector<T*> GetComponents() const;
    /// On this object or the nearest ancestor that has one.
    template <class T>
    T* GetComponentInParent() const;
    template <class T>
    T* GetComponentInChildren(bool includeInactive = false) const;
    /// On this object and its descendants, depth first.
    template <class T>
    std::vector<T*> GetComponentsInChildren(bool includeInactive = false) const;

    /// Builds the object again from the view file it came from, with everything below it, as the file has it.
    SceneObject& Copy(SceneObject* parent) const;

    /// At the end of this frame; every Ref reads as absent from then on.
    void Destroy();
    void DestroyAfter(float seconds);
    void DestroyNow();

private:
    friend class Component;
    friend class Scene;
    friend class Stage;
    friend class Transform;
    friend class ViewBuilder;

    using Siblings = std::vector<std::unique_ptr<SceneObject>>;

    SceneObject(std::string name, Scene& scene, SceneObject* parent);

    /// Without hooks until Update.
    static SceneObject& Make(std::string name, Scene& scene, SceneObject* parent);
    Siblings& siblings() const;
    void MoveTo(Scene& scene);
    /// Brings the hooks of everything below up to date with what is switched on.
    void Update();
    void TellResized();
    void Remove(Component& component);
    void EndExistence();

    std::string _name, _layer;
    Scene* _scene = nullptr;
    SceneObject* _parent = nullptr;
    Siblings _children;
    std::vector<std::unique_ptr<Component>> _components;
    Transform _transform;
    std::shared_ptr<const ViewNode> _source;
    bool _isActive = true;
    /// Whether its components have been told that they run: later than _isActive while a view is being built.
    bool _isLive = false;
};

template <class T>
T* SceneObject::GetComponent() const {
    for (const auto& component : _components)
        if (T* found = dynamic_cast<T*>(component.get())) return found;
    return nullptr;
}

template <class T>
std::vector<T*> SceneObject::GetComponents() const {
    std::vector<T*> found;
    for (const auto& component : _components)
        if (T* match = dynamic_cast<T*>(component.get())) found.push_back(match);
    return found;
}

template <class T>
T* SceneObject::GetComponentInParent() const {
    for (const SceneObject* object = this; object; object = object->_parent)
        if (T* found = object->GetComponent<T>()) return found;
    return nullptr;
}

template <class T>
T* SceneObject::GetComponentInChildren(bool includeInactive) const {
    const std::vector<T*> found = GetComponentsInChildren<T>(includeInactive);
    return found.empty() ? nullptr : found.front();
}

template <class T>
std::vector<T*> SceneObject::GetComponentsInChildren(bool includeInactive) const {
    std::vector<T*> found;
    if (!includeInactive && !activeInHierarchy()) return found;
    found = GetComponents<T>();
    for (const auto& child : _children) {
        if (!includeInactive && !child->_isActive) continue;
        for (T* match : child->GetComponentsInChildren<T>(includeInactive)) found.push_back(match);
    }
    return found;
}

}  // namespace engine
