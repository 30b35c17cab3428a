#include "lobby/LobbyLevelHighlightView.h"

#include "engine/scene/Fields.h"
#include "lobby/LobbyLevelIconListViewItem.h"

namespace game {

const engine::ComponentClass LobbyLevelHighlightView::type = engine::Describe<LobbyLevelHighlightView>(
    "LobbyLevelHighlightView", {{"image", &LobbyLevelHighlightView::_highlightImage}}, {}, &ReactiveViewBase::type);

void LobbyLevelHighlightView::ViewEnable() {
    SubscribeEntitiesWithComponents(
        GameInfoMatcher::LobbyBoard(), [this](const auto&) { LevelBoardHighLight(); }, ObserveFlags::DisposeOnDisable);
}

void LobbyLevelHighlightView::ViewDisable() { _highlightImage->SetActive(false); }

void LobbyLevelHighlightView::LevelBoardHighLight() {
    GameInfoContext& gameInfo = C().gameInfo();
    const std::string& board = object().GetComponentInParent<LobbyLevelIconListViewItem>()->ViewId;
    _highlightImage->SetActive(gameInfo.hasLobbyBoard() && !board.empty() &&
                               gameInfo.lobbyBoard().HighlightBoardId == board);
}

}  // namespace game
