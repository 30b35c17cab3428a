/*
 * Shows a picture with a text, or the text alone when there is no picture.
 */
#include "events/treasure_portal/module/UIView_TextImageTuple.h"

#include "engine/scene/Fields.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

namespace game::treasureportal {

const engine::ComponentClass UIView_TextImageTuple::type = engine::Describe<UIView_TextImageTuple>(
    "UIView_TextImageTuple", {{"picture", &UIView_TextImageTuple::_image}, {"text", &UIView_TextImageTuple::_text}});

void UIView_TextImageTuple::Init(engine::SpritePtr picture, std::string text) {
    // Tested before the sprite is moved on, as picture can't be relied on afterwards.
    _image->enabled(picture != nullptr);
    _image->sprite(std::move(picture));
    _text->text(std::move(text));
}

}  // namespace game::treasureportal
