#pragma once

#include <string>

namespace game::DeviceAssistant {

/// Names this device for ever; made and kept in the folder at the first call. A guest's account opens to whoever knows
/// it, so it goes into no log.
std::string DeviceId(const std::string& dataPath);

}  // namespace game::DeviceAssistant
