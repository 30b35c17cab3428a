/*
 * Answers questions about the machine: its system, model and processor from files of Linux, and
 * its memory, battery, clipboard and links through SDL. A file that can't be read gives an empty
 * text instead of an error.
 */
#include "engine/platform/Device.h"

#include <SDL.h>
#include <malloc.h>

#include <fstream>

#include "engine/Log.h"

namespace engine {

/// The value of the first line "key: value" or "key=value" of a file.
static std::string ValueIn(const char* path, const std::string& key) {
    std::ifstream file(path);
    for (std::string line; std::getline(file, line);) {
        if (!line.starts_with(key)) continue;
        // Skips the separators and the opening quote: for the key PRETTY_NAME, the line
        // PRETTY_NAME="Some Linux" gives Some Linux.
        const std::size_t start = line.find_first_not_of(" \t:=\"", key.size());
        return start == line.npos ? "" : line.substr(start, line.find_last_not_of("\" ") + 1 - start);
    }
    return "";
}

const Device& Device::current() {
    // Read once, on the first call; later calls share this object.
    static const Device device{ValueIn("/etc/os-release", "PRETTY_NAME"), ValueIn("/sys/class/dmi/id/product_name", ""),
                               ValueIn("/proc/cpuinfo", "model name"), SDL_GetSystemRAM()};
    return device;
}

void ReturnMemoryEarly() {
    // Blocks from 64 KiB get a mapping of their own, which goes back to the system when freed, and
    // the heap's free top is trimmed beyond 8 MiB. Setting these also stops glibc from adjusting
    // the thresholds by itself.
    mallopt(M_MMAP_THRESHOLD, 1 << 16);
    mallopt(M_TRIM_THRESHOLD, 8 << 20);
}

Battery Battery::Read() {
    int percent = -1;
    const SDL_PowerState state = SDL_GetPowerInfo(nullptr, &percent);
    const BatteryStatus status = state == SDL_POWERSTATE_ON_BATTERY ? BatteryStatus::Discharging
                                 : state == SDL_POWERSTATE_CHARGING ? BatteryStatus::Charging
                                 : state == SDL_POWERSTATE_CHARGED  ? BatteryStatus::Full
                                                                    : BatteryStatus::Unknown;
    return {percent < 0 ? -1.f : static_cast<float>(percent) / 100, status};
}

bool IsOnMobileNetwork() { return false; }

void OpenUrl(const std::string& url) {
    const std::string scheme = url.substr(0, url.find(':'));
    // An address without a colon counts as a path, and so does one with a slash before the colon,
    // such as "folder/a:b".
    const bool isPath = scheme.size() == url.size() || scheme.find('/') != scheme.npos;
    if (isPath || SDL_strcasecmp(scheme.c_str(), "file") == 0) {
        LogWarning("This address can't be opened: " + url);
    } else if (SDL_OpenURL(url.c_str()) != 0) {
        LogWarning("The address " + url + " couldn't be opened: " + SDL_GetError());
    }
}

std::string ClipboardText() {
    char* text = SDL_GetClipboardText();
    const std::string copy = text ? text : "";
    // SDL hands the text over to the caller, and it must go back through SDL's own allocator.
    SDL_free(text);
    return copy;
}

void ClipboardText(const std::string& text) { SDL_SetClipboardText(text.c_str()); }

}  // namespace engine
