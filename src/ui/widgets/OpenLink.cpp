#include "ui/widgets/OpenLink.h"

#include "app/EngineServices.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/GameInfo.h"
#include "engine/scene/Fields.h"

namespace game {

const engine::ComponentClass OpenLink::type = engine::Describe<OpenLink>(
    "OpenLink", {{"url", &OpenLink::_url}, {"interactable", &OpenLink::Interactable}}, {{"Open", &OpenLink::Open}});

void OpenLink::Open() {
    if (Interactable && !_url.empty()) Contexts::sharedInstance().dI().application()->OpenUrl(_url);
}

namespace {

/// Beside an OpenLink: it leads to where players rate the game.
class SetRateUsUrl final : public engine::Component {
    void OnEnabled() override {
        GameInfoContext& gameInfo = Contexts::sharedInstance().gameInfo();
        if (gameInfo.hasRateUsUrl()) object().GetComponent<OpenLink>()->SetUrl(gameInfo.rateUsUrl().Url);
    }
};

const engine::ComponentClass setRateUsUrl = engine::Describe<SetRateUsUrl>("SetRateUsUrl");

}  // namespace
}  // namespace game
