#include "match_views/DropDiceView.h"

#include <cmath>
#include <random>

#include "contexts/DI.h"
#include "contexts/Gameplay.h"
#include "engine/animation/Ease.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Routine.h"
#include "engine/scene/Stage.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "match/Turns.h"
#include "resources/ISoundManager.h"
#include "util/Format.h"
#include "util/SoundsEnum.h"

namespace game {

using engine::Vector2;

const engine::ComponentClass DropDiceView::type =
    engine::Describe<DropDiceView>("DropDiceView",
                                   {{"dice", &DropDiceView::_dice},
                                    {"first", &DropDiceView::_firstDie},
                                    {"second", &DropDiceView::_secondDie},
                                    {"standing-cup", &DropDiceView::_standingCup},
                                    {"tipped-cup", &DropDiceView::_tippedCup}},
                                   {}, &ReactiveViewBase::type);

constexpr float ThrowTime = .7f, TippedTime = .35f, LingerTime = 1.2f, FadeTime = .2f;

void DropDiceView::ViewEnable() {
    constexpr auto whileEnabled = ObserveFlags::DisposeOnDisable;
    Hide();
    SubscribeEntityWithComponents(
        GameplayMatcher::ShowDiceDrop(), [this](GameplayEntity&) { ThrowDice(); }, whileEnabled);
    SubscribeEntityWithComponents(
        GameplayMatcher::MakeDiceRoll(),
        [this](GameplayEntity&) {
            StopRoutines();
            StartRoutine(ShakeCup());
        },
        whileEnabled);
    SubscribeEntityWithComponents(
        GameplayMatcher::MoveOrder(),
        [this](GameplayEntity&) {
            StopRoutines();
            C().gameplay().isDiceDropped(false);
            StartRoutine(Leave());
        },
        whileEnabled);
    SubscribeEntityWithComponents(
        GameplayMatcher::Match(),
        [this](GameplayEntity& entity) {
            if (entity.match().Status > MatchStatus::Finished) Hide();
        },
        whileEnabled);
    SubscribeEntitiesWithComponents(
        GameplayMatcher::PassOption(), [this](const auto&) { Mark(); }, whileEnabled);
}

void DropDiceView::ViewDisable() { Hide(); }

void DropDiceView::Hide() {
    StopRoutines();
    _dice->SetActive(false);
    ShowCup(false);
    C().gameplay().isDiceDropped(false);
}

engine::Routine DropDiceView::Leave() {
    ShowCup(false);
    co_await engine::Seconds(LingerTime);
    for (float time = 0; time < FadeTime; time += engine::Stage::current().clock().deltaTime()) {
        _dice->GetComponent<engine::CanvasGroup>()->alpha = 1 - time / FadeTime;
        co_await engine::NextFrame();
    }
    _dice->SetActive(false);
}

void DropDiceView::ShowCup(bool isTipped) {
    _standingCup->SetActive(!isTipped);
    _tippedCup->SetActive(isTipped);
    _standingCup->transform().anchoredPosition({0, 0});
}

engine::Routine DropDiceView::ShakeCup() {
    _dice->SetActive(false);
    for (float time = 0;; time += engine::Stage::current().clock().deltaTime()) {
        _standingCup->transform().anchoredPosition({7 * std::sin(time * 41), 6 * std::sin(time * 33)});
        co_await engine::NextFrame();
    }
}

void DropDiceView::ThrowDice() {
    static std::minstd_rand random;
    const GameplayEntity* roll = GetCurrentDice(C().gameplay());
    if (!roll) return;
    _values = {roll->diceDrop().Dice1Num, roll->diceDrop().Dice2Num};
    const bool isPlayers = IsMoveBy(C().gameplay(), GameplayPlayerType::Player);
    const Vector2 from = isPlayers ? Vector2(700, 90) : Vector2(-800, 200);
    const Vector2 middle = isPlayers ? Vector2(254, 0) : Vector2(-358, 0);
    const auto about = [](int range) { return static_cast<float>(random() % (2 * range + 1)) - range; };
    std::array<Throw, 2> throws;
    for (int i = 0; i < 2; ++i)
        throws[i] = {from, middle + Vector2(i ? 56.f : -56.f, 0) + Vector2(about(8), about(8)), about(15)};
    StopRoutines();
    StartRoutine(Roll(throws));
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

engine::Routine DropDiceView::Roll(std::array<Throw, 2> throws) {
    ShowCup(IsMoveBy(C().gameplay(), GameplayPlayerType::Player));
    _dice->SetActive(true);
    _dice->GetComponent<engine::CanvasGroup>()->alpha = 1;
    for (int i = 0; i < 2; ++i) Light(i, 0, 1);
    for (float time = 0, share = 0; share < 1; time += engine::Stage::current().clock().deltaTime()) {
        share = std::min(time / ThrowTime, 1.f);
        if (time > TippedTime) ShowCup(false);
        const float way = engine::Eased(engine::Ease::OutCubic, share), height = HeightAt(share);
        for (int i = 0; i < 2; ++i) {
            const auto& [from, to, angle] = throws[i];
            engine::Transform& die = Die(i).transform();
            engine::Image& face = *die.object().Find("Face")->GetComponent<engine::Image>();
            engine::Transform& shadow = die.object().Find("Shadow")->transform();
            die.anchoredPosition(from + (to - from) * way);
            face.transform().anchoredPosition({0, 70 * height});
            face.transform().localScale(engine::Vector3{1, 1, 1} * (1 + .2f * height));
            face.transform().localAngles({0, 0, angle + (1 - way) * 400});
            shadow.anchoredPosition(Vector2(4, -6) + Vector2(20, -30) * height);
            shadow.localAngles(face.transform().localAngles());
            const int picture = 1 + (static_cast<int>(time * 20) + i * 3) % 6;
            face.sprite(engine::Sprite::Find(share < .8f ? Format("dice/ivory-tumble-{0}", picture)
                                                         : Format("dice/ivory-{0}", _values[i])));
            face.SetNativeSize();
        }
        co_await engine::NextFrame();
    }
    C().gameplay().isDiceDropped(true);
    if (_values[0] == _values[1] && IsMoveBy(C().gameplay(), GameplayPlayerType::Player))
        C().dI().soundManager()->PlayOnce(SoundsEnum::DoubleDice, SoundGroup::SoundEffect);
    Mark();
}

void DropDiceView::Mark() {
    GameplayContext& gameplay = C().gameplay();
    const GameplayEntity* step = GetLastActionEntity(gameplay);
    if (!gameplay.isDiceDropped() || !step || !step->hasPassOption()) return;
    const auto moves = [step](int value) -> int {
        const bool isPossible = std::ranges::any_of(step->passOption().AvailablePasses, [value](const Pass& pass) {
            return std::ranges::find(pass.UsedValues, value) != pass.UsedValues.end();
        });
        return isPossible ? static_cast<int>(std::ranges::count(step->action().AvailableValues, value)) : 0;
    };
    const bool isDouble = _values[0] == _values[1];
    for (int i = 0; i < 2; ++i) {
        const int left = moves(_values[i]) - (isDouble ? 2 * i : 0);
        Light(i, isDouble ? left : 0, left);
    }
}

void DropDiceView::Light(int number, int lights, int moves) {
    const engine::SceneObject& die = Die(number);
    die.Find("Face")->GetComponent<engine::Image>()->color(moves > 0 ? engine::Color{1, 1, 1, 1}
                                                                     : engine::Color{.62f, .58f, .52f, 1});
    die.Find("OneMove")->SetActive(lights > 0);
    die.Find("TwoMoves")->SetActive(lights > 1);
}

}  // namespace game
