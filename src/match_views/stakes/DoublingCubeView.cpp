#include <cmath>
#include <numbers>
#include <tuple>

#include "app/DataGroup.h"
#include "contexts/Gameplay.h"
#include "contexts/OpponentData.h"
#include "contexts/PlayerData.h"
#include "engine/animation/Tween.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Image.h"
#include "gameinfo/Profiles.h"
#include "match/GameplayPlayerType.h"
#include "util/Format.h"

namespace game {
namespace {

constexpr int LastStep = 6;

/// The cube lies with the side that may double next, in the middle before the first double. It is pale while nobody
/// can.
class DoublingCubeView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

    DataGroup<PlayerDataEntity, WalletComponent> PlayerWallet{*this, &DoublingCubeView::Update};
    DataGroup<OpponentDataEntity, WalletComponent> OpponentWallet{*this, &DoublingCubeView::Update};
    DataGroup<GameplayEntity, LevelInfoComponent> LevelInfo{*this, &DoublingCubeView::Update};
    DataGroup<GameplayEntity, DoubleInfoComponent> DoubleInfo{*this, &DoublingCubeView::Update, AddedOrRemoved};

private:
    void ViewAwake() override { _order = object().siblingIndex(); }

    void Update() {
        const DoubleInfoComponent state = DoubleInfo ? DoubleInfo.Get<DoubleInfoComponent>() : DoubleInfoComponent{};
        const bool isEnabled = LevelInfo && std::max(LevelInfo->Bet, state.CurrBet) < LevelInfo->MaxBet &&
                               state.Step < LastStep && Coins(C().opponentData()) > 0 && Coins(C().playerData()) > 0;
        const engine::SpritePtr face =
            engine::Sprite::Find(Format("dice/cube-{0}", state.Step == 0 ? 64 : 1 << std::min(state.Step, LastStep)));
        const float place = state.Owner == GameplayPlayerType::None     ? 0
                            : state.Owner == GameplayPlayerType::Player ? -_reach
                                                                        : _reach;
        const float alpha = isEnabled ? 1 : .65f;
        if (std::tie(face, place, alpha) == std::tie(_face, _place, _alpha)) return;
        const engine::SpritePtr before = std::exchange(_face, face);
        const bool isLifted = place != std::exchange(_place, place), isTurned = before && before != face;
        _alpha = alpha;

        const float from = _cube->transform().anchoredPosition().y, paleness = _cube->alpha();
        const auto move = [=, this](float share) {
            const float size = 1 + (isLifted ? .25f * std::sin(std::numbers::pi_v<float> * share) : 0);
            const float width = isTurned ? std::abs(std::cos(std::numbers::pi_v<float> * share)) : 1;
            if (share >= .5f) _cube->sprite(_face);
            _cube->transform().anchoredPosition({0, from + (_place - from) * share});
            _cube->transform().localScale({size * width, size, 1});
            _cube->alpha(paleness + (_alpha - paleness) * share);
        };
        // A hand takes it over the checkers on the bar.
        if (isLifted) object().siblingIndex(object().parent()->childCount() - 1);
        engine::CancelTweens(_cube->object());
        // The question has gone by then.
        engine::StartTween(_cube->object(), {{isLifted ? .25f : 0, {}}, {.32f, move, engine::Ease::Checker}},
                           [this] { object().siblingIndex(_order); });
    }

    engine::Ref<engine::Image> _cube;
    float _reach = 300;
    /// Where it goes, and how it looks there.
    float _place = 0, _alpha = 1;
    engine::SpritePtr _face;
    int _order = 0;
};

const engine::ComponentClass DoublingCubeView::type = engine::Describe<DoublingCubeView>(
    "DoublingCubeView", {{"cube", &DoublingCubeView::_cube}, {"reach", &DoublingCubeView::_reach}}, {},
    &ReactiveViewBase::type);

}  // namespace
}  // namespace game
