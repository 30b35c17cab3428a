#include "backend/records/BootstrapConfig.h"
#include "backend/records/GdprData.h"
#include "backend/requests/BootstrapRequest.h"
#include "server/Answer.h"
#include "server/PracticeServer.h"

namespace game::practice {

static const Answer<BootstrapRequest> bootstrap([](Call& call, const BootstrapRequest&) {
    BootstrapConfig config;
    config.AssetsUrl = call.server.http.url() + "/bundles";
    // Whoever comes back to this server is let in without a question.
    config.SilentLoginEnabled = !call.server.players.All().empty();
    config.Gdpr = std::make_shared<GdprData>();
    config.Gdpr->Show = true;
    config.Gdpr->Title = "Welcome to Pipvale";
    config.Gdpr->Description = "Your games, coins and settings are kept on the server you play on, and nowhere else.";
    config.Gdpr->Policy = "Privacy policy";
    config.Gdpr->Button = "Accept";
    config.Gdpr->Checkbox = "I have read it";
    config.Gdpr->V = "1";
    config.Gdpr->TosV = "1";
    config.Gdpr->Type = FbPermissionsPopupType::Gdpr;
    return config;
});

}  // namespace game::practice
