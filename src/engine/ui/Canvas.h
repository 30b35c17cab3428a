#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/ui/CanvasPart.h"

namespace engine {

/// Everything to see and touch stands on a canvas. One without a canvas above it covers the screen; one below another
/// belongs to that, unless it has a sorting of its own.
class Canvas : public CanvasPart {
public:
    static const ComponentClass type;

    /// From back to front; a canvas without one is behind them all. Set once, at the start.
    static void SortingLayers(std::vector<std::string> names);

    const std::string& sortingLayer() const { return _sortingLayer; }
    void sortingLayer(std::string name);
    /// Within the layer.
    int sortingOrder() const { return _sortingOrder; }
    void sortingOrder(int order) { _sortingOrder = order; }
    bool overridesSorting() const { return _overridesSorting; }
    void overridesSorting(bool value);

    /// In pixels of the window.
    Rectangle pixelRectangle() const;

    /// What the pointer touches at that point of the world: the frontmost part, or the control nearest to it, since
    /// fingers are broad. Null when there is nothing.
    static SceneObject* ObjectAt(Vector2 point);
    /// What the object gets from those above it, its own parts included.
    static Surroundings SurroundingsOf(const SceneObject& object);

    /// All canvases from back to front, without the objects of hidden layers.
    static void DrawAll(Painter& painter, const std::vector<std::string>& hiddenLayers);

    /// Canvases that cover the screen take its size.
    static void FitAll();

protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    bool hasCanvasAbove() const;
    /// Draws and is touched on its own, not as a part of the canvas above.
    bool isSeparate() const;
    static std::vector<Canvas*> InOrder();

    struct Visitor {
        std::function<void(CanvasPart&, const Surroundings&)> before, after;
        const std::vector<std::string>& hiddenLayers;
    };
    static void Walk(SceneObject& object, Surroundings surroundings, const Visitor& visitor);

    std::string _sortingLayer;
    int _sortingOrder = 0;
    bool _overridesSorting = false;
};

/// Fades, freezes or opens to the pointer everything on its object and below it.
class CanvasGroup : public CanvasPart {
public:
    static const ComponentClass type;

    float alpha = 1;
    bool isInteractable = true;
    /// Otherwise the pointer reaches what is behind it.
    bool receivesHits = true;

    void Surround(Surroundings& surroundings) const override;
};

/// Nothing below it is drawn or touched outside its rectangle.
class RectMask : public CanvasPart {
public:
    static const ComponentClass type;

    void SurroundChildren(Surroundings& surroundings) const override;
};

}  // namespace engine
