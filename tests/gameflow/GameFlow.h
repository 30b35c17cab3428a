#pragma once

#include "Application.h"
#include "app/Features.h"
#include "backend/Requests.h"
#include "backend/hubs/SignalrManager.h"
#include "backend/records/ConfigSignature.h"
#include "backend/records/Ftrs.h"
#include "contexts/Cleanup.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/Popup.h"
#include "engine/net/Network.h"
#include "gameflow/GameStates.h"
#include "popups/PopupRequests.h"

namespace game {

FeatureRules GameFlowFeature, TimersFeature, CleanupFeature;

/// Remembers which scenes were asked for.
class Scenes : public ISceneManager {
public:
    engine::Observable<SceneRef> LoadSceneAsync(const std::string& sceneName, engine::SceneLoadMode) override {
        loaded.push_back(sceneName);
        return {};
    }
    engine::Observable<SceneRef> UnloadSceneAsync(const SceneRef&) override { return {}; }

    std::vector<std::string> loaded;
};

struct FakeScreen : IScreenService {
    engine::Rectangle screenRect() const override { return {0, 0, 1920, 1080}; }
    bool fullScreen() const override { return isFull; }
    void fullScreen(bool value) override { isFull = value; }

    bool isFull = false;
};

/// The flow of the game without its screens. Popups stay as they are asked for.
class GameFlowTests : public RequestTests {
protected:
    // The contexts receive pointers to members of this fixture, which are built before this body
    // runs. Initialize is left to the derived class, so that it can add its own features first.
    GameFlowTests() {
        contexts.dI().ReplaceSignalRManagerHolder(&hubs);
        contexts.dI().ReplaceSceneManagerHolder(&scenes);
        contexts.dI().ReplaceScreenHolder(&screen);
        contexts.dI().ReplaceApplicationHolder(&application);
        systems.Add(GameFlowFeature, contexts);
        systems.Add(TimersFeature, contexts);
        systems.Add(CleanupFeature, contexts);
    }

    void Step(double seconds = .1) {
        // One frame stands for a tenth of a second: Step(.3) gives 3.5, cut to 3 frames. The half
        // rounds to the nearest frame, as cutting alone could lose one to inexact fractions. Less
        // than .05 runs nothing.
        for (int frames = static_cast<int>(seconds * 10 + .5); frames > 0; --frames) {
            Frame();
            systems.Execute();
            // Runs after each Execute, so what lasts for one frame is gone before the next.
            systems.Cleanup();
        }
    }

    void Enter(GameState state) {
        gameFlow.ReplaceGameState(state);
        Step();
    }

    void Configure(const ConfigSignature& config) {
        // Stores a copy, so a later change to the caller's config goes unnoticed. Records held
        // through shared pointers, such as Ftrs, are still shared with it.
        contexts.gameInfo().ReplaceConfig(std::make_shared<ConfigSignature>(config));
    }

    /// As when its view is gone.
    void TellClosed(PopupAlias alias) {
        // Sends the notice alone and runs a frame. The popup itself stays open unless ClosePopup
        // is called too.
        CleanupEntity& notice = contexts.cleanup().CreateEntity();
        notice.isCleanupMarker(true);
        notice.AddUiPopupPlayAnimation(alias, PopupLayer::DefaultPopup);
        Step();
    }

    // True for a popup that is merely waiting its turn as well, since no view ever brings it up.
    bool IsOpen(PopupAlias alias) { return IsShowingNowOrPending(contexts.popup(), alias); }

    GameFlowContext& gameFlow = contexts.gameFlow();
    /// Nothing goes out: the test doesn't run its frames.
    engine::Network network{stage.clock()};
    SignalrManager hubs{"https://vale"};
    Scenes scenes;
    FakeScreen screen;
    TestApplication application;
    ecs::Feature systems;
};

}  // namespace game
