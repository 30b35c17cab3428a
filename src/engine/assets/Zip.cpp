/*
 * Reads files out of a zip in memory with libzip. The archive works directly on the caller's bytes
 * without a copy, and Read unpacks one file at a time. The Archive counts what all reads together
 * have unpacked, so even the const Read changes shared state.
 */
#include "engine/assets/Zip.h"

#include <zip.h>

#include <algorithm>
#include <memory>
#include <stdexcept>

namespace engine {

/// What there may be in all, unpacked: a small file can claim to hold more than there is memory.
constexpr std::size_t LargestContent = 1 << 30;

struct Zip::Archive {
    zip_t* files;
    std::size_t packedSize, size = 0;
};

Zip::Zip(const std::string& file) {
    zip_error_t error{};
    zip_source_t* source = zip_source_buffer_create(file.data(), file.size(), 0, &error);
    zip_t* files = source ? zip_open_from_source(source, ZIP_RDONLY, &error) : nullptr;
    // The archive takes over the source only when opening succeeds; after a failure it still has
    // to be freed here.
    if (!files) {
        zip_source_free(source);
        throw std::runtime_error("it is no zip file");
    }
    _archive = new Archive{files, file.size()};
}

Zip::~Zip() {
    zip_discard(_archive->files);
    delete _archive;
}

std::string Zip::Read(const std::string& name) const {
    const std::unique_ptr<zip_file_t, decltype(&zip_fclose)> file(zip_fopen(_archive->files, name.c_str(), 0),
                                                                  zip_fclose);
    if (!file) throw std::runtime_error(name + " is missing");
    std::string content;
    // The size in the zip is only a hint for reserving, capped at the size of the whole zip. The
    // string still grows beyond that if needed.
    if (zip_stat_t about; zip_stat(_archive->files, name.c_str(), 0, &about) == 0 && about.valid & ZIP_STAT_SIZE)
        content.reserve(std::min<std::size_t>(about.size, _archive->packedSize));
    char bytes[65536];
    // The checksum is compared by the read past the end.
    for (;;) {
        const zip_int64_t count = zip_fread(file.get(), bytes, sizeof bytes);
        if (count < 0) throw std::runtime_error(name + " is damaged");
        if (count == 0) return content;
        // The sum runs over the life of the Zip, so a file read twice counts twice.
        _archive->size += static_cast<std::size_t>(count);
        if (_archive->size > LargestContent) throw std::runtime_error("it holds too much");
        content.append(bytes, static_cast<std::size_t>(count));
    }
}

}  // namespace engine
