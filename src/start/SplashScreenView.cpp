#include <cmath>

#include "analytics/AnonymousAnalyticsService.h"
#include "app/ViewBase.h"
#include "contexts/Contexts.h"
#include "contexts/Plugins.h"
#include "engine/render/Sprite.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Routine.h"
#include "engine/scene/Stage.h"
#include "engine/ui/Text.h"
#include "gameflow/SceneName.h"
#include "util/Format.h"

namespace game {
namespace {

/// The first thing to be seen. Loads the main scene and says how far it has come.
class SplashScreenView final : public ViewBase {
public:
    static const engine::ComponentClass type;

private:
    void ViewEnable() override {
        C().plugins().anonymousAnalyticsService()->InitAnonymousSession();
        ShowPercentage(0);
        StartRoutine(LoadMainScene());
    }

    engine::Routine LoadMainScene() {
        static constexpr float Loaded = .9f;
        co_await engine::Seconds(.5);
        engine::Stage& stage = engine::Stage::current();
        const auto loading = stage.LoadScene(SceneName::Main, engine::SceneLoadMode::Single);
        loading->allowActivation = false;
        // What is seen of it first.
        for (const char* picture : {"backgrounds/preloader", "backgrounds/lobby"})
            if (const auto sprite = engine::Sprite::Find(picture)) sprite->Prepare();
        // The number climbs for about a second, however fast the scene is there.
        for (float time = 0; time < loading->progress || loading->progress < Loaded; co_await engine::NextFrame()) {
            if (time >= loading->progress) continue;
            ShowPercentage(loading->progress * time);
            time += stage.clock().deltaTime();
        }
        ShowPercentage(1);
        co_await engine::NextFrame();
        loading->allowActivation = true;
    }

    void ShowPercentage(float share) { _loadingPercentage->text(Format("{0} %", std::lround(share * 100))); }

    engine::Ref<engine::Text> _loadingPercentage;
};

const engine::ComponentClass SplashScreenView::type = engine::Describe<SplashScreenView>(
    "SplashScreenView", {{"percentage", &SplashScreenView::_loadingPercentage}}, {}, &ViewBase::type);

}  // namespace
}  // namespace game
