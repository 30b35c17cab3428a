#pragma once

#include <concepts>
#include <cstdint>
#include <initializer_list>
#include <optional>
#include <span>
#include <type_traits>
#include <utility>

#include "engine/Math.h"
#include "engine/scene/Call.h"
#include "engine/scene/ComponentClass.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/ViewError.h"

namespace engine {

/// Where a field is being read.
class ViewScope {
public:
    /// Names are looked for from the object up to the top one, then from the one above: what a copied template stood
    /// in.
    ViewScope(SceneObject& object, SceneObject* top, SceneObject* above, FilePlace place)
        : _object(object), _top(top), _above(above), _place(std::move(place)) {}

    SceneObject& object() const { return _object; }
    const FilePlace& place() const { return _place; }
    /// The same for another place in a file.
    ViewScope At(FilePlace place) const { return {_object, _top, _above, std::move(place)}; }

    [[noreturn]] void Fail(const std::string& message) const { throw ViewError(_place, message); }

    /// The nearest object of that name or path: below this one, then below its parent, and so on up. "." is this one.
    SceneObject& FindObject(std::string_view name) const;
    /// The nearest component of that class, in the same order.
    Component& FindComponent(std::string_view className) const;
    /// The component with that operation on this object or the nearest one above, if there is one.
    Component* FindOwnerOf(std::string_view operation) const;

private:
    template <class TFind>
    auto Search(TFind find) const -> decltype(find(std::declval<SceneObject&>()));

    SceneObject& _object;
    SceneObject *_top, *_above;
    FilePlace _place;
};

/// What a clip writes into a field at one moment: up to four numbers, or a text such as a sprite's name.
struct TrackValue {
    float parts[4] = {};
    std::string text;
};

// ReadValue fills a field from its text; AnimateValue sets it from a clip. A type of one's own takes part by
// overloading them in its own namespace.

void ReadValue(std::string_view text, const ViewScope& scope, bool& value);
void ReadValue(std::string_view text, const ViewScope& scope, int& value);
void ReadValue(std::string_view text, const ViewScope& scope, std::int64_t& value);
void ReadValue(std::string_view text, const ViewScope& scope, float& value);
void ReadValue(std::string_view text, const ViewScope& scope, double& value);
void ReadValue(std::string_view text, const ViewScope& scope, std::string& value);
void ReadValue(std::string_view text, const ViewScope& scope, Vector2& value);
void ReadValue(std::string_view text, const ViewScope& scope, Vector3& value);
/// A name of the palette or #rrggbb, with the alpha behind it if it isn't 1: "groove 0.78".
void ReadValue(std::string_view text, const ViewScope& scope, Color& value);
/// "OpenLink.Open" or just "Open", with its argument behind it: "Show 2".
void ReadValue(std::string_view text, const ViewScope& scope, Call& value);

/// A name of assets/palette.xml, #rrggbb or #rrggbbaa.
std::optional<Color> FindColor(std::string_view name);

/// "a, b, c" in its parts, without the blanks around them.
std::vector<std::string_view> SplitList(std::string_view text, char separator = ',');

/// An enumeration takes part with a function EnumTypeOf(value) beside it, whose result knows its members by name.
struct EnumNames {
    struct Member {
        int value;
        std::string_view name;
    };

    std::span<const Member> members;
    bool isFlags = false;

    const Member* WithName(std::string_view name) const;
};

template <class TEnum>
requires std::is_enum_v<TEnum>
void ReadValue(std::string_view text, const ViewScope& scope, TEnum& value) {
    const auto& type = EnumTypeOf(value);
    int sum = 0;
    for (const std::string_view name : SplitList(text, type.isFlags ? ',' : '\0')) {
        const auto* member = type.WithName(name);
        if (!member) {
            std::string known;
            for (const auto& other : type.members) known += (known.empty() ? "" : ", ") + std::string(other.name);
            scope.Fail("'" + std::string(name) + "' is none of " + known);
        }
        sum |= member->value;
    }
    value = static_cast<TEnum>(sum);
}

inline void ReadValue(std::string_view text, const ViewScope& scope, SceneObject*& value) {
    value = &scope.FindObject(text);
}

inline void ReadValue(std::string_view text, const ViewScope& scope, Transform*& value) {
    value = &scope.FindObject(text).transform();
}

/// A component or interface on the object named.
template <class T>
void ReadValue(std::string_view text, const ViewScope& scope, T*& value) {
    value = scope.FindObject(text).template GetComponent<T>();
    if (!value) scope.Fail("'" + std::string(text) + "' doesn't have the component that belongs here");
}

template <class T>
void ReadValue(std::string_view text, const ViewScope& scope, Ref<T>& value) {
    T* target = nullptr;
    ReadValue(text, scope, target);
    value = target;
}

template <class T>
void ReadValue(std::string_view text, const ViewScope& scope, std::optional<T>& value) {
    ReadValue(text, scope, value.emplace());
}

/// "first: 1"
template <class TFirst, class TSecond>
void ReadValue(std::string_view text, const ViewScope& scope, std::pair<TFirst, TSecond>& value) {
    const std::vector<std::string_view> parts = SplitList(text, ':');
    if (parts.size() != 2) scope.Fail("'" + std::string(text) + "' must have the form 'a: b'");
    ReadValue(parts[0], scope, value.first);
    ReadValue(parts[1], scope, value.second);
}

/// Parts separated by commas.
template <class T>
void ReadValue(std::string_view text, const ViewScope& scope, std::vector<T>& value) {
    value.clear();
    for (const std::string_view part : SplitList(text)) ReadValue(part, scope, value.emplace_back());
}

inline void AnimateValue(const TrackValue& track, bool& value) { value = track.parts[0] >= .5f; }
inline void AnimateValue(const TrackValue& track, int& value) { value = static_cast<int>(track.parts[0]); }
inline void AnimateValue(const TrackValue& track, float& value) { value = track.parts[0]; }
inline void AnimateValue(const TrackValue& track, std::string& value) { value = track.text; }
inline void AnimateValue(const TrackValue& track, Vector2& value) { value = {track.parts[0], track.parts[1]}; }
inline void AnimateValue(const TrackValue& track, Vector3& value) {
    value = {track.parts[0], track.parts[1], track.parts[2]};
}
inline void AnimateValue(const TrackValue& track, Color& value) {
    value = {track.parts[0], track.parts[1], track.parts[2], track.parts[3]};
}

/// Sets the field that an attribute names.
void ReadField(Component& component, const std::string& name, std::string_view text, const ViewScope& scope);

template <class T>
constexpr bool isReference = false;
template <class T>
constexpr bool isReference<Ref<T>> = true;

/// A field of class T: a member, or an operation that sets it. A member that refers to something has to be given,
/// unless it is said to be optional: {"handle", &Slider::_handle, Optional}.
enum Optional { Optional };

template <class T>
struct FieldOf : Field {
    template <class TValue, class TOwner>
    FieldOf(std::string_view name, TValue TOwner::*member, enum Optional) : FieldOf(name, member) {
        isRequired = false;
    }

    template <class TValue, class TOwner>
    requires std::is_object_v<TValue> FieldOf(std::string_view name, TValue TOwner::*member)
        : FieldOf(name, static_cast<TValue*>(nullptr), [member](Component& component, TValue&& value) {
              static_cast<T&>(component).*member = std::move(value);
          }) {}

    template <class TValue, class TOwner>
    FieldOf(std::string_view name, void (TOwner::*set)(TValue))
        : FieldOf(name, static_cast<std::remove_cvref_t<TValue>*>(nullptr),
                  [set](Component& component, std::remove_cvref_t<TValue>&& value) {
                      (static_cast<T&>(component).*set)(std::move(value));
                  }) {}

private:
    template <class TValue, class TSet>
    FieldOf(std::string_view name, TValue*, TSet set) {
        this->name = name;
        isRequired = isReference<TValue>;
        read = [set](Component& component, std::string_view text, const ViewScope& scope) {
            TValue value{};
            ReadValue(text, scope, value);
            set(component, std::move(value));
        };
        if constexpr (requires(const TrackValue& track, TValue& value) { AnimateValue(track, value); })
            animate = [set](Component& component, const TrackValue& track) {
                TValue value{};
                AnimateValue(track, value);
                set(component, std::move(value));
            };
    }
};

/// An operation of class T, with or without an argument.
template <class T>
struct OperationOf : Operation {
    template <class TOwner>
    OperationOf(std::string_view name, void (TOwner::*operation)()) {
        this->name = name;
        call = [operation](Component& component, std::string_view) { (static_cast<T&>(component).*operation)(); };
    }

    template <class TOwner, class TArgument>
    OperationOf(std::string_view name, void (TOwner::*operation)(TArgument)) {
        this->name = name;
        call = [operation](Component& component, std::string_view text) {
            using Value = std::remove_cvref_t<TArgument>;
            std::conditional_t<std::is_same_v<Value, std::string_view>, std::string, Value> argument{};
            ReadValue(text, ViewScope(component.object(), nullptr, nullptr, {}), argument);
            (static_cast<T&>(component).*operation)(std::move(argument));
        };
    }
};

template <class T>
ComponentClass Describe(std::string_view name, std::initializer_list<FieldOf<T>> fields = {},
                        std::initializer_list<OperationOf<T>> operations = {}, const ComponentClass* base = nullptr) {
    ComponentClass::Make make = nullptr;
    if constexpr (!std::is_abstract_v<T>) make = []() -> std::unique_ptr<Component> { return std::make_unique<T>(); };
    return ComponentClass(name, make, {fields.begin(), fields.end()}, {operations.begin(), operations.end()}, base);
}

}  // namespace engine
