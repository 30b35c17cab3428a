/*
 * Plans what goes wrong and hands it out request by request. PracticeServer::Meet asks Take for
 * each thing a client sends, and the first trouble in the list that fits is used up by one. The
 * commands below fill the list, or act on the server directly where nothing is counted.
 */
#include "server/Troubles.h"

#include <algorithm>

#include "server/Command.h"
#include "server/PracticeServer.h"

namespace game::practice {

Troubles::Trouble Troubles::Take(const std::string& path) {
    const auto found = std::ranges::find_if(_troubles, [&](const Trouble& trouble) {
        // "*" fits only paths with a leading slash, so calls of a hub must be named. "/wallet"
        // fits "/api/wallet" as well.
        return (trouble.path == "*" && path.starts_with('/')) || trouble.path == path || "/api" + trouble.path == path;
    });
    if (found == _troubles.end()) return {};
    // A copy, as the entry may be erased before it is returned. With a count of 2 the first
    // request leaves 1, and the second removes it.
    const Trouble trouble = *found;
    if (--found->count == 0) _troubles.erase(found);
    return trouble;
}

// A missing word means once: "fail /wallet" is for a single request.
static int CountIn(const Command::Words& words, std::size_t place) {
    return words.size() > place ? std::stoi(words[place]) : 1;
}

static const Command fail("fail /wallet 2", "so many requests fail",
                          [](PracticeServer& server, const Command::Words& words) {
                              server.troubles.Add({.path = words.at(0), .count = CountIn(words, 1), .status = 500});
                          });

// Any status but 0 keeps the request from being handled, so 200 here sends the broken text while
// nothing changes for the player.
static const Command garble(
    "garble /wallet 2", "as many answers are nonsense", [](PracticeServer& server, const Command::Words& words) {
        server.troubles.Add(
            {.path = words.at(0), .count = CountIn(words, 1), .status = 200, .body = "<html>{\"status"});
    });

static const Command odd("odd /getConfig levels {}", "the next answer has something else in that place",
                         [](PracticeServer& server, const Command::Words& words) {
                             const Command::Words value(words.begin() + 2, words.end());
                             // The status stays 0: the request is handled as usual, and only then
                             // is the value replaced in its answer. The remaining words are
                             // joined, so the JSON may contain spaces.
                             server.troubles.Add(
                                 {.path = words.at(0), .key = words.at(1), .value = Command::Join(value)});
                         });

static const Command delay("delay /wallet 2.5 3", "holds back answers for some seconds: 3 of them",
                           [](PracticeServer& server, const Command::Words& words) {
                               // The seconds come before the count here. Handling isn't delayed,
                               // only the answer is.
                               server.troubles.Add(
                                   {.path = words.at(0), .count = CountIn(words, 2), .delay = std::stod(words.at(1))});
                           });

// Stays until it is set again, as no request uses it up.
static const Command lag("lag 1", "every message takes so many seconds longer",
                         [](PracticeServer& server, const Command::Words& words) {
                             server.troubles.lag = std::stod(words.at(0));
                         });

static const Command repeat("repeat 5", "tells everybody their latest calls once more, so many of them",
                            [](PracticeServer& server, const Command::Words& words) {
                                server.hubs.Repeat(std::stoul(words.at(0)));
                            });

static const Command cut("cut 30", "can't be reached for so many seconds",
                         [](PracticeServer& server, const Command::Words& words) {
                             server.CutOff(std::stod(words.at(0)));
                         });

}  // namespace game::practice
