#pragma once

namespace game {

/// Something to post on the player's wall.
class IShare {
public:
    virtual ~IShare() = default;
    virtual void Post() = 0;
};

}  // namespace game
