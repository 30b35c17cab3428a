#pragma once

#include "app/DataGroup.h"
#include "contexts/Cleanup.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/GameResources.h"
#include "ui/ComponentListView.h"

namespace game {

/// One board of the lobby, or the gap before the special ones. Its view id is the board's index.
class LobbyLevelIconListViewItem final : public ComponentListViewItem<GameInfoEntity> {
public:
    static const engine::ComponentClass type;

    void Updated(GameInfoEntity* board) override;
    void Updated(const LevelIconResourceComponent& resource);

    bool isEmpty() const { return !_levelInfo; }
    /// The player has touched this board.
    engine::Subject<LevelInfoComponent> Selected;

    Bindable<bool> IsGap{*this, "IsGap"};
    Bindable<std::string> BoardName{*this, "BoardName"};
    Bindable<engine::SpritePtr> IconSprite{*this, "IconSprite"};
    Bindable<engine::SpritePtr> BoardSprite{*this, "BoardSprite"};
    Bindable<engine::SpritePtr> BageSprite{*this, "BageSprite"};
    Bindable<bool> IsBageEnabled{*this, "IsBageEnabled"};
    Bindable<std::int64_t> BetValue{*this, "BetValue"};
    Bindable<bool> IsUnlockRootEnabled{*this, "IsUnlockRootEnabled"};
    Bindable<std::string> UnlockLabelText{*this, "UnlockLabelText"};
    Bindable<float> DownloadProgress{*this, "DownloadProgress"};
    Bindable<bool> HasJackpot{*this, "HasJackpot"};
    Bindable<std::string> StartJackpotValue{*this, "StartJackpotValue"};
    Bindable<bool> HasQuestBoardBadge{*this, "HasQuestBoardBadge"};

    DataGroup<GameFlowEntity, StartLevelComponent> StartLevel{*this, &LobbyLevelIconListViewItem::UpdateProgress};
    DataGroup<GameResourcesEntity, BoardResourcesDownloadProgressComponent> BoardDownloadProgress{
        *this, &LobbyLevelIconListViewItem::UpdateProgress};
    DataGroup<GameInfoEntity, JackpotInfoComponent> JackpotInfoData{
        *this, &LobbyLevelIconListViewItem::UpdatedJackpotInfoData, ecs::GroupEvent::Added,
        [this](const GameInfoEntity& jackpot) { return jackpot.jackpotInfo().LevelId == ViewId; }};
    DataGroup<CleanupEntity, JackpotInfoComponent> JackpotCleanupData{
        *this, &LobbyLevelIconListViewItem::UpdatedJackpotCleanupData};
    DataGroup<GameInfoEntity, QuestsMinBetComponent> QuestsMinBet{
        *this, &LobbyLevelIconListViewItem::SwitchTopQuestBadge, ecs::GroupEvent::AddedOrRemoved};
    DataGroup<GameInfoEntity, TopQuestLocationsComponent> TopQuestLocations{
        *this, &LobbyLevelIconListViewItem::SwitchTopQuestBadge, ecs::GroupEvent::AddedOrRemoved};
    DataGroup<GameInfoEntity, BjLevelInfoCalculatedBetComponent> BjCalculatedBet{
        *this, &LobbyLevelIconListViewItem::UpdateBets, ecs::GroupEvent::AddedOrRemoved,
        [this](const GameInfoEntity& bet) { return bet.bjLevelInfoCalculatedBet().Index == ViewId; }};

private:
    void ViewEnable() override;

    bool isBackgammon() const { return _levelInfo && _levelInfo->Type == LocationTypeEnum::Backgammon; }
    void OnButtonClick();
    void UpdateBets();
    void SwitchTopQuestBadge();
    void UpdateProgress();
    void ShowLoading(bool isLoading);
    void UpdatedJackpotInfoData();
    void UpdatedJackpotCleanupData();

    std::optional<LevelInfoComponent> _levelInfo;
    engine::Ref<engine::SceneObject> _progressWidget;
    engine::Subscription _loaderTimer;
};

}  // namespace game
