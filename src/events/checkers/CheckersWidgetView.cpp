/*
 * Shows the progress towards the next checker as a filled image and a percentage, and opens the
 * checkers popup on a click. Two data groups tie components of the game info entity to methods:
 * the configuration decides whether the content is visible, the progress sets the fill and the
 * text. The click handler stands apart from the view and needs only the popup context.
 */
#include "app/DataGroup.h"
#include "contexts/GameInfo.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "gameinfo/FeatureSwitches.h"
#include "popups/EventsPopup.h"
#include "popups/PopupRequests.h"
#include "ui/input/HandleViewInputSystem.h"
#include "util/Format.h"
#include "views/CheckersWidgetView.h"

namespace game {
namespace {

/// In the top bar: how far it is to the next checker.
class CheckersWidgetView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

private:
    void UpdatedConfig() { _content->SetActive(IsCheckerFeatureOn(C().gameInfo())); }

    void UpdatedProgress() {
        // The names are bound by position, so they must follow the order of the component's
        // fields.
        const auto& [total, amount, level] = Progress.Get<CheckersProgressComponent>();
        // A total of 0 gives an empty image instead of a division by zero. Otherwise 3 of 8 gives
        // 0.375, shown as 37%, since the cast drops the fraction.
        const float share = total == 0 ? 0 : static_cast<float>(amount) / static_cast<float>(total);
        _checkersProgress->fillAmount = share;
        _textField->text(Format("{0}%", static_cast<int>(share * 100)));
    }

    DataGroup<GameInfoEntity, ConfigComponent> Config{*this, &CheckersWidgetView::UpdatedConfig};
    DataGroup<GameInfoEntity, CheckersProgressComponent> Progress{*this, &CheckersWidgetView::UpdatedProgress};

    engine::Ref<engine::SceneObject> _content;
    engine::Ref<engine::Image> _checkersProgress;
    engine::Ref<engine::Text> _textField;
};

const engine::ComponentClass CheckersWidgetView::type =
    engine::Describe<CheckersWidgetView>("CheckersWidgetView",
                                         {{"content", &CheckersWidgetView::_content},
                                          {"fill", &CheckersWidgetView::_checkersProgress},
                                          {"percent", &CheckersWidgetView::_textField}},
                                         {}, &ReactiveViewBase::type);

const ViewInput input(ViewsLookup::CheckersWidgetViewName, [](Contexts& contexts, HandleViewInputSystem& on) {
    on.OnClick(ViewsLookup::CheckersWidgetView::CheckersWidget,
               [&] { OpenPopup(contexts.popup(), EventsPopup::CheckersPopup); });
});

}  // namespace
}  // namespace game
