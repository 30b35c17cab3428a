#pragma once

#include <memory>
#include <stdexcept>
#include <string>

namespace engine {

/// A line of a view or animator file.
struct FilePlace {
    std::shared_ptr<const std::string> file;
    int line = 0;
};

/// A mistake in a view or animator file: its text names the file and the line.
struct ViewError : std::runtime_error {
    ViewError(const FilePlace& place, const std::string& message)
        : std::runtime_error((place.file ? *place.file + ":" + std::to_string(place.line) + ": " : "") + message) {}
    using std::runtime_error::runtime_error;
};

}  // namespace engine
