#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/ViewError.h"

namespace engine {

/// An element of a view or animator file.
struct ViewNode {
    struct Attribute {
        std::string name, value;
        FilePlace place;
    };

    std::string tag;
    std::vector<Attribute> attributes;
    std::vector<std::shared_ptr<const ViewNode>> children;
    FilePlace place;

    const Attribute* Find(std::string_view name) const;
    std::string_view Get(std::string_view name, std::string_view otherwise = "") const;
    /// Fails when there is none.
    const std::string& Require(std::string_view name) const;
    /// Fails when it has others than these.
    void Allow(std::initializer_list<std::string_view> names) const;
    [[noreturn]] void Fail(const std::string& message) const { throw ViewError(place, message); }
};

using ViewNodes = std::vector<std::shared_ptr<const ViewNode>>;

/// The text of a file such as "views/Lobby.xml", if there is one.
using AssetTexts = std::function<std::optional<std::string>(const std::string& path)>;

/// Says where views, animators and the palette are read from, and forgets those that have been read. To begin with it
/// is the folder "assets".
void ReadAssetTextsFrom(AssetTexts source);
AssetTexts AssetTextsOfFolder(std::string folder);
std::optional<std::string> ReadAssetText(const std::string& path);

/// The elements at the top of a file. Files are read once. When there is none, the mistake is where it is asked for.
const ViewNodes& ReadNodes(const std::string& path, const FilePlace& user = {});
/// The element at the top of a view file, with the widgets that it uses put in. What can't be put in is a <Mistake>.
std::shared_ptr<const ViewNode> ReadView(const std::string& path);

/// Whether an element is an object, and not a component of the object around it.
bool IsObject(const ViewNode& node);
/// Whether an attribute belongs to the object, whatever component stands with it.
bool IsOfObject(std::string_view attribute);

}  // namespace engine
