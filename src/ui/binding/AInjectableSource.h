#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "app/ReactiveViewBase.h"
#include "engine/ui/Graphic.h"

namespace game {

class BindableBase;

/// What a view's property may be.
using BoundValue = std::variant<bool, std::int64_t, float, std::string, engine::Color, engine::SpritePtr>;

/// A view that doesn't know its widgets: it has properties by name, and binders in its file show them.
///
///     class BoardItem final : public AInjectableSource {
///         Bindable<std::string> BoardName{*this, "BoardName"};
///         void Show(const Level& level) { BoardName(level.Name); }
///     };
///
///     <Text style="card"><TextBinder property="BoardName"/></Text>
///
/// Nothing is shown before the view is ready.
class AInjectableSource : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

    bool ReadyToBind() const { return _readyToBind; }
    /// Without rebind the view itself tells at once what has changed.
    void MakeBindReady(bool rebind = true);
    /// Without a name all of them have.
    void OnPropertyChanged(std::string_view propertyName = {});
    engine::Observable<std::string> PropertyChanged() const { return _propertyChanged; }

    /// Null when it has no such property.
    const BindableBase* FindProperty(std::string_view name) const;

private:
    friend class BindableBase;

    bool _readyToBind = false;
    std::vector<const BindableBase*> _properties;
    engine::Subject<std::string> _propertyChanged;
};

class BindableBase {
public:
    BindableBase(const BindableBase&) = delete;

    std::string_view name() const { return _name; }
    virtual BoundValue value() const = 0;

protected:
    BindableBase(AInjectableSource& source, std::string_view name);
    ~BindableBase() = default;

    void OnChanged() const { _source.OnPropertyChanged(_name); }

private:
    AInjectableSource& _source;
    const std::string_view _name;
};

/// A property that is read as Name() and set as Name(value), which shows it.
template <class T>
class Bindable final : public BindableBase {
public:
    Bindable(AInjectableSource& source, std::string_view name, T value = {})
        : BindableBase(source, name), _value(std::move(value)) {}

    const T& operator()() const { return _value; }
    void operator()(T value) {
        _value = std::move(value);
        OnChanged();
    }

    BoundValue value() const override { return _value; }

private:
    T _value;
};

}  // namespace game
