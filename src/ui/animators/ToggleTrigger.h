#pragma once

namespace game {

/// What brings animator="toggle" to its state, at once if forced.
constexpr const char* ToggleTrigger(bool isOn, bool isForced) {
    if (isForced) return isOn ? "ForceOn" : "ForceOff";
    return isOn ? "SwitchToOn" : "SwitchToOff";
}

}  // namespace game
