#pragma once

namespace game {

class Contexts;

/// The player has made a choice, and waits for what comes of it.
bool IsLoginUnderWay(Contexts& contexts);
/// The one that the server wants to ask with.
void OpenConsentPopup(Contexts& contexts);

}  // namespace game
