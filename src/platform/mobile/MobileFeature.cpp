#include "platform/mobile/MobileFeature.h"

#include "backend/records/LoadingTips.h"
#include "backend/requests/GetLoadingTipsRequest.h"
#include "contexts/Mobile.h"
#include "gameinfo/Ask.h"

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

class CleanupMobileContextEntitySystem final : public ecs::NextFrameCleanupSystem {
public:
    explicit CleanupMobileContextEntitySystem(Contexts& contexts)
        : NextFrameCleanupSystem(contexts.mobile(), MobileMatcher::ReadyToDestroy()) {}
};

}  // namespace

MobileFeature::MobileFeature(Contexts& contexts) {
    Add<LoadingTipsSystem>(contexts);
    Add<CleanupMobileContextEntitySystem>(contexts);
}

}  // namespace game
