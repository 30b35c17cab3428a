#pragma once

#include <functional>

#include "ecs/Systems.h"

namespace game {

/// A feature that can be off. Its reactive systems then collect nothing; its other systems go on.
class ToggleableFeature : public ecs::Feature {
public:
    /// Without a rule it is for others to switch. It begins switched on; if it isn't active by default, it goes off
    /// when it is initialized, and its systems are initialized when it is first switched on again.
    ToggleableFeature(std::string name, bool isActiveByDefault);

    /// The rule: each entity that meets the trigger switches the feature on or off.
    template <class TEntity>
    ToggleableFeature(std::string name, bool isActiveByDefault, ecs::ContextOf<TEntity>& context,
                      const std::type_identity_t<ecs::TriggerOn<TEntity>>& trigger,
                      std::type_identity_t<std::function<bool(TEntity&)>> isOn)
        : ToggleableFeature(std::move(name), isActiveByDefault) {
        _rule = std::make_unique<Rule<TEntity>>(*this, context, trigger, std::move(isOn));
    }

    bool isActive() const { return _isActive; }

    /// What the rule does. While the feature around this one is off, so is this one.
    void Switch(bool isOn);

    void Initialize() override;
    void Execute() override;
    void TearDown() override;
    /// The feature around this one is on or off.
    void Activate() override;
    void Deactivate() override;

private:
    template <class TEntity>
    class Rule;

    void Apply();
    void InitializeOnce(const char* message);

    std::string _name;
    std::unique_ptr<ecs::ReactiveSystemBase> _rule;
    bool _isOn, _isOuterOn = true, _isActive = true, _isInitialized = false;
};

template <class TEntity>
class ToggleableFeature::Rule final : public ecs::ReactiveSystem<TEntity> {
public:
    Rule(ToggleableFeature& feature, ecs::ContextOf<TEntity>& context, const ecs::TriggerOn<TEntity>& trigger,
         std::function<bool(TEntity&)> isOn)
        : ecs::ReactiveSystem<TEntity>(context, {trigger}), _feature(feature), _isOn(std::move(isOn)) {}

private:
    bool Filter(TEntity&) override { return true; }

    void Execute(const typename Rule::Entities& entities) override {
        for (TEntity& entity : entities) _feature.Switch(_isOn(entity));
    }

    ToggleableFeature& _feature;
    std::function<bool(TEntity&)> _isOn;
};

}  // namespace game
