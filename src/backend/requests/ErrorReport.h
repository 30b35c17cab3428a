#pragma once

#include "app/UserDevice.h"
#include "backend/requests/FlexErrorHandler.h"

namespace game {

class Contexts;
struct LogReport;

/// What went wrong, with the player's log.
FlexErrorHandler MakeErrorReport(const LogReport& report, Contexts& contexts, UserDevice device);

}  // namespace game
