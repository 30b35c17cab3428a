#include "engine/scene/Fields.h"
#include "engine/ui/Text.h"
#include "util/Format.h"
#include "util/LogUtils.h"

namespace game {

/// Its text says which version of the game this is.
class AppVersionSetter final : public engine::Component {
public:
    static const engine::ComponentClass type;

private:
    void OnStarted() override {
        object().GetComponent<engine::Text>()->text(Format("AppV: {0}", LogUtils::ApplicationVersion()));
    }
};

const engine::ComponentClass AppVersionSetter::type = engine::Describe<AppVersionSetter>("AppVersionSetter");

}  // namespace game
