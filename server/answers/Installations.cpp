/*
 * Tells the client which campaign and network led a player here, as the command has set them, and
 * hands over the link that came with them.
 */
#include "platform/mobile/PracticeInstallationRequest.h"
#include "practice/Account.h"
#include "practice/Installation.h"
#include "server/Answer.h"
#include "server/Command.h"
#include "server/PracticeServer.h"

namespace game::practice {

static const Answer<PracticeInstallationRequest> installation([](Call& call, const PracticeInstallationRequest&) {
    auto& [campaign, network, link] = call.player->Get<Installation>();
    // The exchange empties the link, so it opens once: a second request still gets the campaign
    // and the network, but no link.
    return PracticeInstallation{"practice-" + std::to_string(call.player->id()), campaign, network,
                                std::exchange(link, {})};
});

static const Command installed(
    "installed spring banner vale:open?coupon=1",
    "that advertisement has led to the game, with a link to open at the next start",
    [](PracticeServer&, Player& player, const Command::Words& words) {
        player.Get<Installation>() = {words.at(0), words.at(1), words.size() > 2 ? words[2] : ""};
    });

}  // namespace game::practice
