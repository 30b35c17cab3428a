#pragma once

#include "app/ReactiveViewBase.h"

namespace game {

class LobbyLevelIconListViewItem;

/// Marks the board that the lobby recommends.
class LobbyLevelHighlightView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

private:
    void ViewEnable() override;
    void ViewDisable() override;
    void LevelBoardHighLight();

    engine::Ref<engine::SceneObject> _highlightImage;
    engine::Ref<LobbyLevelIconListViewItem> _levelItemView;
};

}  // namespace game
