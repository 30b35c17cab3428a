#include "platform/mobile/MobileFeature.h"

#include "app/BuildSettings.h"
#include "backend/records/LoadingTips.h"
#include "backend/requests/GetLoadingTipsRequest.h"
#include "contexts/Mobile.h"
#include "gameinfo/Ask.h"
#include "platform/mobile/BackButtonSystem.h"

namespace game {
namespace {

class LoadingTipsSystem final : public ecs::System, public ecs::InitializePhase {
public:
    explicit LoadingTipsSystem(Contexts& contexts) : _contexts(contexts) {}

    void Initialize() override {
        Ask(_contexts, GetLoadingTipsRequest(), [&mobile = _contexts.mobile()](const LoadingTips& answer) {
            mobile.ReplaceLoadingTipMessages(answer.Tips);
        });
    }

private:
    Contexts& _contexts;
};

class ApplicationQuitSystem final : public ecs::ReactiveSystem<MobileEntity> {
public:
    ApplicationQuitSystem(Contexts& contexts, std::function<void()> quit)
        : ReactiveSystem(contexts.mobile(), {MobileMatcher::ApplicationQuit()}), _quit(std::move(quit)) {}

private:
    bool Filter(MobileEntity&) override { return BuildSettings::CurrentPlatform() == BuildPlatform::Android; }
    void Execute(const Entities&) override { _quit(); }

    std::function<void()> _quit;
};

class CleanupMobileContextEntitySystem final : public ecs::NextFrameCleanupSystem {
public:
    explicit CleanupMobileContextEntitySystem(Contexts& contexts)
        : NextFrameCleanupSystem(contexts.mobile(), MobileMatcher::ReadyToDestroy()) {}
};

}  // namespace

MobileFeature::MobileFeature(Contexts& contexts, std::function<void()> quit) {
    Add<LoadingTipsSystem>(contexts);
    Add<BackButtonSystem>(contexts);
    Add<ApplicationQuitSystem>(contexts, std::move(quit));
    Add<CleanupMobileContextEntitySystem>(contexts);
}

}  // namespace game
