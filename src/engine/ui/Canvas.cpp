/*
 * Walks the objects on the enabled canvases from back to front, both to draw them and to find the
 * one under a point. On the way down, Walk gathers the Surroundings, such as alpha and mask, and
 * hands each child its own copy. InOrder lists the canvases that have their own turn, and Walk
 * passes over nested ones with their own sorting, so that those aren't visited twice. The layer
 * names must be set before they can rank canvases.
 */
#include "engine/ui/Canvas.h"

#include <algorithm>
#include <cmath>

#include "engine/scene/Fields.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Screen.h"
#include "engine/ui/Selectable.h"

namespace engine {

const ComponentClass Canvas::type = Describe<Canvas>("Canvas", {{"sorting", &Canvas::_sortingLayer},
                                                                {"order", &Canvas::_sortingOrder},
                                                                {"overrides", &Canvas::_overridesSorting}});

const ComponentClass CanvasGroup::type =
    Describe<CanvasGroup>("CanvasGroup", {{"alpha", &CanvasGroup::alpha},
                                          {"interactable", &CanvasGroup::isInteractable},
                                          {"hits", &CanvasGroup::receivesHits}});

const ComponentClass RectMask::type = Describe<RectMask>("RectMask");

static std::vector<std::string> layers;
// Holds the enabled canvases in the order they were enabled, nested ones included. The pointers
// aren't owned; OnDisabled takes them out.
static std::vector<Canvas*> canvases;

void Canvas::SortingLayers(std::vector<std::string> names) { layers = std::move(names); }

void Canvas::sortingLayer(std::string name) { _sortingLayer = std::move(name); }

void Canvas::overridesSorting(bool value) { _overridesSorting = value; }

void Canvas::OnEnabled() { canvases.push_back(this); }

void Canvas::OnDisabled() { std::erase(canvases, this); }

bool Canvas::hasCanvasAbove() const { return object().parent() && object().parent()->GetComponentInParent<Canvas>(); }

// A nested canvas without its own sorting is walked as part of the one above it.
bool Canvas::isSeparate() const { return _overridesSorting || !hasCanvasAbove(); }

Rectangle Canvas::pixelRectangle() const {
    const Rectangle world = transform().worldRectangle();
    const Vector2 corner = Screen::current().ToPixels({world.x, world.y}),
                  size = world.size() * Screen::current().scale();
    return {corner.x, corner.y, size.x, size.y};
}

std::vector<Canvas*> Canvas::InOrder() {
    std::vector<Canvas*> separate;
    std::ranges::copy_if(canvases, std::back_inserter(separate), &Canvas::isSeparate);
    std::ranges::stable_sort(separate, {}, [](const Canvas* canvas) {
        // The layer counts before the order: with layers Back and Front, (0, 9) comes before (1,
        // 0). An unlisted layer gets -1 and lies beneath all others. Equal ones stay in the order
        // they were enabled.
        const auto layer = std::ranges::find(layers, canvas->_sortingLayer);
        return std::pair(layer == layers.end() ? -1 : layer - layers.begin(), canvas->_sortingOrder);
    });
    return separate;
}

void Canvas::FitAll() {
    const Rectangle screen = Screen::current().world();
    for (Canvas* canvas : canvases) {
        if (canvas->hasCanvasAbove()) continue;
        Transform& place = canvas->transform();
        // Sets the size only when it differs, so an unchanged screen touches no transform.
        if (place.size() != screen.size()) place.size(screen.size());
    }
}

void Canvas::Walk(SceneObject& object, Surroundings surroundings, const Visitor& visitor) {
    std::vector<CanvasPart*> parts = object.GetComponents<CanvasPart>();
    std::erase_if(parts, [](const CanvasPart* part) { return !part->isActiveAndEnabled(); });
    // All parts have their say before the first is visited, so a group acts on its own object
    // whatever the order of the parts.
    for (const CanvasPart* part : parts) part->Surround(surroundings);
    // Hides only this object's parts; children are still walked and judged by their own layer.
    const bool isVisible = std::ranges::find(visitor.hiddenLayers, object.layer()) == visitor.hiddenLayers.end();
    if (isVisible)
        for (CanvasPart* part : parts) visitor.before(*part, surroundings);

    // What a part does to the children alone goes into a copy, as the object's own parts are
    // visited with the outer one again afterwards.
    Surroundings inner = surroundings;
    for (const CanvasPart* part : parts) part->SurroundChildren(inner);
    for (int i = 0; i < object.childCount(); ++i) {
        SceneObject& child = *object.Child(i);
        if (!child.activeSelf()) continue;
        // One that is switched off hides everything on it; one with its own sorting has its own turn.
        const Canvas* canvas = child.GetComponent<Canvas>();
        if (canvas && (!canvas->isActiveAndEnabled() || canvas->_overridesSorting)) continue;
        Walk(child, inner, visitor);
    }
    // Runs once the children are done, so what is drawn here covers them. ObjectAt leaves this
    // visitor empty.
    if (isVisible && visitor.after)
        for (CanvasPart* part : parts) visitor.after(*part, surroundings);
}

// Gives the same result as Walk for a single object by going up to the root and applying the parts
// on the way back down.
Surroundings Canvas::SurroundingsOf(const SceneObject& object) {
    Surroundings surroundings;
    if (const SceneObject* parent = object.parent()) {
        surroundings = SurroundingsOf(*parent);
        for (const CanvasPart* part : parent->GetComponents<CanvasPart>())
            if (part->isActiveAndEnabled()) part->SurroundChildren(surroundings);
    }
    for (const CanvasPart* part : object.GetComponents<CanvasPart>())
        if (part->isActiveAndEnabled()) part->Surround(surroundings);
    return surroundings;
}

// Walk applies the object's own parts itself. Starting with them included would count them twice,
// and an alpha of .5 would become .25.
static Surroundings Above(const SceneObject& object) {
    return object.parent() ? Canvas::SurroundingsOf(*object.parent()) : Surroundings();
}

void Canvas::DrawAll(Painter& painter, const std::vector<std::string>& hiddenLayers) {
    const auto drawing = [&painter](void (CanvasPart::*draw)(Painter&)) {
        return [&painter, draw](CanvasPart& part, const Surroundings& surroundings) {
            if (surroundings.alpha <= 0) return;
            painter.Enter(part.object(), surroundings);
            (part.*draw)(painter);
        };
    };
    const Visitor visitor{drawing(&CanvasPart::Draw), drawing(&CanvasPart::DrawAbove), hiddenLayers};
    for (Canvas* canvas : InOrder()) Walk(canvas->object(), Above(canvas->object()), visitor);
}

/// The smallest thing that a finger can hit.
constexpr float Fingertip = 116;

/// How far the point lies from the object: 0 inside, infinite where a fingertip on the object's middle doesn't reach.
static float MissOf(SceneObject& object, Vector2 point) {
    const Rectangle area = object.transform().worldRectangle();
    const Vector2 distance = point - area.center();
    const float x = std::abs(distance.x), y = std::abs(distance.y);
    // A button of 40 x 40 can be hit up to 58 from its middle: a point 50 to the right misses by
    // 30, one 60 away is out of reach. Sides longer than a fingertip get no margin.
    if (x > std::max(area.width, Fingertip) / 2 || y > std::max(area.height, Fingertip) / 2) return INFINITY;
    return std::hypot(std::max(0.f, x - area.width / 2), std::max(0.f, y - area.height / 2));
}

SceneObject* Canvas::ObjectAt(Vector2 point) {
    SceneObject* touched = nullptr;
    float miss = INFINITY;
    const auto touch = [&](CanvasPart& part, const Surroundings& surroundings) {
        if (!surroundings.receivesHits || (surroundings.mask && !surroundings.mask->Contains(point))) return;
        SceneObject& object = part.object();
        if (part.Covers(point)) {
            // Later parts are drawn on top, so a later one that covers the point replaces the
            // earlier.
            touched = &object;
            const bool isMeant =
                object.GetComponentInParent<Selectable>() || EventSystem::ReceiverOf(&object, EventKind::PointerClick);
            // Nothing is less than 0, so a near miss can't take the touch from something that
            // wants it. Over mere decoration, a button near the point and visited later still can.
            miss = isMeant ? 0 : INFINITY;
        } else if (const float other = MissOf(object, point);
                   other < miss && object.GetComponent<Selectable>() &&
                   part.Covers(object.transform().worldRectangle().center())) {
            // A near miss counts only for an object that is itself selectable and has a part
            // covering its middle. The nearest wins, and the earlier one on a tie.
            touched = &object;
            miss = other;
        }
    };
    const Visitor visitor{touch, {}, {}};
    for (Canvas* canvas : InOrder()) Walk(canvas->object(), Above(canvas->object()), visitor);
    return touched;
}

void CanvasGroup::Surround(Surroundings& surroundings) const {
    // Groups inside each other add up: .5 within .5 gives .25, and what one switches off no group
    // below can switch on.
    surroundings.alpha *= alpha;
    surroundings.isInteractable &= isInteractable;
    surroundings.receivesHits &= receivesHits;
}

// Works on the children only; the masked object itself may reach outside. Narrowing keeps the
// masks further up in force.
void RectMask::SurroundChildren(Surroundings& surroundings) const { surroundings.Narrow(transform().worldRectangle()); }

}  // namespace engine
