/*
 * Edits one line of UTF-8 held in _value, with the caret and the anchor as byte offsets; what lies
 * between them is selected. Activate starts typing, OnTyped and OnKey change the value or move the
 * caret, and End finishes with a status. Edits pass through Insert and then text(), which applies
 * the limit, updates the shown Text and tells listeners. The static pointer names the field that
 * typing() reports. DrawAbove scrolls the text to keep the caret in view, then paints the
 * selection and the blinking caret.
 */
#include "engine/ui/TextField.h"

#include <algorithm>
#include <cmath>

#include "engine/platform/Device.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Stage.h"
#include "engine/text/Characters.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Screen.h"
#include "engine/ui/Text.h"

namespace engine {

const ComponentClass TextField::type = Describe<TextField>("TextField",
                                                           {{"text", &TextField::_text},
                                                            {"placeholder", &TextField::_placeholder},
                                                            {"value", &TextField::_value},
                                                            {"limit", &TextField::characterLimit},
                                                            {"change", &TextField::_change},
                                                            {"end", &TextField::_end}},
                                                           {{"Activate", &TextField::Activate}}, &Selectable::type);

static const TextField* active = nullptr;

std::optional<Typing> TextField::typing() {
    if (!active) return {};
    const Screen& screen = Screen::current();
    const Rectangle place = active->transform().worldRectangle();
    const Vector2 corner = screen.ToPixels({place.x, place.y}), size = place.size() * screen.scale();
    return Typing{{corner.x, corner.y, size.x, size.y}, active->_value};
}

// In UTF-8 the later bytes of a character have the form 10xxxxxx: é is C3 A9, and A9 & C0 is 80.
static bool isWithinCharacter(char byte) { return (byte & 0xC0) == 0x80; }

static int Count(const std::string& text) { return static_cast<int>(ToCharacters(text).size()); }

static std::string Start(const std::string& text, int count) {
    // A negative count would become a huge unsigned one and keep the whole text.
    return ToUtf8(ToCharacters(text).substr(0, std::max(0, count)));
}

// One byte back, then on to the start of the character: in "aé" place 3 goes to 2 and then 1. 0
// stays 0.
std::size_t TextField::Before(std::size_t place) const {
    if (place > 0) --place;
    while (place > 0 && isWithinCharacter(_value[place])) --place;
    return place;
}

// The same the other way: in "aé" place 1 goes to 2 and then 3. The end stays the end.
std::size_t TextField::After(std::size_t place) const {
    if (place < _value.size()) ++place;
    while (place < _value.size() && isWithinCharacter(_value[place])) ++place;
    return place;
}

void TextField::OnCreated() {
    if (_text) _text->fit = TextFit::Free;
    ShowText();
}

void TextField::OnDisabled() {
    Deactivate();
    Selectable::OnDisabled();
}

void TextField::ShowText() {
    if (_text) _text->text(_value);
    if (_placeholder) _placeholder->SetActive(_value.empty());
}

void TextField::text(std::string text) {
    std::erase_if(text, [](char letter) { return letter == '\n' || letter == '\r'; });
    if (characterLimit > 0) text = Start(text, characterLimit);
    // Setting the same text tells nothing and leaves the selection alone.
    if (text == _value) return;
    _value = std::move(text);
    // The old offset may lie past the new end or inside a character; the loop takes it back to the
    // start of one. Any selection is lost.
    _caret = _anchor = std::min(_caret, _value.size());
    while (_caret > 0 && _caret < _value.size() && isWithinCharacter(_value[_caret])) _anchor = --_caret;
    ShowText();
    changed.Next(_value);
    _change(_value);
}

void TextField::Activate() {
    // A click in a field that is already active stops here, so it doesn't select everything again.
    if (_isActive || !isActiveAndEnabled() || !isInteractable()) return;
    _isActive = true;
    active = this;
    _status = KeyboardStatus::Visible;
    _valueBefore = _value;
    // All of it is selected, so the first letter typed replaces the old value.
    _anchor = 0;
    _caret = _value.size();
    _caretSince = Stage::current().clock().time();
    EventSystem::current().Select(&object());
    selected.Next(_value);
}

void TextField::Deactivate() { End(KeyboardStatus::LostFocus); }

void TextField::End(KeyboardStatus status) {
    if (!_isActive) return;
    // Cleared before anyone is told, so that a listener that causes another Deactivate doesn't end
    // the field twice.
    _isActive = false;
    // Another field may have taken over by now; its claim must stay.
    if (active == this) active = nullptr;
    _status = status;
    // The old value comes back before endEdit, so those listeners get the restored text.
    if (status == KeyboardStatus::Canceled) text(_valueBefore);
    _anchor = _caret;
    endEdit.Next(_value);
    _end(_value);
    deselected.Next(_value);
}

void TextField::Insert(std::string text) {
    // Without the cast, bytes of letters such as é would be negative where char is signed, and
    // would be dropped as control characters.
    std::erase_if(text, [](char letter) { return static_cast<unsigned char>(letter) < ' '; });
    // std::minmax gives references, so from and to follow _caret and _anchor. The new text is put
    // together before both are set to from; after that, to no longer marks the old end.
    const auto [from, to] = std::minmax(_caret, _anchor);
    // What is selected makes room: with a limit of 10, 9 characters and 3 of them selected, 4 may
    // come in.
    if (characterLimit > 0) text = Start(text, characterLimit - Count(_value) + Count(_value.substr(from, to - from)));
    std::string next = _value;
    next.replace(from, to - from, text);
    _caret = _anchor = from;
    this->text(std::move(next));
    // Set after text(), which would hold the caret to its own rules; the minimum matters when a
    // listener has shortened the value.
    _caret = _anchor = std::min(from + text.size(), _value.size());
    _caretSince = Stage::current().clock().time();
}

void TextField::MoveCaret(std::size_t place, bool isShift) {
    _caret = place;
    if (!isShift) _anchor = place;
    // Starts the blinking anew, so the caret shows right after a move.
    _caretSince = Stage::current().clock().time();
}

void TextField::OnTyped(const std::string& text) {
    if (_isActive) Insert(text);
}

bool TextField::OnKey(Key key, bool isShift) {
    if (!_isActive) return false;
    const auto [from, to] = std::minmax(_caret, _anchor);
    switch (key) {
        // Without shift a selection collapses to its near end: from 2 to 5, Left goes to 2 and
        // Right to 5, wherever the caret was.
        case Key::Left: MoveCaret(from != to && !isShift ? from : Before(_caret), isShift); break;
        case Key::Right: MoveCaret(from != to && !isShift ? to : After(_caret), isShift); break;
        case Key::Home: MoveCaret(0, isShift); break;
        case Key::End: MoveCaret(_value.size(), isShift); break;
        case Key::SelectAll:
            _anchor = 0;
            _caret = _value.size();
            break;
        case Key::Backspace:
            // With nothing selected, the character before the caret is selected and then replaced
            // by nothing. At the start that is empty and the value stays.
            if (from == to) _anchor = Before(_caret);
            Insert("");
            break;
        case Key::Delete:
            if (from == to) _anchor = After(_caret);
            Insert("");
            break;
        case Key::Copy: ClipboardText(_value.substr(from, to - from)); break;
        case Key::Cut:
            ClipboardText(_value.substr(from, to - from));
            Insert("");
            break;
        case Key::Paste: Insert(ClipboardText()); break;
        case Key::Enter: End(KeyboardStatus::Done); break;
        case Key::Escape: End(KeyboardStatus::Canceled); break;
        // Not taken, so the caller may use it; other keys count as taken while the field is
        // active.
        case Key::Tab: return false;
        default: break;
    }
    return true;
}

bool TextField::Receives(EventKind kind) const {
    return kind == EventKind::PointerClick || kind == EventKind::Submit || kind == EventKind::Drag ||
           Selectable::Receives(kind);
}

void TextField::OnEvent(EventKind kind, const EventData& data) {
    Selectable::OnEvent(kind, data);
    const auto* pointer = dynamic_cast<const PointerInputData*>(data.get());
    // Reads _text and pointer unchecked, so call it only after testing both.
    const auto place = [&] { return _text->IndexAt(Screen::current().ToWorld(pointer->position)); };
    if (kind == EventKind::Deselect) Deactivate();
    if (kind == EventKind::PointerDown && _isActive && _text && pointer) MoveCaret(place(), false);
    if (kind == EventKind::Drag && _isActive && _text && pointer) MoveCaret(place(), true);
    if (kind == EventKind::PointerClick || kind == EventKind::Submit) Activate();
}

void TextField::KeepCaretInView() {
    Transform& place = _text->transform();
    const Rectangle room = place.rectangle();
    const float caret = _isActive ? _text->CaretAt(_caret).x : room.x;
    // The limits keep the caret within the room: for 0 to 200 and a caret at 260 they are -260 and
    // -60, so a scroll of 0 becomes -60. Inactive, it returns to 0.
    const float before =
        std::exchange(_scroll, std::clamp(_isActive ? _scroll : 0, room.x - caret, room.right() - caret));
    // Moves by the difference only, so the position that the text had from elsewhere is kept.
    if (_scroll != before) place.anchoredPosition(place.anchoredPosition() + Vector2(_scroll - before, 0));
}

void TextField::DrawAbove(Painter& painter) {
    Selectable::DrawAbove(painter);
    if (!_text) return;
    // Done before the check below, so that a field that was left shows its start again.
    KeepCaretInView();
    if (!_isActive) return;

    painter.Enter(_text->object(), Canvas::SurroundingsOf(_text->object()));
    const Rectangle from = _text->CaretAt(std::min(_caret, _anchor)), to = _text->CaretAt(std::max(_caret, _anchor));
    constexpr Color Pine{.17f, .42f, .37f, 1};
    if (_caret != _anchor) {
        const auto [left, right] = std::minmax(from.x, to.x);
        painter.DrawSprite(Sprite::Plain(), {left, from.y, right - left, from.height},
                           {.color = {Pine.r, Pine.g, Pine.b, .3f}});
    }
    const double since = Stage::current().clock().time() - _caretSince;
    // Shown for the first .6 of each second: 2.3 seconds after a move it shows, after 2.7 it
    // doesn't.
    if (std::fmod(since, 1) < .6) {
        const Rectangle now = _text->CaretAt(_caret);
        painter.DrawSprite(Sprite::Plain(), {now.x, now.y - 2, 4, now.height + 4}, {.color = Pine});
    }
}

}  // namespace engine
