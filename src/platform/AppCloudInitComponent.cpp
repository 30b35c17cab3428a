#include "platform/AppCloudInitComponent.h"

#include "contexts/Contexts.h"
#include "contexts/Plugins.h"
#include "engine/scene/Fields.h"

namespace game {

const engine::ComponentClass AppCloudInitComponent::type =
    engine::Describe<AppCloudInitComponent>("AppCloudInitComponent");

void AppCloudInitComponent::OnStarted() { Contexts::sharedInstance().plugins().isAppCloudMessagingInited(true); }

}  // namespace game
