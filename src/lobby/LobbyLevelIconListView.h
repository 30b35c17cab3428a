#pragma once

#include "contexts/Input.h"
#include "contexts/Popup.h"
#include "lobby/LobbyLevelIconListViewItem.h"
#include "popups/PopupTable.h"
#include "ui/ComponentListView.h"

namespace game {

/// The lobby's boards in a row: the regular ones, then a gap and the special ones. While the card of a board is open,
/// the others make room for it.
class LobbyLevelIconListView final : public ComponentListView<GameInfoEntity, LobbyLevelIconListViewItem> {
public:
    static const engine::ComponentClass type;

    /// The place of a board among the items; -1 when it isn't there.
    int IndexOf(const std::string& boardIndex) const;

    /// First of all: the others speak of boards that are there.
    DataGroup<GameInfoEntity, LevelInfoComponent> LevelInfo{*this, &LobbyLevelIconListView::UpdatedLevelInfo,
                                                            AddedOrRemoved};
    DataGroup<GameInfoEntity, LevelInfoLockComponent> LevelInfoLock{*this, &LobbyLevelIconListView::UpdatedLevelInfo,
                                                                    AddedOrRemoved};
    DataGroup<GameInfoEntity, LobbyBoardComponent> LobbyBoard{*this, &LobbyLevelIconListView::UpdatedLobbyBoard};
    DataGroup<GameInfoEntity, SelectedBoardComponent> SelectedBoard{*this,
                                                                    &LobbyLevelIconListView::UpdatedSelectedBoard};
    DataGroup<GameFlowEntity, GameplayResourcesStateComponent> GameplayResourcesLoading{
        *this, &LobbyLevelIconListView::UpdateBoardScrollBlock, AddedOrRemoved};
    DataGroup<GameFlowEntity, StartLevelComponent> StartLevel{*this, &LobbyLevelIconListView::UpdatedStartLevel};
    DataGroup<PopupEntity, PopupRequestComponent, PopupShowingComponent> DescriptionPopup{
        *this, &LobbyLevelIconListView::UpdatedDescriptionPopup, ecs::GroupEvent::Added,
        [](const PopupEntity& popup) { return IsBoardCard(popup.popupRequest().Alias); }};
    DataGroup<CleanupEntity, UiPopupPlayAnimationComponent> DescriptionPopupClosed{
        *this, &LobbyLevelIconListView::UpdatedDescriptionPopupClosed, ecs::GroupEvent::Added,
        [](const CleanupEntity& closed) { return IsBoardCard(closed.uiPopupPlayAnimation().Alias); }};

    engine::Subject<engine::Unit> LobbyBoardChanged, SelectedBoardChanged, LevelInfoChanged;
    engine::Subject<bool> LobbyBoardScrollBlocked;
    /// With the place of the board whose card has closed.
    engine::Subject<int> ForceUpdatedAfterPopupClose;

    bool isScrollBlocked() const;

private:
    std::vector<GameInfoEntity*> OnSort(std::vector<GameInfoEntity*> boards) override;
    void OnItemEnabled(LobbyLevelIconListViewItem& item) override;
    void OnItemSelected(const LevelInfoComponent& board);

    void UpdatedLobbyBoard() { LobbyBoardChanged.Next({}); }
    void UpdatedSelectedBoard() { SelectedBoardChanged.Next({}); }
    void UpdatedLevelInfo();
    void UpdatedStartLevel() {}
    void UpdateBoardScrollBlock() { LobbyBoardScrollBlocked.Next(isScrollBlocked()); }
    void UpdatedDescriptionPopup();
    void UpdatedDescriptionPopupClosed();

    void SlideInOut(bool slideIn, std::function<void()> completed = {});
    void OpenPregamePopup();

    float _boardsSlideTime = .3f, _boardDescriptionPopupWidth = 530;
    int _selectedItemIndex = -1, _slide = 0;
    std::map<LobbyLevelIconListViewItem*, engine::Subscription> _selections;
};

}  // namespace game
