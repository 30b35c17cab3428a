#include "lobby/LobbyScreenView.h"

#include "engine/scene/Fields.h"
#include "engine/ui/Image.h"

namespace game {

const engine::ComponentClass LobbyScreenView::type =
    engine::Describe<LobbyScreenView>("LobbyScreenView", {}, {}, &ViewBase::type);

void LobbyScreenView::ViewAwake() { engine::Image::PrepareAll(object()); }

}  // namespace game
