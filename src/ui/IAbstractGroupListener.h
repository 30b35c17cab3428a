#pragma once

namespace ecs {
template <class TEntity>
class GroupOf;
}

namespace game {

/// Gets the group of entities that it shows; the group stays up to date after the call.
template <class TEntity>
class IAbstractGroupListener {
public:
    virtual void GroupUpdated(ecs::GroupOf<TEntity> group) = 0;

protected:
    ~IAbstractGroupListener() = default;
};

}  // namespace game
