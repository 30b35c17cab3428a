#include "contexts/BreakTheBoard.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "engine/rx/Observable.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Routine.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "resources/IResourceLoader.h"
#include "resources/ISoundManager.h"
#include "ui/bubbles/BubbleViewBase.h"
#include "ui/particles/ParticleMagnet.h"
#include "util/TransformTracker.h"

namespace game {
namespace {

/// Tokens that fly to the progress of a board that is to be broken. They look as the server wants.
class BabbleBtbTokenProgressView final : public BubbleViewBase {
public:
    static const engine::ComponentClass type;

    BubbleAlias Alias() const override { return BubbleAlias::BtbTokenProgress; }

    void Activate(const PopupEntity& request) override {
        BubbleViewBase::Activate(request);
        Play("btb_progress_appear");
        const BreakTheBoardEntity* next = nullptr;
        for (const BreakTheBoardEntity& step :
             C().breakTheBoard().GetGroup(BreakTheBoardMatcher::ScoreProgress()).entities())
            if (!next || step.scoreProgress().TotalValue < next->scoreProgress().TotalValue) next = &step;
        if (next) _tokenAmountTxt->text("+" + std::to_string(next->scoreProgress().CurrentValue));
        StartRoutine(Fly());
    }

private:
    void ViewEnable() override {
        SubscribeEntityWithComponents(
            BreakTheBoardMatcher::TriggerIcon(),
            [this](BreakTheBoardEntity& entity) { ShowToken(entity.triggerIcon().MaterialTextureUrl); },
            ObserveFlags::DisposeOnDisable);
    }

    void ShowToken(const std::string& url) {
        const auto show = [this](const engine::SpritePtr& token) {
            _token->sprite(token);
            _tokens->sprite(token);
        };
        _loading.End();
        if (url.empty())
            show(_defaultToken);
        else
            _loading = C().dI().spriteLoader()->LoadFromUrl(url, {}).SwallowError()(show);
    }

    engine::Routine Fly() {
        co_await engine::Seconds(.5);
        _tracker->RecalculatePosition();
        _magnet->EmitParticles(1, [this] { _glow->Play(); }, {});
        co_await engine::Seconds(1);
        Play("token_collected");
    }

    void Play(const char* sound) { C().dI().soundManager()->PlayOnce(sound, SoundGroup::SoundEffect); }

    engine::Ref<engine::Text> _tokenAmountTxt;
    engine::Ref<engine::Image> _token;
    engine::Ref<ParticleMagnet> _magnet;
    engine::Ref<engine::Particles> _tokens, _glow;
    engine::Ref<TransformTracker> _tracker;
    engine::SpritePtr _defaultToken;
    engine::Subscription _loading;
};

const engine::ComponentClass BabbleBtbTokenProgressView::type =
    engine::Describe<BabbleBtbTokenProgressView>("BabbleBtbTokenProgressView",
                                                 {{"amount", &BabbleBtbTokenProgressView::_tokenAmountTxt},
                                                  {"token", &BabbleBtbTokenProgressView::_token},
                                                  {"magnet", &BabbleBtbTokenProgressView::_magnet},
                                                  {"tokens", &BabbleBtbTokenProgressView::_tokens},
                                                  {"glow", &BabbleBtbTokenProgressView::_glow},
                                                  {"target", &BabbleBtbTokenProgressView::_tracker},
                                                  {"default-token", &BabbleBtbTokenProgressView::_defaultToken}},
                                                 {}, &BubbleViewBase::type);

}  // namespace
}  // namespace game
