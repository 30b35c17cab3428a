#pragma once

#include <memory>
#include <string>

namespace engine {

/// Reads a sound piece by piece.
class SoundDecoder {
public:
    /// Takes OGG and MP3 files, whose bytes must stay. Throws std::runtime_error when they are damaged or something
    /// else.
    static std::unique_ptr<SoundDecoder> Open(const std::string& file);
    virtual ~SoundDecoder() = default;

    /// Fills in pairs of left and right; returns how many, 0 at the end.
    virtual int Read(float* samples, int count) = 0;
    virtual void Rewind() = 0;

    int rate = 0;
    double length = 0;
};

}  // namespace engine
