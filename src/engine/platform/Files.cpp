/*
 * Reads and writes whole files through POSIX descriptors, and finds the folders for an
 * application's data and cache. OpenFile owns a descriptor and closes it on every way out, also
 * when reading or writing throws. WriteFile fills a temporary file and then renames it over the
 * target.
 */
#include "engine/platform/Files.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>
#include <cstdlib>
#include <filesystem>
#include <system_error>

namespace engine {
namespace {

// Takes the reason from errno, so it must run right after the call that failed.
[[noreturn]] void Fail(const std::string& path) { throw std::system_error(errno, std::generic_category(), path); }

class OpenFile {
public:
    OpenFile(int descriptor, std::string path) : _descriptor(descriptor), _path(std::move(path)) {
        // A throw here skips the destructor, so a negative descriptor is never closed.
        if (descriptor < 0) Fail(_path);
    }
    OpenFile(const OpenFile&) = delete;
    ~OpenFile() { close(_descriptor); }

    void Write(std::string_view text) {
        while (!text.empty()) {
            const ssize_t count = write(_descriptor, text.data(), text.size());
            if (count < 0 && errno != EINTR) Fail(_path);
            // write may take only a part, and a signal may stop it with EINTR; the loop goes on
            // with what is left.
            if (count > 0) text.remove_prefix(count);
        }
    }

    std::string Read() {
        std::string text;
        if (struct stat file{}; fstat(_descriptor, &file) == 0) text.reserve(static_cast<std::size_t>(file.st_size));
        char bytes[65536];
        for (;;) {
            const ssize_t count = read(_descriptor, bytes, sizeof bytes);
            if (count == 0) return text;
            if (count < 0 && errno != EINTR) Fail(_path);
            if (count > 0) text.append(bytes, count);
        }
    }

private:
    int _descriptor;
    std::string _path;
};

void MakeFolderOf(const std::string& path) {
    const auto folder = std::filesystem::path(path).parent_path();
    if (!folder.empty()) std::filesystem::create_directories(folder);
}

std::string Folder(const char* variable, const char* underHome, const std::string& application) {
    const char* folder = std::getenv(variable);
    const char* home = std::getenv("HOME");
    // A relative path in the variable is passed over. With XDG_CACHE_HOME unset and
    // HOME=/home/player, the cache of "game" is /home/player/.cache/game.
    const std::filesystem::path parent = folder && *folder == '/' ? std::filesystem::path(folder)
                                         : home                   ? std::filesystem::path(home) / underHome
                                                                  : std::filesystem::temp_directory_path();
    return parent / application;
}

}  // namespace

std::optional<std::string> ReadFile(const std::string& path) {
    const int descriptor = open(path.c_str(), O_RDONLY | O_CLOEXEC);
    if (descriptor < 0 && (errno == ENOENT || errno == ENOTDIR)) return std::nullopt;
    return OpenFile(descriptor, path).Read();
}

void WriteFile(const std::string& path, std::string_view content) {
    MakeFolderOf(path);
    // Lies in the target's folder because rename can't cross file systems; mkostemp fills in the
    // X's and lets only the owner read the file.
    std::string temporary = path + ".XXXXXX";
    const int descriptor = mkostemp(temporary.data(), O_CLOEXEC);
    OpenFile file(descriptor, path);
    try {
        file.Write(content);
        // The content must reach the disk before the rename, or a crash could leave an incomplete
        // file under the final name.
        if (fsync(descriptor) != 0 || std::rename(temporary.c_str(), path.c_str()) != 0) Fail(path);
    } catch (...) {
        unlink(temporary.c_str());
        throw;
    }
}

void AppendToFile(const std::string& path, std::string_view text) {
    MakeFolderOf(path);
    OpenFile(open(path.c_str(), O_WRONLY | O_APPEND | O_CREAT | O_CLOEXEC, 0600), path).Write(text);
}

std::string DataFolder(const std::string& application) { return Folder("XDG_DATA_HOME", ".local/share", application); }

std::string CacheFolder(const std::string& application) { return Folder("XDG_CACHE_HOME", ".cache", application); }

}  // namespace engine
