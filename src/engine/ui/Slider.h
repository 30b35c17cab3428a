#pragma once

#include "engine/scene/Call.h"
#include "engine/ui/Selectable.h"

namespace engine {

/// A value between two others. The fill ends and the handle stands where it is; without a handle it is a progress bar.
class Slider : public Selectable {
public:
    static const ComponentClass type;

    float value() const { return _value; }
    /// Tells a change, whoever makes it.
    void value(float value);
    void SetValueSilently(float value);
    float smallest() const { return _smallest; }
    float largest() const { return _largest; }
    void range(float smallest, float largest);
    Subject<float> changed;

    bool Receives(EventKind kind) const override;
    void OnEvent(EventKind kind, const EventData& data) override;
    void Draw(Painter& painter) override;

protected:
    void OnCreated() override { SetValueSilently(_value); }

private:
    void Follow(Vector2 pointer);

    float _value = 0, _shown = 0, _smallest = 0, _largest = 1;
    bool _isWhole = false;
    Ref<Transform> _fill, _handle;
    Call _change;
};

}  // namespace engine
