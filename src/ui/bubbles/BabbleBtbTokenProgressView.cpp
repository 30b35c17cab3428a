/*
 * Shows a token picture in a bubble, both as an image and as particles, and supplies the amount
 * for the base view. A trigger icon entity brings the URL of the picture, which is loaded unless
 * the URL is empty. The amount is read apart from that, from the score of a popup entity.
 */
#include "contexts/BreakTheBoard.h"
#include "contexts/DI.h"
#include "contexts/Popup.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Image.h"
#include "engine/ui/Particles.h"
#include "popups/EventsPopup.h"
#include "popups/PopupRequests.h"
#include "resources/IResourceLoader.h"
#include "ui/bubbles/TokenBubbleView.h"

namespace game {
namespace {

/// Tokens that fly to the progress of a board that is to be broken. They look as the server wants.
class BabbleBtbTokenProgressView final : public TokenBubbleView {
public:
    static const engine::ComponentClass type;

    BubbleAlias Alias() const override { return BubbleAlias::BtbTokenProgress; }

private:
    void ViewEnable() override {
        // Subscribed on each enabling and given up on disabling, so that a view switched off and
        // on doesn't listen twice.
        SubscribeEntityWithComponents(
            BreakTheBoardMatcher::TriggerIcon(),
            [this](BreakTheBoardEntity& entity) { ShowToken(entity.triggerIcon().MaterialTextureUrl); },
            ObserveFlags::DisposeOnDisable);
    }

    std::int64_t Amount() override {
        const PopupEntity* progress = GetPopupEntity(C().popup(), EventsPopup::BreakTheBoardProgress);
        // 0 stands both for no popup entity and for one without a score.
        return progress && progress->hasScoreProgress() ? progress->scoreProgress().CurrentValue : 0;
    }

    void ShowToken(const std::string& url) {
        const auto show = [this](const engine::SpritePtr& token) {
            _token->sprite(token);
            _tokens->sprite(token);
        };
        // Ends a load that is still under way. Otherwise a slow earlier picture could arrive after
        // a later one and take its place.
        _loading.End();
        // Without a URL the default comes at once; with one, the earlier picture stays until the
        // loader delivers.
        if (url.empty())
            show(_defaultToken);
        else
            _loading = C().dI().spriteLoader()->LoadFromUrl(url, {}).SwallowError()(show);
    }

    engine::Ref<engine::Image> _token;
    engine::Ref<engine::Particles> _tokens;
    engine::SpritePtr _defaultToken;
    engine::Subscription _loading;
};

const engine::ComponentClass BabbleBtbTokenProgressView::type =
    engine::Describe<BabbleBtbTokenProgressView>("BabbleBtbTokenProgressView",
                                                 {{"token", &BabbleBtbTokenProgressView::_token},
                                                  {"tokens", &BabbleBtbTokenProgressView::_tokens},
                                                  {"default-token", &BabbleBtbTokenProgressView::_defaultToken}},
                                                 {}, &TokenBubbleView::type);

}  // namespace
}  // namespace game
