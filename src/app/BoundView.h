#pragma once

#include <functional>
#include <optional>
#include <tuple>
#include <type_traits>
#include <vector>

#include "app/DynamicFeature.h"
#include "app/ReactiveViewBase.h"
#include "util/TypeId.h"

namespace game {

/// A view's own copy of components that one entity has. A flag is there or not, like the others.
template <class TEntity, class... TComponents>
class DataGroup {
public:
    using Entity = TEntity;

    template <class TComponent>
    const TComponent* Get() const {
        const auto& component = std::get<std::optional<TComponent>>(_components);
        return component ? &*component : nullptr;
    }
    /// The first component.
    const auto* operator->() const { return &*std::get<0>(_components); }
    explicit operator bool() const { return std::get<0>(_components).has_value(); }

    static std::vector<const ecs::ComponentType*> Types() { return {&TComponents::type...}; }
    /// What an entity must have: flags only matter where there is nothing else.
    static bool IsComplete(const ecs::Entity& entity) {
        constexpr bool hasData = !(std::is_empty_v<TComponents> && ...);
        return ((entity.Find(TComponents::type) || (hasData && std::is_empty_v<TComponents>)) && ...);
    }
    void Copy(const ecs::Entity* entity) { (Copy<TComponents>(entity), ...); }

private:
    template <class TComponent>
    void Copy(const ecs::Entity* entity) {
        const void* component = entity ? entity->Find(TComponent::type) : nullptr;
        auto& own = std::get<std::optional<TComponent>>(_components);
        if (component)
            own = *static_cast<const TComponent*>(component);
        else
            own.reset();
    }

    std::tuple<std::optional<TComponents>...> _components;
};

/// One data group of a view class: where it comes from, how it gets into a view and what the view does then.
struct ViewDataGroup {
    std::function<ecs::Context&(Contexts&)> context;
    std::vector<const ecs::ComponentType*> components;
    ecs::GroupEvent event;
    bool (*isComplete)(const ecs::Entity& entity);
    std::function<bool(const ecs::Entity& entity, const std::string& viewId)> filter;
    std::function<void(ViewBase& view, const ecs::Entity* entity)> copy;
    std::function<void(ViewBase& view)> updated;
};

template <class TView>
struct ViewDataGroupOf : ViewDataGroup {
    /// The filter decides which view gets which entity.
    template <class TGroup>
    ViewDataGroupOf(
        TGroup TView::*group, void (TView::*updated)(), ecs::GroupEvent event = ecs::GroupEvent::Added,
        std::type_identity_t<std::function<bool(const TGroup& candidate, const std::string& viewId)>> filter = {}) {
        using Entity = typename TGroup::Entity;
        context = [](Contexts& contexts) -> ecs::Context& { return ContextOf<Entity>(contexts); };
        components = TGroup::Types();
        this->event = event;
        isComplete = TGroup::IsComplete;
        if (filter)
            this->filter = [filter](const ecs::Entity& entity, const std::string& viewId) {
                TGroup candidate;
                candidate.Copy(&entity);
                return filter(candidate, viewId);
            };
        copy = [group](ViewBase& view, const ecs::Entity* entity) { (static_cast<TView&>(view).*group).Copy(entity); };
        this->updated = [updated](ViewBase& view) { (static_cast<TView&>(view).*updated)(); };
    }
};

/// The data groups of a view class. Systems made from them keep its views up to date.
class ViewData {
public:
    ViewData(TypeId view, const std::string& viewName, std::vector<ViewDataGroup> groups);

    /// Copies what the entities hold now, without a call to the view.
    void Populate(ViewBase& view, Contexts& contexts) const;
    void Subscribe(ViewBase& view, Contexts& contexts) const;
    void Unsubscribe(ViewBase& view, Contexts& contexts) const;

private:
    const TypeId _view;
    const std::vector<ViewDataGroup> _groups;
    const DynamicFeature _feature;
};

template <class TView>
ViewData Bind(const std::string& viewName, std::initializer_list<ViewDataGroupOf<TView>> groups) {
    return ViewData(&typeid(TView), viewName, {groups.begin(), groups.end()});
}

/// A view that keeps copies of the components that it shows and hears when they change:
///
///     class FullscreenButtonView final : public BoundView<FullscreenButtonView> {
///     public:
///         static const engine::ComponentClass type;
///         static const ViewData data;
///         DataGroup<GameFlowEntity, FullscreenModeEnabledComponent> FullscreenModeEnabled;
///         void UpdatedFullscreenModeEnabled();
///     };
///
///     const ViewData FullscreenButtonView::data = Bind<FullscreenButtonView>("FullscreenButtonView", {
///         {&FullscreenButtonView::FullscreenModeEnabled, &FullscreenButtonView::UpdatedFullscreenModeEnabled,
///          ecs::GroupEvent::AddedOrRemoved},
///     });
template <class TView, class TBase = ReactiveViewBase>
class BoundView : public TBase {
protected:
    void OnCreated() override {
        TView::data.Populate(*this, TBase::C());
        TBase::OnCreated();
    }
    void OnEnabled() override {
        if (_hasMissedData) TView::data.Populate(*this, TBase::C());
        TBase::OnEnabled();
        TView::data.Subscribe(*this, TBase::C());
    }
    void OnDisabled() override {
        TBase::OnDisabled();
        _hasMissedData = true;
        TView::data.Unsubscribe(*this, TBase::C());
    }

private:
    bool _hasMissedData = false;
};

}  // namespace game
