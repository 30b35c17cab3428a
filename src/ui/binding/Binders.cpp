/*
 * Carries a property's value from a view to a widget, an animator or another object. Reading the
 * file ties the binder to the nearest view above and checks the property's name. OnStarted then
 * listens for changes, and Update fetches the value and gives it to the derived class's Bind. The
 * binder keeps no copy of the value, so each update reads it afresh from the view.
 */
#include "ui/binding/Binders.h"

#include "engine/animation/Animator.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Image.h"
#include "engine/ui/Particles.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "util/CounterComponent.h"
#include "util/Format.h"
#include "util/Numbers.h"

namespace game {

void ReadValue(std::string_view text, const engine::ViewScope& scope, BoundProperty& property) {
    property.source = scope.object().GetComponentInParent<AInjectableSource>();
    property.name = text;
    if (!property.source) scope.Fail("there is no view above that has properties");
    // Checked while the file is read, because Update later uses the result of FindProperty without
    // a test.
    if (!property.source->FindProperty(text))
        scope.Fail(std::string(property.source->engine::Component::type().name()) + " has no property '" +
                   property.name + "'");
}

const engine::ComponentClass ABinder::type = engine::Describe<ABinder>("ABinder", {{"property", &ABinder::_property}});

void ABinder::OnStarted() {
    _changes = _property.source->PropertyChanged()([this](const std::string& name) {
        // An empty name stands for all properties, so it updates each binder that listens to this
        // source.
        if (name.empty() || name == _property.name) Update();
    });
    // A view that is already ready may not tell again, so its value is fetched now. Otherwise the
    // first value comes with MakeBindReady or a later change.
    if (_property.source->ReadyToBind()) Update();
}

void ABinder::Update() { Bind(_property.source->FindProperty(_property.name)->value()); }

namespace {

template <class T>
T ValueOr(const BoundValue& value, T otherwise) {
    // The type must match exactly: a float asked for as a whole number gives the fallback, not a
    // rounded value.
    const T* found = std::get_if<T>(&value);
    return found ? *found : std::move(otherwise);
}

template <class TBinder>
engine::ComponentClass DescribeBinder(std::string_view name,
                                      std::initializer_list<engine::FieldOf<TBinder>> fields = {}) {
    return engine::Describe<TBinder>(name, fields, {}, &ABinder::type);
}

/// Whole numbers are shown in the way of a balance. The mask says what stands around: "X{0}".
class TextBinder final : public ABinder {
public:
    std::string _mask = "{0}";

private:
    void Bind(const BoundValue& value) override {
        // Bools, colours and pictures match none of the three types here and leave the text empty.
        auto text = ValueOr<std::string>(value, {});
        if (const auto* number = std::get_if<std::int64_t>(&value)) text = ToBalanceFormat(*number);
        if (const float* number = std::get_if<float>(&value)) text = ToText(*number, "0.##");
        // Empty text passes by the mask: 'X{0}' makes X5 of the text 5, but an empty text stays
        // empty and shows no lone X.
        object().GetComponent<engine::Text>()->text(text.empty() ? text : Format(_mask, text));
    }
};
const engine::ComponentClass textBinder = DescribeBinder<TextBinder>("TextBinder", {{"mask", &TextBinder::_mask}});

/// Counts up or down to the new number, in the way of the counter beside it.
class CounterBinder final : public ABinder {
    void Bind(const BoundValue& value) override {
        // Only a std::int64_t counts; a value of another type sends the counter to 0.
        object().GetComponent<CounterComponent>()->SetNewValue(ValueOr<std::int64_t>(value, 0));
    }
};
const engine::ComponentClass counterBinder = DescribeBinder<CounterBinder>("CounterBinder");

class SliderBinder final : public ABinder {
    void Bind(const BoundValue& value) override {
        object().GetComponent<engine::Slider>()->value(std::get<float>(value));
    }
};
const engine::ComponentClass sliderBinder = DescribeBinder<SliderBinder>("SliderBinder");

class ImageBinder final : public ABinder {
    void Bind(const BoundValue& value) override {
        auto& image = *object().GetComponent<engine::Image>();
        image.sprite(ValueOr<engine::SpritePtr>(value, nullptr));
        // Without a picture it would be a plain area.
        image.enabled(image.sprite() != nullptr);
    }
};
const engine::ComponentClass imageBinder = DescribeBinder<ImageBinder>("ImageBinder");

class ColorBinder final : public ABinder {
    void Bind(const BoundValue& value) override {
        object().GetComponent<engine::Graphic>()->color(std::get<engine::Color>(value));
    }
};
const engine::ComponentClass colorBinder = DescribeBinder<ColorBinder>("ColorBinder");

/// Switches an object on and off. The binder itself must stand on one that is on.
class SceneObjectBooleanBinder final : public ABinder {
public:
    engine::Ref<engine::SceneObject> _target;
    bool _invert = false;

private:
    // Unequal means on: with invert, true switches the target off and false switches it on.
    void Bind(const BoundValue& value) override { _target->SetActive(std::get<bool>(value) != _invert); }
};
const engine::ComponentClass sceneObjectBooleanBinder = DescribeBinder<SceneObjectBooleanBinder>(
    "SceneObjectBooleanBinder",
    {{"target", &SceneObjectBooleanBinder::_target}, {"invert", &SceneObjectBooleanBinder::_invert}});

/// Sets a parameter, or fires it for a text. It is named like the property unless the file says otherwise.
class AnimatorBinder final : public ABinder {
public:
    std::string _parameterName;
    bool _invert = false;

private:
    void Bind(const BoundValue& value) override {
        auto& animator = *object().GetComponent<engine::Animator>();
        // Nothing is kept for an animator that is off; it gets the value with a later change that
        // comes while it is on.
        if (!animator.isActiveAndEnabled()) return;
        const std::string& name = _parameterName.empty() ? propertyName() : _parameterName;
        // Inverting applies to bools alone. A variant holds one type at a time, so at most one of
        // these four calls is made.
        if (const bool* isOn = std::get_if<bool>(&value)) animator.SetBool(name, *isOn != _invert);
        if (const auto* number = std::get_if<std::int64_t>(&value)) animator.SetInt(name, static_cast<int>(*number));
        if (const float* number = std::get_if<float>(&value)) animator.SetFloat(name, *number);
        // The text itself is not passed on: whatever it says, setting the property fires the same
        // trigger.
        if (std::holds_alternative<std::string>(value)) animator.SetTrigger(name);
    }
};
const engine::ComponentClass animatorBinder = DescribeBinder<AnimatorBinder>(
    "AnimatorBinder", {{"parameter", &AnimatorBinder::_parameterName}, {"invert", &AnimatorBinder::_invert}});

class ParticleSystemBinder final : public ABinder {
    void Bind(const BoundValue& value) override {
        auto& particles = *object().GetComponent<engine::Particles>();
        std::get<bool>(value) ? particles.Play() : particles.Stop();
    }
};
const engine::ComponentClass particleSystemBinder = DescribeBinder<ParticleSystemBinder>("ParticleSystemBinder");

}  // namespace
}  // namespace game
