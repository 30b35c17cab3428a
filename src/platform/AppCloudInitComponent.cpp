#include "contexts/Contexts.h"
#include "contexts/Plugins.h"
#include "engine/scene/Component.h"
#include "engine/scene/Fields.h"

namespace game {
namespace {

/// Prepares the cloud messages. Where there is no cloud, they are ready at once.
class AppCloudInitComponent final : public engine::Component {
public:
    static const engine::ComponentClass type;

private:
    void OnStarted() override { Contexts::sharedInstance().plugins().isAppCloudMessagingInited(true); }
};

const engine::ComponentClass AppCloudInitComponent::type =
    engine::Describe<AppCloudInitComponent>("AppCloudInitComponent");

}  // namespace
}  // namespace game
