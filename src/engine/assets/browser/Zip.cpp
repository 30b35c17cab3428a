/*
 * Reads a zip without any library, as long as its files are stored uncompressed. The constructor
 * finds the end record, follows it to the directory and notes for each name a view of its bytes.
 * Those views point into the caller's string, which must therefore outlive the Zip; only Read
 * makes a copy.
 */
#include "engine/assets/Zip.h"

#include <map>
#include <stdexcept>
#include <string_view>

#include "engine/platform/FileNumber.h"

namespace engine {

struct Zip::Archive {
    std::map<std::string, std::string_view, std::less<>> files;
};

namespace {

/// A record of the file: its numbers have their lowest byte first.
class Record {
public:
    Record(std::string_view file, std::size_t at, std::size_t size, std::string_view signature) {
        // The place is compared first, because the subtraction would wrap around if it lay beyond
        // the end.
        if (at > file.size() || file.size() - at < size || !file.substr(at).starts_with(signature))
            throw std::runtime_error("it is no zip file");
        _bytes = file.substr(at, size);
    }
    std::size_t Number(std::size_t at, int size) const { return FileNumber(_bytes, at, size); }

private:
    std::string_view _bytes;
};

std::string_view Part(std::string_view file, std::size_t at, std::size_t size) {
    if (at > file.size() || file.size() - at < size) throw std::runtime_error("its end is missing");
    return file.substr(at, size);
}

}  // namespace

/// Bundles for browsers hold their files as they are: the network compresses them.
Zip::Zip(const std::string& file) : _archive(nullptr) {
    // The search runs from the back, since this record stands at the end of a zip and the file's
    // size alone doesn't tell where.
    const std::size_t end = file.rfind("PK\5\6");
    if (end == file.npos) throw std::runtime_error("it is no zip file");
    const Record last(file, end, 22, "PK\5\6");
    std::map<std::string, std::string_view, std::less<>> files;
    std::size_t at = last.Number(16, 4);
    for (std::size_t count = last.Number(10, 2); count > 0; --count) {
        const Record entry(file, at, 46, "PK\1\2");
        const std::string name(Part(file, at + 46, entry.Number(28, 2)));
        if (entry.Number(10, 2) != 0) throw std::runtime_error(name + " is compressed");
        const std::size_t start = entry.Number(42, 4);
        const Record header(file, start, 30, "PK\3\4");
        // The header before the data has its own lengths for name and extra field, and they may
        // differ from the directory's. With a name of 8 bytes and no extra field, the data begins
        // 38 bytes after the header's start. If a name occurs twice, the later entry wins.
        files[name] = Part(file, start + 30 + header.Number(26, 2) + header.Number(28, 2), entry.Number(24, 4));
        // An entry is followed by its name, extra field and comment: with a name of 8 bytes and
        // nothing else, the next one is 54 bytes on.
        at += 46 + entry.Number(28, 2) + entry.Number(30, 2) + entry.Number(32, 2);
    }
    _archive = new Archive{std::move(files)};
}

Zip::~Zip() { delete _archive; }

std::string Zip::Read(const std::string& name) const {
    const auto found = _archive->files.find(name);
    if (found == _archive->files.end()) throw std::runtime_error(name + " is missing");
    return std::string(found->second);
}

}  // namespace engine
