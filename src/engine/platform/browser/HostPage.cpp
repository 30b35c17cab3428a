/*
 * Passes calls on to the page and queues what it says through TellGame() until TellPageMessages()
 * hands it to the subscribers, in the order it came.
 */
#include "engine/platform/HostPage.h"

#include <emscripten/emscripten.h>

#include <utility>
#include <vector>

extern "C" bool CallPageFunction(const char* function, const char* arguments);

namespace engine {

static std::vector<PageMessage> said;

bool CallPage(const std::string& function, const std::string& arguments) {
    return CallPageFunction(function.c_str(), arguments.c_str());
}

const Subject<PageMessage>& PageMessages() {
    static const Subject<PageMessage> messages;
    return messages;
}

void TellPageMessages() {
    // The queue is emptied before anybody is told, so a message that arrives meanwhile waits for
    // the next call and can't disturb this loop.
    for (PageMessage& message : std::exchange(said, {})) PageMessages().Next(std::move(message));
}

}  // namespace engine

extern "C" EMSCRIPTEN_KEEPALIVE void TellGame(const char* name, const char* text) {
    engine::said.push_back({name, text});
}
