#pragma once

#include <string>

#include "engine/Log.h"
#include "engine/scene/Component.h"
#include "engine/scene/ComponentClass.h"

namespace engine {

/// Keeps an exception that leaves a component's hook from everybody else: it is logged.
template <class TAction>
void Guarded(const Component& component, const char* hook, TAction&& action) {
    try {
        action();
    } catch (...) {
        LogException(std::string(component.type().name()) + "." + hook);
    }
}

}  // namespace engine
