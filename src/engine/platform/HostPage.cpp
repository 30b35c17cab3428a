/*
 * Answers where no web page surrounds the game: calls report failure, and nothing is told.
 */
#include "engine/platform/HostPage.h"

namespace engine {

bool CallPage(const std::string&, const std::string&) { return false; }

const Subject<PageMessage>& PageMessages() {
    static const Subject<PageMessage> messages;
    return messages;
}

void TellPageMessages() {}

}  // namespace engine
