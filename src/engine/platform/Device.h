#pragma once

#include <string>

namespace engine {

/// The machine that the game runs on, as far as it tells.
struct Device {
    std::string operatingSystem, model, processor;
    /// In megabytes.
    int memory = 0;

    static const Device& current();
};

/// From now on the memory of large things is free for others as soon as they are gone.
void ReturnMemoryEarly();

enum class BatteryStatus { Unknown, Charging, Discharging, NotCharging, Full };

struct Battery {
    /// From 0 to 1; -1 when there is none or it doesn't tell.
    float level = -1;
    BatteryStatus status = BatteryStatus::Unknown;

    static Battery Read();
};

/// Whether it is connected through a mobile network. False where nobody tells.
bool IsOnMobileNetwork();

/// In the browser, or the program that the address is for. Refuses files of this machine.
void OpenUrl(const std::string& url);

std::string ClipboardText();
void ClipboardText(const std::string& text);

}  // namespace engine
