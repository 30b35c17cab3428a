#pragma once

#include <string>

namespace game::practice {

/// The value of one name behind the "?" of an address; empty if it isn't there.
std::string QueryValue(const std::string& url, const std::string& name);

}  // namespace game::practice
