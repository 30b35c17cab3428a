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
    bool isTouched = false;
};

static void Check(bool isGood) {
    if (!isGood) throw std::runtime_error(std::string("The window can't be opened: ") + SDL_GetError());
}

Window::Window(const std::string& title, int width, int height) : _handles(new Handles) {
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
    SDL_SetHint(SDL_HINT_VIDEO_X11_NET_WM_BYPASS_COMPOSITOR, "0");
    Check(SDL_InitSubSystem(SDL_INIT_VIDEO) == 0);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);
    _handles->window = SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height,
                                        SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
    Check(_handles->window);
    _handles->context = SDL_GL_CreateContext(_handles->window);
    Check(_handles->context);
    SDL_GL_SetSwapInterval(1);
    SDL_StopTextInput();
}

Window::~Window() {
    SDL_GL_DeleteContext(_handles->context);
    SDL_DestroyWindow(_handles->window);
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
    delete _handles;
}

int Window::width() const {
    int width = 0;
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
    SDL_GetDisplayDPI(std::max(0, SDL_GetWindowDisplayIndex(_handles->window)), &dpi, nullptr, nullptr);
    return dpi;
}

static std::string GraphicsText(unsigned what) {
    const auto* text = reinterpret_cast<const char*>(glGetString(what));
    return text ? text : "";
}

std::string Window::graphicsName() const { return GraphicsText(GL_RENDERER); }

std::string Window::graphicsVersion() const { return GraphicsText(GL_VERSION); }

bool Window::isFullScreen() const { return SDL_GetWindowFlags(_handles->window) & SDL_WINDOW_FULLSCREEN; }

void Window::isFullScreen(bool value) {
    SDL_SetWindowFullscreen(_handles->window, value ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0);
}

void Window::TakesText(bool value) { value ? SDL_StartTextInput() : SDL_StopTextInput(); }

void Window::Show() { SDL_GL_SwapWindow(_handles->window); }

static Key KeyOf(const SDL_Keysym& pressed) {
    static const std::map<SDL_Keycode, Key> keys{
        {SDLK_ESCAPE, Key::Escape},       {SDLK_AC_BACK, Key::Escape}, {SDLK_TAB, Key::Tab},
        {SDLK_RETURN, Key::Enter},        {SDLK_KP_ENTER, Key::Enter}, {SDLK_SPACE, Key::Space},
        {SDLK_BACKSPACE, Key::Backspace}, {SDLK_DELETE, Key::Delete},  {SDLK_LEFT, Key::Left},
        {SDLK_RIGHT, Key::Right},         {SDLK_UP, Key::Up},          {SDLK_DOWN, Key::Down},
        {SDLK_HOME, Key::Home},           {SDLK_END, Key::End}};
    static const std::map<SDL_Keycode, Key> withControl{
        {SDLK_a, Key::SelectAll}, {SDLK_c, Key::Copy}, {SDLK_x, Key::Cut}, {SDLK_v, Key::Paste}};
    const auto& table = pressed.mod & (KMOD_CTRL | KMOD_GUI) ? withControl : keys;
    const auto found = table.find(pressed.sym);
    return found == table.end() ? Key::None : found->second;
}

std::vector<WindowEvent> Window::TakeEvents() {
    using Kind = WindowEvent::Kind;
    std::vector<WindowEvent> events;
    const auto add = [&](WindowEvent event) { events.push_back(std::move(event)); };
    int pointsWide = 1;
    SDL_GetWindowSize(_handles->window, &pointsWide, nullptr);
    const float density = static_cast<float>(width()) / static_cast<float>(std::max(1, pointsWide));
    const auto mouse = [&](int x, int y) { return Vector2(x * density, height() - y * density); };
    const auto touch = [&](Kind kind, const SDL_TouchFingerEvent& finger) {
        if (kind == Kind::PointerDown && !_handles->isTouched) {
            _handles->finger = finger.fingerId;
            _handles->isTouched = true;
        }
        if (!_handles->isTouched || finger.fingerId != _handles->finger) return;
        if (kind == Kind::PointerUp) _handles->isTouched = false;
        add({.kind = kind, .position = {finger.x * width(), (1 - finger.y) * height()}});
    };
    for (SDL_Event event; SDL_PollEvent(&event);) {
        switch (event.type) {
            case SDL_MOUSEMOTION:
                add({.kind = Kind::PointerMoved, .position = mouse(event.motion.x, event.motion.y)});
                break;
            case SDL_MOUSEBUTTONDOWN:
            case SDL_MOUSEBUTTONUP:
                add({.kind = event.type == SDL_MOUSEBUTTONDOWN ? Kind::PointerDown : Kind::PointerUp,
                     .position = mouse(event.button.x, event.button.y),
                     .button = event.button.button == SDL_BUTTON_LEFT    ? 0
                               : event.button.button == SDL_BUTTON_RIGHT ? 1
                                                                         : 2});
                break;
            case SDL_MOUSEWHEEL:
                add({.kind = Kind::Wheel, .delta = {event.wheel.preciseX, event.wheel.preciseY}});
                break;
            case SDL_FINGERMOTION: touch(Kind::PointerMoved, event.tfinger); break;
            case SDL_FINGERDOWN: touch(Kind::PointerDown, event.tfinger); break;
            case SDL_FINGERUP: touch(Kind::PointerUp, event.tfinger); break;
            case SDL_KEYDOWN:
            case SDL_KEYUP:
                add({.kind = event.type == SDL_KEYDOWN ? Kind::KeyDown : Kind::KeyUp,
                     .key = KeyOf(event.key.keysym),
                     .isShift = (event.key.keysym.mod & KMOD_SHIFT) != 0});
                break;
            case SDL_TEXTINPUT: add({.kind = Kind::Typed, .text = event.text.text}); break;
            case SDL_WINDOWEVENT:
                switch (event.window.event) {
                    case SDL_WINDOWEVENT_SIZE_CHANGED: add({.kind = Kind::Resized}); break;
                    case SDL_WINDOWEVENT_FOCUS_GAINED: add({.kind = Kind::Focused, .isOn = true}); break;
                    case SDL_WINDOWEVENT_FOCUS_LOST: add({.kind = Kind::Focused, .isOn = false}); break;
                    case SDL_WINDOWEVENT_MINIMIZED: add({.kind = Kind::Minimised, .isOn = true}); break;
                    case SDL_WINDOWEVENT_RESTORED: add({.kind = Kind::Minimised, .isOn = false}); break;
                }
                break;
            case SDL_QUIT: add({.kind = Kind::Closed}); break;
        }
    }
    return events;
}

}  // namespace engine
