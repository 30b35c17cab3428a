#pragma once

#include <string>

#include "ecs/Systems.h"

namespace game {

class Contexts;

/// Prepares what the player is asked to agree to, and remembers the consent.
class GdprFeature : public ecs::Feature {
public:
    explicit GdprFeature(Contexts& contexts);
};

/// The server writes as for a web page: the same in the tags of our texts. A link gets its address or, after "event:",
/// its name.
std::string ConvertTagsToLinks(std::string text);

}  // namespace game
