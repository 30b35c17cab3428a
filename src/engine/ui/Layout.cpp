/*
 * Sizes and places objects by the rules attached to them. Enabled rules enter a shared list, and
 * ArrangeAll runs them from the outermost object inwards, in rounds, until a round moves nothing
 * or the rounds run out. Rules that measure contents ask Wish, which gathers the wishes of an
 * object's components; layouts are sources of wishes too, so nested ones measure each other.
 * Changes must raise the shared hasMoved flag, as Resize and Put do, or no further round follows.
 */
#include "engine/ui/Layout.h"

#include <algorithm>
#include <cmath>
#include <numeric>
#include <utility>

#include "engine/scene/Fields.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Screen.h"

namespace engine {

/// "16", or left, top, right and bottom: "60, 24, 60, 24".
static void ReadValue(std::string_view text, const ViewScope& scope, Insets& value) {
    std::vector<float> sides;
    ReadValue(text, scope, sides);
    if (sides.size() == 1) sides.resize(4, sides[0]);
    if (sides.size() != 4) scope.Fail("'" + std::string(text) + "' must be one number or four");
    value = {sides[0], sides[1], sides[2], sides[3]};
}

// The numbers are the values of AspectMode and must follow its order.
static EnumNames EnumTypeOf(AspectMode) {
    static constexpr EnumNames::Member members[] = {{0, "width"}, {1, "height"}, {2, "fit"}, {3, "envelope"}};
    return {members};
}

const ComponentClass LayoutElement::type =
    Describe<LayoutElement>("LayoutElement", {{"min-width", &LayoutElement::minWidth},
                                              {"min-height", &LayoutElement::minHeight},
                                              {"width", &LayoutElement::preferredWidth},
                                              {"height", &LayoutElement::preferredHeight},
                                              {"max-width", &LayoutElement::maxWidth},
                                              {"flexible", &LayoutElement::flexible},
                                              {"ignored", &LayoutElement::isIgnored}});

const ComponentClass LinearLayout::type =
    Describe<LinearLayout>("LinearLayout", {{"spacing", &LinearLayout::spacing},
                                            {"padding", &LinearLayout::padding},
                                            {"align", &LinearLayout::align},
                                            {"fit-children", &LinearLayout::fitsChildren},
                                            {"stretch-children", &LinearLayout::stretchesChildren},
                                            {"smallest-spacing", &LinearLayout::smallestSpacing}});

const ComponentClass HorizontalLayout::type =
    Describe<HorizontalLayout>("HorizontalLayout", {}, {}, &LinearLayout::type);

const ComponentClass VerticalLayout::type = Describe<VerticalLayout>("VerticalLayout", {}, {}, &LinearLayout::type);

const ComponentClass GridLayout::type = Describe<GridLayout>("GridLayout", {{"cell", &GridLayout::cell},
                                                                            {"spacing", &GridLayout::spacing},
                                                                            {"padding", &GridLayout::padding},
                                                                            {"columns", &GridLayout::columns}});

const ComponentClass ContentFitter::type = Describe<ContentFitter>(
    "ContentFitter", {{"width", &ContentFitter::fitsWidth}, {"height", &ContentFitter::fitsHeight}});

const ComponentClass AspectFitter::type = Describe<AspectFitter>(
    "AspectFitter",
    {{"mode", &AspectFitter::mode}, {"ratio", &AspectFitter::ratio}, {"smallest", &AspectFitter::smallest}});

const ComponentClass SafeArea::type = Describe<SafeArea>("SafeArea");

const ComponentClass TallScreen::type = Describe<TallScreen>(
    "TallScreen", {{"place", &TallScreen::place}, {"span", &TallScreen::span}, {"zoom", &TallScreen::zoom}});

const ComponentClass GivesWay::type = Describe<GivesWay>("GivesWay", {{"to", &GivesWay::others}});

const ComponentClass FillEnd::type = Describe<FillEnd>("FillEnd", {{"of", &FillEnd::picture}});

// Enabled rules only, in the order they were enabled; the list does not own them.
static std::vector<LayoutRule*> rules;
// Raised by whatever changes a size or place during a round, and lowered before the next.
static bool hasMoved;

void LayoutRule::OnEnabled() { rules.push_back(this); }

void LayoutRule::OnDisabled() { std::erase(rules, this); }

static int Depth(const LayoutRule* rule) {
    int depth = 0;
    for (const SceneObject* above = rule->object().parent(); above; above = above->parent()) ++depth;
    return depth;
}

// The canvases come first, because everything below takes its size from them. The sort is stable,
// so rules of equal depth keep the order in which they were enabled.
void LayoutRule::ArrangeAll() {
    Canvas::FitAll();
    std::vector<std::pair<int, LayoutRule*>> ordered;
    for (LayoutRule* rule : rules) ordered.emplace_back(Depth(rule), rule);
    std::ranges::stable_sort(ordered, {}, &std::pair<int, LayoutRule*>::first);
    // Outer sizes shape inner ones, and now and then the other way round: after a few rounds all agree.
    constexpr int Rounds = 4;
    hasMoved = true;
    for (int round = 0; hasMoved && round < Rounds; ++round) {
        hasMoved = false;
        for (const auto& [depth, rule] : ordered) rule->Arrange();
    }
}

// The tolerance lets the rounds come to rest in spite of rounding.
static bool isNearly(Vector2 a, Vector2 b) { return std::abs(a.x - b.x) < .01f && std::abs(a.y - b.y) < .01f; }

static void Resize(Transform& place, Vector2 size) {
    if (isNearly(place.size(), size)) return;
    place.size(size);
    hasMoved = true;
}

/// Puts the child's rectangle with its left bottom corner there in its parent's space.
static void Put(Transform& place, Vector2 corner) {
    const Rectangle own = place.rectangle();
    // The rectangle is relative to the object's own origin: if it begins at (-50, -20), a corner
    // at (10, 10) calls for position (60, 30). The depth in z is kept.
    const Vector2 from = place.localPosition().xy(), to = corner - Vector2(own.x, own.y);
    if (isNearly(from, to)) return;
    place.localPosition({to.x, to.y, place.localPosition().z});
    hasMoved = true;
}

enum class Axis { Width, Height };

/// The largest wish of its components; a LayoutElement has the last word.
static float Wish(SceneObject& object, Axis axis) {
    const auto of = [axis](const LayoutSource& source) {
        return axis == Axis::Width ? source.PreferredWidth() : source.PreferredHeight();
    };
    const auto* element = object.GetComponent<LayoutElement>();
    // A negative wish means none, so only a width or height that was really set overrules the
    // other components.
    if (element && of(*element) >= 0) return of(*element);
    // Without a set size the minimum is the floor and, for widths only, the maximum the ceiling: a
    // text that wants 300 between 100 and 200 gets 200.
    float largest = !element ? 0 : axis == Axis::Width ? element->minWidth : element->minHeight;
    for (const LayoutSource* source : object.GetComponents<LayoutSource>()) largest = std::max(largest, of(*source));
    const bool isBounded = element && axis == Axis::Width && element->maxWidth >= 0;
    return isBounded ? std::min(largest, element->maxWidth) : largest;
}

// Passes a negative value on as -1, for no wish; a set one is raised to the minimum.
float LayoutElement::PreferredWidth() const { return preferredWidth < 0 ? -1 : std::max(preferredWidth, minWidth); }

float LayoutElement::PreferredHeight() const { return preferredHeight < 0 ? -1 : std::max(preferredHeight, minHeight); }

/// Everything in it is switched off: it waits for its contents and needs no room.
static bool isVacant(const SceneObject& object) {
    // An object without children is not vacant, nor is one with a graphic or a layout source of
    // its own, which may need room by itself.
    return object.childCount() > 0 && std::ranges::none_of(object.children(), &SceneObject::activeSelf) &&
           !object.GetComponent<Graphic>() && !object.GetComponent<LayoutSource>();
}

std::vector<SceneObject*> LaidOutChildren(const SceneObject& object) {
    std::vector<SceneObject*> children;
    for (int i = 0; i < object.childCount(); ++i) {
        SceneObject& child = *object.Child(i);
        const auto* element = child.GetComponent<LayoutElement>();
        if (child.activeSelf() && !(element && element->isIgnored) && !isVacant(child)) children.push_back(&child);
    }
    return children;
}

std::vector<SceneObject*> LinearLayout::Children() const { return LaidOutChildren(object()); }

// The child's extent along the layout: its wish when children are fitted, otherwise the size it
// has, but at least its minimum.
float LinearLayout::Length(SceneObject& child) const {
    if (fitsChildren) return Wish(child, isVertical() ? Axis::Height : Axis::Width);
    const Vector2 size = child.transform().size();
    const auto* element = child.GetComponent<LayoutElement>();
    const float smallest = !element ? 0 : isVertical() ? element->minHeight : element->minWidth;
    return std::max(smallest, isVertical() ? size.y : size.x);
}

float LinearLayout::LengthOfAll(const std::vector<SceneObject*>& children) const {
    // There is one gap fewer than children, and none for an empty layout.
    float length = spacing * std::max(0.f, static_cast<float>(children.size()) - 1);
    for (SceneObject* child : children) length += Length(*child);
    return length;
}

// The broadest child decides. Stretched children are measured by their wish, not by their size,
// which only echoes the breadth they were given.
float LinearLayout::BreadthOfAll() const {
    float breadth = 0;
    for (SceneObject* child : Children()) {
        const Vector2 size = child->transform().size();
        const float wish =
            fitsChildren || stretchesChildren ? Wish(*child, isVertical() ? Axis::Width : Axis::Height) : 0;
        breadth = std::max(breadth, fitsChildren || stretchesChildren ? wish : isVertical() ? size.x : size.y);
    }
    return breadth;
}

float LinearLayout::PreferredWidth() const {
    return padding.left + padding.right + (isVertical() ? BreadthOfAll() : LengthOfAll(Children()));
}

float LinearLayout::PreferredHeight() const {
    return padding.top + padding.bottom + (isVertical() ? LengthOfAll(Children()) : BreadthOfAll());
}

// Stretching wins over fitting; with neither, the child keeps its breadth.
void LinearLayout::ArrangeAcross(const std::vector<SceneObject*>& children, float breadth) {
    for (SceneObject* child : children) {
        Vector2 size = child->transform().size();
        float& across = isVertical() ? size.x : size.y;
        if (stretchesChildren) {
            across = breadth;
        } else if (fitsChildren) {
            across = Wish(*child, isVertical() ? Axis::Width : Axis::Height);
        }
        Resize(child->transform(), size);
    }
}

void LinearLayout::Arrange() {
    const std::vector<SceneObject*> children = Children();
    if (children.empty()) return;
    const Rectangle own = transform().rectangle();
    const Rectangle room{own.x + padding.left, own.y + padding.bottom, own.width - padding.left - padding.right,
                         own.height - padding.top - padding.bottom};
    const float whole = isVertical() ? room.height : room.width, breadth = isVertical() ? room.width : room.height;

    // First, because how high a text is depends on its width.
    ArrangeAcross(children, breadth);
    // What remains of the room after children and gaps; negative when they do not fit.
    float gap = spacing, left = whole - LengthOfAll(children);
    if (left < 0 && smallestSpacing < spacing && children.size() > 1) {
        // Gaps narrow before children do. With three children, a spacing of 20 and 10 too little,
        // each gap becomes 20 - 10 / 2 = 15 and nothing is missing any more, provided the smallest
        // spacing allows it.
        gap = std::max(smallestSpacing, spacing + left / static_cast<float>(children.size() - 1));
        left += (spacing - gap) * static_cast<float>(children.size() - 1);
    }
    // In a row the longest child gives way: a text knows how to shrink.
    const SceneObject* longest = nullptr;
    if (left < 0 && fitsChildren && !isVertical()) {
        longest = *std::ranges::max_element(children, {}, [this](SceneObject* child) { return Length(*child); });
    }
    const auto flexible = [](const SceneObject* child) {
        const auto* element = child->GetComponent<LayoutElement>();
        return element ? element->flexible : 0;
    };
    const float shares = std::accumulate(children.begin(), children.end(), 0.f,
                                         [&](float sum, const SceneObject* child) { return sum + flexible(child); });
    const bool isFilled = shares > 0 && left > 0;
    // Room that no flexible child takes goes in front by the alignment: with 100 left, an align.x
    // of 0.5 starts at 50. A column runs down from the top while align.y counts from the bottom,
    // hence 1 - align.y.
    float at = isFilled || longest ? 0 : left * (isVertical() ? 1 - align.y : align.x);
    for (SceneObject* child : children) {
        Transform& place = child->transform();
        // Flexible children divide the rest by their shares: 90 left over for shares of 1 and 2
        // gives 30 and 60. Otherwise the longest child of an overfull row takes the whole
        // shortage, though its length stops at zero.
        const float more = isFilled ? left * flexible(child) / shares : child == longest ? left : 0;
        const float length = std::max(0.f, Length(*child) + more);
        Resize(place, isVertical() ? Vector2(place.size().x, length) : Vector2(length, place.size().y));
        const Vector2 size = place.size();
        // Put wants the lower left corner, so in a column the child's own length is taken off too.
        Put(place, isVertical() ? Vector2(room.x + (breadth - size.x) * align.x, room.top() - at - length)
                                : Vector2(room.x + at, room.y + (breadth - size.y) * align.y));
        at += length + gap;
    }
}

int GridLayout::ColumnCount() const {
    if (columns > 0) return columns;
    const float room = transform().size().x - padding.left - padding.right;
    // One spacing is added because the last cell has no gap after it: a room of 320 with cells of
    // 100 and gaps of 10 holds 330 / 110 = 3. The small extra keeps rounding from losing a column.
    return std::max(1, static_cast<int>((room + spacing.x + .01f) / (cell.x + spacing.x)));
}

float GridLayout::PreferredWidth() const {
    const auto count = static_cast<float>(ColumnCount());
    return padding.left + padding.right + count * cell.x + (count - 1) * spacing.x;
}

float GridLayout::PreferredHeight() const {
    const int count = static_cast<int>(LaidOutChildren(object()).size());
    // Rounds up: 7 children in 3 columns need (7 + 2) / 3 = 3 rows.
    const auto rows = static_cast<float>((count + ColumnCount() - 1) / ColumnCount());
    return padding.top + padding.bottom + rows * cell.y + std::max(0.f, rows - 1) * spacing.y;
}

void GridLayout::Arrange() {
    const Rectangle own = transform().rectangle();
    const int across = ColumnCount();
    int index = 0;
    for (SceneObject* child : LaidOutChildren(object())) {
        // Rows fill from the left and follow each other downwards: in 3 columns, index 4 is column
        // 1 of row 1.
        const auto column = static_cast<float>(index % across), row = static_cast<float>(index / across);
        Resize(child->transform(), cell);
        Put(child->transform(), {own.x + padding.left + column * (cell.x + spacing.x),
                                 own.top() - padding.top - cell.y - row * (cell.y + spacing.y)});
        ++index;
    }
}

void ContentFitter::Arrange() {
    Vector2 size = transform().size();
    if (fitsWidth) size.x = Wish(object(), Axis::Width);
    // The width must be in place before the height is asked for, since the height of a text
    // depends on it.
    if (fitsWidth) Resize(transform(), size);
    if (fitsHeight) size.y = Wish(object(), Axis::Height);
    Resize(transform(), size);
}

void AspectFitter::Arrange() {
    const Vector2 size = transform().size();
    if (mode == AspectMode::WidthControlsHeight) return Resize(transform(), {size.x, size.x / ratio});
    if (mode == AspectMode::HeightControlsWidth) return Resize(transform(), {size.y * ratio, size.y});
    if (!object().parent()) return;
    Vector2 room = object().parent()->transform().size();
    if (mode == AspectMode::EnvelopeParent) room = {std::max(room.x, smallest.x), std::max(room.y, smallest.y)};
    // The ratio is width by height. For a ratio of 1 in a room of 200 x 100 the full width would
    // be too high, so fitting takes the height and gives 100 x 100, while enveloping takes the
    // width and gives 200 x 200.
    const bool isWidthFull = (room.x / ratio <= room.y) == (mode == AspectMode::FitInParent);
    Resize(transform(), isWidthFull ? Vector2(room.x, room.x / ratio) : Vector2(room.y * ratio, room.y));
}

void SafeArea::Arrange() {
    const Screen& screen = Screen::current();
    const float scale = 1 / screen.scale();
    const Vector2 min = Vector2(screen.safeArea.x, screen.safeArea.y) * scale;
    // Counted from the upper right corner, so it is zero or negative while the safe area lies
    // within the window: a right edge at 960 of 1000 pixels and a scale of 0.5 give -80.
    const Vector2 max =
        (Vector2(screen.safeArea.right(), screen.safeArea.top()) - Vector2(screen.width, screen.height)) * scale;
    Transform& place = transform();
    // The offsets mean distances from the parent's edges only while the anchors span the whole
    // parent.
    if (place.anchorMin() != Vector2(0, 0) || place.anchorMax() != Vector2(1, 1)) place.anchors({0, 0}, {1, 1});
    if (isNearly(place.offsetMin(), min) && isNearly(place.offsetMax(), max)) return;
    place.offsets(min, max);
    hasMoved = true;
}

void TallScreen::Arrange() {
    constexpr float TallFrom = 1360;
    const bool isTall = Screen::current().world().height >= TallFrom;
    // Acts only when the screen passes the limit in either direction; repeated rounds would
    // otherwise swap the values back.
    if (isTall == std::exchange(_isTall, isTall)) return;
    // What it leaves is kept here for the way back.
    Transform& own = transform();
    const Vector2 lastPlace = own.anchoredPosition(), lastSpan = own.sizeDelta();
    const float lastZoom = own.localScale().x;
    own.anchoredPosition(std::exchange(place, lastPlace));
    // A span of zero leaves the size alone.
    if (span != Vector2()) own.sizeDelta(std::exchange(span, lastSpan));
    // The scale is kept as one number, taken from x, so it comes back equal on all axes.
    own.localScale(Vector3{1, 1, 1} * std::exchange(zoom, lastZoom));
    hasMoved = true;
}

// Only the horizontal extent is compared, whatever the heights; missing objects and those without
// width take no room. The object needs a CanvasGroup. Hiding goes through that group and not by
// disabling, which would take the rule off the list and leave nobody to show the object again.
void GivesWay::Arrange() {
    const Rectangle own = transform().worldRectangle();
    const bool isInTheWay = std::ranges::any_of(others, [&own](const Ref<SceneObject>& other) {
        const Rectangle taken = other ? other->transform().worldRectangle() : Rectangle();
        return taken.width > 0 && taken.x < own.right() && own.x < taken.right();
    });
    auto& group = *object().GetComponent<CanvasGroup>();
    group.alpha = isInTheWay ? 0 : 1;
    group.receivesHits = !isInTheWay;
}

void FillEnd::Arrange() {
    // Turns with the end of a radial fill: an amount of 0.25 gives -90 degrees, a quarter
    // clockwise, or 90 when reversed.
    if (picture) transform().localAngles({0, 0, (picture->isFillReversed ? 360 : -360) * picture->fillAmount});
}

}  // namespace engine
