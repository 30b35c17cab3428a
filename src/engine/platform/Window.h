#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/Math.h"

namespace engine {

enum class Key {
    None,
    Escape,
    Tab,
    Enter,
    Space,
    Backspace,
    Delete,
    Left,
    Right,
    Up,
    Down,
    Home,
    End,
    SelectAll,
    Copy,
    Cut,
    Paste,
    G,
    H,
    J,
    L,
    O,
};

/// What happened outside since the last frame.
struct WindowEvent {
    enum class Kind {
        PointerMoved,  ///< position
        PointerDown,
        PointerUp,
        PointerLost,  ///< let go where nobody saw it
        Wheel,        ///< delta, in notches
        KeyDown,      ///< key, isShift
        KeyUp,
        Typed,  ///< text
        Resized,
        Focused,       ///< isOn
        Minimised,     ///< isOn
        GraphicsBack,  ///< all that the graphics processor knew is gone
        Closed,
    };

    Kind kind;
    /// In pixels from the bottom left corner.
    Vector2 position{};
    Vector2 delta{};
    /// 0 is the left one, or a finger.
    int button = 0;
    Key key = Key::None;
    bool isShift = false, isOn = false;
    /// Which points at nothing once it is up.
    bool isFinger = false;
    std::string text{};
};

/// Where somebody types, in pixels from the bottom left corner, and what stands there.
struct Typing {
    Rectangle place;
    std::string text;

    friend bool operator==(const Typing&, const Typing&) = default;
};

/// The window of the game with its graphics context. There is one at a time.
class Window {
public:
    /// Throws std::runtime_error when it can't be opened. Without a display it may open where nobody sees it.
    Window(const std::string& title, int width, int height);
    ~Window();
    Window(const Window&) = delete;

    std::vector<WindowEvent> TakeEvents();
    void Show();

    /// In pixels.
    int width() const;
    int height() const;
    /// The part that no notch or rounded corner covers, in pixels from the bottom left corner.
    Rectangle safeArea() const;
    float dpi() const;
    /// Of the graphics processor or what stands for it.
    std::string graphicsName() const;

    bool isFullScreen() const;
    void isFullScreen(bool value);

    /// Typed text arrives only while somebody types; phones show their keyboard.
    void TakesText(const std::optional<Typing>& typing);

    struct Handles;

private:
    std::unique_ptr<Handles> _handles;
};

}  // namespace engine
