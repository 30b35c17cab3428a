#pragma once

#include <functional>

#include "engine/ui/Graphic.h"

namespace engine {
class Selectable;
class Image;
class Text;
}  // namespace engine

namespace game::luckyheist {

/// The winning box, alone on the table.
class WinScreen final : public engine::Component {
public:
    static const engine::ComponentClass type;

    void Show(std::int64_t reward, const engine::SpritePtr& picture, bool isLastLevel, std::function<void()> collected);
    void Hide() { object().SetActive(false); }

private:
    void Collect();

    engine::Ref<engine::Text> _reward;
    engine::Ref<engine::Image> _picture;
    /// Only when there is no further level.
    engine::Ref<engine::SceneObject> _finalWin;
    engine::Ref<engine::Selectable> _collectButton;
    std::function<void()> _collected;
};

}  // namespace game::luckyheist
