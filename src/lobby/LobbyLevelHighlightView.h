#pragma once

#include "app/ReactiveViewBase.h"

namespace game {

/// Marks the board that the lobby recommends. It stands inside the board's LobbyLevelIconListViewItem.
class LobbyLevelHighlightView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

private:
    void ViewEnable() override;
    void ViewDisable() override;
    void LevelBoardHighLight();

    engine::Ref<engine::SceneObject> _highlightImage;
};

}  // namespace game
