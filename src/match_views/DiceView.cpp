#include "match_views/DiceView.h"

#include <random>

#include "engine/animation/Animator.h"
#include "engine/animation/Ease.h"
#include "engine/assets/AssetBundle.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Routine.h"
#include "engine/scene/Stage.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "util/Format.h"

namespace game {

using engine::Vector2;

const engine::ComponentClass DiceView::type =
    engine::Describe<DiceView>("DiceView", {{"first", &DiceView::_firstDie}, {"second", &DiceView::_secondDie}});

constexpr float ThrowTime = .7f, LingerTime = 1.2f, FadeTime = .2f;

engine::Routine DiceView::Leave() {
    co_await engine::Seconds(LingerTime);
    for (float time = 0; time < FadeTime; time += engine::Stage::current().clock().deltaTime()) {
        object().GetComponent<engine::CanvasGroup>()->alpha = 1 - time / FadeTime;
        co_await engine::NextFrame();
    }
    object().SetActive(false);
}

/// They fall, and hop twice.
static float HeightAt(float share) {
    const auto hop = [share](float from, float to, float height) {
        const float way = (share - from) / (to - from);
        return height * 4 * way * (1 - way);
    };
    if (share < .45f) return 1 - share * share / (.45f * .45f);
    return share < .8f ? hop(.45f, .8f, .4f) : hop(.8f, 1, .08f);
}

engine::SpritePtr DiceView::FindFace(const std::string& name) const {
    return design ? design->LoadSprite(name) : engine::Sprite::Find("dice/ivory-" + name);
}

engine::Routine DiceView::Throw(std::array<int, 2> values, Vector2 from, Vector2 to) {
    static std::minstd_rand random;
    const auto about = [](int range) { return static_cast<float>(random() % (2 * range + 1)) - range; };
    std::array<Vector2, 2> places;
    std::array<float, 2> angles;
    for (int i = 0; i < 2; ++i) {
        places[i] = to + Vector2(i ? 56.f : -56.f, 0) + Vector2(about(8), about(8));
        angles[i] = about(15);
        Light(i, 0, 1);
    }
    object().SetActive(true);
    object().GetComponent<engine::CanvasGroup>()->alpha = 1;
    for (float time = 0, share = 0; share < 1; time += engine::Stage::current().clock().deltaTime()) {
        share = std::min(time / ThrowTime, 1.f);
        const float way = engine::Eased(engine::Ease::OutCubic, share), height = HeightAt(share);
        for (int i = 0; i < 2; ++i) {
            engine::Transform& die = Die(i).transform();
            engine::Image& face = *die.object().Find("Face")->GetComponent<engine::Image>();
            engine::Transform& shadow = die.object().Find("Shadow")->transform();
            die.anchoredPosition(from + (places[i] - from) * way);
            face.transform().anchoredPosition({0, 70 * height});
            face.transform().localScale(engine::Vector3{1, 1, 1} * (1 + .2f * height));
            face.transform().localAngles({0, 0, angles[i] + (1 - way) * 400});
            shadow.anchoredPosition(Vector2(4, -6) + Vector2(20, -30) * height);
            shadow.localAngles(face.transform().localAngles());
            const int picture = 1 + (static_cast<int>(time * 20) + i * 3) % 6;
            face.sprite(FindFace(share < .8f ? Format("tumble-{0}", picture) : std::to_string(values[i])));
            face.SetNativeSize();
        }
        co_await engine::NextFrame();
    }
}

void DiceView::Light(int number, int lights, int moves) {
    engine::SceneObject& die = Die(number);
    die.GetComponent<engine::Animator>()->SetBool("Spent", moves <= 0);
    die.Find("OneMove")->SetActive(lights > 0);
    die.Find("TwoMoves")->SetActive(lights > 1);
}

}  // namespace game
