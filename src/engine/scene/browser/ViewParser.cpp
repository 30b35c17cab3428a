/*
 * A small recursive parser that eats the text from the front: ReadElements and ReadElement call
 * each other, and both move on through Take, which alone shortens the text and counts its lines.
 * Its nodes have the same form as those of the pugixml parser, which defines the same ParseView,
 * so a program links just one of the two.
 */
#include "engine/scene/ViewParser.h"

#include <algorithm>
#include <cctype>

namespace engine {
namespace {

/// Reads elements, attributes and comments. Views have passed the checks of the build, so that there is no more to it.
class Parser {
public:
    Parser(const std::string& path, const std::string& text)
        : _file(std::make_shared<const std::string>(path)), _text(text) {}

    ViewNodes Parse() {
        ViewNodes nodes = ReadElements(0);
        // ReadElements stops at a closing tag or at the end, so what is left here begins with a
        // closing tag.
        if (!_text.empty()) Fail("An element ends that hasn't begun");
        return nodes;
    }

private:
    FilePlace Place() const { return {_file, _line}; }
    [[noreturn]] void Fail(const std::string& message) const { throw ViewError(Place(), message); }

    // A count beyond the end takes what is left, so at the end of the text it returns an empty
    // view instead of throwing.
    std::string_view Take(std::size_t count) {
        const std::string_view taken = _text.substr(0, count);
        _line += static_cast<int>(std::ranges::count(taken, '\n'));
        _text.remove_prefix(taken.size());
        return taken;
    }
    // The end is taken too but not returned. A missing one is reported at the line where the
    // search began.
    std::string_view TakeUntil(std::string_view end) {
        const std::size_t at = _text.find(end);
        if (at == _text.npos) Fail("'" + std::string(end) + "' is missing");
        const std::string_view taken = Take(at);
        Take(end.size());
        return taken;
    }
    void SkipSpace() {
        Take(std::ranges::find_if_not(_text, [](unsigned char each) { return std::isspace(each); }) - _text.begin());
    }
    std::string_view TakeName() {
        const std::size_t end = std::min(_text.find_first_of(" \t\r\n=/>"), _text.size());
        // This also stops the attribute loop of ReadElement when the file ends inside a tag.
        if (end == 0) Fail("A name is missing");
        return Take(end);
    }
    bool Skip(std::string_view start) {
        if (!_text.starts_with(start)) return false;
        Take(start.size());
        return true;
    }

    /// Up to the end of the element around them, or of the file.
    ViewNodes ReadElements(int depth) {
        ViewNodes nodes;
        for (SkipSpace(); !_text.empty() && !_text.starts_with("</"); SkipSpace()) {
            if (Skip("<!--"))
                TakeUntil("-->");
            else if (Skip("<?"))
                TakeUntil("?>");
            else
                nodes.push_back(ReadElement(depth));
        }
        return nodes;
    }

    std::shared_ptr<const ViewNode> ReadElement(int depth) {
        auto node = std::make_shared<ViewNode>();
        node->place = Place();
        if (!Skip("<")) Fail("A text must stand in an attribute");
        if (depth > DeepestElement) Fail("Too many elements stand in each other");
        node->tag = TakeName();
        for (SkipSpace(); !_text.starts_with("/>") && !_text.starts_with(">"); SkipSpace()) {
            const std::string name(TakeName());
            SkipSpace();
            TakeUntil("=");
            SkipSpace();
            // The quote found here is the one that ends the value, so the other kind may stand
            // inside it.
            const std::string quote(Take(1));
            if (quote != "\"" && quote != "'") Fail("'" + name + "' needs quotes");
            if (node->Find(name)) Fail("'" + name + "' is given twice");
            node->attributes.push_back({name, Decoded(TakeUntil(quote)), node->place});
        }
        if (Skip("/>")) return node;
        Take(1);
        node->children = ReadElements(depth + 1);
        // The mistake is given the line where the element begins, as the place reached by now may
        // be far below.
        if (!Skip("</" + node->tag)) node->Fail("<" + node->tag + "> doesn't end");
        TakeUntil(">");
        return node;
    }

    // Goes once from left to right, so "&amp;lt;" becomes "&lt;" and isn't decoded again. Line
    // breaks and tabs turn into spaces; a break that is to stay in the value is written "&#10;".
    std::string Decoded(std::string_view value) const {
        static constexpr std::pair<std::string_view, char> entities[] = {
            {"&amp;", '&'}, {"&lt;", '<'}, {"&gt;", '>'}, {"&quot;", '"'}, {"&apos;", '\''}, {"&#10;", '\n'}};
        std::string text;
        while (!value.empty()) {
            const auto entity =
                std::ranges::find_if(entities, [&](const auto& each) { return value.starts_with(each.first); });
            if (value[0] == '&' && entity == std::end(entities)) Fail("'&' must be written as '&amp;'");
            text += value[0] == '&'                                      ? entity->second
                    : std::isspace(static_cast<unsigned char>(value[0])) ? ' '
                                                                         : value[0];
            value.remove_prefix(value[0] == '&' ? entity->first.size() : 1);
        }
        return text;
    }

    std::shared_ptr<const std::string> _file;
    std::string_view _text;
    int _line = 1;
};

}  // namespace

ViewNodes ParseView(const std::string& path, const std::string& text) { return Parser(path, text).Parse(); }

}  // namespace engine
