/*
 * Reads and writes kept texts by path through the page; when nothing is found, the reader isn't
 * called.
 */
#include <cstdlib>

#include "engine/Log.h"
#include "engine/platform/Files.h"

extern "C" {
char* ReadKeptText(const char* path);
void WriteKeptText(const char* path, const char* text);
}

namespace engine {

void ReadKept(const std::string& path, const std::function<void(const std::string&)>& read) {
    char* found = ReadKeptText(path.c_str());
    if (!found) return;
    const std::string text(found);
    // Freed before `read` runs, so that an exception from it can't leak the memory.
    std::free(found);
    try {
        read(text);
    } catch (const std::exception& error) {
        LogError(path + " is damaged: " + error.what());
    }
}

void WriteKept(const std::string& path, std::string_view content) {
    // A view needn't end with a zero, which the page's function relies on; the copy does.
    WriteKeptText(path.c_str(), std::string(content).c_str());
}

}  // namespace engine
