#pragma once

#include <string>

#include "backend/reports/BIAttributes.h"

namespace game {

class BIContext;
class BIEntity;

/// Tells the server, once, of something that players see or do: ReportEvent(contexts.bI(), "lobby", "show"). An event
/// may name matches, boards and players by their numbers, but no session, device, address or name.
BIEntity& ReportEvent(BIContext& events, const std::string& name, const std::string& type = "",
                      const std::string& subtype = "");
BIEntity& ReportEvent(BIContext& events, const std::string& name, const std::string& type, const std::string& subtype,
                      BIAttributes attributes);

}  // namespace game
