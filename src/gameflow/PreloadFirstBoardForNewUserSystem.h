#pragma once

#include "app/PlatformFeatures.h"
#include "contexts/GameInfo.h"
#include "ecs/Systems.h"
#include "engine/rx/Subscription.h"

namespace game {

class Contexts;

/// Fetches the first board while a new player still looks round, so that the first match starts at once.
class PreloadFirstBoardForNewUserSystem final : public ecs::ReactiveSystem<GameInfoEntity>, public IWebGlFeature {
public:
    explicit PreloadFirstBoardForNewUserSystem(Contexts& contexts);

private:
    bool Filter(GameInfoEntity& entity) override;
    void Execute(const Entities&) override;
    void Load(const std::string& bundleName);

    Contexts& _contexts;
    engine::Subscription _manifest, _loading;
};

}  // namespace game
