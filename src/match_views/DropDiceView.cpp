#include "match_views/DropDiceView.h"

#include <cmath>
#include <random>

#include "contexts/DI.h"
#include "contexts/Gameplay.h"
#include "engine/animation/Ease.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Routine.h"
#include "engine/scene/Stage.h"
#include "engine/ui/Image.h"
#include "match/Turns.h"
#include "resources/ISoundManager.h"
#include "util/Format.h"

namespace game {

using engine::Vector2;

const engine::ComponentClass DropDiceView::type = engine::Describe<DropDiceView>(
    "DropDiceView",
    {{"dice", &DropDiceView::_dice}, {"first", &DropDiceView::_firstDie}, {"second", &DropDiceView::_secondDie}}, {},
    &ReactiveViewBase::type);

constexpr float ThrowTime = .7f;

static engine::SpritePtr Face(int value) { return engine::Sprite::Find(Format("dice/ivory-{0}", value)); }
static engine::SpritePtr Tumbling(int picture) {
    return engine::Sprite::Find(Format("dice/ivory-tumble-{0}", picture));
}

void DropDiceView::ViewEnable() {
    constexpr auto whileEnabled = ObserveFlags::DisposeOnDisable;
    Hide();
    SubscribeEntityWithComponents(
        GameplayMatcher::ShowDiceDrop(), [this](GameplayEntity&) { Throw(); }, whileEnabled);
    SubscribeEntityWithComponents(
        GameplayMatcher::MoveOrder(), [this](GameplayEntity&) { Hide(); }, whileEnabled);
    SubscribeEntitiesWithComponents(
        GameplayMatcher::Action(), [this](const auto&) { Mark(); }, whileEnabled);
}

void DropDiceView::ViewDisable() { Hide(); }

void DropDiceView::Hide() {
    StopRoutines();
    _dice->SetActive(false);
    C().gameplay().isDiceDropped(false);
}

void DropDiceView::Throw() {
    const GameplayEntity* roll = GetCurrentDice(C().gameplay());
    if (!roll) return;
    _first = roll->diceDrop().Dice1Num;
    _second = roll->diceDrop().Dice2Num;
    const float side = IsMoveBy(C().gameplay(), GameplayPlayerType::Player) ? 1 : -1;
    StopRoutines();
    StartRoutine(Roll({side > 0 ? 820.f : -760.f, side > 0 ? 130.f : 200.f}, {side > 0 ? 254.f : -358.f, 0}));
}

engine::Routine DropDiceView::Roll(Vector2 from, Vector2 to) {
    static std::minstd_rand random;
    _dice->SetActive(true);
    engine::Image* dice[] = {_firstDie.get(), _secondDie.get()};
    const int values[] = {_first, _second};
    float turns[2];
    for (float& turn : turns) turn = static_cast<float>(random() % 30) - 15;
    for (float time = 0; time < ThrowTime;) {
        const float share = engine::Eased(engine::Ease::Dice, time / ThrowTime), height = std::sin(share * 3.14f) * 90;
        for (int i = 0; i < 2; ++i) {
            const Vector2 place = from + (to + Vector2(i ? 54.f : -54.f, turns[i]) - from) * share;
            dice[i]->transform().anchoredPosition({place.x, place.y + height});
            dice[i]->transform().localAngles({0, 0, turns[i] + (1 - share) * 540});
            dice[i]->sprite(share < .85f ? Tumbling(1 + (static_cast<int>(time * 22) + i * 3) % 6) : Face(values[i]));
        }
        co_await engine::NextFrame();
        time += engine::Stage::current().clock().deltaTime();
    }
    for (int i = 0; i < 2; ++i) {
        dice[i]->transform().anchoredPosition(to + Vector2(i ? 54.f : -54.f, turns[i]));
        dice[i]->transform().localAngles({0, 0, turns[i]});
        dice[i]->sprite(Face(values[i]));
    }
    C().gameplay().isDiceDropped(true);
    if (_first == _second && IsMoveBy(C().gameplay(), GameplayPlayerType::Player))
        C().dI().soundManager()->PlayOnce("bg_double_dice", SoundGroup::SoundEffect);
    Mark();
}

void DropDiceView::Mark() {
    GameplayContext& gameplay = C().gameplay();
    const GameplayEntity* step = GetLastActionEntity(gameplay);
    if (!gameplay.isDiceDropped() || !step) return;
    const std::vector<int>& left = step->action().AvailableValues;
    const auto count = std::ranges::count(left, _first);
    const bool isDouble = _first == _second;
    _firstDie->alpha(count > 0 ? 1 : .5f);
    _secondDie->alpha((isDouble ? count > 2 : std::ranges::count(left, _second) > 0) ? 1 : .5f);
}

}  // namespace game
