#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/Component.h"

namespace engine {

class Animator;
class Clip;
class ViewScope;

struct AnimatorState {
    std::string name;
    /// Seconds at normal speed.
    float length = 0;
};

/// What happens when a state is entered, in each frame that it lasts, and when it is left. Behaviours are components
/// that an animator adds to its object: describe them like any other.
class StateBehaviour : public Component {
public:
    virtual void Enter(Animator&, const AnimatorState&) {}
    virtual void Update(Animator&, const AnimatorState&) {}
    virtual void Exit(Animator&, const AnimatorState&) {}
};

/// Plays the states of assets/animators/NAME.xml:
///
///     <Animator name="popup" start="Hidden">
///       <Parameter name="Show" type="bool"/>
///       <State name="Hidden" clip="popup-hidden" behaviour="PopupState"><To state="Shown" when="Show"/></State>
///       <State name="Shown" clip="popup-in" behaviour="PopupState"><To state="Hiding" when="!Show"/></State>
///       <State name="Hiding" clip="popup-out" speed="Speed"><To state="Hidden" at="end"/></State>
///       <Any><To state="Shown" when="Force, Count > 2"/></Any>
///     </Animator>
///     <Clip name="popup-in" ...>
///
/// A parameter is a bool, int, float or trigger and may have a value to begin with. Speed is a number or a parameter,
/// and so is offset, the share of the clip at which the state begins. A behaviour with fields stands as an element in
/// its state. A clip of another file is "other/clip".
///
/// The first way that is open is taken, one each frame. A way with a clip of its own takes that long: the old state has
/// been left when it begins, and the new one is entered when it ends.
///
/// Values set while it doesn't run are lost; when it runs again, it begins again with its first state. Everything
/// happens in the animators' part of a frame, but what the first state moves is in its place at once: nothing flashes
/// up in the frame before.
class Animator : public Component, public AnimationHook {
public:
    static const ComponentClass type;

    void SetBool(std::string_view parameter, bool value) { Set(parameter, value); }
    void SetInt(std::string_view parameter, int value) { Set(parameter, static_cast<float>(value)); }
    void SetFloat(std::string_view parameter, float value) { Set(parameter, value); }
    void SetTrigger(std::string_view parameter) { Set(parameter, 1); }
    bool GetBool(std::string_view parameter) const { return Get(parameter) != 0; }
    int GetInt(std::string_view parameter) const { return static_cast<int>(Get(parameter)); }

    /// Leaves the present state for this one, at this share of its clip, without a way between them.
    void Play(std::string_view state, float share);
    void Play(std::string_view state) { Play(state, 0); }
    /// Empty until its first frame.
    std::string currentState() const;
    /// How much of the state has passed; beyond 1 when its clip is over or begins again.
    float normalizedTime() const { return _share; }
    /// Of everything that it plays.
    float speed = 1;

    void OnAnimate() override;

protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    friend class AnimatorReader;
    struct Condition;
    struct Way;
    struct State;
    struct States;
    /// A number or the name of a parameter.
    struct Factor;
    friend void ReadValue(std::string_view text, const ViewScope& scope, std::shared_ptr<States>& value);

    void Set(std::string_view parameter, float value);
    float Get(std::string_view parameter) const;
    float ValueOf(const Factor& factor) const;
    bool IsOpen(const Way& way) const;

    /// Plays on, and tells whether everything is still as it was after the events of the clip.
    bool Advance(const Clip* clip, float speed);
    bool Run(const Clip* clip, float from);
    void Tell(const State& state, void (StateBehaviour::*hook)(Animator&, const AnimatorState&));
    void Enter(const State& state, float share);
    void TakeOpenWay();

    std::shared_ptr<States> _states;
    const State *_state = nullptr, *_asked = nullptr;
    const Way* _way = nullptr;
    float _share = 0, _askedShare = 0;
    int _changes = 0;
};

}  // namespace engine
