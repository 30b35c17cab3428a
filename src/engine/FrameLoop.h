#pragma once

#include <chrono>
#include <functional>
#include <memory>
#include <string>

#include "engine/Clock.h"
#include "engine/Math.h"
#include "engine/platform/Window.h"
#include "engine/render/Picture.h"
#include "engine/scene/Stage.h"

namespace engine {

class Renderer;

/// Runs the game frame by frame, in a window or without one.
class FrameLoop {
public:
    struct Settings {
        std::string title;
        int width = 1280, height = 720;
        /// Without it nothing is drawn; all else goes on as ever.
        bool hasWindow = true;
        /// Seconds for each frame, whatever the machine's clock says; 0 follows the clock.
        double step = 0;
        /// Otherwise only a Screenshot is drawn, which saves most of the time.
        bool drawsFrames = true;
    };

    explicit FrameLoop(const Settings& settings);
    ~FrameLoop();

    /// Answers from the network, before anything else of a frame.
    std::function<void()> runNetwork;
    /// Uses what is left of a frame; sleeps unless it is set.
    std::function<void(std::chrono::steady_clock::time_point nextFrame)> waitUntil;
    /// The game's systems: execute, then clean-up.
    std::function<void()> runSystems;
    Color background{.06f, .04f, .03f, 1};

    /// 60 frames a second until the window is closed or somebody calls Stop.
    void Run();
    void Stop() { _isRunning = false; }
    /// One frame, with what a test or a script does to the window. Doesn't wait.
    void Step(std::vector<WindowEvent> events = {});

    Stage& stage() { return _stage; }
    Window* window() { return _window.get(); }
    int framesPerSecond = 60;
    bool drawsFrames;
    /// Processor time of the last frame in seconds, without what the renderer took to draw it.
    double ownTime() const { return _ownTime; }

    /// What the window shows; empty without one.
    Picture Screenshot();

private:
    void Handle(const std::vector<WindowEvent>& events);
    void ReadWindowSize();
    void Record();

    std::unique_ptr<Window> _window;
    std::unique_ptr<Renderer> _renderer;
    Stage _stage;
    bool _isRunning = false;
    double _ownTime = 0;
};

}  // namespace engine
