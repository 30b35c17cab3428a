/*
 * Shows what a gift holds in a label next to it. LookIntoGift leaves two things for it, the anchor
 * on the popup entity and the selected step in the challenge context, and PopupUpdated needs both.
 * Fill then sums up the prizes, and Place chooses the side and turns the arrow towards the gift.
 */
#include "challenge/ChallengeState.h"
#include "contexts/Challenge.h"
#include "contexts/Popup.h"
#include "contexts/private/AnchorViewParams.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Text.h"
#include "popups/ChallengePopup.h"
#include "popups/views/PopupView.h"
#include "ui/widgets/UrlImage.h"
#include "util/Numbers.h"

namespace game {
namespace {

using Prize = challenge::BenchmarkPrizeSection;

/// Beside a gift of the road: how many coins are inside, and what else.
class ChallengeTooltipPopupView final : public PopupView {
public:
    static const engine::ComponentClass type;
    PopupAlias GetPopupAlias() const override { return ChallengePopup::ChallengeTooltip; }

private:
    void PopupUpdated(const PopupRequestComponent& request, PopupEntity& popup) override {
        const auto* gift = popup.Find<AnchorViewParamsComponent>();
        // LookIntoGift opens the popup before it adds the anchor and the selection, so either may
        // still be absent here. Then nothing is filled in, but the base class gets the request all
        // the same.
        const bool isKnown = C().challenge().hasSelectedBenchmark() && gift;
        const ChallengeEntity* benchmark =
            isKnown ? FindBenchmark(C().challenge(), C().challenge().selectedBenchmark().Id) : nullptr;
        if (request.Show && benchmark) {
            Fill(benchmark->benchmark().Prizes);
            Place(*gift);
        }
        PopupView::PopupUpdated(request, popup);
    }

    /// Several items are only counted.
    void Fill(const std::vector<Prize>& prizes) {
        std::int64_t coins = 0;
        // The pointers lead into the step's own list, so they are good for no longer than this
        // call.
        std::vector<const Prize*> items;
        for (const Prize& prize : prizes)
            if (prize.PrizeType == BenchmarkPrizeItemType::Coins)
                coins += prize.PrizeAmount;
            else
                items.push_back(&prize);
        _coins->SetActive(coins > 0);
        _coinsAmount->text(ToBalanceFormat(coins));
        _items->SetActive(!items.empty());
        _separator->SetActive(coins > 0 && !items.empty());
        const bool isOne = items.size() == 1;
        // Coins of 500 and 250 and one item with an amount of 3 give 750, "x3" and the item's
        // picture. Two items with amounts 3 and 5 give "x2", the number of items, and no picture
        // address. Without items "x0" is written, but its block is hidden.
        _itemsAmount->text("x" + std::to_string(isOne ? items[0]->PrizeAmount : items.size()));
        _item->Show(isOne ? items[0]->PrizeUrl : "");
    }

    /// On the side where there is more room.
    void Place(const AnchorViewParamsComponent& gift) {
        const bool isLeft = gift.ScreenPosition.x > 0;
        _leftArrow->SetActive(!isLeft);
        _rightArrow->SetActive(isLeft);
        // Half the width leads from the centre to the edge of the gift, so the bias counts from
        // that edge.
        const float way = gift.Width / 2 + gift.Bias.x;
        // The pivot is the label's edge facing the gift, so the label grows away from it whatever
        // its width. A gift at x = 300, 100 wide and with a bias of 15, gets the label's right
        // edge at 300 - 65 = 235.
        _label->transform().pivot({isLeft ? 1.f : 0.f, .5f});
        _label->transform().anchoredPosition(gift.ScreenPosition + engine::Vector2(isLeft ? -way : way, gift.Bias.y));
    }

    engine::Ref<engine::SceneObject> _label, _coins, _items, _separator, _leftArrow, _rightArrow;
    engine::Ref<engine::Text> _coinsAmount, _itemsAmount;
    engine::Ref<UrlImage> _item;
};

const engine::ComponentClass ChallengeTooltipPopupView::type =
    engine::Describe<ChallengeTooltipPopupView>("ChallengeTooltipPopupView",
                                                {{"label", &ChallengeTooltipPopupView::_label},
                                                 {"coins", &ChallengeTooltipPopupView::_coins},
                                                 {"amount", &ChallengeTooltipPopupView::_coinsAmount},
                                                 {"items", &ChallengeTooltipPopupView::_items},
                                                 {"count", &ChallengeTooltipPopupView::_itemsAmount},
                                                 {"item", &ChallengeTooltipPopupView::_item},
                                                 {"separator", &ChallengeTooltipPopupView::_separator},
                                                 {"left", &ChallengeTooltipPopupView::_leftArrow},
                                                 {"right", &ChallengeTooltipPopupView::_rightArrow}},
                                                {}, &PopupView::type);

}  // namespace
}  // namespace game
