#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/scene/SceneObject.h"
#include "engine/scene/ViewNode.h"

namespace engine {

/// Makes objects from the elements of a view file: first all of them, then their fields, so that each finds the others.
/// Collects every mistake on the way.
class ViewBuilder {
public:
    /// Above is where names are looked for that the view itself doesn't have.
    explicit ViewBuilder(Scene& scene, SceneObject* above = nullptr) : _scene(scene), _above(above) {}

    SceneObject& Build(const std::shared_ptr<const ViewNode>& view, SceneObject* parent);
    /// Throws what has been collected; the objects built are destroyed then.
    void Finish();
    /// The view without the widgets that have mistakes; null when one lies outside of them.
    std::shared_ptr<const ViewNode> WithoutDamagedWidgets(const std::shared_ptr<const ViewNode>& view) const;

private:
    struct Part {
        Component& component;
        std::shared_ptr<const ViewNode> node;
        SceneObject& top;
        const ViewNode* widget;
    };
    struct Mistake {
        std::string text;
        const ViewNode* widget;
    };

    /// The widget is the outermost one around the element, or null.
    SceneObject& BuildObject(const std::shared_ptr<const ViewNode>& node, SceneObject* parent, SceneObject* top,
                             const ViewNode* widget);
    void AddComponent(SceneObject& object, std::string_view className, std::shared_ptr<const ViewNode> node,
                      SceneObject& top, const ViewNode* widget);
    void Place(SceneObject& object, const ViewNode& node);
    void ReadFields(const Part& part);
    const ViewNode* WidgetAround(const ViewNode& node, const ViewNode* widget) const;
    template <class TAction>
    void Collect(const ViewNode* widget, TAction action);

    Scene& _scene;
    SceneObject* _above;
    std::vector<SceneObject*> _roots;
    std::vector<Part> _parts;
    std::vector<Mistake> _mistakes;
    std::shared_ptr<const std::string> _file;
};

}  // namespace engine
