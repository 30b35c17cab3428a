#include "ui/tween/TweenFeature.h"

#include "contexts/Contexts.h"
#include "contexts/Tween.h"
#include "engine/Log.h"
#include "engine/animation/Ease.h"
#include "engine/scene/Stage.h"
#include "engine/ui/Image.h"
#include "engine/ui/Layout.h"
#include "util/Transforms.h"

namespace game {
namespace {

class CleanupTweenSystem final : public ecs::System, public ecs::CleanupPhase {
public:
    explicit CleanupTweenSystem(Contexts& contexts)
        : _ended(
              contexts.tween().GetGroup(TweenMatcher::AnyOf({TweenMatcher::Completed(), TweenMatcher::Complete()}))) {}

    void Cleanup() override {
        for (TweenEntity& tween : _ended.entities())
            if (tween.isCompleted() || tween.complete().Value == TweenCompleteType::Cancel) tween.Destroy();
    }

private:
    ecs::GroupOf<TweenEntity> _ended;
};

class UpdateTweenTimeSystem final : public ecs::System, public ecs::ExecutePhase {
public:
    explicit UpdateTweenTimeSystem(Contexts& contexts) : _tweens(contexts.tween().GetGroup(TweenMatcher::Time())) {}

    void Execute() override {
        const float delta = engine::Stage::current().clock().deltaTime();
        for (TweenEntity& tween : _tweens.entities()) {
            if (tween.hasComplete()) continue;
            const float duration = std::max(tween.time().Value, 0.f);
            const float time = tween.hasCurrentTime() ? tween.currentTime().Value + delta : 0;
            // The first pass shows the beginning, however short the tween is.
            if (time >= duration && (tween.hasCurrentTime() || duration == 0))
                tween.AddComplete(TweenCompleteType::Complete);
            tween.ReplaceCurrentTime(std::min(time, duration));
        }
    }

private:
    ecs::GroupOf<TweenEntity> _tweens;
};

float Eased(const TweenEntity& tween, float share) {
    using engine::Ease;
    static constexpr Ease eases[] = {Ease::Linear,  Ease::OutCubic,  Ease::InCubic, Ease::OutQuad, Ease::InBack,
                                     Ease::OutBack, Ease::InOutSine, Ease::InCirc,  Ease::OutCirc};
    return engine::Eased(tween.hasEasing() ? eases[static_cast<int>(tween.easing().Value)] : Ease::Linear, share);
}

float Between(float from, float to, float share) { return from + (to - from) * share; }

engine::Vector3 Between(engine::Vector3 from, engine::Vector3 to, float share) { return from + (to - from) * share; }

/// How far the scale is on its way, which may lead back.
float ScaleShare(const TweenEntity& tween, float share) {
    if (!tween.isPingPong()) return Eased(tween, share);
    return share > .5f ? 1 - Eased(tween, share * 2 - 1) : Eased(tween, share * 2);
}

void MoveTo(TweenEntity& tween, engine::Transform& target, float share) {
    if (!tween.hasPositionFrom()) tween.AddPositionFrom(target.position());
    const engine::Vector3 from = tween.positionFrom().Value, to = tween.positionTo().Value;
    if (!tween.hasPositionAnchor()) return target.position(Between(from, to, Eased(tween, share)));
    const float rest = 1 - share;
    target.position(to * (share * share) + from * (rest * rest) + tween.positionAnchor().Value * (2 * share * rest));
}

/// Brings all that the tween changes to this share of its time. Where it begins is what is there when it begins.
void Apply(TweenEntity& tween, engine::Transform& target, float share) {
    const float eased = Eased(tween, share);
    if (tween.hasPositionTo()) MoveTo(tween, target, share);
    if (tween.hasPositionXTo()) {
        if (!tween.hasPositionXFrom()) tween.AddPositionXFrom(target.position().x);
        SetX(target, Between(tween.positionXFrom().Value, tween.positionXTo().Value, eased));
    }
    if (tween.hasPositionYTo()) {
        if (!tween.hasPositionYFrom()) tween.AddPositionYFrom(target.position().y);
        SetY(target, Between(tween.positionYFrom().Value, tween.positionYTo().Value, eased));
    }
    if (tween.hasScaleTo()) {
        if (!tween.hasScaleFrom()) tween.AddScaleFrom(target.localScale());
        target.localScale(Between(tween.scaleFrom().Value, tween.scaleTo().Value, ScaleShare(tween, share)));
    }
    if (tween.hasAlphaTo() && tween.hasImage() && tween.image().Value) {
        engine::Image& image = *tween.image().Value;
        if (!tween.hasAlphaFrom()) tween.AddAlphaFrom(image.alpha());
        image.alpha(Between(tween.alphaFrom().Value, tween.alphaTo().Value, eased));
    }
    if (tween.hasRotationTo()) target.angles(Between(tween.rotationFrom().Value, tween.rotationTo().Value, eased));
    if (tween.hasLocalRotationTo())
        target.localAngles(Between(tween.localRotationFrom().Value, tween.localRotationTo().Value, eased));
    if (tween.hasValue()) {
        const ValueComponent value = tween.value();
        if (value.Action) value.Action(Between(value.From, value.To, eased));
    }
}

class UpdateTweenSystem final : public ecs::ReactiveSystem<TweenEntity> {
public:
    explicit UpdateTweenSystem(Contexts& contexts) : ReactiveSystem(contexts.tween(), {TweenMatcher::CurrentTime()}) {}

private:
    bool Filter(TweenEntity& tween) override { return tween.hasCurrentTime() && tween.hasTime(); }

    void Execute(const Entities& tweens) override {
        for (TweenEntity& tween : tweens)
            if (tween.isAlive() && !IsCancelled(tween) && !tween.isCompleted()) Update(tween);
    }

    static bool IsCancelled(TweenEntity& tween) {
        return tween.hasComplete() && tween.complete().Value == TweenCompleteType::Cancel;
    }

    static void Update(TweenEntity& tween) {
        const float time = tween.currentTime().Value, duration = tween.time().Value;
        const float share = duration > 0 ? time / duration : 1;
        if (tween.hasSceneObject()) {
            if (!tween.sceneObject().Value) return tween.ReplaceComplete(TweenCompleteType::Cancel);
            Apply(tween, tween.sceneObject().Value->transform(), share);
        }
        if (tween.hasLayout() && tween.layout().Value && tween.hasLayoutMinWidth())
            tween.layout().Value->minWidth =
                Between(tween.layoutMinWidth().From, tween.layoutMinWidth().To, Eased(tween, share));

        if (time <= 0 && tween.hasStartAction()) Call(tween.startAction().Value);
        if (tween.hasUpdateAction()) Call(tween.updateAction().Value);
        if (!tween.hasComplete() || IsCancelled(tween)) return;
        if (tween.hasCompleteAction()) Call(tween.completeAction().Value);
        if (tween.isAlive()) tween.isCompleted(true);
    }

    /// A copy: it may give the tween another. Whatever fails in it, the tween goes on, and so do the others.
    static void Call(std::function<void()> action) {
        try {
            if (action) action();
        } catch (...) {
            engine::LogException("a tween");
        }
    }
};

}  // namespace

TweenFeature::TweenFeature(Contexts& contexts) {
    Add<CleanupTweenSystem>(contexts);
    Add<UpdateTweenTimeSystem>(contexts);
    Add<UpdateTweenSystem>(contexts);
}

}  // namespace game
