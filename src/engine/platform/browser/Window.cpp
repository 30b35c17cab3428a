/*
 * Connects the engine's window to a canvas on the page. The page reports input and changes through
 * the exported Tell functions, which turn them into events in one static queue, and TakeEvents()
 * empties it. In the other direction, Window asks the page for sizes, full screen and text input,
 * and keeps nothing but the WebGL context and the last typing request. The queue belongs to no
 * window, so events told before one opens wait there too.
 */
#include "engine/platform/Window.h"

#include <GLES3/gl3.h>
#include <emscripten/emscripten.h>
#include <emscripten/html5_webgl.h>

#include <map>
#include <stdexcept>
#include <utility>

#include "engine/platform/Device.h"

extern "C" {
void OpenPage();
int PageWidth();
int PageHeight();
double PageDpi();
double PageInset(int side);
void PageTakesText(const char* text, float left, float bottom, float width, float height);
void PageTakesNoText();
bool IsPageFullScreen();
void PageFullScreen(bool isOn);
}

namespace engine {

using Kind = WindowEvent::Kind;

/// What the page has told since the last frame.
static std::vector<WindowEvent> events;

// Names must match exactly, so "H" gives None although "h" is known. With control held only the
// second table counts: "h" then gives None as well. Control and "v" isn't in it, since pasting
// arrives through TellPasted().
static Key KeyOf(const std::string& name, bool hasControl) {
    static const std::map<std::string, Key> keys{{"Escape", Key::Escape},
                                                 {"Tab", Key::Tab},
                                                 {"Enter", Key::Enter},
                                                 {" ", Key::Space},
                                                 {"Backspace", Key::Backspace},
                                                 {"Delete", Key::Delete},
                                                 {"ArrowLeft", Key::Left},
                                                 {"ArrowRight", Key::Right},
                                                 {"ArrowUp", Key::Up},
                                                 {"ArrowDown", Key::Down},
                                                 {"Home", Key::Home},
                                                 {"End", Key::End},
                                                 {"h", Key::H},
                                                 {"j", Key::J},
                                                 {"l", Key::L},
                                                 {"o", Key::O},
                                                 {"g", Key::G}};
    static const std::map<std::string, Key> withControl{{"a", Key::SelectAll}, {"c", Key::Copy}, {"x", Key::Cut}};
    const auto& table = hasControl ? withControl : keys;
    const auto found = table.find(name);
    return found == table.end() ? Key::None : found->second;
}

}  // namespace engine

using namespace engine;

extern "C" {

EMSCRIPTEN_KEEPALIVE void TellPointer(int kind, float x, float y, int button, bool isFinger) {
    // The page's number is the place in this list, so it must be 0, 1 or 2.
    constexpr Kind kinds[] = {Kind::PointerMoved, Kind::PointerDown, Kind::PointerUp};
    events.push_back({.kind = kinds[kind], .position = {x, y}, .button = button, .isFinger = isFinger});
}
EMSCRIPTEN_KEEPALIVE void TellPointerLost() { events.push_back({.kind = Kind::PointerLost}); }
EMSCRIPTEN_KEEPALIVE void TellWheel(float x, float y) { events.push_back({.kind = Kind::Wheel, .delta = {x, y}}); }
EMSCRIPTEN_KEEPALIVE void TellKey(bool isDown, const char* name, bool isShift, bool hasControl) {
    // A key without an entry is still queued, as Key::None.
    events.push_back(
        {.kind = isDown ? Kind::KeyDown : Kind::KeyUp, .key = KeyOf(name, hasControl), .isShift = isShift});
}
EMSCRIPTEN_KEEPALIVE void TellTyped(const char* text) { events.push_back({.kind = Kind::Typed, .text = text}); }
EMSCRIPTEN_KEEPALIVE void TellPasted(const char* text) {
    // The text is stored before the event is queued, so whoever handles Key::Paste finds it in
    // ClipboardText().
    ClipboardText(text);
    events.push_back({.kind = Kind::KeyDown, .key = Key::Paste});
}
EMSCRIPTEN_KEEPALIVE void TellResized() { events.push_back({.kind = Kind::Resized}); }
EMSCRIPTEN_KEEPALIVE void TellFocus(bool isOn) { events.push_back({.kind = Kind::Focused, .isOn = isOn}); }
EMSCRIPTEN_KEEPALIVE void TellHidden(bool isOn) { events.push_back({.kind = Kind::Minimised, .isOn = isOn}); }
EMSCRIPTEN_KEEPALIVE void TellGraphicsBack() { events.push_back({.kind = Kind::GraphicsBack}); }

}  // extern "C"

namespace engine {

struct Window::Handles {
    EMSCRIPTEN_WEBGL_CONTEXT_HANDLE context = 0;
    // What the page was last told, so that TakesText() can pass on changes alone.
    std::optional<Typing> typing{};
};

// Title and size go unused: the page decides both. When this throws, the destructor doesn't run,
// but `_handles` is freed as a finished member.
Window::Window(const std::string&, int, int) : _handles(std::make_unique<Handles>()) {
    // Comes first, before the canvas is looked up by its name below.
    OpenPage();
    EmscriptenWebGLContextAttributes wanted;
    // Fills in every default, so that only the differences need setting afterwards.
    emscripten_webgl_init_context_attributes(&wanted);
    wanted.majorVersion = 2;
    wanted.alpha = wanted.depth = wanted.stencil = wanted.antialias = false;
    _handles->context = emscripten_webgl_create_context("#canvas", &wanted);
    // Failures come back as zero or as negative error codes, hence not just a test for zero.
    if (_handles->context <= 0) throw std::runtime_error("The browser has no WebGL 2");
    // GL calls go to the current context, so this must precede any of them, glGetString() in
    // graphicsName() included.
    emscripten_webgl_make_context_current(_handles->context);
}

Window::~Window() { emscripten_webgl_destroy_context(_handles->context); }

int Window::width() const { return PageWidth(); }
int Window::height() const { return PageHeight(); }
float Window::dpi() const { return static_cast<float>(PageDpi()); }

Rectangle Window::safeArea() const {
    // Sides are counted 0 left, 1 top, 2 right, 3 bottom. A page of 800 x 400 with insets 40, 0,
    // 40 and 20 gives x 40, y 20, width 720 and height 380.
    const auto inset = [](int side) { return static_cast<float>(PageInset(side)); };
    return {inset(0), inset(3), static_cast<float>(width()) - inset(0) - inset(2),
            static_cast<float>(height()) - inset(1) - inset(3)};
}

std::string Window::graphicsName() const {
    const auto* name = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
    // GL returns null when it can't tell, and a std::string mustn't be built from that.
    return name ? name : "";
}

bool Window::isFullScreen() const { return IsPageFullScreen(); }
void Window::isFullScreen(bool value) { PageFullScreen(value); }

void Window::TakesText(const std::optional<Typing>& typing) {
    // May be called every frame with the same value: the page hears of it only when the place, the
    // text or whether somebody types has changed.
    if (typing == _handles->typing) return;
    _handles->typing = typing;
    if (!typing) return PageTakesNoText();
    const Rectangle& place = typing->place;
    PageTakesText(typing->text.c_str(), place.x, place.y, place.width, place.height);
}

/// The browser does so when the frame has ended.
void Window::Show() {}

// Leaves an empty queue behind, so each event is handed out once, in the order the page told it.
std::vector<WindowEvent> Window::TakeEvents() { return std::exchange(events, {}); }

}  // namespace engine
