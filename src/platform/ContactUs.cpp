#include "platform/ContactUs.h"

#include "contexts/Contexts.h"
#include "contexts/GameFlow.h"
#include "contexts/Input.h"
#include "popups/Bubbles.h"

namespace game {

/// The address comes a little after the configuration, or later on a bad line.
void ContactUs(Contexts& contexts) {
    if (contexts.gameFlow().hasSettingsContactUs())
        contexts.input().CreateEntity().AddApplicationOpenUrl(contexts.gameFlow().settingsContactUs().URL);
    else
        ShowFailureBubble(contexts.popup());
}

}  // namespace game
