#include "platform/ContactUs.h"

#include "backend/requests/GetContactUsURL.h"
#include "contexts/GameFlow.h"
#include "contexts/Input.h"
#include "gameinfo/Ask.h"
#include "popups/Bubbles.h"

namespace game {

/// The address comes with the configuration. One that got lost on the way is asked for again.
void ContactUs(Contexts& contexts) {
    const auto write = [&](const std::string& url) { contexts.input().CreateEntity().AddApplicationOpenUrl(url); };
    if (contexts.gameFlow().hasSettingsContactUs()) return write(contexts.gameFlow().settingsContactUs().URL);
    AskAndWait(contexts, GetContactUsURL(), [&contexts, write](const std::shared_ptr<ContactUsUrl>& answer) {
        answer ? write(answer->URL) : ShowFailureBubble(contexts.popup());
    });
}

}  // namespace game
