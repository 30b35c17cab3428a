/*
 * Declares a single place in the lobby's row and the data it listens to. Groups that concern one
 * board filter by ViewId, while those shared by the whole lobby call a method that does the
 * comparing itself. What is shown depends on _levelInfo, which Updated sets for a board and resets
 * for the gap.
 */
#pragma once

#include "app/DataGroup.h"
#include "backend/LocationTypeEnum.h"
#include "contexts/Cleanup.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/GameResources.h"
#include "engine/scene/SceneObject.h"

namespace engine {
class Image;
class Slider;
class Text;
}  // namespace engine

namespace game {

/// One board of the lobby, or the gap before the special ones. Its view id is the board's index.
class LobbyLevelIconListViewItem final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

    // Call it with null for the gap. The board's info is copied, so the entity isn't kept.
    void Updated(GameInfoEntity* board);

    // Ask this before trusting ViewId, which keeps its last value in a gap.
    bool isEmpty() const { return !_levelInfo; }
    // Read from the scene, so it's true to the board only after Updated has run for it.
    bool isLocked() const { return _lock->activeSelf(); }
    /// The player has touched this board.
    engine::Subject<LevelInfoComponent> Selected;

    // The filter looks at ViewId when it runs, not when the group is made, so one item can serve
    // different boards in turn.
    DataGroup<GameResourcesEntity, LevelIconResourceComponent> IconResource{
        *this, &LobbyLevelIconListViewItem::UpdatedIconResource, ecs::GroupEvent::Added,
        [this](const GameResourcesEntity& icon) { return icon.levelIconResource().LevelIndex == ViewId; }};
    // Removal matters as well: once the start is gone, UpdateProgress hides the bar and restores
    // the light.
    DataGroup<GameFlowEntity, StartLevelComponent> StartLevel{*this, &LobbyLevelIconListViewItem::UpdateProgress,
                                                              AddedOrRemoved};
    // One progress for whichever board is loading; UpdateProgress matches it with StartLevel.
    DataGroup<GameResourcesEntity, BoardResourcesDownloadProgressComponent> BoardDownloadProgress{
        *this, &LobbyLevelIconListViewItem::UpdateProgress};
    DataGroup<GameInfoEntity, JackpotInfoComponent> JackpotInfoData{
        *this, &LobbyLevelIconListViewItem::UpdatedJackpotInfoData, ecs::GroupEvent::Added,
        [this](const GameInfoEntity& jackpot) { return jackpot.jackpotInfo().LevelId == ViewId; }};
    // Tells of jackpots that have ended, where JackpotInfoData only hears of added ones.
    DataGroup<CleanupEntity, JackpotInfoComponent> JackpotCleanupData{
        *this, &LobbyLevelIconListViewItem::UpdatedJackpotCleanupData};
    // The quest badge depends on this and the next group, so a change in either one checks it
    // again.
    DataGroup<GameInfoEntity, QuestsMinBetComponent> QuestsMinBet{
        *this, &LobbyLevelIconListViewItem::SwitchTopQuestBadge, AddedOrRemoved};
    DataGroup<GameInfoEntity, TopQuestLocationsComponent> TopQuestLocations{
        *this, &LobbyLevelIconListViewItem::SwitchTopQuestBadge, AddedOrRemoved};
    // Its removal counts too: the bet then falls back to 0.
    DataGroup<GameInfoEntity, BjLevelInfoCalculatedBetComponent> BjCalculatedBet{
        *this, &LobbyLevelIconListViewItem::UpdateBets, AddedOrRemoved,
        [this](const GameInfoEntity& bet) { return bet.bjLevelInfoCalculatedBet().Index == ViewId; }};
    DataGroup<GameInfoEntity, LobbyBoardComponent> LobbyBoard{*this, &LobbyLevelIconListViewItem::UpdateHighlight,
                                                              AddedOrRemoved};

private:
    // False for the gap, so callers may read _levelInfo after a true answer.
    bool isBackgammon() const { return _levelInfo && _levelInfo->Type == LocationTypeEnum::Backgammon; }
    std::int64_t Bet() const;
    void OnButtonClick();
    void ShowBoard(const GameInfoEntity& board);
    void ShowPicture(const engine::SpritePtr& picture);
    void UpdatedIconResource();
    void UpdateHighlight();
    void UpdateBets();
    void SwitchTopQuestBadge();
    void UpdateProgress();
    void UpdatedJackpotInfoData();
    void UpdatedJackpotCleanupData();

    // Empty for the gap and before the first Updated.
    std::optional<LevelInfoComponent> _levelInfo;
    engine::Ref<engine::SceneObject> _board, _gap, _highlight, _open, _lock, _jackpot, _quest, _decks;
    /// Each stands on the card twice: an open board has it in colour, a locked one in grey.
    std::vector<engine::Ref<engine::Image>> _pictures, _tables;
    engine::Ref<engine::Image> _badge;
    engine::Ref<engine::Text> _name, _neededLevel, _jackpotAmount, _decksText, _percent;
    /// On the card, and on the button of the one in the middle.
    std::vector<engine::Ref<engine::Text>> _bets;
    engine::Ref<engine::Slider> _progress;
};

}  // namespace game
