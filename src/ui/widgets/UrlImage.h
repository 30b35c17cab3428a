#pragma once

#include <optional>
#include <string>

#include "engine/rx/Subscription.h"
#include "engine/scene/Component.h"
#include "engine/ui/Graphic.h"

namespace game {

/// Shows a picture of the server in the image on its object. What the file gives that image stands in for it until the
/// picture has come, and when it can't be had; or an hourglass does:
///
///     <Image name="Icon" …><UrlImage hourglass="Spinner"/></Image>
class UrlImage final : public engine::Component {
public:
    static const engine::ComponentClass type;

    /// Without an address only the stand-in. The fault is what the log says when the picture can't be had, with the
    /// address as {0}.
    void Show(const std::string& url, const char* fault = "error loading url: {0}");
    /// From the next picture on.
    void standIn(engine::SpritePtr sprite) { _standIn = std::move(sprite); }

private:
    void Set(const engine::SpritePtr& sprite);

    engine::Ref<engine::SceneObject> _hourglass;
    std::optional<engine::SpritePtr> _standIn;
    std::string _url;
    engine::Subscription _loading;
};

}  // namespace game
