/*
 * Animates a pair of dice frame by frame, as routines that run on the stage's clock. Throw resets
 * what the last throw left, then moves, turns and hops both dice until they lie at their places
 * with the given values. ShowMoves then changes their lights and darkness, and Leave fades the
 * pair and switches it off. The fade leaves alpha at 0, which Throw sets back to 1.
 */
#include "match_views/DiceView.h"

#include <random>

#include "engine/animation/Animator.h"
#include "engine/animation/Tween.h"
#include "engine/assets/AssetBundle.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Routine.h"
#include "engine/scene/Stage.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "ui/widgets/Light.h"
#include "util/Format.h"

namespace game {

using engine::Vector2;

const engine::ComponentClass DiceView::type =
    engine::Describe<DiceView>("DiceView", {{"first", &DiceView::_firstDie}, {"second", &DiceView::_secondDie}});

constexpr float ThrowTime = .7f, FadeTime = .1f;
/// Seconds from the cup until a die touches the felt, each time: as it sounds.
constexpr std::array Touches{0.f, .2f, .33f, .41f, .47f, .5f};

engine::Routine DiceView::Leave(float seconds) {
    co_await engine::Seconds(seconds);
    // Alpha is a reference, so each step fades the group itself, from 1 to 0 in a tenth of a
    // second.
    for (float& alpha = object().GetComponent<engine::CanvasGroup>()->alpha; alpha > 0;) {
        alpha = std::max(0.f, alpha - engine::Stage::current().clock().deltaTime() / FadeTime);
        co_await engine::NextFrame();
    }
    object().SetActive(false);
}

/// A die falls, and hops ever lower.
static float HeightAt(float time) {
    // Finds the first touch still to come. A negative time, as the second die has at the start,
    // comes before them all and keeps the die at full height.
    const auto next = std::ranges::upper_bound(Touches, time);
    if (next == Touches.begin()) return 1;
    if (next == Touches.end()) return 0;
    const float from = *std::prev(next), length = *next - from, way = (time - from) / length;
    // The fall goes from 1 to 0. A hop peaks halfway at 25 times its length squared: .42 for the
    // one of .13 seconds, .16 for that of .08.
    return from == 0 ? 1 - way * way : 100 * length * length * way * (1 - way);
}

static engine::SpritePtr FindFace(const engine::AssetBundlePtr& design, const std::string& name) {
    return design ? design->LoadSprite(name) : engine::Sprite::Find("dice/ivory-" + name);
}

void DiceView::Prepare(const engine::AssetBundlePtr& design) {
    for (const char* face : {"{0}", "tumble-{0}"})
        for (int i = 1; i <= 6; ++i) FindFace(design, Format(face, i))->Prepare();
}

engine::Routine DiceView::Throw(std::array<int, 2> values, Vector2 from, Vector2 to) {
    static std::minstd_rand random;
    // From -range to range. The cast comes before the subtraction, as the unsigned remainder would
    // wrap below zero.
    const auto about = [](int range) { return static_cast<float>(random() % (2 * range + 1)) - range; };
    object().SetActive(false);  // the last throw
    std::array<Vector2, 2> places;
    std::array<float, 2> angles;
    for (int i = 0; i < 2; ++i) {
        places[i] = to + Vector2(i ? 56.f : -56.f, 0) + Vector2(about(8), about(8));
        angles[i] = about(15);
        ShowMoves(i, 0, 1);
    }
    object().SetActive(true);
    object().GetComponent<engine::CanvasGroup>()->alpha = 1;
    const float length = engine::isMotionReduced() ? engine::ReducedMotionSeconds : ThrowTime;
    // The frame with a share of exactly 1 is still drawn, so the dice end precisely at their
    // places. A shorter length squeezes the same course into less time.
    for (float time = 0, share = 0; share < 1; time += engine::Stage::current().clock().deltaTime()) {
        share = std::min(time / length, 1.f);
        const float way = engine::Eased(engine::Ease::OutCubic, share);
        for (int i = 0; i < 2; ++i) {
            // The second die runs .03 seconds behind the first.
            const float height = HeightAt(share * ThrowTime - .03f * static_cast<float>(i));
            engine::Transform& die = Die(i).transform();
            engine::Image& face = *die.object().Find("Face")->GetComponent<engine::Image>();
            engine::Transform& shadow = die.object().Find("Shadow")->transform();
            die.anchoredPosition(from + (places[i] - from) * way);
            face.transform().anchoredPosition({0, 70 * height});
            face.transform().localScale(engine::Vector3{1, 1, 1} * (1 + .2f * height));
            face.transform().localAngles({0, 0, angles[i] + (1 - way) * 400});
            shadow.anchoredPosition(Vector2(4, -6) + Vector2(20, -30) * height);
            shadow.localAngles(face.transform().localAngles());
            // Twenty pictures a second, the second die three ahead: at .25 seconds they show 6 and
            // 3.
            const int picture = 1 + (static_cast<int>(time * 20) + i * 3) % 6;
            // The real value appears with the last touch, at .5 of .7, while the die still slides
            // and turns.
            face.sprite(FindFace(design, share * ThrowTime < Touches.back() ? Format("tumble-{0}", picture)
                                                                            : std::to_string(values[i])));
            face.SetNativeSize();
        }
        co_await engine::NextFrame();
    }
}

void DiceView::ShowMoves(int number, int lights, int moves) {
    engine::SceneObject& die = Die(number);
    die.GetComponent<engine::Animator>()->SetBool("Spent", moves <= 0);
    die.Find("OneMove")->GetComponent<Light>()->Shine(lights > 0);
    die.Find("TwoMoves")->GetComponent<Light>()->Shine(lights > 1);
}

}  // namespace game
