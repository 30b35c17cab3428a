/*
 * Shows or hides the highlight image of one board in the lobby. While the view is enabled, a
 * change of LobbyBoard makes it compare the highlighted id with the ViewId of the list item above
 * it.
 */
#include "app/ReactiveViewBase.h"
#include "engine/scene/Fields.h"
#include "lobby/LobbyLevelIconListViewItem.h"

namespace game {
namespace {

/// Marks the board that the lobby recommends. It stands inside the board's LobbyLevelIconListViewItem.
class LobbyLevelHighlightView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

private:
    void ViewEnable() override {
        // The subscription ends with each disabling, so it's made anew here.
        SubscribeEntitiesWithComponents(
            GameInfoMatcher::LobbyBoard(), [this](const auto&) { LevelBoardHighLight(); },
            ObserveFlags::DisposeOnDisable);
    }

    // Keeps an old mark from showing when the view is enabled again.
    void ViewDisable() override { _highlightImage->SetActive(false); }

    void LevelBoardHighLight() {
        GameInfoContext& gameInfo = C().gameInfo();
        // The id is read afresh each time, since the item may have been given another board. An
        // empty one must not match an empty HighlightBoardId.
        const std::string& board = object().GetComponentInParent<LobbyLevelIconListViewItem>()->ViewId;
        _highlightImage->SetActive(gameInfo.hasLobbyBoard() && !board.empty() &&
                                   gameInfo.lobbyBoard().HighlightBoardId == board);
    }

    engine::Ref<engine::SceneObject> _highlightImage;
};

const engine::ComponentClass LobbyLevelHighlightView::type = engine::Describe<LobbyLevelHighlightView>(
    "LobbyLevelHighlightView", {{"image", &LobbyLevelHighlightView::_highlightImage}}, {}, &ReactiveViewBase::type);

}  // namespace
}  // namespace game
