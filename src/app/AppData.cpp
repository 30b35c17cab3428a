/*
 * Reads the embedded app settings and turns an environment's name into its server address. Neither
 * step fails on missing input: defaults or a fallback are used, and the log tells of it.
 */
#include "app/AppData.h"

#include "backend/records/Json.h"
#include "engine/platform/Files.h"
#include "util/Logger.h"

namespace game {

static const Logger logger("AppData");

// The first entry doubles as the fallback for unknown names, so the order matters.
static constexpr std::pair<std::string_view, std::string_view> environments[] = {
    {"QA", "https://qa.pipvale.example"},     {"QA2", "https://qa2.pipvale.example"},
    {"QA3", "https://qa3.pipvale.example"},   {"DEV", "https://dev.pipvale.example"},
    {"DEV2", "https://dev2.pipvale.example"}, {"PROD", "https://api.pipvale.example"}};

AppDataModel ReadAppData(const std::string& folder) {
    // A missing file and an empty one are treated alike.
    const std::string text = engine::ReadFile(folder + "/ApplicationEmbedVariables.json").value_or("");
    if (!text.empty()) return ReadJson<AppDataModel>(text);
    logger.Warning("ApplicationEmbedVariables not found. Take default values!");
    return {};
}

std::string GetUrlForEnvironment(const std::string& environment) {
    // Text with a scheme separator is taken as an address and skips the table. Names must match
    // exactly: "DEV2" is found, "dev2" is not.
    if (environment.find("://") != environment.npos) return environment;
    const auto known = std::ranges::find(environments, environment, [](const auto& known) { return known.first; });
    if (known != std::end(environments)) return std::string(known->second);
    logger.Error("There is no environment '{0}'", environment);
    return std::string(environments[0].second);
}

}  // namespace game
