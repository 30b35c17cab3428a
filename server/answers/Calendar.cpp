/*
 * Moves the house's calendar and lets features react to time that has gone by. Features register a
 * TimePart while the program starts, and LookAfterTime runs those that are switched on. The
 * commands change secondsAhead, on which Now and the weeks rest, and then bring the players up to
 * date.
 */
#include "server/answers/Calendar.h"

#include <algorithm>
#include <stdexcept>
#include <vector>

#include "backend/records/EventsUpdate.h"
#include "server/Command.h"
#include "server/PracticeServer.h"
#include "server/answers/MegaBonus.h"
#include "server/answers/Switches.h"

namespace game::practice {

namespace {

struct Part {
    std::string feature;
    std::function<void(PracticeServer&, Player&)> lookAfter;
};

}  // namespace

// A static inside the function is built on first use, so TimePart objects in other source files
// can register whatever the order in which files are initialized.
static std::vector<Part>& Parts() {
    static std::vector<Part> parts;
    return parts;
}

TimePart::TimePart(std::string feature, std::function<void(PracticeServer&, Player&)> lookAfter) {
    Parts().push_back({std::move(feature), std::move(lookAfter)});
}

void LookAfterTime(PracticeServer& server, Player& player) {
    for (const Part& part : Parts())
        if (IsOn(server, part.feature)) part.lookAfter(server, player);
}

/// Clients count down by themselves, so they have to hear that it is later.
static void MoveCalendar(PracticeServer& server, std::int64_t seconds) {
    // Must come first: the parts called below read Now and have to see the new time. The seconds
    // may be negative.
    secondsAhead += seconds;
    for (Player* player : server.players.All()) {
        LookAfterTime(server, *player);
        ShowMegaBonus(server, *player);
        player->Get<EventsUpdate>().UpdL = true;
    }
}

static std::int64_t SecondsOf(char unit) {
    switch (unit) {
        case 'd': return secondsOfDay;
        case 'h': return 3600;
        case 'm': return 60;
        case 's': return 1;
        default: throw std::runtime_error("Time goes by in d, h, m or s.");
    }
}

static const Command later("later 1d", "so much time goes by at the inn: d, h, m or s",
                           [](PracticeServer& server, const Command::Words& words) {
                               const std::string& span = words.at(0);
                               // "2h" gives 2 times 3600: stoll stops at the letter, and the last
                               // character is the unit.
                               MoveCalendar(server, std::stoll(span) * SecondsOf(span.back()));
                           });

static const Command today("today friday 23:50", "the day and time at the inn, in this week",
                           [](PracticeServer& server, const Command::Words& words) {
                               constexpr const char* days[] = {"monday", "tuesday",  "wednesday", "thursday",
                                                               "friday", "saturday", "sunday"};
                               const auto day = std::ranges::find(days, words.at(0));
                               if (day == std::end(days)) throw std::runtime_error("There is no day " + words[0] + '.');
                               const std::string& time = words.at(1);
                               const std::int64_t minutes =
                                   60 * std::stoi(time) + std::stoi(time.substr(time.find(':') + 1));
                               // Friday 23:50 is 4 days and 1430 minutes, or 431400 seconds, after
                               // the week began.
                               const std::int64_t sinceMonday = (day - days) * secondsOfDay + minutes * 60;
                               // On Wednesday at noon 216000 seconds of the week are gone, so that
                               // example moves the calendar by 215400. For a time already past the
                               // difference is negative and the calendar goes back.
                               MoveCalendar(server, sinceMonday - (secondsOfWeek - SecondsLeftThisWeek()));
                           });

}  // namespace game::practice
