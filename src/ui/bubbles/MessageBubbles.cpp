#include "contexts/Popup.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Text.h"
#include "ui/bubbles/BubbleViewBase.h"

namespace game {
namespace {

/// A line of news for the player.
class InfoBubbleView final : public BubbleViewBase {
public:
    static const engine::ComponentClass type;

    BubbleAlias Alias() const override { return BubbleAlias::InfoMessage; }

    void Activate(const PopupEntity& request) override {
        _message->text(request.infoMessage().Message);
        _content->anchoredPosition(request.hasContentPosition()
                                       ? engine::Vector2{request.contentPosition().X, request.contentPosition().Y}
                                       : engine::Vector2());
        BubbleViewBase::Activate(request);
    }

private:
    engine::Ref<engine::Transform> _content;
    engine::Ref<engine::Text> _message;
};

const engine::ComponentClass InfoBubbleView::type = engine::Describe<InfoBubbleView>(
    "InfoBubbleView", {{"content", &InfoBubbleView::_content}, {"message", &InfoBubbleView::_message}}, {},
    &BubbleViewBase::type);

}  // namespace
}  // namespace game
