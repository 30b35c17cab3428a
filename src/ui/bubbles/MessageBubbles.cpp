#include "contexts/Contexts.h"
#include "contexts/GameFlow.h"
#include "contexts/Popup.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Text.h"
#include "gameflow/GameStates.h"
#include "ui/bubbles/BubbleViewBase.h"

namespace game {
namespace {

/// A line for the player.
class InfoBubbleView final : public BubbleViewBase {
public:
    static const engine::ComponentClass type;

    BubbleAlias Alias() const override { return BubbleAlias::InfoMessage; }

    void Activate(const PopupEntity& request) override {
        // Beside the board there is less room. Elsewhere the result of a game stands in large letters.
        constexpr std::size_t few = 15;
        const std::string& message = request.infoMessage().Message;
        const bool isInMatch = IsIn(C().gameFlow(), GameState::Gameplay), isLarge = !isInMatch && message.size() < few;
        _message->fontSize(isLarge ? 50 : 36);
        _message->text(message);
        if (_plate) MakeRoom(isInMatch ? 270 : 372);
        BubbleViewBase::Activate(request);
    }

private:
    /// The plate is as high as the words need.
    void MakeRoom(float width) {
        for (const float height : {100.f, 140.f, 180.f}) {
            _plate->size({width, height});
            if (!_message->isCut()) return;
        }
    }

    engine::Ref<engine::Transform> _plate;
    engine::Ref<engine::Text> _message;
};

const engine::ComponentClass InfoBubbleView::type = engine::Describe<InfoBubbleView>(
    "InfoBubbleView", {{"plate", &InfoBubbleView::_plate, engine::Optional}, {"message", &InfoBubbleView::_message}},
    {}, &BubbleViewBase::type);

/// How a round at the card table has ended. It stands where its file has it, unless it belongs to one side of the
/// table.
class BjBubbleView final : public BubbleViewBase {
public:
    static const engine::ComponentClass type;

    BubbleAlias Alias() const override { return BubbleAlias::Bj; }

    void Activate(const PopupEntity& request) override {
        _title->text(request.bjBubble().Title);
        _subTitle->text(request.bjBubble().Subtitle);
        if (!_usualPlace) _usualPlace = _content->anchoredPosition();
        _content->anchoredPosition(PlaceOf(request));
        BubbleViewBase::Activate(request);
    }

private:
    engine::Vector2 PlaceOf(const PopupEntity& request) const {
        if (!request.hasPreferredAlignment()) return *_usualPlace;
        // So far from the middle lie the hands of a split pair, and there is room below their bets.
        constexpr float side = 480, height = 302;
        using Horizontal = HorizontalAlignmentOption;
        using Vertical = VerticalAlignmentOption;
        const auto [vertical, horizontal] = request.preferredAlignment();
        return {horizontal == Horizontal::Left    ? -side
                : horizontal == Horizontal::Right ? side
                                                  : 0,
                vertical == Vertical::Top      ? height
                : vertical == Vertical::Bottom ? -height
                                               : 0};
    }

    std::optional<engine::Vector2> _usualPlace;
    engine::Ref<engine::Transform> _content;
    engine::Ref<engine::Text> _title, _subTitle;
};

const engine::ComponentClass BjBubbleView::type = engine::Describe<BjBubbleView>(
    "BjBubbleView",
    {{"content", &BjBubbleView::_content}, {"title", &BjBubbleView::_title}, {"subtitle", &BjBubbleView::_subTitle}},
    {}, &BubbleViewBase::type);

/// Says what its file says, beside what it is about: its TransformTracker follows that.
template <BubbleAlias alias>
class HintBubbleView final : public BubbleViewBase {
    BubbleAlias Alias() const override { return alias; }
    bool Single() const override { return true; }
};

template <class TView>
engine::ComponentClass DescribeHint(std::string_view name) {
    return engine::Describe<TView>(name, {}, {}, &BubbleViewBase::type);
}

const engine::ComponentClass hints[] = {
    DescribeHint<HintBubbleView<BubbleAlias::QuestNotification>>("QuestNotificationBubbleView"),
    DescribeHint<HintBubbleView<BubbleAlias::ChallengeNotification>>("ChallengeNotificationBubbleView"),
    DescribeHint<HintBubbleView<BubbleAlias::SpecialSaleNotification>>("SpecialSaleNotificationBubbleView"),
    DescribeHint<HintBubbleView<BubbleAlias::HeistNotification>>("HeistNotificationBubbleView"),
    DescribeHint<HintBubbleView<BubbleAlias::VirtualItem>>("VirtualItemBubbleView"),
};

}  // namespace
}  // namespace game
