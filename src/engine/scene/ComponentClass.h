#pragma once

#include <functional>
#include <initializer_list>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/Component.h"

namespace engine {

/// Where a view file is being read: resolves names to objects, pictures and sounds, and tells where an error is.
class ViewScope;

/// One value that view files set and clips animate. Fields.h has the readers for every type that a field may have.
struct Field {
    std::string_view name;
    /// Throws ViewError when the text doesn't fit.
    std::function<void(Component&, std::string_view text, const ViewScope&)> read;
    /// Empty unless the value is a number, a flag, a colour or a sprite: what a clip's track can drive.
    std::function<void(Component&, const class TrackValue&)> animate;
};

/// An operation that controls and clips call by name: <Button click="OpenLink.Open"/>, <Event call="PlaySound"/>.
struct Operation {
    std::string_view name;
    std::function<void(Component&, std::string_view argument)> call;
};

/// A component class as view files know it. Each class names its fields once, in its own .cpp:
///
///     const ComponentClass CircularTimer::type = Describe<CircularTimer>("CircularTimer", {
///         {"ring", &CircularTimer::_ring},
///         {"clockwise", &CircularTimer::_isClockwise},
///     });
class ComponentClass {
public:
    using Make = std::unique_ptr<Component> (*)();

    ComponentClass(std::string_view name, Make make, std::vector<Field> fields, std::vector<Operation> operations = {},
                   const ComponentClass* base = nullptr);
    ComponentClass(const ComponentClass&) = delete;

    /// Null when no class has that name.
    static const ComponentClass* Find(std::string_view name);
    static const std::vector<const ComponentClass*>& all();

    std::string_view name() const { return _name; }
    /// Its own and its base class's.
    const Field* FindField(std::string_view name) const;
    const Operation* FindOperation(std::string_view name) const;
    std::unique_ptr<Component> Create() const;

private:
    std::string_view _name;
    Make _make;
    std::vector<Field> _fields;
    std::vector<Operation> _operations;
    const ComponentClass* _base;
};

}  // namespace engine
