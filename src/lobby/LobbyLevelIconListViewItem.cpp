#include "lobby/LobbyLevelIconListViewItem.h"

#include "engine/animation/Tween.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Canvas.h"
#include "util/Format.h"
#include "util/Numbers.h"

namespace game {

const engine::ComponentClass LobbyLevelIconListViewItem::type = engine::Describe<LobbyLevelIconListViewItem>(
    "LobbyLevelIconListViewItem",
    {{"board", &LobbyLevelIconListViewItem::_boardItemRect},
     {"progress", &LobbyLevelIconListViewItem::_progressWidget}},
    {{"Select", &LobbyLevelIconListViewItem::OnButtonClick}}, &AInjectableSource::type);

/// Its pictures are named after the bundle that the board comes in.
static std::string PlaceOf(const LevelInfoComponent& level) {
    const std::string& url = level.ResourcesAtlasUrl;
    return url.substr(url.find_last_of('/') + 1);
}

void LobbyLevelIconListViewItem::ViewEnable() {
    if (!_canvas) _canvas = object().GetComponent<engine::CanvasGroup>();
    MakeBindReady(false);
    UpdatedJackpotInfoData();
    SwitchTopQuestBadge();
    UpdateBets();
}

void LobbyLevelIconListViewItem::Updated(GameInfoEntity* board) {
    engine::CancelTween(_alphaTween);
    if (!board || !board->hasLevelInfo()) {
        _levelInfo.reset();
        _canvas->alpha = 0;
        _canvas->receivesHits = false;
        return;
    }
    _canvas->alpha = 1;
    _canvas->receivesHits = true;
    _levelInfo = board->levelInfo();
    ViewId = _levelInfo->Index;
    UpdateData();
    BoardName(_levelInfo->Name);
    BoardSprite(engine::Sprite::Find("boards/" + PlaceOf(*_levelInfo) + "-small"));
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
    if (_levelInfo && !IsUnlockRootEnabled()) Selected.Next(*_levelInfo);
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

void LobbyLevelIconListViewItem::HideTween(bool hide, float fadeTime) {
    engine::CancelTween(_alphaTween);
    const float from = _canvas->alpha, to = hide ? 0 : 1;
    _alphaTween = engine::StartTween(
        object(), {{fadeTime, [this, from, to](float share) { _canvas->alpha = from + (to - from) * share; }}});
}

void LobbyLevelIconListViewItem::SlideTween(float slideDistance, bool slideIn, float time, float delay) {
    engine::CancelTween(_slideTween);
    const float from = _boardItemRect->anchoredPosition().x;
    if (!_savedPositionX) _savedPositionX = from;
    const float to = *_savedPositionX + (slideIn ? 0 : slideDistance);
    if (slideIn) _savedPositionX.reset();
    const auto move = [this, from, to](float share) {
        _boardItemRect->anchoredPosition({from + (to - from) * share, _boardItemRect->anchoredPosition().y});
    };
    _slideTween = engine::StartTween(object(), {{delay, {}}, {time, move, engine::Ease::OutCubic}});
}

}  // namespace game
