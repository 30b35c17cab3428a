#pragma once

#include "app/ViewBase.h"
#include "engine/scene/Routine.h"

namespace engine {
class Text;
}

namespace game {

/// The first thing to be seen. Loads the main scene and says how far it has come.
class SplashScreenView final : public ViewBase {
public:
    static const engine::ComponentClass type;

private:
    void ViewEnable() override;

    engine::Routine LoadMainScene();
    void ShowPercentage(float share);

    engine::Ref<engine::Text> _loadingPercentage;
};

}  // namespace game
