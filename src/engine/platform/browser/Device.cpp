/*
 * Answers questions about the machine by passing them on to functions of the page. The facts about
 * the device are gathered once, at the first call, while battery and network are asked anew each
 * time. Copied text is also held on this side, so reading it needs no answer from the browser.
 */
#include "engine/platform/Device.h"

#include <cstdlib>

#include "engine/Log.h"

extern "C" {
char* BrowserName();
int BrowserMemory();
double BatteryLevel();
int BatteryState();
void WatchBattery();
bool IsConnectionMobile();
void OpenAddress(const char* address);
void CopyText(const char* text);
}

namespace engine {

const Device& Device::current() {
    static const Device device = [] {
        char* name = BrowserName();
        Device found{
            .operatingSystem = "Browser", .model = name, .processor = "WebAssembly", .memory = BrowserMemory()};
        // The name comes as memory that the caller must free, which has to wait until `found` is
        // filled from it.
        std::free(name);
        return found;
    }();
    return device;
}

void ReturnMemoryEarly() {}

Battery Battery::Read() {
    // The initialiser runs once, so watching starts before the first level is read and later calls
    // don't start it again.
    static const bool isWatched = (WatchBattery(), true);
    static_cast<void>(isWatched);
    constexpr BatteryStatus states[] = {BatteryStatus::Unknown, BatteryStatus::Charging, BatteryStatus::Discharging,
                                        BatteryStatus::Full};
    // The page's number picks the status by its place, so it must lie between 0 and 3.
    return {static_cast<float>(BatteryLevel()), states[BatteryState()]};
}

bool IsOnMobileNetwork() { return IsConnectionMobile(); }

void OpenUrl(const std::string& url) {
    if (url.starts_with("http:") || url.starts_with("https:") || url.starts_with("mailto:"))
        OpenAddress(url.c_str());
    else
        LogWarning("This address can't be opened: " + url);
}

/// Browsers tell what lies there only when the player pastes it.
static std::string& Copied() {
    static std::string text;
    return text;
}

std::string ClipboardText() { return Copied(); }

void ClipboardText(const std::string& text) {
    if (Copied() == text) return;
    Copied() = text;
    CopyText(text.c_str());
}

}  // namespace engine
