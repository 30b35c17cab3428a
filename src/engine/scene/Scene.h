#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/scene/SceneObject.h"

namespace engine {

enum class SceneLoadMode { Single, Additive };

/// A tree of objects loaded and unloaded together, from assets/views/scenes/NAME.xml.
class Scene final : public Referable {
public:
    explicit Scene(std::string name);
    ~Scene();

    const std::string& name() const { return _name; }
    bool isLoaded() const { return _isLoaded; }
    SceneObject::List roots() const;

private:
    friend class SceneObject;
    friend class Stage;

    /// Switches on what is still waiting to be.
    void Activate();
    void Clear();

    std::string _name;
    bool _isLoaded = false;
    std::vector<std::unique_ptr<SceneObject>> _roots;
};

}  // namespace engine
