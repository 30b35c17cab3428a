#pragma once

#include <optional>
#include <string>
#include <string_view>

/// Files of the player, which nobody else may read. What fails throws a std::system_error that names the file.
namespace engine {

/// None if there is no such file.
std::optional<std::string> ReadFile(const std::string& path);
/// The file holds the old content or the new, never a part. Missing folders are made.
void WriteFile(const std::string& path, std::string_view content);
void AppendToFile(const std::string& path, std::string_view text);

/// What the application must keep, and what it can do without.
std::string DataFolder(const std::string& application);
std::string CacheFolder(const std::string& application);

}  // namespace engine
