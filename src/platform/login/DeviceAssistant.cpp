/*
 * Keeps one random id per data folder in a preferences file, makes it when the file has none, and
 * hands out the stored text from then on.
 */
#include "platform/login/DeviceAssistant.h"

#include <map>

#include "engine/platform/Preferences.h"
#include "util/Guid.h"
#include "util/Logger.h"

namespace game::DeviceAssistant {

std::string DeviceId(const std::string& dataPath) {
    static std::map<std::string, engine::Preferences> files;
    static constexpr const char* Key = "deviceId";
    const std::string path = dataPath + "/bg.dat";
    const auto onDamaged = [&] { Log().Warning("Can't parse device id from: {0}", path); };
    engine::Preferences& file = files.try_emplace(dataPath, path, onDamaged).first->second;
    if (file.GetString(Key).empty()) file.SetString(Key, ToText(Guid::New()));
    // Saved at each call, even when the id isn't new.
    file.Save();
    return file.GetString(Key);
}

}  // namespace game::DeviceAssistant
