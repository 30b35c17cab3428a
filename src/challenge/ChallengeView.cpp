/*
 * Dresses the frame around the road and shows the sum of coins to be won on it. Two data groups
 * call the matching update method when the art or the benchmarks change, so nothing here asks for
 * changes itself. The buttons are registered apart from the view and work on the contexts alone.
 */
#include "app/DataGroup.h"
#include "contexts/Challenge.h"
#include "contexts/GameFlow.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "popups/ChallengePopup.h"
#include "popups/PopupRequests.h"
#include "ui/input/HandleViewInputSystem.h"
#include "util/Logger.h"
#include "util/Numbers.h"
#include "views/ChallengeView.h"

namespace game {
namespace {

/// What surrounds the road: the challenge's own art, and how many coins lie along the way.
class ChallengeView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

    DataGroup<ChallengeEntity, ChallengeResourcesComponent> Art{*this, &ChallengeView::UpdatedArt};
    // Removals count too, or the total would still hold the coins of a benchmark that is gone.
    DataGroup<ChallengeEntity, BenchmarkComponent> Benchmarks{*this, &ChallengeView::UpdatedBenchmarks, AddedOrRemoved};

private:
    void UpdatedArt() {
        _background->sprite(Art->Background);
        _panelBackground->sprite(Art->PanelBackground);
        _frameBackground->sprite(Art->FrameBackground);
    }

    void UpdatedBenchmarks() {
        // Summed from the whole group each time, not adjusted by a difference. Steps of 500 coins,
        // one gift and 1000 coins give 1500. The status isn't looked at, so steps already passed
        // count as well.
        std::int64_t coins = 0;
        for (const ChallengeEntity& entity : C().challenge().GetGroup(ChallengeMatcher::Benchmark()).entities())
            for (const auto& prize : entity.benchmark().Prizes)
                if (prize.PrizeType == BenchmarkPrizeItemType::Coins) coins += prize.PrizeAmount;
        // Without any coins the whole block is hidden, not shown with a 0.
        _textContent->SetActive(coins > 0);
        _coinsLbl->text(ToBalanceFormat(coins));
    }

    engine::Ref<engine::Image> _background, _panelBackground, _frameBackground;
    engine::Ref<engine::SceneObject> _textContent;
    engine::Ref<engine::Text> _coinsLbl;
};

const engine::ComponentClass ChallengeView::type =
    engine::Describe<ChallengeView>("ChallengeView",
                                    {{"background", &ChallengeView::_background},
                                     {"panel", &ChallengeView::_panelBackground},
                                     {"frame", &ChallengeView::_frameBackground},
                                     {"total", &ChallengeView::_textContent},
                                     {"coins", &ChallengeView::_coinsLbl}},
                                    {}, &ReactiveViewBase::type);

const ViewInput input(ViewsLookup::ChallengeViewName, [](Contexts& contexts, HandleViewInputSystem& on) {
    on.OnClick(ViewsLookup::ChallengeView::BackToLobby, [&] {
        Log().Debug("BackToLobby button clicked");
        // Changing the state is enough: the road's sequence listens for it and ends itself if it
        // is still under way.
        contexts.gameFlow().ReplaceGameState(GameState::Lobby);
    });
    on.OnClick(ViewsLookup::ChallengeView::MoreInfo,
               [&] { OpenPopup(contexts.popup(), ChallengePopup::ChallengeMoreInfo); });
});

}  // namespace
}  // namespace game
