#pragma once

#include <typeinfo>

namespace game {

/// A class as a value: &typeid(SettingsPopupView).
using TypeId = const std::type_info*;

}  // namespace game
