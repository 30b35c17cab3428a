/*
 * Draws one place in the row of boards. Updated gives it a board or the gap and fills the whole
 * card once; after that the data groups call the smaller methods, each of which refreshes its own
 * part. Those methods can also run for a gap, so the ones that need the level info test for it. A
 * touch leaves through Selected with the board's info.
 */
#include "lobby/LobbyLevelIconListViewItem.h"

#include <cmath>

#include "engine/scene/Fields.h"
#include "engine/ui/Image.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "events/EventBadgeView.h"
#include "lobby/BoardCard.h"
#include "util/Format.h"
#include "util/Numbers.h"

namespace game {

const engine::ComponentClass LobbyLevelIconListViewItem::type = engine::Describe<LobbyLevelIconListViewItem>(
    "LobbyLevelIconListViewItem",
    {{"board", &LobbyLevelIconListViewItem::_board},
     {"gap", &LobbyLevelIconListViewItem::_gap},
     {"highlight", &LobbyLevelIconListViewItem::_highlight},
     {"open", &LobbyLevelIconListViewItem::_open},
     {"lock", &LobbyLevelIconListViewItem::_lock},
     {"jackpot", &LobbyLevelIconListViewItem::_jackpot},
     {"quest", &LobbyLevelIconListViewItem::_quest},
     {"progress", &LobbyLevelIconListViewItem::_progress},
     {"percent", &LobbyLevelIconListViewItem::_percent},
     {"pictures", &LobbyLevelIconListViewItem::_pictures},
     {"tables", &LobbyLevelIconListViewItem::_tables},
     {"badge", &LobbyLevelIconListViewItem::_badge},
     {"board-name", &LobbyLevelIconListViewItem::_name},
     {"needed-level", &LobbyLevelIconListViewItem::_neededLevel},
     {"jackpot-amount", &LobbyLevelIconListViewItem::_jackpotAmount},
     {"bets", &LobbyLevelIconListViewItem::_bets},
     {"decks", &LobbyLevelIconListViewItem::_decks},
     {"decks-text", &LobbyLevelIconListViewItem::_decksText}},
    {{"Select", &LobbyLevelIconListViewItem::OnButtonClick}}, &ReactiveViewBase::type);

// A null board makes this the gap: the level info is dropped and the rest of the card stays as it
// was, hidden under the inactive board object.
void LobbyLevelIconListViewItem::Updated(GameInfoEntity* board) {
    _board->SetActive(board);
    _gap->SetActive(!board);
    if (!board) return _levelInfo.reset();
    _levelInfo = board->levelInfo();
    ViewId = _levelInfo->Index;
    // The filters of these three groups compare with ViewId, which has just changed. They must be
    // loaded again after it, or the card would show the icon, jackpot and bet of the board that
    // was here before.
    for (DataGroupBase* ofThisBoard :
         std::initializer_list<DataGroupBase*>{&IconResource, &JackpotInfoData, &BjCalculatedBet})
        ofThisBoard->Load();
    // Has to come before UpdatedIconResource: it sets the built-in picture, which would otherwise
    // cover the server's.
    ShowBoard(*board);
    EventBadgeView::InitiateAll(object(), ViewId);
    UpdateHighlight();
    UpdatedIconResource();
    UpdateBets();
    UpdatedJackpotInfoData();
}

void LobbyLevelIconListViewItem::ShowBoard(const GameInfoEntity& board) {
    _name->text(_levelInfo->Name);
    const std::string place = PlaceOf(*_levelInfo);
    for (const auto& table : _tables) table->sprite(engine::Sprite::Find("boards/" + place + "-small"));
    _decks->SetActive(_levelInfo->DecksAmount > 0);
    _decksText->text(Format("{0} {0:deck|decks}", _levelInfo->DecksAmount));
    // Until the server's picture has come.
    ShowPicture(engine::Sprite::Find("places/" + place + "-card"));
    const bool isLocked = board.hasLevelInfoLock();
    _open->SetActive(!isLocked);
    _lock->SetActive(isLocked);
    // The last picture is the copy for a locked board. The needed level is read only under a lock,
    // since an open board has no lock component.
    _pictures.back()->object().SetActive(isLocked);
    if (isLocked) _neededLevel->text(Format("Level {0}", board.levelInfoLock().NeededLevel));
}

/// Marks the board that the lobby puts before the player.
void LobbyLevelIconListViewItem::UpdateHighlight() {
    _highlight->SetActive(LobbyBoard && LobbyBoard->HighlightBoardId == ViewId);
}

void LobbyLevelIconListViewItem::ShowPicture(const engine::SpritePtr& picture) {
    for (const auto& place : _pictures) {
        place->sprite(picture);
        // Without a picture it would be a plain area.
        place->enabled(picture != nullptr);
    }
}

void LobbyLevelIconListViewItem::UpdatedIconResource() {
    // Without a resource the built-in picture stays, but the badge is cleared, as it may belong to
    // an earlier board.
    if (IconResource) ShowPicture(IconResource->Icon);
    const engine::SpritePtr badge = IconResource ? IconResource->SpecialBage : nullptr;
    _badge->sprite(badge);
    _badge->object().SetActive(badge != nullptr);
}

void LobbyLevelIconListViewItem::OnButtonClick() {
    // The gap has no level info, so a touch on it goes nowhere.
    if (_levelInfo) Selected.Next(*_levelInfo);
}

// Backgammon boards carry their bet in the level info. Others use the calculated minimum, and show
// 0 until it's there.
std::int64_t LobbyLevelIconListViewItem::Bet() const {
    if (isBackgammon()) return _levelInfo->Bet;
    return BjCalculatedBet ? BjCalculatedBet->MinBet : 0;
}

void LobbyLevelIconListViewItem::UpdateBets() {
    for (const auto& bet : _bets) bet->text(ToBalanceFormat(Bet()));
    // The quest badge is checked again along with the bets.
    SwitchTopQuestBadge();
}

void LobbyLevelIconListViewItem::SwitchTopQuestBadge() {
    _quest->SetActive(_levelInfo && IsForTopQuest(C().gameInfo(), *_levelInfo));
}

void LobbyLevelIconListViewItem::UpdatedJackpotInfoData() {
    _jackpot->SetActive(JackpotInfoData && !JackpotInfoData->Id.empty());
    // The amount is read only when the test above has passed, so an absent jackpot is never asked
    // for it.
    if (_jackpot->activeSelf()) _jackpotAmount->text(ToBalanceFormat(JackpotInfoData->Amount));
}

void LobbyLevelIconListViewItem::UpdatedJackpotCleanupData() {
    // This group has no filter by board, so a jackpot cleaned up for another board arrives here
    // too and is turned away.
    if (JackpotCleanupData->LevelId == ViewId) _jackpot->SetActive(false);
}

/// A board that is there already has nothing to load.
void LobbyLevelIconListViewItem::UpdateProgress() {
    // The download progress carries no board id, so the level being started tells whose it is.
    // Other cards, and those with no progress yet, count as complete.
    const bool isStarting = isBackgammon() && StartLevel && StartLevel->LevelKey == ViewId;
    const float progress = isStarting && BoardDownloadProgress ? BoardDownloadProgress->Value : 1;
    // At .42 the bar shows, the text is "42%" and the light is .7. At 1 the bar goes and the light
    // is full again.
    _progress->value(progress);
    _progress->object().SetActive(progress < 1);
    _percent->text(Format("{0}%", std::lrint(100 * progress)));
    const float light = progress < 1 ? .7f : 1;
    // Only the front copies, those in colour, are dimmed.
    for (const auto& place : {_pictures.front(), _tables.front()}) place->color({light, light, light, 1});
}

}  // namespace game
