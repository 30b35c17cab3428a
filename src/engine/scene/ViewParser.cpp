/*
 * Lets pugixml parse the text and copies its tree into const ViewNodes that know their file and
 * line. Parse first looks for stray "&" in the raw text, then converts the elements recursively,
 * and the first mistake ends it with a ViewError.
 */
#include "engine/scene/ViewParser.h"

#include <algorithm>
#include <pugixml.hpp>

namespace engine {
namespace {

/// Turns the parser's elements into ours, which know their lines.
class Parser {
public:
    Parser(const std::string& path, const std::string& text)
        : _file(std::make_shared<const std::string>(path)), _text(text) {
        for (std::size_t at = text.find('\n'); at != text.npos; at = text.find('\n', at + 1)) _lineEnds.push_back(at);
    }

    ViewNodes Parse() const {
        // The parser leaves an unknown entity as it stands.
        for (std::size_t at = _text.find('&'); at != _text.npos; at = _text.find('&', at + 1)) {
            const auto begins = [&](std::string_view entity) {
                return _text.compare(at + 1, entity.size(), entity) == 0;
            };
            if (!begins("amp;") && !begins("lt;") && !begins("gt;") && !begins("quot;") && !begins("apos;") &&
                !begins("#"))
                throw ViewError(PlaceOf(at), "'&' must be written as '&amp;'");
        }
        pugi::xml_document document;
        const pugi::xml_parse_result result = document.load_buffer(_text.data(), _text.size());
        if (!result) throw ViewError(PlaceOf(result.offset), result.description());
        ViewNodes nodes;
        for (const pugi::xml_node& node : document) nodes.push_back(Convert(node, 0));
        return nodes;
    }

private:
    FilePlace PlaceOf(std::size_t offset) const {
        return {_file, 1 + static_cast<int>(std::ranges::lower_bound(_lineEnds, offset) - _lineEnds.begin())};
    }

    std::shared_ptr<const ViewNode> Convert(const pugi::xml_node& source, int depth) const {
        auto node = std::make_shared<ViewNode>();
        node->place = PlaceOf(source.offset_debug());
        // By default pugixml leaves comments and blank text out of its tree, so what isn't an
        // element here is text.
        if (source.type() != pugi::node_element) node->Fail("A text must stand in an attribute");
        // The top element has depth 0. The limit bounds the recursion of Convert.
        if (depth > DeepestElement) node->Fail("Too many elements stand in each other");
        node->tag = source.name();
        for (const pugi::xml_attribute& attribute : source.attributes()) {
            if (node->Find(attribute.name())) node->Fail(std::string("'") + attribute.name() + "' is given twice");
            // Attributes take the line of their element, even when they stand on a later one.
            node->attributes.push_back({attribute.name(), attribute.value(), node->place});
        }
        for (const pugi::xml_node& child : source) node->children.push_back(Convert(child, depth + 1));
        return node;
    }

    std::shared_ptr<const std::string> _file;
    // Refers to the caller's text, so a Parser mustn't outlive it.
    const std::string& _text;
    std::vector<std::size_t> _lineEnds;
};

}  // namespace

ViewNodes ParseView(const std::string& path, const std::string& text) { return Parser(path, text).Parse(); }

}  // namespace engine
