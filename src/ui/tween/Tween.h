#pragma once

#include <deque>
#include <functional>
#include <memory>
#include <vector>

#include "engine/Math.h"
#include "ui/TweenEasing.h"
#include "ui/TweenType.h"

namespace engine {
class Image;
class SceneObject;
}  // namespace engine

namespace game {

class TweenContext;
class TweenEntity;

/// A change that takes its time, written as a chain:
///
///     Tween(contexts.tween(), TweenType::MoveChecker)
///         .SetInitialValues(checker, .4f)
///         .SetMove(target)
///         .SetEasing(TweenEasing::OutCubic)
///         .SetOnComplete([this] { Land(); });
///
/// It is an entity of the Tween context, begins in the next pass of the systems and ends with it or with its object.
/// What it changes begins where it is then.
class Tween {
public:
    explicit Tween(TweenContext& tweens, TweenType type = TweenType::None);

    TweenEntity& entity() const { return *_entity; }

    /// What it moves, and for how many seconds.
    Tween& SetInitialValues(engine::SceneObject& object, float time);

    Tween& SetMove(engine::Vector3 to);
    Tween& SetMoveX(float to);
    Tween& SetMoveY(float to);
    /// Pulls the way of a move towards this point; it then has no easing.
    Tween& SetPositionAnchor(engine::Vector3 anchor);
    /// With isPingPong there and back.
    Tween& SetScale(engine::Vector3 to, bool isPingPong = false);
    /// In degrees, the short way round.
    Tween& SetRotation(engine::Vector3 to);
    Tween& SetLocalRotation(engine::Vector3 to);
    Tween& SetAlphaImage(engine::Image& image, float to);
    Tween& SetValue(std::function<void(float)> action, float from, float to);

    Tween& SetEasing(TweenEasing easing);
    Tween& SetOnStart(std::function<void()> action);
    Tween& SetOnUpdate(std::function<void()> action);
    /// Not told when it is cancelled.
    Tween& SetOnComplete(std::function<void()> action);
    /// Before the actions that are there already.
    Tween& AddOnComplete(std::function<void()> action);

private:
    TweenEntity* _entity;
};

/// Those of the object.
std::vector<TweenEntity*> GetAnimations(TweenContext& tweens, const engine::SceneObject& object);
/// Ends them where they are.
void CancelTweens(TweenContext& tweens, const engine::SceneObject& object);
/// None once it is over.
TweenType GetMainAnimation(const TweenEntity& tween);

/// The angle from which the turn is shortest: one turn more or less than asked for, if that is nearer.
float ClosestRot(float from, float to);

/// Tweens one after another; each is made when the one before is complete. Cancelling one ends them all.
class TweenSequence {
public:
    using Factory = std::function<Tween()>;

    TweenSequence& Append(Factory factory);
    void Run();

private:
    std::shared_ptr<std::deque<Factory>> _factories = std::make_shared<std::deque<Factory>>();
};

}  // namespace game
