/*
 * Runs frames, each in a fixed order: events, network, hooks and animators, game systems, layout,
 * late hooks, drawing. Run repeats Step at the frame rate until Stop; a caller may also call Step
 * directly. Screen::current() carries the size from the window, or from the settings without one,
 * to layout and drawing.
 */
#include "engine/FrameLoop.h"

#include <chrono>
#include <thread>

#include "engine/Log.h"
#include "engine/platform/Device.h"
#include "engine/platform/MachineTime.h"
#include "engine/render/Renderer.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Screen.h"
#include "engine/ui/TextField.h"

namespace engine {

FrameLoop::FrameLoop(const Settings& settings)
    : drawsFrames(settings.drawsFrames), _stage(settings.step > 0 ? Clock(settings.step) : Clock()) {
    EventSystem::current().Reset();
    ReturnMemoryEarly();
    if (settings.hasWindow) {
        _window = std::make_unique<Window>(settings.title, settings.width, settings.height);
        _renderer = std::make_unique<Renderer>();
        // Comes after the renderer is made, as it sets the renderer's density.
        ReadWindowSize();
    } else {
        const auto width = static_cast<float>(settings.width), height = static_cast<float>(settings.height);
        Screen::current() = {settings.width, settings.height, {0, 0, width, height}};
    }
}

// Defined here because unique_ptr needs the complete Renderer to destroy it, and the header only
// declares that class.
FrameLoop::~FrameLoop() = default;

void FrameLoop::ReadWindowSize() {
    // Otherwise the Screen keeps its last size.
    if (_window->width() > 0 && _window->height() > 0) {  // a minimised one may have no size
        Screen::current() = {_window->width(), _window->height(), _window->safeArea()};
        _renderer->density = Screen::current().scale();
    }
}

void FrameLoop::Handle(const std::vector<WindowEvent>& events) {
    for (const WindowEvent& event : events) {
        switch (event.kind) {
            case WindowEvent::Kind::Resized: ReadWindowSize(); break;
            case WindowEvent::Kind::Focused: _stage.Focus(event.isOn); break;
            case WindowEvent::Kind::Minimised: _stage.Pause(event.isOn); break;
            case WindowEvent::Kind::GraphicsBack:
                // The new renderer doesn't know the density yet, hence the size is read again.
                _renderer = std::make_unique<Renderer>();
                ReadWindowSize();
                break;
            case WindowEvent::Kind::Closed: Stop(); break;
            default: break;
        }
    }
    // Gets the whole batch after the loop, so the Screen already has its new size.
    EventSystem::current().Update(events);
}

// An exception ends only this part, and the frame goes on. An unset function is skipped, since
// calling it would throw.
static void Guarded(const std::function<void()>& part, const char* name) {
    if (!part) return;
    try {
        part();
    } catch (...) {
        LogException(name);
    }
}

void FrameLoop::Step(std::vector<WindowEvent> events) {
    const double start = ThreadSeconds();
    if (_window) std::ranges::move(_window->TakeEvents(), std::back_inserter(events));
    Handle(events);
    Guarded(runNetwork, "The network");
    _stage.BeginFrame();
    _stage.RunHooks();
    _stage.RunAnimators();
    Guarded(runSystems, "The systems");
    // The late hooks find the layout arranged after the systems' changes; Record arranges once
    // more for what those hooks change.
    LayoutRule::ArrangeAll();
    _stage.RunLateHooks();
    _stage.EndFrame();
    if (_window) _window->TakesText(TextField::typing());
    const bool isDrawn = _window && drawsFrames;
    if (isDrawn) Record();
    // Taken before End and Show, so recording the frame counts but handing it over doesn't.
    _ownTime = ThreadSeconds() - start;
    if (!isDrawn) return;
    _renderer->End();
    _window->Show();
}

void FrameLoop::Record() {
    LayoutRule::ArrangeAll();
    const Screen& screen = Screen::current();
    _renderer->Begin(screen.width, screen.height, background);
    Painter painter(*_renderer, screen.world(), screen.width, screen.height);
    Canvas::DrawAll(painter, {});
}

void FrameLoop::Run() {
    using Clock = std::chrono::steady_clock;
    _isRunning = true;
    Clock::time_point next = Clock::now();
    while (_isRunning) {
        Step();
        // A frame that took 50 ms at 60 a second is already past next + 16.666 ms, so next becomes
        // now: the loop goes on without a wait and doesn't hurry later frames to catch up.
        next = std::max(next + std::chrono::microseconds(1'000'000 / framesPerSecond), Clock::now());
        waitUntil ? waitUntil(next) : std::this_thread::sleep_until(next);
    }
    _stage.Quit();
}

Picture FrameLoop::Screenshot() {
    if (!_window) return {};
    // Draws anew and doesn't call Show, so it also works while drawsFrames is off.
    Record();
    _renderer->End();
    return _renderer->Read(Screen::current().width, Screen::current().height);
}

}  // namespace engine
