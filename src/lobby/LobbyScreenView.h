#pragma once

#include "app/ViewBase.h"

namespace game {

/// The lobby as a whole. Its pictures are ready before anybody sees it.
class LobbyScreenView final : public ViewBase {
public:
    static const engine::ComponentClass type;

private:
    void ViewAwake() override;
};

}  // namespace game
