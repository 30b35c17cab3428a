/*
 * Keeps a registry that component classes enter as they are constructed, and answers lookups by
 * name from it. Fields and operations are searched in the class itself first and then up its chain
 * of bases.
 */
#include "engine/scene/ComponentClass.h"

#include <algorithm>
#include <stdexcept>

#include "engine/scene/ViewNode.h"

namespace engine {

ComponentClass::ComponentClass(std::string_view name, Make make, std::vector<Field> fields,
                               std::vector<Operation> operations, const ComponentClass* base)
    : _name(name), _make(make), _fields(std::move(fields)), _operations(std::move(operations)), _base(base) {
    // Checked before this class joins the list, or it would find itself.
    if (Find(name)) throw std::logic_error("Two component classes are called '" + std::string(name) + "'");
    for (const Field& field : _fields)
        if (IsOfObject(field.name))
            throw std::logic_error(std::string(name) + " can't have a field '" + std::string(field.name) +
                                   "': in views that belongs to the object");
    // Comes last, so a constructor that throws leaves no pointer behind. The list keeps the bare
    // address, so the object must stay where it is.
    list().push_back(this);
}

std::vector<const ComponentClass*>& ComponentClass::list() {
    // Created on first use, because static class objects in different .cpp files are constructed
    // in no fixed order.
    static std::vector<const ComponentClass*> classes;
    return classes;
}

const std::vector<const ComponentClass*>& ComponentClass::all() { return list(); }

const ComponentClass* ComponentClass::Find(std::string_view name) {
    const auto found = std::ranges::find(list(), name, &ComponentClass::_name);
    return found == list().end() ? nullptr : *found;
}

bool ComponentClass::Is(const ComponentClass& other) const { return this == &other || (_base && _base->Is(other)); }

const Field* ComponentClass::FindField(std::string_view name) const {
    const auto found = std::ranges::find(_fields, name, &Field::name);
    // A field of the derived class hides one of the same name in a base. The pointer leads into
    // _fields, which mustn't change after construction.
    if (found != _fields.end()) return &*found;
    return _base ? _base->FindField(name) : nullptr;
}

std::vector<const Field*> ComponentClass::requiredFields() const {
    // The base's fields come first, from the outermost base down.
    std::vector<const Field*> required = _base ? _base->requiredFields() : std::vector<const Field*>();
    for (const Field& field : _fields)
        if (field.isRequired) required.push_back(&field);
    return required;
}

const Operation* ComponentClass::FindOperation(std::string_view name) const {
    const auto found = std::ranges::find(_operations, name, &Operation::name);
    if (found != _operations.end()) return &*found;
    return _base ? _base->FindOperation(name) : nullptr;
}

std::unique_ptr<Component> ComponentClass::Create() const {
    if (!_make) throw std::logic_error(std::string(_name) + " is only a base of other components");
    return _make();
}

}  // namespace engine
