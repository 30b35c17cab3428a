/*
 * Marks the points that matter for the player's next move, in two layers. Highlights are worked
 * out from the passes of the last action and the pointer; the glow during a drag is then derived
 * from the highlights, so these must be set first.
 */
#include <algorithm>

#include "app/Features.h"
#include "contexts/Contexts.h"
#include "contexts/Gameplay.h"
#include "match/GameplayUtils.h"
#include "match/Turns.h"

namespace game {

/// The points that the player may go from, or those that the checker under the pointer may go to.
static void HighlightPoints(GameplayContext& gameplay) {
    const GameplayEntity* step = GetLastActionEntity(gameplay);
    if (!step) return;
    const std::vector<Pass>& passes = step->action().AvailablePasses;
    const auto [hovered, isHover] = gameplay.pointHover();
    // Hovering over a point from which no pass starts changes nothing: the starting points stay
    // marked.
    const bool showsTargets = isHover && std::ranges::count(passes, hovered, &Pass::From) > 0;
    for (GameplayEntity& point : gameplay.GetGroup(GameplayMatcher::Point()).entities()) {
        const int index = point.index().Value;
        point.isPointHighlighted(std::ranges::any_of(passes, [&](const Pass& pass) {
            // With the passes 8 to 5, 8 to 3 and 6 to 5, hovering over 8 marks 8, 5 and 3. Without
            // a hover 8 and 6 are marked.
            return showsTargets ? pass.From == hovered && (pass.To == index || hovered == index) : pass.From == index;
        }));
    }
}

/// Shows the player which checkers can go, and where to.
void HighlightPointsFeature(ecs::Feature& points, Contexts& contexts) {
    GameplayContext& gameplay = contexts.gameplay();

    points.On("HighlightPointsSystem", gameplay,
              {AddedOrRemoved(GameplayMatcher::PointHover()), AddedOrRemoved(GameplayMatcher::DiceDropped()),
               AddedOrRemoved(GameplayMatcher::PointDrag()), AddedOrRemoved(GameplayMatcher::Point())},
              [&] {
                  if (!gameplay.isDiceDropped() || !IsMoveBy(gameplay, GameplayPlayerType::Player) ||
                      gameplay.isAutoPlaying())
                      return;
                  // During a drag the marks aren't worked out anew, so the targets stay as they
                  // were; just the dragged point loses its mark.
                  if (!gameplay.hasPointDrag()) return HighlightPoints(gameplay);
                  if (GameplayEntity* dragged = FindPoint(gameplay, gameplay.pointDrag().PointId))
                      dragged->isPointHighlighted(false);
              });
    points.On("GlowPointsSystem", gameplay, {AddedOrRemoved(GameplayMatcher::PointDragInProgress())}, [&] {
        const bool isDragging = gameplay.isPointDragInProgress();
        // The end of a drag runs this too, and puts out the glow on all points.
        for (GameplayEntity& point : gameplay.GetGroup(GameplayMatcher::Point()).entities())
            point.isPointGlowed(isDragging && point.isPointHighlighted() && !point.isPointActiveDrag());
    });
}

}  // namespace game
