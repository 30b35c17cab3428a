/*
 * Declares the search popup and binds its contents to game data. Each DataGroup watches one
 * component and names the method to call when it changes; that method then reads the group,
 * testing it first where the entity may be absent. The three opponent groups share
 * UpdatedOpponent, so name, level and avatar can arrive separately and in any order.
 */
#pragma once

#include "app/DataGroup.h"
#include "contexts/GameInfo.h"
#include "contexts/OpponentData.h"
#include "match/GameplayPlayerType.h"
#include "popups/MultiplayerPopup.h"
#include "popups/views/PopupView.h"

namespace engine {
class Image;
class Text;
}  // namespace engine

namespace game {

class MatchingAnimationController;

/// The player on one side, and on the other whoever is found.
class MatchingPopupView : public PopupView {
public:
    static const engine::ComponentClass type;

    PopupAlias GetPopupAlias() const override { return MultiplayerPopup::Matching; }

    // Listens to Added only: UpdatedPlayer reads Player without a test, so it mustn't run after a
    // removal.
    DataGroup<GameInfoEntity, PlayerInfoComponent> Player{
        *this, &MatchingPopupView::UpdatedPlayer, ecs::GroupEvent::Added,
        [](const GameInfoEntity& entity) { return entity.playerInfo().Type == GameplayPlayerType::Player; }};
    // Both sides carry PlayerInfoComponent, so the Type filter decides which entity lands here.
    DataGroup<GameInfoEntity, PlayerInfoComponent> Opponent{
        *this, &MatchingPopupView::UpdatedOpponent, AddedOrRemoved,
        [](const GameInfoEntity& entity) { return entity.playerInfo().Type == GameplayPlayerType::Opponent; }};
    DataGroup<OpponentDataEntity, NameComponent> OpponentName{*this, &MatchingPopupView::UpdatedOpponent,
                                                              AddedOrRemoved};
    DataGroup<OpponentDataEntity, entitybased::LevelComponent> OpponentLevel{*this, &MatchingPopupView::UpdatedOpponent,
                                                                             AddedOrRemoved};
    // Only its presence counts, none of its values.
    DataGroup<GameInfoEntity, MatchingCloseButtonEnabledComponent> CloseButtonEnabled{
        *this, &MatchingPopupView::UpdatedCloseButtonEnabled, AddedOrRemoved};

protected:
    void PopupUpdated(const PopupRequestComponent& request, PopupEntity& popup) override;

private:
    void ViewEnable() override;
    void UpdatedPlayer();
    void UpdatedOpponent();
    void UpdatedCloseButtonEnabled();
    void SetCloseButton(bool isInteractable);

    engine::Ref<MatchingAnimationController> _reel;
    engine::Ref<engine::Text> _playerName, _playerLevel, _opponentName, _opponentLevel;
    engine::Ref<engine::Image> _playerPortrait;
    // Optional in the description, so it is tested before each use; the other references are used
    // untested.
    engine::Ref<engine::SceneObject> _opponentLevelFrame;
    engine::Ref<ButtonInput> _closeButton;
};

}  // namespace game
