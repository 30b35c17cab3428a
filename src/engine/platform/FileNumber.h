#pragma once

#include <cstdint>
#include <string_view>

namespace engine {

/// In so many bytes of a file, the lowest first. Throws std::out_of_range past its end.
inline std::uint64_t FileNumber(std::string_view file, std::size_t at, int size) {
    std::uint64_t number = 0;
    while (size-- > 0) number = number << 8 | static_cast<unsigned char>(file.at(at + size));
    return number;
}

}  // namespace engine
