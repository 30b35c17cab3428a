/*
 * Turns the text of view attributes into typed values and resolves the names in it against the
 * objects around. ReadField picks the field by name, and the field's own reader ends in one of the
 * ReadValue overloads. References and calls are looked up through ViewScope, which searches from
 * the nearest object outwards. Text that doesn't fit is reported through Fail, and the code behind
 * such a check relies on Fail not returning.
 */
#include "engine/scene/Fields.h"

#include <algorithm>

#include "engine/scene/Guarded.h"
#include "engine/scene/ViewNode.h"
#include "engine/text/ReadNumber.h"

namespace engine {

template <class TFind>
auto ViewScope::Search(TFind find) const -> decltype(find(std::declval<SceneObject&>())) {
    // Goes up parent by parent, but at _top continues with _above instead of the parent. The first
    // object for which find gives something wins, so nearer matches hide farther ones.
    for (SceneObject* object = &_object; object; object = object == _top ? _above : object->parent())
        if (auto* found = find(*object)) return found;
    return nullptr;
}

SceneObject& ViewScope::FindObject(std::string_view name) const {
    if (name == ".") return _object;
    SceneObject* found =
        Search([&](SceneObject& object) { return object.name() == name ? &object : object.Find(name); });
    if (!found) Fail("There is no object '" + std::string(name) + "'");
    return *found;
}

Component& ViewScope::FindComponent(std::string_view className) const {
    const ComponentClass* type = ComponentClass::Find(className);
    if (!type) Fail("There is no component '" + std::string(className) + "'");
    Component* found = Search([&](SceneObject& object) -> Component* {
        // The whole subtree is searched at each step up, and Is also accepts classes derived from
        // the one named.
        for (Component* component : object.GetComponentsInChildren<Component>(true))
            if (component->type().Is(*type)) return component;
        return nullptr;
    });
    if (!found) Fail("No object here has a '" + std::string(className) + "'");
    return *found;
}

Component* ViewScope::FindOwnerOf(std::string_view operation) const {
    return Search([&](SceneObject& object) -> Component* {
        // Unlike FindComponent, this looks only at the objects on the way up and not at their
        // other children. Null is left to the caller to report.
        for (Component* component : object.GetComponents<Component>())
            if (component->type().FindOperation(operation)) return component;
        return nullptr;
    });
}

// The parts are views into text, which must outlive them. Empty parts vanish: "a,, b" split at
// commas gives "a" and "b", so repeated blanks between numbers do no harm.
std::vector<std::string_view> SplitList(std::string_view text, char separator) {
    std::vector<std::string_view> parts;
    const auto trimmed = [](std::string_view part) {
        const std::size_t begin = part.find_first_not_of(" \t\n"), end = part.find_last_not_of(" \t\n");
        return begin == part.npos ? std::string_view() : part.substr(begin, end - begin + 1);
    };
    while (!text.empty()) {
        const std::size_t end = std::min(text.find(separator), text.size());
        if (const std::string_view part = trimmed(text.substr(0, end)); !part.empty()) parts.push_back(part);
        // Skips the separator as well; the limit covers the last part, which has none. For "1 2"
        // the first round removes two characters and the second removes one.
        text.remove_prefix(std::min(end + 1, text.size()));
    }
    return parts;
}

template <class T>
static void ReadNumber(std::string_view text, const ViewScope& scope, T& value) {
    const auto [end, error] = ReadNumber(text, value);
    // The number must use up the whole text, so "12px" fails although it begins with a number.
    if (error != std::errc() || end != text.data() + text.size())
        scope.Fail("'" + std::string(text) + "' is no number");
}

void ReadValue(std::string_view text, const ViewScope& scope, int& value) { ReadNumber(text, scope, value); }

void ReadValue(std::string_view text, const ViewScope& scope, std::int64_t& value) { ReadNumber(text, scope, value); }

void ReadValue(std::string_view text, const ViewScope& scope, float& value) { ReadNumber(text, scope, value); }

void ReadValue(std::string_view text, const ViewScope& scope, double& value) { ReadNumber(text, scope, value); }

void ReadValue(std::string_view text, const ViewScope& scope, bool& value) {
    if (text != "true" && text != "false") scope.Fail("'" + std::string(text) + "' is neither true nor false");
    value = text == "true";
}

void ReadValue(std::string_view text, const ViewScope&, std::string& value) { value = text; }

static void ReadNumbers(std::string_view text, const ViewScope& scope, std::initializer_list<float*> numbers) {
    const std::vector<std::string_view> parts = SplitList(text, ' ');
    // The count must match exactly, which also makes it sound to advance part once for each number
    // below.
    if (parts.size() != numbers.size())
        scope.Fail("'" + std::string(text) + "' must be " + std::to_string(numbers.size()) + " numbers");
    auto part = parts.begin();
    for (float* number : numbers) ReadNumber(*part++, scope, *number);
}

void ReadValue(std::string_view text, const ViewScope& scope, Vector2& value) {
    ReadNumbers(text, scope, {&value.x, &value.y});
}

void ReadValue(std::string_view text, const ViewScope& scope, Vector3& value) {
    ReadNumbers(text, scope, {&value.x, &value.y, &value.z});
}

static std::optional<Color> FromHex(std::string_view text) {
    unsigned digits = 0;
    const auto [end, error] = std::from_chars(text.data() + 1, text.data() + text.size(), digits, 16);
    // Seven characters are # with six digits, nine are # with eight, the last two being alpha.
    if (error != std::errc() || end != text.data() + text.size() || (text.size() != 7 && text.size() != 9)) return {};
    // Makes both forms alike by adding full alpha: #336699 becomes 0x336699ff, whose top byte 0x33
    // is 51 and gives a red of 0.2.
    if (text.size() == 7) digits = digits << 8 | 0xff;
    const auto part = [digits](int shift) { return static_cast<float>(digits >> shift & 0xff) / 255; };
    return Color{part(24), part(16), part(8), part(0)};
}

std::optional<Color> FindColor(std::string_view name) {
    if (name.starts_with('#')) return FromHex(name);
    for (const auto& color : ReadNodes("palette.xml").front()->children)
        if (color->Require("name") == name) return FromHex(color->Require("value"));
    return {};
}

void ReadValue(std::string_view text, const ViewScope& scope, Color& value) {
    const std::vector<std::string_view> parts = SplitList(text, ' ');
    const std::optional<Color> color = parts.empty() ? std::nullopt : FindColor(parts[0]);
    if (!color || parts.size() > 2) scope.Fail("'" + std::string(text) + "' is no colour");
    value = *color;
    // A second part replaces the alpha that came with the colour, so "#336699 0.5" is half
    // transparent.
    if (parts.size() == 2) ReadNumber(parts[1], scope, value.a);
}

void ReadValue(std::string_view text, const ViewScope& scope, Call& value) {
    if (text.empty()) return;  // a parameter that isn't given
    // In "Tabs.Show 2" blank is 9 and dot is 4, which gives the class "Tabs", the operation "Show"
    // and the argument "2". The dot is sought only before the blank, so an argument may contain
    // dots.
    const std::size_t blank = std::min(text.find(' '), text.size()), dot = text.substr(0, blank).find('.');
    const std::string name(text.substr(dot == text.npos ? 0 : dot + 1, blank - (dot == text.npos ? 0 : dot + 1)));
    Component* target = dot == text.npos ? scope.FindOwnerOf(name) : &scope.FindComponent(text.substr(0, dot));
    if (!target) scope.Fail("There is no operation '" + name + "'");
    const Operation* operation = target->type().FindOperation(name);
    // Can happen only in the form with a dot, since FindOwnerOf chooses its component by this very
    // operation.
    if (!operation) scope.Fail("<" + std::string(target->type().name()) + "> has no operation '" + name + "'");
    value = Call(*target, *operation, std::string(text.substr(std::min(blank + 1, text.size()))));
}

void Call::operator()(std::string_view value) const {
    // Also covers a Call that was never bound: target and operation are set together, so
    // _operation is valid beyond this line.
    if (!_target) return;
    // The name is passed without its length, so it must end in a zero, as a string literal does.
    // An argument from the view file takes precedence over the event's value.
    Guarded(*_target, _operation->name.data(),
            [&] { _operation->call(*_target, _argument.empty() ? value : std::string_view(_argument)); });
}

void ReadField(Component& component, const std::string& name, std::string_view text, const ViewScope& scope) {
    const Field* field = component.type().FindField(name);
    if (!field) scope.Fail("<" + std::string(component.type().name()) + "> has no '" + name + "'");
    field->read(component, text, scope);
}

const EnumNames::Member* EnumNames::WithName(std::string_view name) const {
    const auto found = std::ranges::find(members, name, &Member::name);
    return found == members.end() ? nullptr : &*found;
}

}  // namespace engine
