#pragma once

#include <string>

#include "engine/assets/Assets.h"
#include "engine/scene/SceneObject.h"

namespace engine {
class Image;
class Text;
}  // namespace engine

namespace game::treasureportal {

/// A picture, and a word or figure with it.
class UIView_TextImageTuple final : public engine::Component {
public:
    static const engine::ComponentClass type;

    void Init(engine::SpritePtr picture, std::string text);

private:
    engine::Ref<engine::Image> _image;
    engine::Ref<engine::Text> _text;
};

}  // namespace game::treasureportal
