#include "lobby/LobbyLevelIconListViewItem.h"

#include "engine/scene/Fields.h"
#include "util/Format.h"
#include "util/Numbers.h"

namespace game {

const engine::ComponentClass LobbyLevelIconListViewItem::type = engine::Describe<LobbyLevelIconListViewItem>(
    "LobbyLevelIconListViewItem", {{"progress", &LobbyLevelIconListViewItem::_progressWidget}},
    {{"Select", &LobbyLevelIconListViewItem::OnButtonClick}}, &AInjectableSource::type);

/// Its pictures are named after the bundle that the board comes in.
static std::string PlaceOf(const LevelInfoComponent& level) {
    const std::string& url = level.ResourcesAtlasUrl;
    return url.substr(url.find_last_of('/') + 1);
}

void LobbyLevelIconListViewItem::ViewEnable() {
    MakeBindReady(false);
    UpdatedJackpotInfoData();
    SwitchTopQuestBadge();
    UpdateBets();
}

void LobbyLevelIconListViewItem::Updated(GameInfoEntity* board) {
    IsGap(!board || !board->hasLevelInfo());
    if (IsGap()) return _levelInfo.reset();
    _levelInfo = board->levelInfo();
    ViewId = _levelInfo->Index;
    UpdateData();
    BoardName(_levelInfo->Name);
    const std::string place = PlaceOf(*_levelInfo);
    BoardSprite(engine::Sprite::Find("boards/" + place + "-small"));
    // Until the server's picture has come.
    IconSprite(engine::Sprite::Find("places/" + place + "-card"));
    IsUnlockRootEnabled(board->hasLevelInfoLock());
    if (board->hasLevelInfoLock()) UnlockLabelText(Format("Level {0}", board->levelInfoLock().NeededLevel));
    UpdateBets();
    SwitchTopQuestBadge();
    UpdatedJackpotInfoData();

    for (const GameResourcesEntity& entity :
         C().gameResources().GetGroup(GameResourcesMatcher::LevelIconResource()).entities())
        if (entity.levelIconResource().LevelIndex == ViewId) Updated(entity.levelIconResource());
}

void LobbyLevelIconListViewItem::Updated(const LevelIconResourceComponent& resource) {
    IconSprite(resource.Icon);
    BageSprite(resource.SpecialBage);
    IsBageEnabled(resource.SpecialBage != nullptr);
}

void LobbyLevelIconListViewItem::OnButtonClick() {
    if (_levelInfo) Selected.Next(*_levelInfo);
}

void LobbyLevelIconListViewItem::UpdateBets() {
    if (!_levelInfo) return;
    if (isBackgammon())
        BetValue(_levelInfo->Bet);
    else
        BetValue(BjCalculatedBet ? BjCalculatedBet->MinBet : 0);
}

/// The quest names boards, or what a match must cost at least.
void LobbyLevelIconListViewItem::SwitchTopQuestBadge() {
    bool isForQuest = false;
    if (isBackgammon() && TopQuestLocations && !TopQuestLocations->Locations.empty())
        isForQuest = std::ranges::any_of(TopQuestLocations->Locations,
                                         [this](int location) { return std::to_string(location) == ViewId; });
    else if (isBackgammon() && QuestsMinBet)
        isForQuest = BetValue() >= QuestsMinBet->Value;
    HasQuestBoardBadge(isForQuest);
}

void LobbyLevelIconListViewItem::UpdatedJackpotInfoData() {
    HasJackpot(JackpotInfoData && !JackpotInfoData->Id.empty());
    if (HasJackpot()) StartJackpotValue(ToBalanceFormat(JackpotInfoData->Amount));
}

void LobbyLevelIconListViewItem::UpdatedJackpotCleanupData() {
    if (JackpotCleanupData && JackpotCleanupData->LevelId == ViewId) HasJackpot(false);
}

void LobbyLevelIconListViewItem::UpdateProgress() {
    if (!isBackgammon() || !StartLevel || StartLevel->LevelKey != ViewId) return;
    DownloadProgress(BoardDownloadProgress ? BoardDownloadProgress->Value : 0);
    if (DownloadProgress() < 1)
        ShowLoading(true);
    else if (_progressWidget->activeSelf())
        _loaderTimer = engine::rx::Frames(2)([this](engine::Unit) { ShowLoading(false); });
}

void LobbyLevelIconListViewItem::ShowLoading(bool isLoading) {
    _loaderTimer.End();
    _progressWidget->SetActive(isLoading);
}

}  // namespace game
