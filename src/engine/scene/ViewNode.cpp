/*
 * Reads XML files into trees of nodes and replaces the widgets used in them by the widgets' own
 * content. ReadView takes the parsed nodes from ReadNodes and runs them through an Expansion,
 * which makes a further Expansion, with its own parameters and slot, for a widget it meets. Parsed
 * files and finished views are kept in one static store and handed out as const. A mistake inside
 * a child becomes a <Mistake> element in its place, while one at the top of a view is thrown.
 */
#include "engine/scene/ViewNode.h"

#include <algorithm>
#include <map>

#include "engine/platform/Files.h"
#include "engine/scene/ViewParser.h"

namespace engine {

namespace {

// An Expansion at this depth refuses a further widget, so a widget that uses itself ends in a
// mistake instead of endless recursion.
constexpr int DeepestUse = 20;

struct Files {
    AssetTexts source = AssetTextsOfFolder("assets");
    std::map<std::string, ViewNodes> nodes;
    std::map<std::string, std::shared_ptr<const ViewNode>> views;
};

Files& files() {
    static Files all;
    return all;
}

/// Puts widgets in where they are used.
class Expansion {
public:
    std::shared_ptr<const ViewNode> Expand(const ViewNode& source) const {
        auto node = std::make_shared<ViewNode>();
        node->tag = source.tag;
        node->place = source.place;
        for (const auto& attribute : source.attributes)
            if (attribute.name != "if") node->attributes.push_back(Filled(attribute));
        for (const auto& child : source.children) {
            if (child->tag == "Parameter") continue;
            const ViewNodes parts = child->tag == "Slot" ? _slot : ExpandChild(*child);
            node->children.insert(node->children.end(), parts.begin(), parts.end());
            _isSlotFilled |= child->tag == "Slot";
        }
        // Use gets the node with its attributes and children already expanded, so what stands
        // inside a <Use> takes its "$" values from the parameters around it, not from those of the
        // widget it goes into.
        return node->tag == "Use" || node->tag == "Include" ? Use(*node) : node;
    }

private:
    /// Nothing, the child, or what it includes.
    ViewNodes ExpandChild(const ViewNode& child) const {
        try {
            if (const auto* condition = child.Find("if")) {
                const std::string value = Filled(*condition).value;
                if (value.empty() || value == "false") return {};
            }
            const auto expanded = Expand(child);
            // An <Include> was expanded to an object like a <Use>; taking just its children drops
            // that object.
            return child.tag == "Include" ? expanded->children : ViewNodes{expanded};
        } catch (const ViewError& error) {
            // Just this child is replaced, so its siblings are still expanded and several mistakes
            // can show at once. Without children or an object's attributes, the <Mistake> counts
            // as a component in IsObject.
            return {std::make_shared<const ViewNode>(
                ViewNode{"Mistake", {{"text", error.what(), child.place}}, {}, child.place})};
        }
    }

    /// With the values of the widget's parameters in place of "$title".
    ViewNode::Attribute Filled(ViewNode::Attribute attribute) const {
        std::string& value = attribute.value;
        for (std::size_t at = value.find('$'); at != value.npos; at = value.find('$', at)) {
            const auto end = std::find_if_not(value.begin() + at + 1, value.end(),
                                              [](unsigned char letter) { return std::isalnum(letter); });
            const std::string name(value.begin() + at + 1, end);
            if (name.empty() || std::isdigit(static_cast<unsigned char>(name[0]))) {
                ++at;
                continue;
            }
            const auto parameter = _parameters.find(name);
            if (parameter == _parameters.end())
                throw ViewError(attribute.place, "There is no parameter '$" + name + "'");
            // With icon "coin", "icons/$icon" has its "$" at 6; five characters are replaced,
            // which gives "icons/coin", and the search goes on at 10. Passing over the inserted
            // text keeps a "$" in it from being read as a parameter.
            value.replace(at, name.size() + 1, parameter->second.value);
            at += parameter->second.value.size();
            // A mistake in the inserted value is then reported where that value was written, be it
            // the use or the default.
            attribute.place = parameter->second.place;
        }
        return attribute;
    }

    /// The widget as an object: placed as the use says, with its components, and its objects in the slot.
    std::shared_ptr<const ViewNode> Use(const ViewNode& use) const {
        const std::string& name = use.Require("widget");
        if (_depth == DeepestUse) use.Fail("Widget '" + name + "' contains itself");
        // The reference stays good while nested widgets add their files below, as a std::map
        // doesn't move its entries.
        const ViewNodes& nodes = ReadNodes("views/widgets/" + name + ".xml", use.place);
        const ViewNode& widget = *nodes.front();
        if (nodes.size() != 1 || widget.tag != "Widget") widget.Fail("A widget's file holds one <Widget>");

        Expansion inner;
        inner._depth = _depth + 1;
        for (const auto& child : widget.children) {
            if (child->tag != "Parameter") continue;
            const std::string& parameter = child->Require("name");
            const auto* value = use.Find(parameter);
            if (!value) value = child->Find("default");
            if (!value) use.Fail("Widget '" + name + "' needs '" + parameter + "'");
            inner._parameters.emplace(parameter, *value);
        }
        ViewNodes components;
        for (const auto& child : use.children) (IsObject(*child) ? inner._slot : components).push_back(child);

        auto object = std::make_shared<ViewNode>(*inner.Expand(widget));
        object->tag = "Object";
        for (const auto& attribute : use.attributes) {
            // A parameter that shares its name with an object's attribute, say "size", goes to the
            // widget alone and doesn't place the object.
            if (attribute.name == "widget" || inner._parameters.contains(attribute.name)) continue;
            if (!IsOfObject(attribute.name))
                use.Fail("Widget '" + name + "' has no parameter '" + attribute.name + "'");
            // The use wins: a widget of size "112 60" used with size="200 60" ends up with one
            // size, "200 60".
            std::erase_if(object->attributes, [&](const auto& other) { return other.name == attribute.name; });
            object->attributes.push_back(attribute);
        }
        if (object->Get("name").empty()) {
            // An empty name has to go first, because Find returns the first attribute of that
            // name.
            std::erase_if(object->attributes, [](const auto& other) { return other.name == "name"; });
            object->attributes.push_back({"name", name, use.place});
        }
        object->children.insert(object->children.end(), components.begin(), components.end());
        // Without a <Slot>, or with one left out by an "if" around it, the objects go to the end
        // rather than get lost.
        if (!inner._isSlotFilled)
            object->children.insert(object->children.end(), inner._slot.begin(), inner._slot.end());
        return object;
    }

    std::map<std::string, ViewNode::Attribute> _parameters;
    ViewNodes _slot;
    int _depth = 0;
    mutable bool _isSlotFilled = false;
};

}  // namespace

const ViewNode::Attribute* ViewNode::Find(std::string_view name) const {
    const auto found = std::ranges::find(attributes, name, &Attribute::name);
    return found == attributes.end() ? nullptr : &*found;
}

std::string_view ViewNode::Get(std::string_view name, std::string_view otherwise) const {
    const Attribute* attribute = Find(name);
    return attribute ? std::string_view(attribute->value) : otherwise;
}

const std::string& ViewNode::Require(std::string_view name) const {
    const Attribute* attribute = Find(name);
    if (!attribute) Fail("<" + tag + "> needs '" + std::string(name) + "'");
    return attribute->value;
}

void ViewNode::Allow(std::initializer_list<std::string_view> names) const {
    for (const Attribute& attribute : attributes)
        if (std::ranges::find(names, attribute.name) == names.end())
            Fail("<" + tag + "> has no '" + attribute.name + "'");
}

// Replacing the whole store drops both caches together with the source. References from ReadNodes
// die with them, while a view from ReadView lives on as long as somebody holds it.
void ReadAssetTextsFrom(AssetTexts source) { files() = Files{std::move(source), {}, {}}; }

AssetTexts AssetTextsOfFolder(std::string folder) {
    return [folder = std::move(folder)](const std::string& path) { return ReadFile(folder + "/" + path); };
}

std::optional<std::string> ReadAssetText(const std::string& path) { return files().source(path); }

const ViewNodes& ReadNodes(const std::string& path, const FilePlace& user) {
    const auto found = files().nodes.find(path);
    if (found != files().nodes.end()) return found->second;
    const std::optional<std::string> text = ReadAssetText(path);
    if (!text) throw ViewError(user, "There is no file " + path);
    // The right side runs first, so a file that doesn't parse leaves no entry and is read again
    // next time.
    return files().nodes[path] = ParseView(path, *text);
}

std::shared_ptr<const ViewNode> ReadView(const std::string& path) {
    // When expanding throws, the entry stays null and the next call tries again.
    auto& view = files().views[path];
    if (!view) {
        const ViewNodes& nodes = ReadNodes(path);
        if (nodes.size() != 1) nodes[1]->Fail("A view's file holds one element");
        view = Expansion().Expand(*nodes.front());
    }
    return view;
}

// Adding a name here does two things: an element that has the attribute becomes an object, and a
// <Use> may set it on its widget.
bool IsOfObject(std::string_view attribute) {
    static constexpr std::string_view names[] = {"name",   "anchor", "at",    "size",  "pivot",   "stretch",
                                                 "active", "layer",  "angle", "scale", "animator"};
    return std::ranges::find(names, attribute) != std::end(names);
}

bool IsObject(const ViewNode& node) {
    return node.tag == "Object" || !node.children.empty() ||
           std::ranges::any_of(node.attributes, [](const auto& attribute) { return IsOfObject(attribute.name); });
}

}  // namespace engine
