/*
 * Builds an event as one new entity of the BI context; the longer overload calls the shorter one
 * and then adds the attributes.
 */
#include "backend/reports/ReportEvent.h"

#include "contexts/BI.h"

namespace game {

BIEntity& ReportEvent(BIContext& events, const std::string& name, const std::string& type, const std::string& subtype) {
    BIEntity& event = events.CreateEntity();
    event.AddBIEvent(name);
    event.AddBIEventType(type);
    event.AddBIEventSubType(subtype);
    return event;
}

BIEntity& ReportEvent(BIContext& events, const std::string& name, const std::string& type, const std::string& subtype,
                      BIAttributes attributes) {
    BIEntity& event = ReportEvent(events, name, type, subtype);
    // Moved rather than copied into an object that the component shares.
    event.AddBIEventAttributes(std::make_shared<BIAttributes>(std::move(attributes)));
    return event;
}

}  // namespace game
