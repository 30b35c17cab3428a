/*
 * Lets coins burst out around an object and fly to a target, each in a routine of its own. Burst
 * waits, copies a template, places the copy at random and starts Fly, which moves it in a straight
 * line until Arrive shows the effect and destroys it. Flights overlap, since Burst does not wait
 * for them. A second, independent component destroys its object after a delay.
 */
#include <random>

#include "engine/animation/Animator.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Routine.h"
#include "engine/scene/Stage.h"

namespace game {
namespace {

/// Only for looks.
float Between(float from, float to) {
    // The seed is fixed, so each run of the program draws the same sequence. All spawners share
    // it.
    static std::minstd_rand random(1);
    return std::uniform_real_distribution(from, to)(random);
}

/// When it appears, coins spring up around it one after another and fly to a target.
class CoinSpawner final : public engine::Component {
public:
    // One coin for each entry; the same template may be listed several times to get more of them.
    std::vector<engine::Ref<engine::SceneObject>> coinTemplates;
    /// Seconds before each of them.
    std::vector<float> startDelays;
    float spawnRadius = 0, minSpeed = 1000, maxSpeed = 1500, minStartFlightDelay = 0, maxStartFlightDelay = 0;
    engine::Ref<engine::Transform> targetPoint;
    engine::Ref<engine::SceneObject> vfxTemplate, canvas, canvasVfx;
    engine::Ref<engine::Animator> targetAnimator;

private:
    void OnStarted() override { StartRoutine(Burst()); }

    engine::Routine Burst() {
        for (std::size_t i = 0; i < coinTemplates.size(); ++i) {
            // Delays add up: 0.1 and 0.2 bring the coins at 0.1 s and 0.3 s. A coin without an
            // entry follows the one before with a delay of 0.
            co_await engine::Seconds(i < startDelays.size() ? startDelays[i] : 0);
            engine::SceneObject& coin = coinTemplates[i]->Copy(canvas.get());
            coin.SetActive(true);
            coin.transform().position(transform().position() + RandomOffset());
            // The target's position is read now, so a coin does not follow a target that moves
            // later.
            StartRoutine(Fly(coin, targetPoint->position()));
        }
    }

    // Draws points in a square and drops those outside the unit circle, about one in five, which
    // spreads the coins evenly over the disc. Scaling by the radius comes last.
    engine::Vector3 RandomOffset() const {
        engine::Vector2 offset;
        do offset = {Between(-1, 1), Between(-1, 1)};
        while (Length(offset) > 1);
        return offset * spawnRadius;
    }

    // The coin is held by a Ref because it may be destroyed during a wait; so it is checked again
    // after each one.
    engine::Routine Fly(engine::Ref<engine::SceneObject> coin, engine::Vector3 end) {
        co_await engine::Seconds(Between(minStartFlightDelay, maxStartFlightDelay));
        if (!coin) co_return;
        const engine::Vector3 start = coin->transform().position();
        // Distance on the screen plane over a random speed: 3000 units at 1500 take 2 s. Depth
        // does not count, though the coin moves along it too.
        const float seconds = Length((end - start).xy()) / Between(minSpeed, maxSpeed);
        const engine::Clock& clock = engine::Stage::current().clock();
        for (const double begin = clock.time(); coin && !clock.isPast(begin + seconds);) {
            // The place comes from the time passed and not from steps added up, so the frame rate
            // does not change the flight: after 0.5 s of 2 s the coin is a quarter of the way.
            coin->transform().position(start + (end - start) * static_cast<float>((clock.time() - begin) / seconds));
            co_await engine::NextFrame();
        }
        if (coin) Arrive(*coin, end);
    }

    void Arrive(engine::SceneObject& coin, engine::Vector3 place) {
        if (vfxTemplate) {
            engine::SceneObject& effect = vfxTemplate->Copy(canvasVfx.get());
            effect.SetActive(true);
            // The effect appears at the exact end point, as the coin's last drawn place may lie a
            // little short of it.
            effect.transform().position(place);
        }
        if (targetAnimator) targetAnimator->Play("CoinDestroyed");
        coin.Destroy();
    }
};

// Destroys the object it sits on a set time after it starts, 3 seconds unless the scene gives
// another delay.
class ObjectDestroyer final : public engine::Component {
public:
    float destroyDelay = 3;

private:
    void OnStarted() override { object().DestroyAfter(destroyDelay); }
};

// The names by which scenes set the fields. The two marked Optional are those that Arrive tests
// before use; the coins' target and canvas are used without a test.
const engine::ComponentClass classes[] = {
    engine::Describe<CoinSpawner>("CoinSpawner", {{"coins", &CoinSpawner::coinTemplates},
                                                  {"delays", &CoinSpawner::startDelays},
                                                  {"radius", &CoinSpawner::spawnRadius},
                                                  {"target", &CoinSpawner::targetPoint},
                                                  {"min-speed", &CoinSpawner::minSpeed},
                                                  {"max-speed", &CoinSpawner::maxSpeed},
                                                  {"min-flight-delay", &CoinSpawner::minStartFlightDelay},
                                                  {"max-flight-delay", &CoinSpawner::maxStartFlightDelay},
                                                  {"effect", &CoinSpawner::vfxTemplate, engine::Optional},
                                                  {"target-animator", &CoinSpawner::targetAnimator, engine::Optional},
                                                  {"coins-on", &CoinSpawner::canvas},
                                                  {"effects-on", &CoinSpawner::canvasVfx}}),
    engine::Describe<ObjectDestroyer>("ObjectDestroyer", {{"delay", &ObjectDestroyer::destroyDelay}}),
};

}  // namespace
}  // namespace game
