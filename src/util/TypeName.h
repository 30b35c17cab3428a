#pragma once

#include <string>
#include <typeinfo>

namespace game {

/// The full name of a class as the code has it: "game::SendLogsSystem".
std::string TypeName(const std::type_info& type);

}  // namespace game
