#pragma once

#include <string>

namespace game::DeviceAssistant {

/// Names this device for ever. It is made at the first call and kept in the folder, by a later call if the disk is
/// full. A guest's account opens to whoever knows it, so it goes into no log.
std::string DeviceId(const std::string& dataPath);

}  // namespace game::DeviceAssistant
