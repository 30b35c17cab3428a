#pragma once

#include <string>

#include "engine/rx/Observable.h"

/// The web page that the game may run in. Elsewhere there is none: nobody is called, and nobody says anything.
namespace engine {

/// Calls a function of the page, such as "page.feeds.postUserWon", with its arguments as JSON: "4, 2". False if the
/// page has none of that name, or if it failed.
bool CallPage(const std::string& function, const std::string& arguments);

struct PageMessage {
    /// What the page wants done.
    std::string name;
    std::string text;
};

const Subject<PageMessage>& PageMessages();
/// What the page has said since the last frame.
void TellPageMessages();

}  // namespace engine
