/*
 * Tells the client where the bundles lie, which logins to offer and what to show the player about
 * their data. Guest is offered in any case, and switches add the others. The texts are fixed and
 * go out the same to everyone.
 */
#include "backend/records/BootstrapConfig.h"
#include "backend/records/GdprData.h"
#include "backend/requests/BootstrapRequest.h"
#include "server/Answer.h"
#include "server/PracticeServer.h"
#include "server/answers/Switches.h"

namespace game::practice {

// The short text, sent as the description; Policy holds the longer list. Both are markup, so a
// plain < or & in them has to be escaped.
static constexpr char Notice[] =
    "<p align='center'>Take a seat. Before the first match, a word about your data.<br/><br/>"
    "Your name, coins and results are kept on the server that you play on, and nowhere else.<br/><br/>"
    "<a href='event:gdpr'>What is kept, and why</a></p>";

static constexpr char Policy[] =
    "<p align='left'>The server keeps<ul>"
    "<li>• a number that your device made up, to know you again</li>"
    "<li>• the name and the portrait that others see</li>"
    "<li>• your coins, items, results and settings</li>"
    "<li>• what you tap and what goes wrong, to mend the game</li></ul>\n"
    "It asks for no address and passes nothing on.</p>";

static const Answer<BootstrapRequest> bootstrap([](Call& call, const BootstrapRequest&) {
    BootstrapConfig config;
    config.AssetsUrl = call.server.http.url() + "/bundles";
    config.SilentLoginEnabled = IsOn(call.server, "silentlogin");
    config.LoginProviders = {LoginType::Guest};
    // Appended at the end, so Guest stays first whatever is switched on.
    if (IsOn(call.server, "practiceaccounts"))
        config.LoginProviders.insert(config.LoginProviders.end(), {LoginType::Facebook, LoginType::AppleSignIn});
    // Its page would come up before the first match: it is asked along with every guest.
    if (IsOn(call.server, "googlelogin")) config.LoginProviders.push_back(LoginType::GoogleGameServices);
    // Made before its fields are filled, as the lines below write through the pointer.
    config.Gdpr = std::make_shared<GdprData>();
    config.Gdpr->Show = true;
    config.Gdpr->Title = "Welcome to Pipvale";
    config.Gdpr->Description = Notice;
    config.Gdpr->Policy = Policy;
    config.Gdpr->Button = "Accept";
    config.Gdpr->Checkbox = "I have read it";
    config.Gdpr->V = "1";
    config.Gdpr->TosV = "1";
    config.Gdpr->Type = FbPermissionsPopupType::Gdpr;
    return config;
});

}  // namespace game::practice
