#pragma once

#include <vector>

#include "engine/render/Sprite.h"
#include "engine/scene/Component.h"
#include "engine/ui/Graphic.h"

namespace engine {

class Image;

/// Places and sizes that follow from others. All are brought up to date before the late hooks and before drawing.
class LayoutRule : public Component {
public:
    /// Brings everything up to date at once, for code that reads places in the same frame.
    static void ArrangeAll();

protected:
    virtual void Arrange() = 0;
    void OnEnabled() override;
    void OnDisabled() override;
};

/// Those that groups place: active, and not ignored by a LayoutElement.
std::vector<SceneObject*> LaidOutChildren(const SceneObject& object);

/// What its object asks for, instead of what its picture or text would.
class LayoutElement : public Component, public LayoutSource {
public:
    static const ComponentClass type;

    /// Negative ones are open.
    float minWidth = -1, minHeight = -1, preferredWidth = -1, preferredHeight = -1;
    /// It asks for no more than this. A text that wraps goes on in the next line.
    float maxWidth = -1;
    /// Its share of the room that is left.
    float flexible = 0;
    /// Groups pass over it.
    bool isIgnored = false;

    float PreferredWidth() const override;
    float PreferredHeight() const override;
};

/// Puts the active children side by side or one below the other, but for those with nothing active in them.
class LinearLayout : public LayoutRule, public LayoutSource {
public:
    static const ComponentClass type;

    float spacing = 0;
    Insets padding;
    /// Where the children stand, from (0, 0) for left bottom to (1, 1) for right top.
    Vector2 align{0, 1};
    /// Children take the size that they ask for; otherwise they keep theirs.
    bool fitsChildren = false;
    /// Children are as high as the row, or as wide as the column.
    bool stretchesChildren = false;
    /// Puts the children closer together, down to this spacing, when they don't fit.
    float smallestSpacing = 1e6;

    float PreferredWidth() const override;
    float PreferredHeight() const override;

protected:
    void Arrange() override;

private:
    virtual bool isVertical() const = 0;

    std::vector<SceneObject*> Children() const;
    float Length(SceneObject& child) const;
    float LengthOfAll(const std::vector<SceneObject*>& children) const;
    float BreadthOfAll() const;
    void ArrangeAcross(const std::vector<SceneObject*>& children, float breadth);
};

class HorizontalLayout : public LinearLayout {
public:
    static const ComponentClass type;

private:
    bool isVertical() const override { return false; }
};

class VerticalLayout : public LinearLayout {
public:
    static const ComponentClass type;

private:
    bool isVertical() const override { return true; }
};

/// Puts the active children into rows of equal cells, from the left top.
class GridLayout : public LayoutRule, public LayoutSource {
public:
    static const ComponentClass type;

    Vector2 cell{100, 100}, spacing;
    Insets padding;
    /// 0 takes as many as fit.
    int columns = 0;

    float PreferredWidth() const override;
    float PreferredHeight() const override;

protected:
    void Arrange() override;

private:
    int ColumnCount() const;
};

/// Gives its object the size that its contents ask for.
class ContentFitter : public LayoutRule {
public:
    static const ComponentClass type;

    bool fitsWidth = false, fitsHeight = true;

protected:
    void Arrange() override;
};

enum class AspectMode { WidthControlsHeight, HeightControlsWidth, FitInParent, EnvelopeParent };

/// Keeps width and height in proportion.
class AspectFitter : public LayoutRule {
public:
    static const ComponentClass type;

    AspectMode mode = AspectMode::FitInParent;
    /// Width by height.
    float ratio = 1;
    /// Never smaller than this when it envelopes its parent.
    Vector2 smallest;

protected:
    void Arrange() override;
};

/// Fills its parent as far as no notch or rounded corner of the screen reaches in.
class SafeArea : public LayoutRule {
public:
    static const ComponentClass type;

protected:
    void Arrange() override;
};

/// Puts its object elsewhere, and in another size, on screens as high as a tablet's.
class TallScreen : public LayoutRule {
public:
    static const ComponentClass type;

    /// From its anchor.
    Vector2 place;
    /// Its size; without one that stays as it is.
    Vector2 span;
    float zoom = 1;

protected:
    void Arrange() override;

private:
    bool _isTall = false;
};

/// Fades its CanvasGroup out of sight while one of the others stands where it is.
class GivesWay : public LayoutRule {
public:
    static const ComponentClass type;

    std::vector<Ref<SceneObject>> others;

protected:
    void Arrange() override;
};

/// Turns with the end of a radially filled picture, for a mark on its ring.
class FillEnd : public LayoutRule {
public:
    static const ComponentClass type;

    Ref<Image> picture;

protected:
    void Arrange() override;
};

}  // namespace engine
