#pragma once

#include "popups/views/PopupView.h"

namespace engine {
class Image;
class Text;
}  // namespace engine

namespace game {

/// A board has opened to the player.
class LevelUnlockedPopup final : public PopupView {
public:
    static const engine::ComponentClass type;

    PopupAlias GetPopupAlias() const override { return PopupAlias::LevelUnlocked; }

private:
    void PopupUpdated(const PopupRequestComponent& request, PopupEntity& popup) override;

    engine::Ref<engine::Image> _levelImage;
    engine::Ref<engine::Text> _levelNameText;
    /// Not for the very first board.
    engine::Ref<engine::SceneObject> _bragContainer;
};

}  // namespace game
