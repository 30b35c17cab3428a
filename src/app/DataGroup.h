#pragma once

#include <functional>
#include <optional>
#include <tuple>

#include "app/ReactiveViewBase.h"

namespace game {

/// What data groups do, whatever they hold.
class DataGroupBase {
public:
    DataGroupBase(const DataGroupBase&) = delete;

    /// Copies what there is now, without a call to the view.
    void Load();
    /// The same, and from then on changes are collected.
    void Follow();
    void StopFollowing() { _changes.Deactivate(); }
    /// Tells the view of what there is.
    void Tell();
    /// Copies what has changed, and tells the view of each entity.
    void Update();

protected:
    DataGroupBase(ReactiveViewBase& view, std::function<void()> updated, ecs::Context& context,
                  const std::vector<const ecs::ComponentType*>& components, ecs::GroupEvent event);
    ~DataGroupBase() = default;

private:
    void Take(const ecs::Entity* entity);

    virtual bool Concerns(const ecs::Entity& entity) const = 0;
    /// Null when there is none.
    virtual void Copy(const ecs::Entity* entity) = 0;

    ReactiveViewBase& _view;
    const std::function<void()> _updated;
    ecs::Group& _group;
    const ecs::GroupEvent _event;
    ecs::Collector _changes;
    bool _isEmpty = true;
};

/// A view's own copy of components, taken from an entity that has them all. When it is switched on, the view hears of
/// what there is; then the copy is kept up to date, and it hears of each change once a frame:
///
///     class JackpotView final : public ReactiveViewBase {
///     public:
///         DataGroup<GameInfoEntity, JackpotInfoComponent> Jackpot{*this, &JackpotView::UpdatedJackpot};
///
///     private:
///         void UpdatedJackpot() { _amount->text(ToPriceFormat(Jackpot->Amount)); }
///     };
///
/// It hears that there is nothing, or nothing more, only if the event says so. The filter chooses the entities that
/// concern this very view.
template <class TEntity, class TComponent, class... TComponents>
class DataGroup final : public DataGroupBase {
public:
    using Filter = std::function<bool(const TEntity& entity)>;

    template <class TView>
    DataGroup(TView& view, void (std::type_identity_t<TView>::*updated)(),
              ecs::GroupEvent event = ecs::GroupEvent::Added, Filter filter = {})
        : DataGroupBase(
              view, [&view, updated] { (view.*updated)(); }, ContextOf<TEntity>(Contexts::sharedInstance()),
              {&TComponent::type, &TComponents::type...}, event),
          _filter(std::move(filter)) {}

    /// Whether there is such an entity.
    explicit operator bool() const { return _copy.has_value(); }
    const TComponent* operator->() const { return &Get<TComponent>(); }
    template <class T>
    const T& Get() const {
        return std::get<T>(_copy.value());
    }

private:
    bool Concerns(const ecs::Entity& entity) const override {
        return !_filter || _filter(static_cast<const TEntity&>(entity));
    }
    void Copy(const ecs::Entity* entity) override {
        _copy.reset();
        if (entity) _copy.emplace(*entity->Find<TComponent>(), *entity->Find<TComponents>()...);
    }

    const Filter _filter;
    std::optional<std::tuple<TComponent, TComponents...>> _copy;
};

}  // namespace game
