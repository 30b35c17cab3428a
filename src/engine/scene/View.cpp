/*
 * Makes scene objects and components from a tree of view nodes, in two passes. Build walks the
 * tree, places each object and notes its components in _parts; Finish then reads their fields,
 * when everything a field might refer to exists. Mistakes are gathered on the way instead of
 * ending the walk, and Finish destroys the roots and throws them as one error. LoadView and Copy
 * run both passes for a file and for an object's source node.
 */
#include "engine/scene/View.h"

#include <algorithm>

#include "engine/scene/Fields.h"
#include "engine/scene/Stage.h"
#include "engine/scene/ViewBuilder.h"

namespace engine {

namespace {

bool IsRoot(const ViewNode& node) { return node.tag == "View" || node.tag == "Popup" || node.tag == "Scene"; }

/// "top-left", "center" or "0.5 1"
Vector2 ReadAnchor(std::string_view text, const ViewScope& scope) {
    if (text.find_first_of("0123456789") != text.npos) {
        Vector2 anchor;
        ReadValue(text, scope, anchor);
        return anchor;
    }
    // Sides not named stay in the middle: "top-left" gives (0, 1) and "top" gives (.5, 1).
    Vector2 anchor{.5f, .5f};
    for (const std::string_view side : SplitList(text, '-')) {
        if (side == "left")
            anchor.x = 0;
        else if (side == "right")
            anchor.x = 1;
        else if (side == "bottom")
            anchor.y = 0;
        else if (side == "top")
            anchor.y = 1;
        else if (side != "center")
            scope.Fail("'" + std::string(text) + "' is no side");
    }
    return anchor;
}

/// "24", "24 12" or "left top right bottom"
void StretchWithMargins(Transform& transform, std::string_view text, const ViewScope& scope) {
    std::vector<float> margins;
    for (const std::string_view part : SplitList(text, ' ')) ReadValue(part, scope, margins.emplace_back());
    // One margin is doubled and two are repeated, so "24 12" becomes 24 12 24 12 and ends as left,
    // top, right, bottom.
    if (margins.size() == 1) margins.push_back(margins[0]);
    if (margins.size() == 2) margins.insert(margins.end(), {margins[0], margins[1]});
    if (margins.size() != 4) scope.Fail("'" + std::string(text) + "' must be 1, 2 or 4 margins");
    transform.anchors({0, 0}, {1, 1});
    // Offsets count to the right and upwards, so the right and top margins turn negative: "10 20
    // 30 40" gives min (10, 40) and max (-30, -20).
    transform.offsets({margins[0], margins[3]}, {-margins[2], -margins[1]});
}

}  // namespace

// Turns an exception into a noted mistake, so that one pass can report several. The rest of the
// failed action is skipped.
template <class TAction>
void ViewBuilder::Collect(const ViewNode* widget, TAction action) {
    try {
        action();
    } catch (const std::exception& error) {
        _mistakes.push_back({error.what(), widget});
    }
}

// The outermost node that comes from another file than the view itself, or null within the view's
// own file. A mistake is charged to this node, and WithoutDamagedWidgets can leave it out.
const ViewNode* ViewBuilder::WidgetAround(const ViewNode& node, const ViewNode* widget) const {
    return widget || node.place.file == _file ? widget : &node;
}

SceneObject& ViewBuilder::Build(const std::shared_ptr<const ViewNode>& view, SceneObject* parent) {
    // Must be set before BuildObject, as WidgetAround compares with it.
    _file = view->place.file;
    SceneObject& root = BuildObject(view, parent, nullptr, nullptr);
    _roots.push_back(&root);
    return root;
}

void ViewBuilder::Finish() {
    // Can add mistakes of its own, so the list is checked only afterwards.
    for (const Part& part : _parts) ReadFields(part);
    if (_mistakes.empty()) return;
    for (SceneObject* root : _roots) root->DestroyNow();
    std::string all;
    for (const Mistake& mistake : _mistakes) all += (all.empty() ? "" : "\n") + mistake.text;
    throw ViewError(all);
}

std::shared_ptr<const ViewNode> ViewBuilder::WithoutDamagedWidgets(const std::shared_ptr<const ViewNode>& view) const {
    // A mistake without a widget is in the view's own file, so there is nothing to leave out. The
    // recursive calls see the same mistakes and so never return null here.
    if (std::ranges::any_of(_mistakes, [](const Mistake& mistake) { return !mistake.widget; })) return nullptr;
    const auto rest = std::make_shared<ViewNode>(*view);
    // Nodes are recognised by address, so this must come before the children are replaced by
    // copies. The view passed in has to be the one that was built.
    std::erase_if(rest->children, [this](const auto& child) {
        return std::ranges::any_of(_mistakes, [&](const Mistake& mistake) { return mistake.widget == child.get(); });
    });
    for (auto& child : rest->children) child = WithoutDamagedWidgets(child);
    return rest;
}

SceneObject& ViewBuilder::BuildObject(const std::shared_ptr<const ViewNode>& node, SceneObject* parent,
                                      SceneObject* top, const ViewNode* widget) {
    // Any other tag names a component, which gets an object of its own and takes the node's
    // attributes as fields.
    const bool isComponent = !IsRoot(*node) && node->tag != "Object";
    SceneObject& object = SceneObject::Make(std::string(node->Get("name", node->tag)), _scene, parent);
    object._source = node;
    if (!top) top = &object;
    widget = WidgetAround(*node, widget);
    Collect(widget, [&] { Place(object, *node); });

    if (const auto* animator = node->Find("animator")) {
        // The animator attribute is short for an Animator component with that value as its states.
        const ViewNode states{"Animator", {{"states", animator->value, animator->place}}, {}, node->place};
        AddComponent(object, "Animator", std::make_shared<const ViewNode>(states), *top, widget);
    }
    if (isComponent) {
        AddComponent(object, node->tag, node, *top, widget);
    } else {
        // Without a component of its own, nothing could take further attributes, so they are
        // mistakes.
        for (const auto& attribute : node->attributes)
            if (!IsOfObject(attribute.name))
                _mistakes.push_back(
                    {ViewError(attribute.place, "<" + node->tag + "> has no '" + attribute.name + "'").what(), widget});
    }
    for (const auto& child : node->children) {
        if (child->tag == "Mistake")
            _mistakes.push_back({child->Require("text"), widget ? widget : child.get()});
        else if (IsObject(*child))
            BuildObject(child, &object, top, widget);
        else
            AddComponent(object, child->tag, child, *top, widget);
    }
    return object;
}

void ViewBuilder::AddComponent(SceneObject& object, std::string_view className, std::shared_ptr<const ViewNode> node,
                               SceneObject& top, const ViewNode* widget) {
    widget = WidgetAround(*node, widget);
    Collect(widget, [&] {
        const ComponentClass* type = ComponentClass::Find(className);
        if (!type) node->Fail("There is no component '" + std::string(className) + "'");
        // The fields wait in _parts for Finish. An unknown class is noted as a mistake, and the
        // object stays without that component.
        _parts.push_back({object.Add(*type), std::move(node), top, widget});
    });
}

void ViewBuilder::Place(SceneObject& object, const ViewNode& node) {
    const auto read = [&](std::string_view name, auto& value) {
        const auto* attribute = node.Find(name);
        if (attribute) ReadValue(attribute->value, ViewScope(object, nullptr, nullptr, attribute->place), value);
        return attribute != nullptr;
    };
    const ViewScope scope(object, nullptr, nullptr, node.place);
    Transform& transform = object.transform();
    std::string anchorText = "center", pivotText, stretch, layer;
    Vector2 position, size = transform.sizeDelta();
    float angle = 0, scale = 1;

    const bool isAnchored = read("anchor", anchorText), isMoved = read("at", position), isSized = read("size", size);
    // With none of the four attributes given, the object fills its parent.
    if (!read("stretch", stretch) && !isAnchored && !isMoved && !isSized) stretch = "both";
    const Vector2 anchor = ReadAnchor(anchorText, scope);
    // The pivot follows the anchor unless given: "top-left" hangs the object's own top left corner
    // there. It has to be set before the margins, as offsets counts with it.
    transform.pivot(read("pivot", pivotText) ? ReadAnchor(pivotText, scope) : anchor);
    if (stretch.find_first_of("0123456789") != stretch.npos) {
        StretchWithMargins(transform, stretch, scope);
    } else {
        const bool isWide = stretch == "width" || stretch == "both", isHigh = stretch == "height" || stretch == "both";
        if (!stretch.empty() && !isWide && !isHigh) scope.Fail("'" + stretch + "' is none of width, height, both");
        // Otherwise the default size of 100 would make it 100 larger than its parent. A given size
        // is kept and adds to the span.
        if (isWide && !isSized) size.x = 0;
        if (isHigh && !isSized) size.y = 0;
        transform.anchors({isWide ? 0 : anchor.x, isHigh ? 0 : anchor.y},
                          {isWide ? 1 : anchor.x, isHigh ? 1 : anchor.y});
        transform.sizeDelta(size);
        transform.anchoredPosition(position);
    }
    if (read("angle", angle)) transform.localAngles({0, 0, angle});
    if (read("scale", scale)) transform.localScale({scale, scale, scale});
    if (read("layer", layer)) object.layer(layer);
    read("active", object._isActive);
}

void ViewBuilder::ReadFields(const Part& part) {
    Component& component = part.component;
    for (const auto& attribute : part.node->attributes) {
        if (IsOfObject(attribute.name)) continue;
        const ViewScope scope(component.object(), &part.top, _above, attribute.place);
        // Each attribute is read on its own, so one bad value doesn't hide the mistakes in the
        // next.
        Collect(part.widget, [&] {
            if (attribute.name == "enabled") return ReadValue(attribute.value, scope, component._isEnabled);
            ReadField(component, attribute.name, attribute.value, scope);
        });
    }
    for (const Field* field : component.type().requiredFields()) {
        // Only the attribute's presence counts, so a wrong value isn't reported a second time as
        // missing.
        const bool isGiven = std::ranges::count(part.node->attributes, field->name, &ViewNode::Attribute::name) > 0;
        if (!isGiven)
            Collect(part.widget, [&] {
                part.node->Fail("<" + std::string(component.type().name()) + "> needs '" + std::string(field->name) +
                                "'");
            });
    }
}

SceneObject& LoadView(const std::string& name, SceneObject* parent, bool isActive) {
    const auto view = ReadView("views/" + name + ".xml");
    if (!IsRoot(*view) || view->tag == "Scene") view->Fail("A view begins with <View> or <Popup>");
    ViewBuilder builder(parent ? *parent->scene() : Stage::current().activeScene());
    SceneObject& root = builder.Build(view, parent);
    builder.Finish();
    // Only after Finish, when the fields are read. A view that says it is inactive stays so, even
    // if isActive is true.
    root.SetActive(isActive && root.activeSelf());
    return root;
}

// Builds anew from the source node, so changes made to this object since then aren't in the copy.
// Without a parent the copy goes into this object's scene.
SceneObject& SceneObject::Copy(SceneObject* parent) const {
    if (!_source) throw std::logic_error(path() + " doesn't come from a view file, so there is nothing to copy");
    ViewBuilder builder(parent ? *parent->_scene : *_scene, _parent);
    SceneObject& copy = builder.Build(_source, parent);
    builder.Finish();
    copy.Update();
    return copy;
}

}  // namespace engine
