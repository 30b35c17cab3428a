#pragma once

#include <functional>
#include <memory>
#include <string>

namespace ecs {
class Feature;
class System;
}  // namespace ecs

namespace game {

class Contexts;

/// A feature that needs no line in the root list: it announces itself in its own .cpp.
///
///     static const DynamicFeature feature("InputFeature", [](Contexts& contexts) { return std::make_unique<...>(); });
class DynamicFeature {
public:
    using Create = std::function<std::unique_ptr<ecs::System>(Contexts&)>;

    DynamicFeature(std::string name, Create create);

    /// Adds all of them, in an order that doesn't depend on how the program was linked.
    static void AddAll(ecs::Feature& root, Contexts& contexts);
};

}  // namespace game
