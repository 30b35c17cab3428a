/*
 * Keeps the row of boards in step with the game data and leads the player from a touch to the
 * board's card and back. A touched open board becomes a StartLevelComponent. When its card shows,
 * the neighbours slide aside and the card learns the board's position; when it closes, they slide
 * back and the board's index goes out to listeners. Input is blocked in between through
 * isOpenLocationInputBlocker, which several methods here switch on and off, so each path that sets
 * it needs one that clears it.
 */
#include "lobby/LobbyLevelIconListView.h"

#include <cmath>

#include "backend/reports/LocationType.h"
#include "backend/reports/ReportEvent.h"
#include "engine/animation/Tween.h"
#include "engine/scene/Fields.h"
#include "gameflow/GameStates.h"
#include "gameflow/StartLevelFeature.h"
#include "lobby/CarouselDepth.h"
#include "popups/PopupRequests.h"
#include "ui/input/InputBlocking.h"
#include "util/Logger.h"

namespace game {

static const Logger logger(typeid(LobbyLevelIconListView));

const engine::ComponentClass LobbyLevelIconListView::type =
    engine::Describe<LobbyLevelIconListView>("LobbyLevelIconListView",
                                             {{"template", &LobbyLevelIconListView::_itemTemplate},
                                              {"root", &LobbyLevelIconListView::_itemsRoot},
                                              {"slide-time", &LobbyLevelIconListView::_boardsSlideTime},
                                              {"popup-width", &LobbyLevelIconListView::_boardDescriptionPopupWidth}},
                                             {}, &ReactiveViewBase::type);

void LobbyLevelIconListView::UpdatedLevelInfo() {
    // The items are rebuilt before the signal, so that a listener who asks for an index gets one
    // from the new row.
    Show(C().gameInfo().GetGroup(GameInfoMatcher::LevelInfo()));
    LevelInfoChanged.Next({});
}

// The index counts the gap too: with three regular boards the gap is 3 and the first special board
// 4. The gap is skipped by isEmpty, because its ViewId isn't cleared when it loses its board.
int LobbyLevelIconListView::IndexOf(const std::string& boardIndex) const {
    const auto found =
        std::ranges::find_if(Items(), [&](const auto* item) { return !item->isEmpty() && item->ViewId == boardIndex; });
    return found == Items().end() ? -1 : static_cast<int>(found - Items().begin());
}

bool LobbyLevelIconListView::isScrollBlocked() const {
    // Both are needed: a board's card must be chosen and the board be in preparation.
    return IsBoardChosen(C().popup()) && IsPreparingBoard(C().gameFlow());
}

// Challenges and invitations are dropped first, then the rest is sorted by Order. The partition is
// stable, so both halves keep that order: regular 1, special 2, regular 3 becomes 1, 3, 2.
std::vector<GameInfoEntity*> LobbyLevelIconListView::OnSort(std::vector<GameInfoEntity*> boards) {
    const auto info = [](const GameInfoEntity* board) -> const LevelInfoComponent& { return board->levelInfo(); };
    std::erase_if(boards, [&](auto* board) { return info(board).IsChallenge || info(board).Invite; });
    std::ranges::stable_sort(boards, {}, [&](auto* board) { return info(board).Order; });
    const auto special = std::ranges::stable_partition(boards, [&](auto* board) { return !info(board).IsSpecial; });
    // The null entry is the gap, which LobbyLevelIconListViewItem::Updated shows for a null board.
    // It goes in even when no special board has come yet. With the feature off, the special boards
    // are cut away and there is no gap.
    if (C().gameInfo().isSpecialBoardsEnabled())
        boards.insert(special.begin(), nullptr);
    else
        boards.erase(special.begin(), special.end());
    return boards;
}

void LobbyLevelIconListView::OnItemEnabled(LobbyLevelIconListViewItem& item) {
    // Keyed by the item, so enabling the same one again replaces its subscription and a touch
    // isn't handled twice.
    _selections[&item] = item.Selected([this](const LevelInfoComponent& board) { OnItemSelected(board); });
}

static void SendBoardEvent(Contexts& contexts, const LevelInfoComponent& board) {
    const std::string type = LocationType(contexts, board.Index, &board);
    BIAttributes attributes;
    if (type != "break_the_board") attributes.Add("location_id", board.Index);
    attributes.Add("location_type", type);
    ReportEvent(contexts.bI(), "board", "click", "", std::move(attributes));
}

/// One at a time.
static void ChooseBoard(Contexts& contexts, const LevelInfoComponent& board) {
    GameFlowContext& gameFlow = contexts.gameFlow();
    // A start is pending already. The blocker that OnItemSelected has just set is lifted, and no
    // second start or report is made.
    if (gameFlow.hasStartLevel()) return gameFlow.isOpenLocationInputBlocker(false);
    gameFlow.Put(StartLevelComponent{
        .LevelKey = board.Index, .NeedBoardDescriptionPopup = true, .IsAchievements = board.IsAchievements});
    SendBoardEvent(contexts, board);
}

/// A locked board only comes to the middle.
void LobbyLevelIconListView::OnItemSelected(const LevelInfoComponent& board) {
    logger.Debug("LobbyLevelIconListView.OnItemSelected {0}", board.Index);
    if (IsInputBlocked(C().input())) return;
    const int index = IndexOf(board.Index);
    // SelectedBoard holds a place in the row, not a board id, so it's only good for the present
    // order of items.
    if (Items()[index]->isLocked()) return C().gameInfo().ReplaceSelectedBoard(index);
    C().gameFlow().isOpenLocationInputBlocker(true);
    ChooseBoard(C(), board);
}

void LobbyLevelIconListView::UpdatedDescriptionPopup() {
    // The scroll block is sent out before the early returns, as it has to follow the popup even
    // when no level is starting.
    UpdateBoardScrollBlock();
    if (!StartLevel) return;
    // With a card that isn't to be shown, the method ends with the blocker on. OpenPregamePopup
    // takes it off for one that is.
    C().gameFlow().isOpenLocationInputBlocker(true);
    if (!DescriptionPopup || !DescriptionPopup->Show) return;
    SlideInOut(false);
    OpenPregamePopup();
}

void LobbyLevelIconListView::UpdatedDescriptionPopupClosed() {
    UpdateBoardScrollBlock();
    if (!StartLevel) return;
    // Input comes back only once the boards are in place again. The index follows two frames
    // later, when the list may be gone, hence the test of self. The exchange leaves -1 behind, so
    // an index is handed out once.
    SlideInOut(true, [this] {
        C().gameFlow().isOpenLocationInputBlocker(false);
        engine::rx::Frames(2)([this, self = engine::Ref<LobbyLevelIconListView>(this)](engine::Unit) {
            if (self) ForceUpdatedAfterPopupClose.Next(std::exchange(_selectedItemIndex, -1));
        }).Forget();
    });
}

/// The others step aside from the board in the middle, or come back.
void LobbyLevelIconListView::SlideInOut(bool slideIn, std::function<void()> completed) {
    C().gameInfo().isSlideAnimationInProgress(true);
    auto& depth = *object().GetComponent<CarouselDepth>();
    // The slide starts from the present room, so one that is turned round midway doesn't jump.
    // Each side gets half the card's width: 530 gives 265.
    const float from = depth.room, to = slideIn ? 0 : _boardDescriptionPopupWidth / 2;
    const auto slide = [&depth, from, to](float share) { depth.room = std::lerp(from, to, share); };
    engine::CancelTween(_slide);
    _slide = engine::StartTween(object(), {{_boardsSlideTime, slide, engine::Ease::OutCubic}},
                                [completed = std::move(completed)] {
                                    // The callback runs while the slide still counts as in
                                    // progress; the flag drops after it.
                                    if (completed) completed();
                                    C().gameInfo().isSlideAnimationInProgress(false);
                                });
}

/// Tells the card where its board stands.
void LobbyLevelIconListView::OpenPregamePopup() {
    // Cleared before the lookup, so that the early return for an absent popup doesn't leave the
    // input blocked.
    C().gameFlow().isOpenLocationInputBlocker(false);
    const PopupAlias alias = GetPregamePopupAlias(C());
    PopupEntity* popup = GetPopupEntity(C().popup(), alias);
    if (!popup) return;
    _selectedItemIndex = IndexOf(StartLevel->LevelKey);
    if (_selectedItemIndex < 0) {
        ClosePopup(C().popup(), alias, *this);
        C().gameFlow().RemoveStartLevel();
        logger.Error("Level with id {0} wasn`t found", StartLevel->LevelKey);
        return;
    }
    // The position is set before the update mark, so whoever reacts to the mark finds it there.
    popup->ReplaceDescriptionPopupBoardPosition(false, Items()[_selectedItemIndex]->transform().position().x, false);
    popup->isPopupUpdated(true);
}

}  // namespace game
