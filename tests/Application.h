/*
 * Answers the game's questions about its machine from fields that a test sets, and ignores
 * requests to open links, set the frame rate or quit.
 */
#pragma once

#include "app/EngineServices.h"

namespace game {

/// A machine as a test wants it.
struct TestApplication final : IApplicationService {
    NetworkReachability GetNetworkState() override { return network; }
    void OpenUrl(const std::string&) override {}
    // With a page, "track" and "1, 2" are kept as "track(1, 2)" and the call succeeds; without
    // one, nothing is kept and the caller gets false.
    bool ExternalCall(const std::string& functionName, const std::string& arguments) override {
        if (hasPage) calls.push_back(functionName + '(' + arguments + ')');
        return hasPage;
    }
    const std::string& dataPath() const override { return folder; }
    std::string graphicsName() const override { return "Graphics 2"; }
    void framesPerSecond(int) override {}
    void Quit() override {}

    NetworkReachability network = NetworkReachability::ReachableViaLocalAreaNetwork;
    std::string folder;
    bool hasPage = false;
    /// Of the page around the game.
    std::vector<std::string> calls;
};

}  // namespace game
