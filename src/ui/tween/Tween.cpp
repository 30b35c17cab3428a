/*
 * Describes tweens as entities: the setters of the chain each put components on the entity and
 * return the tween, and nothing moves here. Most can come in any order, but the rotations read the
 * object's present angles and so need SetInitialValues before them. The free functions find,
 * cancel and classify tweens through the same components. TweenSequence joins tweens by hanging
 * the start of the next on the completion of the one before.
 */
#include "ui/tween/Tween.h"

#include <cmath>

#include "contexts/Tween.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Image.h"

namespace game {

Tween::Tween(TweenContext& tweens, TweenType type) : _entity(&tweens.CreateEntity()) {
    // Without a type there is no MainTween, and GetMainAnimation answers None.
    if (type != TweenType::None) _entity->AddMainTween(type);
}

Tween& Tween::SetInitialValues(engine::SceneObject& object, float time) {
    _entity->ReplaceSceneObject(object);
    _entity->ReplaceTime(time);
    return *this;
}

Tween& Tween::SetMove(engine::Vector3 to) {
    _entity->ReplacePositionTo(to);
    return *this;
}

Tween& Tween::SetMoveX(float to) {
    _entity->ReplacePositionXTo(to);
    return *this;
}

Tween& Tween::SetMoveY(float to) {
    _entity->ReplacePositionYTo(to);
    return *this;
}

Tween& Tween::SetPositionAnchor(engine::Vector3 anchor) {
    _entity->ReplacePositionAnchor(anchor);
    return *this;
}

Tween& Tween::SetScale(engine::Vector3 to, bool isPingPong) {
    _entity->ReplaceScaleTo(to);
    // Written on each call, so a later SetScale without it takes the way back away again.
    _entity->isPingPong(isPingPong);
    return *this;
}

// Weighs the target against itself one turn up and one turn down. From 350 to 10 the distances are
// 340, 20 and 700, so it gives 370; from 10 to 350 it gives -10. The result may thus lie outside 0
// to 360. On a tie the target itself loses: from 0 to 180 gives -180.
float ClosestRot(float from, float to) {
    const float asItIs = std::abs(to - from), more = std::abs(to + 360 - from), less = std::abs(to - 360 - from);
    if (asItIs < more && asItIs < less) return to;
    return less < more ? to - 360 : to + 360;
}

static engine::Vector3 ClosestRot(engine::Vector3 from, engine::Vector3 to) {
    return {ClosestRot(from.x, to.x), ClosestRot(from.y, to.y), ClosestRot(from.z, to.z)};
}

Tween& Tween::SetRotation(engine::Vector3 to) {
    // The start is taken now, because the short way can only be chosen from a known angle.
    const engine::Vector3 from = _entity->sceneObject().Value->transform().angles();
    _entity->ReplaceRotationFrom(from);
    _entity->ReplaceRotationTo(ClosestRot(from, to));
    return *this;
}

Tween& Tween::SetLocalRotation(engine::Vector3 to) {
    const engine::Vector3 from = _entity->sceneObject().Value->transform().localAngles();
    _entity->ReplaceLocalRotationFrom(from);
    _entity->ReplaceLocalRotationTo(ClosestRot(from, to));
    return *this;
}

Tween& Tween::SetAlphaImage(engine::Image& image, float to) {
    _entity->ReplaceImage(image);
    _entity->ReplaceAlphaTo(to);
    return *this;
}

Tween& Tween::SetValue(std::function<void(float)> action, float from, float to) {
    _entity->ReplaceValue(from, to, std::move(action));
    return *this;
}

Tween& Tween::SetEasing(TweenEasing easing) {
    _entity->ReplaceEasing(easing);
    return *this;
}

Tween& Tween::SetOnStart(std::function<void()> action) {
    _entity->ReplaceStartAction(std::move(action));
    return *this;
}

Tween& Tween::SetOnUpdate(std::function<void()> action) {
    _entity->ReplaceUpdateAction(std::move(action));
    return *this;
}

Tween& Tween::SetOnComplete(std::function<void()> action) {
    _entity->ReplaceCompleteAction(std::move(action));
    return *this;
}

Tween& Tween::AddOnComplete(std::function<void()> action) {
    if (!_entity->hasCompleteAction()) return SetOnComplete(std::move(action));
    // The earlier action is copied into the new one, as setting it replaces the component. Adding
    // A, B and C runs C, B, A.
    return SetOnComplete([action = std::move(action), earlier = _entity->completeAction().Value] {
        action();
        earlier();
    });
}

std::vector<TweenEntity*> GetAnimations(TweenContext& tweens, const engine::SceneObject& object) {
    // Collected into a list of its own, so a caller can change the tweens without disturbing the
    // group being walked.
    std::vector<TweenEntity*> found;
    for (TweenEntity& tween : tweens.GetGroup(TweenMatcher::SceneObject()).entities())
        if (tween.sceneObject().Value.get() == &object) found.push_back(&tween);
    return found;
}

void CancelTweens(TweenContext& tweens, const engine::SceneObject& object) {
    for (TweenEntity* tween : GetAnimations(tweens, object)) tween->ReplaceComplete(TweenCompleteType::Cancel);
}

TweenType GetMainAnimation(const TweenEntity& tween) {
    return tween.hasComplete() || !tween.hasMainTween() ? TweenType::None : tween.mainTween().Type;
}

TweenSequence& TweenSequence::Append(Factory factory) {
    _factories->push_back(std::move(factory));
    return *this;
}

// Takes the first factory off, makes its tween and lets its completion run the rest. The
// callback's copy shares the queue and keeps it alive, so the sequence object itself may go. As
// added actions run first, the next tween is made before the factory's own completion action is
// called. A factory is used up by running.
void TweenSequence::Run() {
    if (_factories->empty()) return;
    const Factory factory = std::move(_factories->front());
    _factories->pop_front();
    factory().AddOnComplete([rest = *this]() mutable { rest.Run(); });
}

}  // namespace game
