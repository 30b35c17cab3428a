/*
 * Keeps a second copy of important files and falls back on it when the first is missing or its
 * reader throws.
 */
#include <filesystem>

#include "engine/Log.h"
#include "engine/platform/Files.h"

namespace engine {

static std::string CopyOf(const std::string& path) { return path + ".copy"; }

void ReadKept(const std::string& path, const std::function<void(const std::string&)>& read) {
    for (const std::string& file : {path, CopyOf(path)}) {
        try {
            if (const auto text = ReadFile(file)) return read(*text);
        } catch (const std::exception& error) {
            LogError(file + " is damaged and set aside: " + error.what());
            std::error_code ignored;
            std::filesystem::rename(file, file + ".damaged", ignored);
        }
    }
}

void WriteKept(const std::string& path, std::string_view content) {
    // One after the other: if the first write throws, the copy isn't touched and still holds the
    // old content.
    WriteFile(path, content);
    WriteFile(CopyOf(path), content);
}

}  // namespace engine
