#pragma once

#include <string>

#include "app/AppDataModel.h"

namespace game {

/// From ApplicationEmbedVariables.json in the folder, which the build writes.
AppDataModel ReadAppData(const std::string& folder);

/// The server that an environment stands for: "PROD", or itself an address.
std::string GetUrlForEnvironment(const std::string& environment);

}  // namespace game
