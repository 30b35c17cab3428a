#pragma once

#include "engine/scene/Component.h"

namespace game {

/// Prepares the cloud messages. Where there is no cloud, they are ready at once.
class AppCloudInitComponent final : public engine::Component {
public:
    static const engine::ComponentClass type;

private:
    void OnStarted() override;
};

}  // namespace game
