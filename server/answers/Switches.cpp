/*
 * Decides which features are on and tells the client so. The table holds the defaults, and
 * server.switches holds what commands have changed since; IsOn looks there first and falls back on
 * the table. The configuration part asks IsOn for each row, so changes reach the client with its
 * next configuration, while server code that calls IsOn sees them at once.
 */
#include "server/answers/Switches.h"

#include <algorithm>
#include <boost/json.hpp>

#include "analytics/GameEventType.h"
#include "backend/records/ConfigSignature.h"
#include "backend/records/Ftrs.h"
#include "server/Answer.h"
#include "server/Command.h"
#include "server/PracticeServer.h"
#include "server/answers/Configuration.h"
#include "util/Enum.h"

namespace game::practice {

namespace {

// The name is both the key for IsOn and the key in the JSON for the client, so renaming a row
// changes both. The text is only viewed, not owned, which suits the literals below.
struct Switch {
    std::string_view feature;
    bool isOn;
};

}  // namespace

/// A feature goes on as soon as the client has its screens.
constexpr Switch switches[] = {
    // The lobby and its boards
    {"newlobbylayout", true},
    {"newlobbylayoutspecialboards", true},
    {"newlayout", true},
    {"newcarousel", true},
    {"lobbybackground", true},
    {"custompreloader", true},
    {"floatingboardsfocus", true},
    {"maxavailableboardfocus", true},
    {"locationjackpot", true},
    {"idletime", true},
    {"keepfpswhenpause", false},
    {"fpsmesure", true},
    {"blackdesign", false},
    {"glimmerbrook", true},
    {"glimmerbrookstore", true},
    {"nativetextures", false},
    {"usemobilestorage", false},
    {"roomupdate", false},
    {"enablesixtyfps", true},
    // The match
    {"double", true},
    {"autoroll", true},
    {"rollundodonebtn", true},
    {"checkerautomove", true},
    {"endmatchhighlight", true},
    {"showopponentpass", true},
    {"doubleornothing", true},
    {"increasebet", true},
    {"matchingpopupclosebutton", true},
    {"playergamestats", true},
    {"opponentgamestats", true},
    {"playerstatslobby", true},
    {"segmentxpactions", true},
    // Friends and chat
    {"playwithfriends", true},
    {"pvfchangebetssecpermove", true},
    {"messagechat", true},
    {"emojichat", true},
    {"customemoji", true},
    {"inv_friends", true},
    // Store, items and bonuses
    {"unitycups", true},
    {"uniqueid", true},
    {"storerectbuttons", false},
    {"dynamicspecialsale", true},
    {"earncoins", true},
    {"spinwheel", true},
    {"spinwheelwidget", true},
    {"ironsourcead", true},
    {"isadslobby", true},
    {"vaultofcoins", true},
    {"outofcoinsavgfivepurchases", false},
    {"localizedcurrencies", true},
    // Progress
    {"questsfeature", true},
    {"questsButton", false},
    {"questsdaily", true},
    {"questsweekly", true},
    {"achievements", true},
    {"challengeunity", true},
    {"breaktheboard", true},
    {"checkers", true},
    {"backgammontutorial", false},
    // Mini-games
    {"minigamespopup", true},
    {"minigamespanel", false},
    {"blackjackminigame", true},
    {"holminigame", true},
    {"rouletteminigame", true},
    {"slotsminigame", true},
    {"luckyheist", true},
    {"treasureportal", true},
    // The account
    {"rateusreward", true},
    {"revokeaccess", true},
    {"deleteaccount", true},
    {"fbconnectionpopup", true},
    {"swipelogs", false},
    {"trackinggameevents", false},
    // Only the server knows of these
    {"newboards", true},
    {"cardroom", true},
    {"coinstore", true},
    {"tutorials", true},
    {"announcements", true},
    {"silentlogin", false},
    {"googlelogin", false},
    {"practiceaccounts", true},
    {"notifications", true},
    {"coupons", true},
    {"welcome", true},
    {"rating", true},
    {"sales", true},
    {"offers", true},
    {"storesale", false},
    {"largewheel", false},
    {"forceupdate", false},
    {"partners", false},
};

// Names are compared exactly, capitals included: "questsButton" is found, "questsbutton" throws.
// The reference points into the constant table and stays valid.
static const Switch& Find(const std::string& feature) {
    const auto found = std::ranges::find(switches, feature, &Switch::feature);
    if (found == std::end(switches))
        throw std::runtime_error("There is no feature '" + feature + "' in server/answers/Switches.cpp.");
    return *found;
}

// A changed value wins even if it equals the default. A name that is in neither place throws
// instead of counting as off, so a misspelt feature shows up at its first use.
bool IsOn(const PracticeServer& server, const std::string& feature) {
    const auto changed = server.switches.find(feature);
    return changed != server.switches.end() ? changed->second : Find(feature).isOn;
}

static const Command change("switch luckyheist on", "shows or hides a feature, from the next start of the game on",
                            [](PracticeServer& server, const Command::Words& words) {
                                // Called only for its exception: an unknown name is turned away
                                // before it can enter the map, where IsOn would later accept it.
                                Find(words.at(0));
                                // The right side is evaluated first, so if the second word is
                                // missing, at() throws before an entry is made. Any word but "on"
                                // switches the feature off.
                                server.switches[words[0]] = words.at(1) == "on";
                            });

// Goes through JSON so that the table can fill the fields of Ftrs by name, without a line of code
// for each feature.
static const ConfigPart features([](Call& call, ConfigSignature& config) {
    boost::json::object json;
    // The double braces make an object, so a row becomes "double": {"e": true}.
    for (const Switch& each : switches) json[each.feature] = {{"e", IsOn(call.server, std::string(each.feature))}};
    // Puts a new object in place, so the details below have to come after it or they would be
    // lost.
    config.Ftrs = std::make_shared<Ftrs>(ReadJson<Ftrs>(boost::json::value(json)));
    config.Ftrs->Idletime.Minutes = 30;
    config.Ftrs->InviteFriends.Title = "Signed in, you can bring your friends along.";
    // Lists every event type, each followed by a comma, the last one too.
    for (const GameEventType type : ValuesOf<GameEventType>())
        config.Ftrs->TrackingGameEvents.EventsFilter += ToWire(type) + ',';
    config.Ftrs->LobbyBackground.RegularUrl = call.server.http.url() + "/art/backgrounds/lobby.png";
    config.Ftrs->LobbyBackground.SpecialUrl = call.server.http.url() + "/art/backgrounds/lobby-special.png";
});

}  // namespace game::practice
