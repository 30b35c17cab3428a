#pragma once

#include <string>

namespace engine {

/// The files in a zip file. What is damaged throws std::runtime_error.
class Zip {
public:
    /// The bytes must stay.
    explicit Zip(const std::string& file);
    Zip(const Zip&) = delete;
    ~Zip();

    std::string Read(const std::string& name) const;

private:
    struct Archive;
    Archive* _archive;
};

}  // namespace engine
