#include "match_views/stakes/DoublingCubeView.h"

#include <cmath>
#include <numbers>

#include "engine/animation/Tween.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Image.h"
#include "gameinfo/Profiles.h"
#include "match/GameplayPlayerType.h"
#include "util/Format.h"

namespace game {

const engine::ComponentClass DoublingCubeView::type = engine::Describe<DoublingCubeView>(
    "DoublingCubeView", {{"cube", &DoublingCubeView::_cube}, {"reach", &DoublingCubeView::_reach}}, {},
    &ReactiveViewBase::type);

constexpr int LastStep = 6;

void DoublingCubeView::ViewAwake() { _order = object().siblingIndex(); }

void DoublingCubeView::Update() {
    const DoubleInfoComponent state = DoubleInfo ? DoubleInfo.Get<DoubleInfoComponent>() : DoubleInfoComponent{};
    const bool isEnabled = LevelInfo && std::max(LevelInfo->Bet, state.CurrBet) < LevelInfo->MaxBet &&
                           state.Step < LastStep && Coins(C().opponentData()) > 0 && Coins(C().playerData()) > 0;
    if (state.Step <= LastStep)
        _cube->sprite(engine::Sprite::Find(Format("dice/cube-{0}", state.Step == 0 ? 64 : 1 << state.Step)));
    _cube->alpha(isEnabled ? 1 : .65f);

    const float to = state.Owner == GameplayPlayerType::None     ? 0
                     : state.Owner == GameplayPlayerType::Player ? -_reach
                                                                 : _reach;
    const float from = _cube->transform().anchoredPosition().y, lift = std::abs(to - from) > 1 ? .25f : 0;
    const auto move = [=, this](float share) {
        _cube->transform().anchoredPosition({0, from + (to - from) * share});
        const float size = 1 + lift * std::sin(std::numbers::pi_v<float> * share);
        _cube->transform().localScale({size, size, 1});
    };
    // A hand takes it over the checkers on the bar.
    if (lift > 0) object().siblingIndex(object().parent()->childCount() - 1);
    engine::CancelTweens(_cube->object());
    engine::StartTween(_cube->object(), {{.32f, move, engine::Ease::Checker}},
                       [this] { object().siblingIndex(_order); });
}

}  // namespace game
