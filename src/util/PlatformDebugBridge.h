#pragma once

#include "util/Singleton.h"

namespace game {

/// Writes what is on the screen (key H) and in the game's state (key J) to files; L, O and G send the log. It shows
/// everything there is, so only builds for testers may have it.
class PlatformDebugBridge final : public Singleton<PlatformDebugBridge>, public engine::FrameHook {
public:
    static const engine::ComponentClass type;

    std::string DoHierarchyShow();
    std::string DoContextDump();

private:
    void OnFrame() override;

    bool _lPressed = false, _oPressed = false, _gPressed = false;
};

}  // namespace game
