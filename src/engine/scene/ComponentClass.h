#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/Component.h"

namespace engine {

struct TrackValue;
class ViewScope;

/// One value that view files set and clips animate. Fields.h says which types it may have.
struct Field {
    std::string_view name;
    /// Throws ViewError when the text doesn't fit.
    std::function<void(Component&, std::string_view text, const ViewScope&)> read;
    /// Empty when a clip can't drive it.
    std::function<void(Component&, const TrackValue&)> animate;
    /// A reference: without it the component would have nothing to work with.
    bool isRequired = false;
};

/// An operation that controls and clips call by name: <Button click="OpenLink.Open"/>, <Event call="PlaySound"/>.
struct Operation {
    std::string_view name;
    std::function<void(Component&, std::string_view argument)> call;
};

/// A component class as view files know it. Each class describes itself once, in its own .cpp, with Fields.h:
///
///     const ComponentClass CircularTimer::type = Describe<CircularTimer>("CircularTimer", {
///         {"ring", &CircularTimer::_ring},
///         {"clockwise", &CircularTimer::_isClockwise},
///     });
class ComponentClass {
public:
    using Make = std::unique_ptr<Component> (*)();

    /// Without make it is only a base of others.
    ComponentClass(std::string_view name, Make make, std::vector<Field> fields, std::vector<Operation> operations = {},
                   const ComponentClass* base = nullptr);
    ComponentClass(const ComponentClass&) = delete;

    /// Null when no class has that name.
    static const ComponentClass* Find(std::string_view name);
    static const std::vector<const ComponentClass*>& all();

    std::string_view name() const { return _name; }
    bool Is(const ComponentClass& other) const;
    /// Its own and its base class's.
    const Field* FindField(std::string_view name) const;
    const Operation* FindOperation(std::string_view name) const;
    /// Its own and its base class's.
    std::vector<const Field*> requiredFields() const;
    std::unique_ptr<Component> Create() const;

private:
    static std::vector<const ComponentClass*>& list();

    std::string_view _name;
    Make _make;
    std::vector<Field> _fields;
    std::vector<Operation> _operations;
    const ComponentClass* _base;
};

}  // namespace engine
