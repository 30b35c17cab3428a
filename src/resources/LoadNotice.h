#pragma once

#include <string>

namespace game {

/// A load that begins or ends. What is there already, or on its way, isn't loaded again.
struct LoadNotice {
    enum class Step { Start, Complete, Error };

    Step step;
    /// The address of a file, or the name of a bundle.
    std::string item;
};

}  // namespace game
