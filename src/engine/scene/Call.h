#pragma once

#include <string>
#include <string_view>

#include "engine/scene/Component.h"

namespace engine {

struct Operation;

/// An operation bound to an event in a view file: click="OpenLink.Open", or click="Tabs.Show 2" with an argument.
/// Does nothing when it isn't bound or its component is gone.
class Call {
public:
    Call() = default;
    Call(Component& target, const Operation& operation, std::string argument = "")
        : _target(target), _operation(&operation), _argument(std::move(argument)) {}

    void operator()() const { (*this)(_argument); }
    /// For events that carry a value, when the file gives none.
    void operator()(std::string_view value) const;

private:
    Ref<Component> _target;
    const Operation* _operation = nullptr;
    std::string _argument;
};

}  // namespace engine
