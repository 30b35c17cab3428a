#include "platform/login/DeviceAssistant.h"

#include "backend/records/Json.h"
#include "engine/platform/Files.h"
#include "platform/DeviceIdData.h"
#include "util/Guid.h"
#include "util/Logger.h"

namespace game::DeviceAssistant {

static const Logger logger("DeviceAssistant");

/// The second is for the day on which the first is damaged.
static constexpr const char* FileNames[] = {"/bg.dat", "/bg.copy.dat"};

static std::string Read(const std::string& path) {
    try {
        const std::optional<std::string> text = engine::ReadFile(path);
        return text ? ReadJson<DeviceIdData>(*text).DeviceId : "";
    } catch (const std::exception& failure) {
        logger.Warning("Can't parse device id from: {0}: {1}", path, failure.what());
        return "";
    }
}

static void Write(const std::string& path, const std::string& id) {
    try {
        engine::WriteFile(path, WriteJson(DeviceIdData{id}));
    } catch (const std::exception& failure) {
        logger.Error("Can't keep the device id: {0}", failure.what());
    }
}

std::string DeviceId(const std::string& dataPath) {
    std::string id = Read(dataPath + FileNames[0]);
    if (!id.empty()) return id;
    id = Read(dataPath + FileNames[1]);
    if (id.empty()) id = ToText(Guid::New());
    for (const char* name : FileNames) Write(dataPath + name, id);
    return id;
}

}  // namespace game::DeviceAssistant
