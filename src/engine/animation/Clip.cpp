/*
 * Turns the XML of a clip into setters bound to scene objects, then plays it by share of its
 * length. Objects, components and fields are looked up while the clip is read, so a wrong name
 * fails there and playing only calls the stored functions. The clip keeps no time of its own: a
 * caller gets a new share from After and hands the old and the new one to Run, which moves the
 * tracks and returns the calls that fell between.
 */
#include "engine/animation/Clip.h"

#include <algorithm>
#include <cmath>

#include "engine/animation/Tween.h"
#include "engine/scene/Guarded.h"

namespace engine {

namespace {

struct Property {
    std::string_view name;
    void (*set)(SceneObject&, const TrackValue&);
};

// Reads the position, changes one part and writes it back, so that a track for x and one for y can
// run together without undoing each other.
template <float Vector3::*part>
void SetPosition(SceneObject& object, const TrackValue& value) {
    Vector3 position(object.transform().anchoredPosition());
    position.*part = value.parts[0];
    object.transform().anchoredPosition(position.xy());
}

constexpr Property properties[] = {
    {"x", SetPosition<&Vector3::x>},
    {"y", SetPosition<&Vector3::y>},
    {"position",
     [](SceneObject& object, const TrackValue& value) {
         object.transform().anchoredPosition({value.parts[0], value.parts[1]});
     }},
    {"width", [](SceneObject& object, const TrackValue& value) { object.transform().width(value.parts[0]); }},
    {"height", [](SceneObject& object, const TrackValue& value) { object.transform().height(value.parts[0]); }},
    {"size",
     [](SceneObject& object, const TrackValue& value) {
         object.transform().size({value.parts[0], value.parts[1]});
     }},
    {"scale",
     [](SceneObject& object, const TrackValue& value) {
         object.transform().localScale({value.parts[0], value.parts[1], 1});
     }},
    {"angle",
     [](SceneObject& object, const TrackValue& value) {
         object.transform().localAngles({0, 0, value.parts[0]});
     }},
    {"angles",
     [](SceneObject& object, const TrackValue& value) {
         object.transform().localAngles({value.parts[0], value.parts[1], value.parts[2]});
     }},
    {"active", [](SceneObject& object, const TrackValue& value) { object.SetActive(value.parts[0] >= .5f); }},
};

/// One number counts for all parts, so that "0.9" scales both ways.
TrackValue ReadTrackValue(const std::string& text, const ViewScope& scope) {
    TrackValue value;
    if (text == "true" || text == "false") {
        value.parts[0] = text == "true";
    } else if (text.find_first_of("0123456789") != text.npos && text.find_first_not_of("0123456789.- ") == text.npos) {
        std::vector<float> numbers;
        for (const std::string_view part : SplitList(text, ' ')) ReadValue(part, scope, numbers.emplace_back());
        if (numbers.size() > 4) scope.Fail("'" + text + "' has more than 4 numbers");
        if (numbers.size() == 1) numbers.resize(4, numbers[0]);
        std::ranges::copy(numbers, value.parts);
    } else if (const std::optional<Color> color = FindColor(text.substr(0, text.find(' ')))) {
        Color whole = *color;
        ReadValue(text, scope, whole);
        std::ranges::copy(std::initializer_list{whole.r, whole.g, whole.b, whole.a}, value.parts);
    } else {
        // Text can't be blended: Track::At holds it until the next key is reached.
        value.text = text;
    }
    return value;
}

template <class T>
T Read(const ViewNode& node, std::string_view name, const ViewScope& scope, T value) {
    if (const auto* attribute = node.Find(name)) ReadValue(attribute->value, scope.At(node.place), value);
    return value;
}

}  // namespace

Clip::Clip(const ViewNode& node, const ViewScope& scope)
    : _name(node.Require("name")),
      _length(Read(node, "length", scope, 0.f)),
      _isLooping(Read(node, "loop", scope, false)) {
    node.Allow({"name", "length", "loop"});
    for (const auto& child : node.children) {
        if (child->tag == "Track") {
            // An optional track must name its object, as Require runs only for it; a needed one
            // may leave "of" out.
            const bool isNeeded = !Read(*child, "optional", scope, false);
            if (isNeeded || scope.object().Find(child->Require("of"))) _tracks.push_back(ReadTrack(*child, scope));
        } else if (child->tag == "Event") {
            child->Allow({"at", "call"});
            child->Require("call");
            _events.push_back({Read(*child, "at", scope, 0.f), Read(*child, "call", scope, Call())});
        } else {
            child->Fail("A <Clip> holds <Track> and <Event>, not <" + child->tag + ">");
        }
    }
    // Stable, so that events at the same share are called in the order of the file.
    std::ranges::stable_sort(_events, {}, &Event::at);
}

Clip::Track Clip::ReadTrack(const ViewNode& node, const ViewScope& scope) {
    node.Allow({"of", "property", "ease", "optional"});
    const ViewScope here = scope.At(node.place);
    const std::string name = node.Require("property");
    const Ref<SceneObject> target = here.FindObject(node.Get("of", "."));
    Track track;
    if (const std::size_t dot = name.find('.'); dot != name.npos) {
        const std::string className = name.substr(0, dot), fieldName = name.substr(dot + 1);
        // The loop doesn't stop at a match, so of several components with that class name the last
        // one is taken.
        Ref<Component> component;
        for (Component* candidate : target->GetComponents<Component>())
            if (candidate->type().name() == className) component = candidate;
        if (!component) here.Fail("'" + target->name() + "' has no '" + className + "'");
        const Field* field = component->type().FindField(fieldName);
        if (!field || !field->animate)
            here.Fail("<" + className + "> has no '" + fieldName + "' that a clip can change");
        track.set = [component, field](const TrackValue& value) {
            if (component) field->animate(*component, value);
        };
        track.isMovement = false;
    } else {
        const auto* property = std::ranges::find(properties, name, &Property::name);
        if (property == std::end(properties)) here.Fail("An object has no '" + name + "' that a clip can change");
        track.set = [target, set = property->set](const TrackValue& value) {
            if (target) set(*target, value);
        };
        // Switching on and off isn't movement, so it keeps its timing when motion is reduced.
        track.isMovement = name != "active";
    }
    const Ease ease = Read(node, "ease", scope, Ease::Linear);
    for (const auto& child : node.children) {
        if (child->tag != "Key") child->Fail("A <Track> holds <Key>, not <" + child->tag + ">");
        child->Allow({"at", "value", "ease"});
        track.keys.push_back({Read(*child, "at", scope, 0.f),
                              ReadTrackValue(child->Require("value"), scope.At(child->place)),
                              Read(*child, "ease", scope, ease)});
    }
    if (track.keys.empty()) node.Fail("A <Track> needs a <Key>");
    // Equal times pass: two keys at 0.5 make a jump, as At takes the later one from 0.5 on.
    if (!std::ranges::is_sorted(track.keys, {}, &Key::at)) node.Fail("The keys must stand in the order of their times");
    return track;
}

TrackValue Clip::Track::At(float share) const {
    // Finds the first key after the share; the one before it is at or before the share, so the
    // division below never has zero under it. Halfway between keys of 0.92 and 1 with linear ease
    // the result is 0.96.
    const auto next = std::ranges::upper_bound(keys, share, {}, &Key::at);
    if (next == keys.begin()) return keys.front().value;
    const Key& key = *std::prev(next);
    if (next == keys.end() || !key.value.text.empty()) return key.value;
    const float way = Eased(next->ease, (share - key.at) / (next->at - key.at));
    TrackValue value;
    for (int i = 0; i < 4; ++i) value.parts[i] = Lerp(key.value.parts[i], next->value.parts[i], way);
    return value;
}

// With a length of 0.28, 0.07 seconds after 0.5 give 0.75. A clip without length is over at once.
float Clip::After(float share, float seconds) const { return _length > 0 ? share + seconds / _length : 1; }

std::vector<Call> Clip::Run(float from, float to) const {
    // A looping clip at 2.25 is in lap 2 at share 0.25, and at exactly 1 it is back at 0. One that
    // doesn't loop stays at its end.
    const float lap = _isLooping ? std::floor(to) : 0, share = std::min(to - lap, 1.f);
    // With reduced motion, movement stands at its end from the first frame while the other tracks
    // go on.
    for (const Track& track : _tracks) track.set(track.At(track.isMovement && isMotionReduced() ? 1 : share));

    std::vector<Call> calls;
    // Goes through the laps touched since the last share. Looping from 0.9 to 1.2 gives an event
    // at 0.95 in lap 0, then one at 0.1 in lap 1. The start is left out and the end counted, so
    // successive calls don't return an event twice, and equal shares give none.
    for (float each = _isLooping ? std::max(std::floor(from), 0.f) : 0; each <= lap; ++each)
        for (const Event& event : _events)
            if (event.at + each > from && event.at + each <= to) calls.push_back(event.call);
    return calls;
}

}  // namespace engine
