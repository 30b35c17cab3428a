/*
 * Creates a uniquely named folder under the system's temporary path and deletes it with its
 * contents on destruction.
 */
#pragma once

#include <filesystem>
#include <string>

/// An empty folder that goes away with the test.
class TemporaryFolder {
public:
    TemporaryFolder() {
        // mkdtemp writes over the six X in place, so it needs a string that can be changed.
        std::string name = (std::filesystem::temp_directory_path() / "test.XXXXXX").string();
        _path = mkdtemp(name.data());
    }
    // Two copies would share one folder, and the first to go would delete it under the other.
    TemporaryFolder(const TemporaryFolder&) = delete;
    ~TemporaryFolder() { std::filesystem::remove_all(_path); }

    std::string operator/(const std::string& name) const { return _path + "/" + name; }
    const std::string& path() const { return _path; }

private:
    std::string _path;
};
