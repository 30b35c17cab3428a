/*
 * Reads a state machine from an animator's file and plays it. AnimatorReader fills the States;
 * then OnAnimate moves the current clip on, tells the state's behaviours and takes an open way to
 * another state. Set changes a parameter at once, while Play leaves a wish for the next OnAnimate.
 * Behaviours and clip calls can disable the animator midway, so _changes goes up in Enter and
 * OnDisabled, and code that has called out compares it before going on with the old state.
 */
#include "engine/animation/Animator.h"

#include <algorithm>

#include "engine/animation/Clip.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Guarded.h"
#include "engine/scene/Stage.h"

namespace engine {

/// "Show", "!Show" or "Count > 2"
struct Animator::Condition {
    std::string parameter;
    // One of '<', '>', '=' and '!', the last meaning "not equal".
    char comparison;
    float value;
};

// A transition; with a clip of its own, that is played between the two states.
struct Animator::Way {
    const State* to = nullptr;
    std::vector<Condition> conditions;
    // The share of the state's clip that must have been played before the way opens, with 1 for
    // its end.
    float at = 0;
    const Clip* clip = nullptr;
};

// The named parameter's value, looked up at each use, or the number if the name is empty.
struct Animator::Factor {
    std::string parameter;
    float number;
};

struct Animator::State {
    AnimatorState info;
    const Clip* clip = nullptr;
    Factor speed{"", 1}, offset{"", 0};
    std::vector<Way> ways;
    std::vector<StateBehaviour*> behaviours;
};

// States and ways hold pointers into the two maps clips and states. A std::map doesn't move its
// entries, so adding more keeps them valid; a copy of this struct would still point into the first
// one.
struct Animator::States {
    struct Parameter {
        // OnDisabled puts first back into value.
        float first, value;
        bool isTrigger;
    };

    std::string name;
    std::map<std::string, Parameter, std::less<>> parameters;
    std::map<std::string, Clip> clips;
    std::map<std::string, State, std::less<>> states;
    std::vector<Way> waysFromAny;
    const State* start = nullptr;
};

const ComponentClass Animator::type =
    Describe<Animator>("Animator", {{"states", &Animator::_states}, {"speed", &Animator::speed}},
                       {{"Play", &Animator::Play}, {"SetTrigger", &Animator::SetTrigger}});

/// Reads an animator's file for one object, collecting mistakes.
class AnimatorReader {
public:
    AnimatorReader(std::string_view name, const ViewScope& scope, Animator::States& states)
        : _name(name), _scope(scope), _states(states) {}

    void Read() {
        const ViewNodes& nodes = ReadNodes(FileOf(_name), _scope.place());
        // Clips are read before the animator, whose states and ways point to them.
        for (const auto& node : nodes)
            if (node->tag == "Clip")
                Collect([&] { _states.clips.emplace(node->Require("name"), Clip(*node, _scope)); });
        const auto animator = std::ranges::find(nodes, "Animator", &ViewNode::tag);
        if (animator == nodes.end()) _scope.Fail(FileOf(_name) + " has no <Animator>");
        ReadAnimator(**animator);
        if (_mistakes.empty()) return;
        // The mistakes go out as one error, a line for each.
        std::string all;
        for (const std::string& mistake : _mistakes) all += (all.empty() ? "" : "\n") + mistake;
        throw ViewError(all);
    }

private:
    static std::string FileOf(std::string_view name) { return "animators/" + std::string(name) + ".xml"; }

    template <class TAction>
    void Collect(TAction action) {
        // A ViewError ends only this action, so that one reading can report several mistakes;
        // other exceptions pass through.
        try {
            action();
        } catch (const ViewError& error) {
            _mistakes.emplace_back(error.what());
        }
    }

    void ReadAnimator(const ViewNode& animator) {
        _states.name = _name;
        animator.Allow({"name", "start"});
        // Enters the names of the states first, so that a way can lead to one further down the
        // file.
        for (const auto& node : animator.children)
            if (node->tag == "State") _states.states[node->Require("name")].info.name = node->Require("name");
        // Parameters come before the states, since conditions and factors look them up while being
        // read.
        for (const auto& node : animator.children)
            if (node->tag == "Parameter") Collect([&] { ReadParameter(*node); });
        for (const auto& node : animator.children) {
            Collect([&] {
                if (node->tag == "State")
                    ReadState(*node);
                else if (node->tag == "Any")
                    ReadWays(*node, _states.waysFromAny);
                else if (node->tag != "Parameter")
                    node->Fail("An <Animator> has no <" + node->tag + ">");
            });
        }
        Collect([&] { _states.start = &FindState(animator, "start"); });
    }

    void ReadParameter(const ViewNode& node) {
        node.Allow({"name", "type", "value"});
        const std::string& type = node.Require("type");
        if (type != "bool" && type != "int" && type != "float" && type != "trigger")
            node.Fail("'" + type + "' is none of bool, int, float, trigger");
        float value = 0;
        // All four types are kept as a float: "true" is 1, "false" is 0, and without a value it
        // starts at 0.
        if (const auto* first = node.Find("value"))
            value = first->value == "true" ? 1 : first->value == "false" ? 0 : Number(first->value, node);
        _states.parameters[node.Require("name")] = {value, value, type == "trigger"};
    }

    void ReadState(const ViewNode& node) {
        node.Allow({"name", "clip", "speed", "offset", "behaviour"});
        Animator::State& state = _states.states[node.Require("name")];
        state.clip = FindClip(node);
        if (state.clip) state.info.length = state.clip->length();
        if (const auto* speed = node.Find("speed")) state.speed = ReadFactor(speed->value, node);
        if (const auto* offset = node.Find("offset")) state.offset = ReadFactor(offset->value, node);
        // The attribute lists behaviours that need no settings; child elements below name one each
        // and set its fields by attributes.
        for (const std::string_view name : SplitList(node.Get("behaviour")))
            Collect([&] { state.behaviours.push_back(&AddBehaviour(name, node)); });
        for (const auto& child : node.children) {
            if (child->tag == "To") continue;
            Collect([&] {
                StateBehaviour& behaviour = AddBehaviour(child->tag, *child);
                for (const auto& attribute : child->attributes)
                    ReadField(behaviour, attribute.name, attribute.value, _scope.At(attribute.place));
                // Added last, so a behaviour whose fields throw a mistake isn't listed in the
                // state.
                state.behaviours.push_back(&behaviour);
            });
        }
        ReadWays(node, state.ways);
    }

    StateBehaviour& AddBehaviour(std::string_view name, const ViewNode& node) {
        const ComponentClass* type = ComponentClass::Find(name);
        // A behaviour is a component on the animator's own object; the cast gives null for a
        // component of another kind.
        auto* behaviour = type ? dynamic_cast<StateBehaviour*>(&_scope.object().Add(*type)) : nullptr;
        if (!behaviour) node.Fail("There is no state behaviour '" + std::string(name) + "'");
        return *behaviour;
    }

    void ReadWays(const ViewNode& state, std::vector<Animator::Way>& ways) {
        for (const auto& node : state.children) {
            if (node->tag != "To") continue;
            node->Allow({"state", "when", "at", "clip"});
            Animator::Way way{&FindState(*node, "state"), {}, 0, FindClip(*node)};
            for (const std::string_view condition : SplitList(node->Get("when")))
                way.conditions.push_back(ReadCondition(condition, *node));
            // Left out, it is 0 if there are conditions, so the way opens as soon as they hold.
            // Without conditions the empty text goes to Number instead.
            const std::string_view at = node->Get("at", way.conditions.empty() ? "" : "0");
            way.at = at == "end" ? 1 : Number(at, *node);
            ways.push_back(std::move(way));
        }
    }

    Animator::Condition ReadCondition(std::string_view text, const ViewNode& node) {
        // "!Show" becomes Show = 0, a plain "Show" becomes Show != 0, and "Count > 2" is split at
        // its spaces. "Count >= 2" is refused, as the comparison must be a single character.
        if (text.starts_with('!')) return {FindParameter(text.substr(1), node), '=', 0};
        const std::vector<std::string_view> parts = SplitList(text, ' ');
        if (parts.size() == 1) return {FindParameter(text, node), '!', 0};
        if (parts.size() != 3 || parts[1].size() != 1 ||
            std::string_view("<=>").find(parts[1][0]) == std::string_view::npos)
            node.Fail("'" + std::string(text) + "' must have the form 'Show', '!Show' or 'Count > 2'");
        return {FindParameter(parts[0], node), parts[1][0], Number(parts[2], node)};
    }

    Animator::Factor ReadFactor(const std::string& text, const ViewNode& node) {
        // A letter at the start makes it a parameter's name; "1.5" and "-1" are numbers. The cast
        // is needed because isalpha isn't defined for negative characters.
        const bool isName = std::isalpha(static_cast<unsigned char>(text[0]));
        return isName ? Animator::Factor{FindParameter(text, node), 0} : Animator::Factor{"", Number(text, node)};
    }

    float Number(std::string_view text, const ViewNode& node) {
        float number = 0;
        ReadValue(text, _scope.At(node.place), number);
        return number;
    }

    // Conditions get their names through here, which is why TakeOpenWay can use what it finds in
    // the map without a test.
    std::string FindParameter(std::string_view name, const ViewNode& node) {
        if (!_states.parameters.contains(name)) node.Fail("There is no parameter '" + std::string(name) + "'");
        return std::string(name);
    }

    const Animator::State& FindState(const ViewNode& node, std::string_view attribute) {
        const auto found = _states.states.find(node.Require(attribute));
        if (found == _states.states.end()) node.Fail("There is no state '" + node.Require(attribute) + "'");
        return found->second;
    }

    const Clip* FindClip(const ViewNode& user) {
        const auto* name = user.Find("clip");
        if (!name) return nullptr;
        // Clips known already come first. Otherwise "Popup/Show" reads animators/Popup.xml, takes
        // its clip "Show" and keeps it under the full name, where the next user finds it.
        if (const auto found = _states.clips.find(name->value); found != _states.clips.end()) return &found->second;
        const std::size_t slash = name->value.rfind('/');
        if (slash != std::string::npos)
            for (const auto& node : ReadNodes(FileOf(name->value.substr(0, slash)), user.place))
                if (node->tag == "Clip" && node->Require("name") == name->value.substr(slash + 1))
                    return &_states.clips.emplace(name->value, Clip(*node, _scope)).first->second;
        user.Fail("There is no clip '" + name->value + "'");
    }

    std::string _name;
    const ViewScope& _scope;
    Animator::States& _states;
    std::vector<std::string> _mistakes;
};

void ReadValue(std::string_view text, const ViewScope& scope, std::shared_ptr<Animator::States>& value) {
    // Each reading makes new States, since they hold the parameters' current values besides what
    // the file says.
    value = std::make_shared<Animator::States>();
    AnimatorReader(text, scope, *value).Read();
}

void Animator::Set(std::string_view parameter, float value) {
    // While disabled a value is dropped, not kept for later.
    if (!_states || !enabled() || !object().activeInHierarchy()) return;
    const auto found = _states->parameters.find(parameter);
    if (found == _states->parameters.end())
        return LogWarning("Animator '" + _states->name + "' has no parameter '" + std::string(parameter) + "'.");
    found->second.value = value;
}

float Animator::Get(std::string_view parameter) const {
    // An unknown parameter reads as 0 without a warning, unlike in Set.
    if (!_states) return 0;
    const auto found = _states->parameters.find(parameter);
    return found == _states->parameters.end() ? 0 : found->second.value;
}

float Animator::ValueOf(const Factor& factor) const {
    return factor.parameter.empty() ? factor.number : Get(factor.parameter);
}

void Animator::Play(std::string_view state, float share) {
    if (!_states || !enabled() || !object().activeInHierarchy()) return;
    const auto found = _states->states.find(state);
    if (found == _states->states.end())
        return LogWarning("Animator '" + _states->name + "' has no state '" + std::string(state) + "'.");
    // A second Play before the next OnAnimate replaces the first. The given share counts here, not
    // the state's offset.
    _asked = &found->second;
    _askedShare = share;
}

// On a way with a clip this is still the state being left.
std::string Animator::currentState() const { return _state ? _state->info.name : ""; }

void Animator::OnEnabled() {
    const State* start = _states ? _states->start : nullptr;
    // Runs the start clip up to its offset at once and drops the calls it returns; the state is
    // only entered, with its hooks, in OnAnimate.
    if (start && start->clip) start->clip->Run(0, ValueOf(start->offset));
}

void Animator::OnDisabled() {
    // Tells a hook's or call's caller further up that its state is gone.
    ++_changes;
    _state = _asked = nullptr;
    _way = nullptr;
    if (!_states) return;
    for (auto& [name, parameter] : _states->parameters) parameter.value = parameter.first;
}

// Takes one branch a frame: a wish from Play, then the start state, then a way under way, then the
// current state. Time left over when a clip ends isn't carried into the next state.
void Animator::OnAnimate() {
    if (!_states) return;
    if (_asked) {
        // Cleared before the hooks run, so a Play from inside Exit or Enter is kept for the next
        // frame.
        const State& asked = *std::exchange(_asked, nullptr);
        const int changes = _changes;
        // On a way the old state has had its Exit already, in TakeOpenWay.
        if (_state && !_way) Tell(*_state, &StateBehaviour::Exit);
        _way = nullptr;
        if (changes == _changes) Enter(asked, _askedShare);
    } else if (!_state) {
        Enter(*_states->start, ValueOf(_states->start->offset));
    } else if (_way) {
        // Advance must be tested first: false means that a call has changed the state, and _way
        // may be null. The state's own speed doesn't count here.
        if (Advance(_way->clip, 1) && _share >= 1) {
            const State& next = *std::exchange(_way, nullptr)->to;
            Enter(next, ValueOf(next.offset));
        }
    } else if (Advance(_state->clip, ValueOf(_state->speed))) {
        const int changes = _changes;
        // Comes before the ways are tried, so a parameter set in Update can open one in the same
        // frame.
        Tell(*_state, &StateBehaviour::Update);
        if (changes == _changes) TakeOpenWay();
    }
}

bool Animator::Advance(const Clip* clip, float factor) {
    // Without a clip the share is 1 at once, so ways with at="end" are open. Returns false if a
    // call changed the state.
    const float before = std::exchange(_share, 1.f);
    if (clip) _share = clip->After(before, Stage::current().clock().deltaTime() * speed * factor);
    return Run(clip, before);
}

bool Animator::Run(const Clip* clip, float from) {
    if (!clip) return true;
    const int changes = _changes;
    // Once a call has changed the state, the remaining ones belong to a state that was left and
    // are skipped.
    for (const Call& call : clip->Run(from, _share))
        if (changes == _changes) call();
    return changes == _changes;
}

void Animator::Tell(const State& state, void (StateBehaviour::*hook)(Animator&, const AnimatorState&)) {
    // The loop doesn't look at _changes; whoever calls Tell compares it afterwards.
    for (StateBehaviour* behaviour : state.behaviours)
        Guarded(*behaviour, state.info.name.c_str(), [&] { (behaviour->*hook)(*this, state.info); });
}

void Animator::Enter(const State& state, float share) {
    // Counted before the hooks, so that only a further change, such as being disabled by one,
    // stops the clip from running.
    const int changes = ++_changes;
    _state = &state;
    _share = share;
    Tell(state, &StateBehaviour::Enter);
    // At share 0 it runs from -1, so that the stretch takes in the very start.
    if (changes == _changes) Run(state.clip, share == 0 ? -1 : share);
}

bool Animator::IsOpen(const Way& way) const {
    const auto holds = [this](const Condition& condition) {
        const float value = Get(condition.parameter);
        switch (condition.comparison) {
            case '<': return value < condition.value;
            case '>': return value > condition.value;
            case '=': return value == condition.value;
            default: return value != condition.value;
        }
    };
    // With no conditions all_of is true, and the share alone decides.
    return _share >= way.at && std::ranges::all_of(way.conditions, holds);
}

// Ways from any state go before the state's own, and within each list the first open one wins.
// Those from any state are skipped if they lead to the current one, which would otherwise restart;
// a state's own way may lead back to itself.
void Animator::TakeOpenWay() {
    const Way* open = nullptr;
    for (const Way& way : _states->waysFromAny)
        if (!open && way.to != _state && IsOpen(way)) open = &way;
    for (const Way& way : _state->ways)
        if (!open && IsOpen(way)) open = &way;
    if (!open) return;

    // Only the triggers of the way taken are used up. This happens before Exit, so a trigger set
    // by that hook stays for later.
    for (const Condition& condition : open->conditions) {
        auto& parameter = _states->parameters.find(condition.parameter)->second;
        if (parameter.isTrigger) parameter.value = 0;
    }
    const int changes = _changes;
    Tell(*_state, &StateBehaviour::Exit);
    if (changes != _changes) return;
    if (!open->clip) return Enter(*open->to, ValueOf(open->to->offset));
    // _state stays the old one until OnAnimate has played this clip to its end and enters the
    // next.
    _way = open;
    _share = 0;
    Run(_way->clip, -1);
}

}  // namespace engine
