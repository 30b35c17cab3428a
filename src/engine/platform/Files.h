#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>

/// Files of the player, which nobody else may read. What fails throws a std::system_error that names the file.
namespace engine {

/// None if there is no such file.
std::optional<std::string> ReadFile(const std::string& path);
/// The file holds the old content or the new, never a part. Missing folders are made.
void WriteFile(const std::string& path, std::string_view content);
/// What must not be lost lies in the file and in a copy beside it. Gives the content of the first that is there and
/// that `read` doesn't throw at; damaged ones are set aside. With neither nothing is read.
void ReadKept(const std::string& path, const std::function<void(const std::string&)>& read);
void WriteKept(const std::string& path, std::string_view content);
void AppendToFile(const std::string& path, std::string_view text);

/// What the application must keep, and what it can do without.
std::string DataFolder(const std::string& application);
std::string CacheFolder(const std::string& application);

}  // namespace engine
