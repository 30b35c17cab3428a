/*
 * Shows a gain as "+N" and then sends one particle off with a magnet. The number comes from the
 * subclass through Amount. Activate lets the base class go first, plays a sound, sets the text and
 * starts Fly, which does the rest in timed steps.
 */
#include "ui/bubbles/TokenBubbleView.h"

#include "contexts/DI.h"
#include "diagnostics/TransformTracker.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Routine.h"
#include "engine/ui/Text.h"
#include "resources/ISoundManager.h"
#include "ui/particles/ParticleMagnet.h"

namespace game {

const engine::ComponentClass TokenBubbleView::type =
    engine::Describe<TokenBubbleView>("TokenBubbleView",
                                      {{"amount", &TokenBubbleView::_tokenAmountTxt},
                                       {"magnet", &TokenBubbleView::_magnet},
                                       {"glow", &TokenBubbleView::_glow},
                                       {"target", &TokenBubbleView::_tracker}},
                                      {}, &BubbleViewBase::type);

void TokenBubbleView::Activate(const PopupEntity& request) {
    BubbleViewBase::Activate(request);
    Play("btb_progress_appear");
    _tokenAmountTxt->text("+" + std::to_string(Amount()));
    StartRoutine(Fly());
}

engine::Routine TokenBubbleView::Fly() {
    co_await engine::Seconds(.5);
    // Done after the wait and right before the particle leaves, so that the position is fresh.
    _tracker->RecalculatePosition();
    _magnet->EmitParticles(1, [this] { _glow->Play(); }, {});
    // The second sound follows 1.5 seconds after Fly began, by time and not by the glow's
    // callback. Whoever changes how long the particle flies has to look at this number too.
    co_await engine::Seconds(1);
    Play("token_collected");
}

void TokenBubbleView::Play(const char* sound) { C().dI().soundManager()->PlayOnce(sound, SoundGroup::SoundEffect); }

}  // namespace game
