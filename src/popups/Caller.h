#pragma once

#include <string>
#include <type_traits>
#include <typeinfo>

namespace game {

/// Who asks for a change, for the log: the rule that runs, unless a view passes itself.
class Caller {
public:
    Caller();
    template <class TObject>
    requires std::is_polymorphic_v<TObject> Caller(const TObject& object, const std::string& message = "")
        : Caller(typeid(object), message) {}

    const std::string& toString() const { return _message; }

private:
    Caller(const std::type_info& type, const std::string& message);

    std::string _message;
};

}  // namespace game
