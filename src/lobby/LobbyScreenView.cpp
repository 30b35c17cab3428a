#include "app/ViewBase.h"
#include "engine/render/Sprite.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Image.h"

namespace game {
namespace {

/// The lobby as a whole. Its pictures are ready before anybody sees it, and so is a board, since all cards show one.
class LobbyScreenView final : public ViewBase {
public:
    static const engine::ComponentClass type;

private:
    void ViewAwake() override {
        engine::Image::PrepareAll(object());
        for (const char* part : {"boards/frame", "boards/mossford-felt"})
            if (const auto picture = engine::Sprite::Find(part)) picture->Prepare();
    }
};

const engine::ComponentClass LobbyScreenView::type =
    engine::Describe<LobbyScreenView>("LobbyScreenView", {}, {}, &ViewBase::type);

}  // namespace
}  // namespace game
