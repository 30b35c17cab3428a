/*
 * Tells the client which hints to show and remembers those it has shown. The configuration lists
 * the hints of both places in a fixed order, and a report that one was shown adds its name to the
 * player's preferences, which turns it off in the next configuration.
 */
#include <algorithm>

#include "backend/records/ConfigSignature.h"
#include "backend/records/GameTutorial.h"
#include "backend/records/WorldTutorial.h"
#include "backend/requests/MarkTutorialShownRequest.h"
#include "practice/Preferences.h"
#include "server/Answer.h"
#include "server/PracticeServer.h"
#include "server/answers/Configuration.h"
#include "server/answers/Switches.h"

namespace game::practice {

// The order here is the order the client gets, and the names are also those a report may use.
constexpr const char* inTheMatch[] = {"RollDiceButton", "DoubleButton", "AcceptDoubleButton", "RematchButton",
                                      "AgainstTheClock"};
/// One a visit: where coins are for who has none, and after the wheel where its other prizes lie.
constexpr const char* inTheLobby[] = {"BuyButton",     "XpBar",       "SpinWheelWidget", "StoreButton",
                                      "CollectButton", "VaultButton", "InviteButton"};

static const ConfigPart tutorials([](Call& call, ConfigSignature& config) {
    const auto& seen = call.player->Get<Preferences>().Tutorials;
    const auto add = [&](auto& list, const char* name) {
        // Hints that are seen or switched off stay in the list, marked as not needed, so the
        // positions of the others don't shift.
        const bool isNeeded = IsOn(call.server, "tutorials") && !std::ranges::count(seen, name);
        list.push_back({name, isNeeded, static_cast<int>(list.size())});
    };
    for (const char* name : inTheMatch) add(config.GameTutorials, name);
    for (const char* name : inTheLobby) add(config.WorldTutorials, name);
});

static const Answer<MarkTutorialShownRequest> seen([](Call& call, const MarkTutorialShownRequest& request) {
    auto& seen = call.player->Get<Preferences>().Tutorials;
    const auto isRequested = [&](const char* name) { return name == request.Name; };
    // Unknown names are refused before anything is stored, so a client can't fill the preferences
    // with them.
    if (!std::ranges::any_of(inTheMatch, isRequested) && !std::ranges::any_of(inTheLobby, isRequested))
        throw Refusal(404);
    // A repeated report leaves a single entry.
    if (!std::ranges::count(seen, request.Name)) seen.push_back(request.Name);
});

}  // namespace game::practice
