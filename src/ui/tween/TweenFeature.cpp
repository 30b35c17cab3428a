/*
 * Pairs an engine tween with an entity, so that rules can see what is running and what for. The
 * tween's number ties the two together: reaching the end marks the entity as completed, and a
 * clean-up at the end of the frame destroys entities whose number no longer runs. Cancelled tweens
 * go the same way, without the mark.
 */
#include "ui/tween/TweenFeature.h"

#include "contexts/Contexts.h"
#include "contexts/Tween.h"
#include "ecs/Systems.h"
#include "engine/scene/Stage.h"

namespace game {
int StartTween(TweenContext& tweens, TweenType type, engine::SceneObject& target, std::vector<engine::TweenStep> steps,
               std::function<void()> completed) {
    // With no type there is nothing to watch, so no entity is made.
    if (type == TweenType::None) return engine::StartTween(target, std::move(steps), std::move(completed));
    TweenEntity& entity = tweens.CreateEntity();
    const auto onCompleted = [weak = ecs::WeakEntity(entity), completed = std::move(completed)] {
        // The entity may be gone by now. It is marked before the caller's action runs, so that
        // action already sees it.
        if (weak.get()) static_cast<TweenEntity*>(weak.get())->isCompleted(true);
        if (completed) completed();
    };
    const int number = engine::StartTween(target, std::move(steps), onCompleted);
    entity.AddRunning(number);
    entity.AddMainTween(type);
    return number;
}

/// Takes the entities of ended tweens away.
void TweenFeature(ecs::Feature& feature, Contexts& contexts) {
    feature.AtFrameEnd("CleanupTweenSystem", [&] {
        for (TweenEntity& tween : contexts.tween().GetGroup(TweenMatcher::Running()).entities())
            if (!engine::Stage::current().tweens().isRunning(tween.running().Number)) tween.Destroy();
    });
}

}  // namespace game
