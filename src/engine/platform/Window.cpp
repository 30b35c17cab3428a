/*
 * Opens an SDL window with an OpenGL ES 3.0 context and turns SDL's events into WindowEvents.
 * TakeEvents measures the window and gives the sizes to a short-lived EventReader, which empties
 * SDL's queue and returns what it collected. What must outlast one reading, the followed finger
 * and whether the window is minimised, lies in Handles. Pointer positions leave here in pixels,
 * counted from the bottom left corner.
 */
#include "engine/platform/Window.h"

#include <GLES3/gl3.h>
#include <SDL.h>

#include <algorithm>
#include <map>
#include <stdexcept>

namespace engine {

struct Window::Handles {
    SDL_Window* window = nullptr;
    SDL_GLContext context = nullptr;
    /// The one finger that counts.
    SDL_FingerID finger = 0;
    bool isTouched = false, isMinimised = false;
};

static void Check(bool isGood) {
    if (!isGood) throw std::runtime_error(std::string("The window can't be opened: ") + SDL_GetError());
}

Window::Window(const std::string& title, int width, int height) : _handles(std::make_unique<Handles>()) {
    // Otherwise SDL would also report touches as mouse events, and each tap would come in twice.
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
    // Keeps SDL from asking the X11 compositor to step aside for this window.
    SDL_SetHint(SDL_HINT_VIDEO_X11_NET_WM_BYPASS_COMPOSITOR, "0");
    Check(SDL_InitSubSystem(SDL_INIT_VIDEO) == 0);
    // The attributes must be set before the window is created, since SDL picks the window's pixel
    // format by them.
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);
    _handles->window = SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height,
                                        SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
    Check(_handles->window);
    _handles->context = SDL_GL_CreateContext(_handles->window);
    Check(_handles->context);
    // From here on Show waits for the screen's refresh, if the driver agrees.
    SDL_GL_SetSwapInterval(1);
    // SDL may begin with text input switched on; from here on TakesText decides.
    SDL_StopTextInput();
}

Window::~Window() {
    // The context was made for the window, so it goes first.
    SDL_GL_DeleteContext(_handles->context);
    SDL_DestroyWindow(_handles->window);
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

int Window::width() const {
    int width = 0;
    // Counts pixels, which on dense screens are more than the points that SDL_GetWindowSize gives.
    SDL_GL_GetDrawableSize(_handles->window, &width, nullptr);
    return width;
}

int Window::height() const {
    int height = 0;
    SDL_GL_GetDrawableSize(_handles->window, nullptr, &height);
    return height;
}

Rectangle Window::safeArea() const { return {0, 0, static_cast<float>(width()), static_cast<float>(height())}; }

float Window::dpi() const {
    float dpi = 96;
    // A failed lookup of the display gives -1, which becomes the first display, 0.
    SDL_GetDisplayDPI(std::max(0, SDL_GetWindowDisplayIndex(_handles->window)), &dpi, nullptr, nullptr);
    return dpi;
}

std::string Window::graphicsName() const {
    const auto* name = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
    return name ? name : "";
}

bool Window::isFullScreen() const { return SDL_GetWindowFlags(_handles->window) & SDL_WINDOW_FULLSCREEN; }

void Window::isFullScreen(bool value) {
    // Keeps the desktop's own resolution, so the screen doesn't change its mode.
    SDL_SetWindowFullscreen(_handles->window, value ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0);
}

void Window::TakesText(const std::optional<Typing>& typing) {
    // A real keyboard is heard at any time: some words are meant for the game itself.
    const bool isHeard = typing || !SDL_HasScreenKeyboardSupport();
    // SDL is called only when the state differs, so repeating the same wish has no effect.
    if (isHeard != (SDL_IsTextInputActive() == SDL_TRUE)) isHeard ? SDL_StartTextInput() : SDL_StopTextInput();
}

void Window::Show() { SDL_GL_SwapWindow(_handles->window); }

static Key KeyOf(const SDL_Keysym& pressed) {
    static const std::map<SDL_Keycode, Key> keys{{SDLK_ESCAPE, Key::Escape},
                                                 {SDLK_AC_BACK, Key::Escape},
                                                 {SDLK_TAB, Key::Tab},
                                                 {SDLK_RETURN, Key::Enter},
                                                 {SDLK_KP_ENTER, Key::Enter},
                                                 {SDLK_SPACE, Key::Space},
                                                 {SDLK_BACKSPACE, Key::Backspace},
                                                 {SDLK_DELETE, Key::Delete},
                                                 {SDLK_LEFT, Key::Left},
                                                 {SDLK_RIGHT, Key::Right},
                                                 {SDLK_UP, Key::Up},
                                                 {SDLK_DOWN, Key::Down},
                                                 {SDLK_HOME, Key::Home},
                                                 {SDLK_END, Key::End},
                                                 {SDLK_g, Key::G},
                                                 {SDLK_h, Key::H},
                                                 {SDLK_j, Key::J},
                                                 {SDLK_l, Key::L},
                                                 {SDLK_o, Key::O}};
    static const std::map<SDL_Keycode, Key> withControl{
        {SDLK_a, Key::SelectAll}, {SDLK_c, Key::Copy}, {SDLK_x, Key::Cut}, {SDLK_v, Key::Paste}};
    // With Control or the system's command key held, only the four editing letters count:
    // Control+G gives None, not G.
    const auto& table = pressed.mod & (KMOD_CTRL | KMOD_GUI) ? withControl : keys;
    const auto found = table.find(pressed.sym);
    return found == table.end() ? Key::None : found->second;
}

namespace {

using Kind = WindowEvent::Kind;

/// Turns the library's events into ours.
class EventReader {
public:
    // The density is pixels per point: a window 800 points and 1600 pixels wide has 2. The lower
    // bound of 1 prevents a division by zero.
    EventReader(Window::Handles& handles, Vector2 pixels, Vector2 points)
        : _handles(handles), _pixels(pixels), _density(pixels.x / std::max(1.f, points.x)) {}

    std::vector<WindowEvent> Read() {
        for (SDL_Event event; SDL_PollEvent(&event);) Read(event);
        return std::move(_events);
    }

private:
    void Add(WindowEvent event) { _events.push_back(std::move(event)); }

    void Read(const SDL_Event& event) {
        switch (event.type) {
            case SDL_MOUSEMOTION:
                return Add({.kind = Kind::PointerMoved, .position = At(event.motion.x, event.motion.y)});
            case SDL_MOUSEBUTTONDOWN: return Press(Kind::PointerDown, event.button);
            case SDL_MOUSEBUTTONUP: return Press(Kind::PointerUp, event.button);
            case SDL_MOUSEWHEEL:
                return Add({.kind = Kind::Wheel, .delta = {event.wheel.preciseX, event.wheel.preciseY}});
            case SDL_FINGERMOTION: return Touch(Kind::PointerMoved, event.tfinger);
            case SDL_FINGERDOWN: return Touch(Kind::PointerDown, event.tfinger);
            case SDL_FINGERUP: return Touch(Kind::PointerUp, event.tfinger);
            case SDL_KEYDOWN: return Type(Kind::KeyDown, event.key.keysym);
            case SDL_KEYUP: return Type(Kind::KeyUp, event.key.keysym);
            case SDL_TEXTINPUT: return Add({.kind = Kind::Typed, .text = event.text.text});
            case SDL_WINDOWEVENT: return Change(event.window.event);
            case SDL_QUIT: return Add({.kind = Kind::Closed});
        }
    }

    /// The library counts from the top left corner, and not always in pixels.
    Vector2 At(int x, int y) const { return {x * _density, _pixels.y - y * _density}; }

    void Press(Kind kind, const SDL_MouseButtonEvent& event) {
        // 0 is the left button and 1 the right; 2 stands for the middle one and any further ones.
        const int button = event.button == SDL_BUTTON_LEFT ? 0 : event.button == SDL_BUTTON_RIGHT ? 1 : 2;
        // With a density of 2 and a height of 1200 pixels, the point (100, 50) becomes (200,
        // 1100).
        Add({.kind = kind, .position = At(event.x, event.y), .button = button});
    }

    void Touch(Kind kind, const SDL_TouchFingerEvent& event) {
        // The first finger down is followed until it is lifted; others are ignored meanwhile, so a
        // second one can't make the pointer jump.
        if (kind == Kind::PointerDown && !_handles.isTouched) {
            _handles.finger = event.fingerId;
            _handles.isTouched = true;
        }
        // A finger that was already down when the followed one was lifted stays ignored until it
        // touches anew.
        if (!_handles.isTouched || event.fingerId != _handles.finger) return;
        if (kind == Kind::PointerUp) _handles.isTouched = false;
        // SDL gives fingers as fractions of the window from its top left: in 800 by 600 pixels,
        // (0.25, 0.25) becomes (200, 450).
        Add({.kind = kind, .position = Vector2(event.x, 1 - event.y) * _pixels, .isFinger = true});
    }

    void Type(Kind kind, const SDL_Keysym& pressed) {
        Add({.kind = kind, .key = KeyOf(pressed), .isShift = (pressed.mod & KMOD_SHIFT) != 0});
    }

    void Change(int event) {
        if (event == SDL_WINDOWEVENT_SIZE_CHANGED) Add({.kind = Kind::Resized});
        if (event == SDL_WINDOWEVENT_FOCUS_GAINED) Add({.kind = Kind::Focused, .isOn = true});
        if (event == SDL_WINDOWEVENT_FOCUS_LOST) Add({.kind = Kind::Focused, .isOn = false});
        // "Restored" also follows a window that had filled the screen.
        const bool isMinimised = event == SDL_WINDOWEVENT_MINIMIZED;
        // Only a real change passes: minimising twice, or a restore without minimising before,
        // tells nothing. Other events of a minimised window end here too, as they would otherwise
        // look like a restore.
        if (isMinimised == _handles.isMinimised || (!isMinimised && event != SDL_WINDOWEVENT_RESTORED)) return;
        _handles.isMinimised = isMinimised;
        Add({.kind = Kind::Minimised, .isOn = isMinimised});
    }

    Window::Handles& _handles;
    Vector2 _pixels;
    float _density;
    std::vector<WindowEvent> _events;
};

}  // namespace

std::vector<WindowEvent> Window::TakeEvents() {
    int pointsWide = 1, pointsHigh = 1;
    SDL_GetWindowSize(_handles->window, &pointsWide, &pointsHigh);
    // Both sizes are taken before the queue is read, so all events of one call are converted with
    // the same sizes, even those that came before a resize.
    return EventReader(*_handles, Vector2(width(), height()), Vector2(pointsWide, pointsHigh)).Read();
}

}  // namespace engine
