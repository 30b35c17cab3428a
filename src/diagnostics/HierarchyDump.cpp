/*
 * Turns the scene tree into indented XML by walking it recursively from the roots of each scene.
 * An active object becomes an element named after it, with its children nested inside. Objects
 * with a text, an image or an event receiver also get attributes for their place, size and state.
 * An inactive object is left out together with everything below it.
 */
#include "diagnostics/HierarchyDump.h"

#include <cctype>

#include "engine/scene/Stage.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Screen.h"
#include "engine/ui/Text.h"
#include "util/Format.h"

namespace game {
namespace {

/// "2 Buttons (Clone)" -> "_2_Buttons__Clone_"
std::string ElementName(std::string name) {
    for (char& character : name)
        if (!std::isalnum(static_cast<unsigned char>(character))) character = '_';
    // An XML name can't be empty or start with a digit. An empty name becomes "_".
    return name.empty() || std::isdigit(static_cast<unsigned char>(name[0])) ? "_" + name : name;
}

std::string Escaped(std::string_view text) {
    std::string escaped;
    for (const char character : text) {
        // A quote becomes "&#34;", so it can't end the attribute it stands in. Other control
        // characters, tabs included, are dropped, as XML 1.0 forbids most of them. The cast below
        // keeps the bytes of UTF-8 letters, which are negative where char is signed.
        if (character == '<' || character == '>' || character == '&' || character == '"' || character == '\n')
            escaped += Format("&#{0};", static_cast<int>(character));
        else if (static_cast<unsigned char>(character) >= ' ')
            escaped += character;
    }
    return escaped;
}

class Attributes {
public:
    template <class T>
    void Add(const char* name, const T& value) {
        // The value is escaped here, so callers pass it raw.
        text += Format(" {0}=\"{1}\"", name, Escaped(Format("{0}", value)));
    }
    std::string text;
};

/// Empty for objects that nobody can see or touch.
std::string Describe(engine::SceneObject& object) {
    const auto* text = object.GetComponent<engine::Text>();
    const auto* image = object.GetComponent<engine::Image>();
    const auto* toggle = object.GetComponent<engine::Toggle>();
    const bool isControl = object.GetComponent<engine::EventReceiver>();
    if (!text && !image && !isControl) return "";

    const engine::Transform& transform = object.transform();
    const engine::Screen& screen = engine::Screen::current();
    const engine::Vector2 center = screen.ToPixels(transform.localToWorld().Point(transform.rectangle().center()).xy());
    Attributes attributes;
    attributes.Add("x", center.x);
    // Mirrors y over the height of the screen: 1000 on a screen 1080 high becomes 80.
    attributes.Add("y", static_cast<float>(screen.height) - center.y);
    attributes.Add("width", transform.size().x);
    attributes.Add("height", transform.size().y);
    attributes.Add("px", transform.pivot().x);
    attributes.Add("py", transform.pivot().y);
    if (text) attributes.Add("text", text->text());
    // A control is clickable whatever its image says, and its image adds no attributes. An image
    // without a control is clickable only if it receives hits.
    if (isControl) {
        attributes.Add("clickable", "true");
    } else if (image) {
        attributes.Add("active", image->isActiveAndEnabled());
        attributes.Add("color_alpha", image->alpha());
        if (image->receivesHits) attributes.Add("clickable", "true");
    }
    if (toggle) attributes.Add("isToggleOn", toggle->isOn() ? "true" : "false");
    return attributes.text;
}

std::string Dump(const engine::SceneObject::List& objects, const std::string& indent) {
    std::string xml;
    for (engine::SceneObject* object : objects) {
        if (!object->activeSelf()) continue;
        const std::string name = ElementName(object->name());
        // Built before the tag is written, because having children or not decides between a pair
        // of tags and a self-closing one.
        const std::string children = Dump(object->children(), indent + "  ");
        xml += indent + "<" + name + Describe(*object);
        xml += children.empty() ? "/>\n" : ">\n" + children + indent + "</" + name + ">\n";
    }
    return xml;
}

}  // namespace

std::string DumpHierarchy() {
    std::string xml = "<PlatformDebugBridge>\n";
    for (const auto& scene : engine::Stage::current().scenes())
        xml += Format("  <Scene name=\"{0}\">\n{1}  </Scene>\n", Escaped(scene->name()), Dump(scene->roots(), "    "));
    return xml + "</PlatformDebugBridge>\n";
}

}  // namespace game
