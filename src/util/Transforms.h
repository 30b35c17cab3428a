#pragma once

#include "engine/scene/SceneObject.h"

namespace game {

/// These change one coordinate and keep the others.
void SetX(engine::Transform& transform, float x);
void SetY(engine::Transform& transform, float y);
void SetLocalX(engine::Transform& transform, float x);
void SetLocalY(engine::Transform& transform, float y);
void LocalRescaleX(engine::Transform& transform, float scale);
void RotateLocalZ(engine::Transform& transform, float degrees);

/// The outermost one above the object, or null.
template <class T>
T* GetTopComponentInHierarchy(const engine::SceneObject& object) {
    T* top = nullptr;
    for (const engine::SceneObject* parent = object.parent(); parent; parent = parent->parent())
        if (T* found = parent->GetComponent<T>()) top = found;
    return top;
}

}  // namespace game
