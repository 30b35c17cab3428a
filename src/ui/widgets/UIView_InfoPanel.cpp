/*
 * InitAsInfo and InitAsReward each prepare the panel and leave the header, the button's text and
 * the click to Init. The click runs the callback first and destroys the panel after it. For a
 * reward, that callback also sends the pieces to the counter.
 */
#include "ui/widgets/UIView_InfoPanel.h"

#include "engine/scene/Fields.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "ui/particles/ParticleMagnet.h"
#include "util/Format.h"

namespace game {

const engine::ComponentClass UIView_InfoPanel::type = engine::Describe<UIView_InfoPanel>(
    "UIView_InfoPanel", {{"header", &UIView_InfoPanel::_header, engine::Optional},
                         {"regular-header", &UIView_InfoPanel::_regularHeader},
                         {"collect-header", &UIView_InfoPanel::_collectHeader},
                         {"confirm", &UIView_InfoPanel::_confirm},
                         {"confirm-text", &UIView_InfoPanel::_confirmText},
                         {"resource", &UIView_InfoPanel::_resourceView, engine::Optional},
                         {"particles", &UIView_InfoPanel::_resourceParticles, engine::Optional}});

void UIView_InfoPanel::Init(const engine::SpritePtr& header, const std::string& text, std::function<void()> confirm) {
    if (_header) _header->sprite(header);
    _confirmText->text(text);
    // The callback is called unchecked, so both callers have to pass one that can be called. It
    // comes before Destroy because the reward still reads the button's position and the panel's
    // parent.
    _click = _confirm->clicked([this, confirm = std::move(confirm)](engine::Unit) {
        confirm();
        object().Destroy();
    });
}

void UIView_InfoPanel::InitAsInfo(std::function<void()> confirm) {
    if (_resourceView) _resourceView->object().SetActive(false);
    Init(
        _regularHeader, "Got It", confirm ? std::move(confirm) : [] {});
}

// The resource picture and the particles are optional in the template, but a panel for a reward
// needs the picture here and the particles at the click.
void UIView_InfoPanel::InitAsReward(int reward, engine::Transform& resourceCounter, engine::SpritePtr resource,
                                    std::function<void()> confirm) {
    _resourceView->object().SetActive(true);
    _resourceView->sprite(std::move(resource));
    // The text names the whole reward while the pieces are capped: 25 reads "Collect 25X" and
    // sends ten, 3 sends three.
    Init(_collectHeader, Format("Collect {0}X", reward),
         [this, reward, confirm = std::move(confirm), counter = engine::Ref(resourceCounter)] {
             // The caller's callback runs even if the counter is gone by then; only the flight is
             // left out.
             if (confirm) confirm();
             // Beside the panel, which goes at once.
             if (counter)
                 FlyTo(*counter, *_resourceParticles, *object().parent(), _confirm->transform().position(),
                       std::min(reward, 10));
         });
}

}  // namespace game
