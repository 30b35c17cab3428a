#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "ecs/Typed.h"
#include "engine/assets/Assets.h"

/// What the statistics of the player and of an opponent have in common.
namespace game {

class Contexts;
struct UserStats;

void AskForStats(Contexts& contexts, std::int64_t userId, std::function<void(const UserStats&)> use);

/// Null while it isn't loaded.
engine::SpritePtr FindItemIcon(Contexts& contexts, int itemId);

/// Each item becomes an entity, the last one first. Without a list everything stays as it was.
template <class TItem, class TEntity>
void ReplaceItems(Contexts& contexts, ecs::ContextOf<TEntity>& side, const ecs::MatcherOf<TEntity>& items,
                  const std::optional<std::vector<int>>& ids) {
    if (!ids) return;
    for (TEntity& entity : side.GetGroup(items).entities()) entity.Destroy();
    for (int order = static_cast<int>(ids->size()) - 1; order >= 0; --order) {
        const int id = (*ids)[order];
        side.CreateEntity().Put(TItem{id, order, FindItemIcon(contexts, id)});
    }
}

}  // namespace game
