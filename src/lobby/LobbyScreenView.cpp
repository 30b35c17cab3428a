#include "app/ViewBase.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Image.h"

namespace game {
namespace {

/// The lobby as a whole. Its pictures are ready before anybody sees it.
class LobbyScreenView final : public ViewBase {
public:
    static const engine::ComponentClass type;

private:
    void ViewAwake() override { engine::Image::PrepareAll(object()); }
};

const engine::ComponentClass LobbyScreenView::type =
    engine::Describe<LobbyScreenView>("LobbyScreenView", {}, {}, &ViewBase::type);

}  // namespace
}  // namespace game
