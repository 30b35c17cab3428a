/*
 * Keeps pointers to properties that register themselves on construction, and passes their changes
 * on by name once the view is ready.
 */
#include "ui/binding/AInjectableSource.h"

#include "engine/scene/Fields.h"

namespace game {

const engine::ComponentClass AInjectableSource::type("AInjectableSource", nullptr, {}, {}, &ReactiveViewBase::type);

void AInjectableSource::MakeBindReady(bool rebind) {
    _readyToBind = true;
    if (rebind) OnPropertyChanged();
}

void AInjectableSource::OnPropertyChanged(std::string_view propertyName) {
    // Changes before that are dropped, not queued; the nameless call in MakeBindReady makes up for
    // them.
    if (_readyToBind) _propertyChanged.Next(std::string(propertyName));
}

const BindableBase* AInjectableSource::FindProperty(std::string_view name) const {
    const auto found = std::ranges::find(_properties, name, &BindableBase::name);
    return found == _properties.end() ? nullptr : *found;
}

BindableBase::BindableBase(AInjectableSource& source, std::string_view name) : _source(source), _name(name) {
    // The pointer is never taken out again, so a property belongs in its source as a member.
    source._properties.push_back(this);
}

}  // namespace game
