#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/scene/Component.h"

namespace game {

class Contexts;

/// Marks the components through which players touch a view.
class IInputBase {
protected:
    ~IInputBase() = default;
};

/// The scene component that shows some part of the state. Derived views put their behaviour into the five hooks.
class ViewBase : public engine::Component {
public:
    static const engine::ComponentClass type;

    /// Tells instances of one view class apart: for example a board's or a quest's id.
    std::string ViewId;

    const std::string& GetViewId() const { return ViewId; }
    /// The class's name, with "View" at its end.
    std::string GetAliasName() const;
    /// The id of that name in ViewsLookup.
    int GetAliasId();
    /// Those on its object and below, except what belongs to another view.
    std::vector<IInputBase*> GetChildInputs() const;

protected:
    static Contexts& C();

    virtual void ViewAwake() {}
    virtual void ViewStart() {}
    virtual void ViewEnable() {}
    virtual void ViewDisable() {}
    virtual void ViewDestroy() {}

    void OnCreated() override { ViewAwake(); }
    void OnStarted() override { ViewStart(); }
    void OnEnabled() override { ViewEnable(); }
    void OnDisabled() override { ViewDisable(); }
    void OnDestroyed() override { ViewDestroy(); }

private:
    std::optional<int> _alias;
};

}  // namespace game
