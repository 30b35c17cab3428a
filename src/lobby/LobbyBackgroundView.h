#pragma once

#include "app/DataGroup.h"
#include "contexts/GameInfo.h"
#include "contexts/GameResources.h"

namespace engine {
class Image;
}

namespace game {

/// The view behind the boards: its own picture until the server has sent another.
class LobbyBackgroundView : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

    LobbyBackgroundView() : LobbyBackgroundView(LobbyBackgroundType::Regular) {}

    DataGroup<GameResourcesEntity, LobbyBackgroundComponent> LobbyBackground;

protected:
    explicit LobbyBackgroundView(LobbyBackgroundType kind);

    engine::Image& image() const;

private:
    void UpdatedLobbyBackground();
};

/// The one of the special boards comes in over the other while the lobby shows them.
class LobbySpecialBoardsBackgroundView final : public LobbyBackgroundView {
public:
    static const engine::ComponentClass type;

    LobbySpecialBoardsBackgroundView() : LobbyBackgroundView(LobbyBackgroundType::Special) {}

    DataGroup<GameInfoEntity, SwitchLobbyTypeComponent> LobbyBoard{
        *this, &LobbySpecialBoardsBackgroundView::UpdatedLobbyBoard};

private:
    void ViewEnable() override;
    void UpdatedLobbyBoard();

    int _fade = 0;
};

}  // namespace game
