#include "app/ViewBase.h"
#include "contexts/Contexts.h"
#include "engine/scene/Fields.h"
#include "gameflow/ExtraModules.h"

namespace game {
namespace {

class LuckyHeistScreenView final : public ViewBase {
public:
    static const engine::ComponentClass type;

private:
    void Exit() { LeaveModule(C().gameFlow(), ExtraModule::LuckyHeist); }
};

}  // namespace

const engine::ComponentClass LuckyHeistScreenView::type = engine::Describe<LuckyHeistScreenView>(
    "LuckyHeistScreenView", {}, {{"Exit", &LuckyHeistScreenView::Exit}}, &ViewBase::type);

}  // namespace game
