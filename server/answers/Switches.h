#pragma once

#include <string>

namespace game::practice {

class PracticeServer;

/// Whether the client shows a feature.
bool IsOn(const PracticeServer& server, const std::string& feature);

}  // namespace game::practice
