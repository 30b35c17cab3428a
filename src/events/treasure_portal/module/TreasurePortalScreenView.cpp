#include "app/ViewBase.h"
#include "contexts/Contexts.h"
#include "engine/scene/Fields.h"
#include "gameflow/ExtraModules.h"

namespace game {
namespace {

class TreasurePortalScreenView final : public ViewBase {
public:
    static const engine::ComponentClass type;

private:
    void Exit() { LeaveModule(C().gameFlow(), ExtraModule::TreasurePortal); }
};

}  // namespace

const engine::ComponentClass TreasurePortalScreenView::type = engine::Describe<TreasurePortalScreenView>(
    "TreasurePortalScreenView", {}, {{"Exit", &TreasurePortalScreenView::Exit}}, &ViewBase::type);

}  // namespace game
