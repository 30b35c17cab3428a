#pragma once

#include "engine/rx/Subscription.h"
#include "util/Singleton.h"

namespace game {

/// Writes what is on the screen (key H) and in the game's state (key J) to files; L, O and G send the log. The page
/// around the game gets the same when it asks. It shows everything there is, so only testers may have it.
class PlatformDebugBridge final : public Singleton<PlatformDebugBridge>, public engine::FrameHook {
public:
    static const engine::ComponentClass type;

    PlatformDebugBridge();

    std::string DoHierarchyShow();
    std::string DoContextDump();

private:
    void OnFrame() override;

    engine::Subscription _messages;
    bool _lPressed = false, _oPressed = false, _gPressed = false;
};

}  // namespace game
