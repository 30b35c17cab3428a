/*
 * Copies each reported screen rectangle from the input context to the gameplay point with the same
 * index.
 */
#include "app/Features.h"
#include "contexts/Contexts.h"
#include "contexts/Gameplay.h"
#include "contexts/Input.h"
#include "match/GameplayUtils.h"

namespace game {

/// Remembers where each point lies on the screen.
void PointsMovementFeature(ecs::Feature& points, Contexts& contexts) {
    points.On("HandlePointSizeUpdateSystem", contexts.input(), {InputMatcher::PointRectUpdated()},
              [&](const InputEntity& update) {
                  const auto& [index, rect] = update.pointRectUpdated();
                  // An update for an index without a point is dropped.
                  if (GameplayEntity* point = FindPoint(contexts.gameplay(), index)) point->ReplacePointRect(rect);
              });
}

}  // namespace game
