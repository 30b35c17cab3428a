/*
 * Passes the address on to the application's OpenUrl when the button calls Open; without an
 * address, or while Interactable is off, a press does nothing.
 */
#include "ui/widgets/OpenLink.h"

#include "app/EngineServices.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "engine/scene/Fields.h"

namespace game {

const engine::ComponentClass OpenLink::type = engine::Describe<OpenLink>(
    "OpenLink", {{"url", &OpenLink::_url}, {"interactable", &OpenLink::Interactable}}, {{"Open", &OpenLink::Open}});

void OpenLink::Open() {
    if (Interactable && !_url.empty()) Contexts::sharedInstance().dI().application()->OpenUrl(_url);
}

}  // namespace game
