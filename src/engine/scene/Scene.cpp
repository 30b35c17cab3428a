/*
 * Holds the root objects of a tree, switches them on together and destroys them together.
 */
#include "engine/scene/Scene.h"

namespace engine {

Scene::Scene(std::string name) : _name(std::move(name)) {}

Scene::~Scene() = default;

SceneObject::List Scene::roots() const {
    SceneObject::List list;
    for (const auto& root : _roots) list.push_back(root.get());
    return list;
}

void Scene::Activate() {
    _isLoaded = true;
    // Hooks may move or destroy roots, so this loops over a copy and checks each again.
    for (SceneObject* root : roots())
        if (root->_scene == this && !root->_parent) root->Update();
}

void Scene::Clear() {
    while (!_roots.empty()) _roots.back()->DestroyNow();
    _isLoaded = false;
}

}  // namespace engine
