/*
 * Declares the popup for setting up a table with a friend, with the data groups that drive its
 * repainting. The groups for bet and timer find the selected option, those for the arrows find the
 * state of the buttons, and each is tied to the Updated method that paints it. PopupUpdated fills
 * the level copy these methods fall back on.
 */
#pragma once

#include "app/DataGroup.h"
#include "contexts/PlayWithFriends.h"
#include "contexts/shared/LevelInfo.h"
#include "popups/views/PopupView.h"

namespace engine {
// A declaration is enough here, as the class is just named inside a Ref; code that calls its
// methods needs the full header.
class Text;
class TextField;
}  // namespace engine

namespace game {

class BoardView;

/// The table for friends: its host chooses the terms and invites, its guest enters a code.
class PvFBoardDescriptionPopupView final : public PopupView {
public:
    static const engine::ComponentClass type;

    PopupAlias GetPopupAlias() const override { return PopupAlias::PvFBoardDescriptionPopup; }

    DataGroup<PlayWithFriendsEntity, BetSettingsComponent, SelectedBetComponent> Bet{
        *this, &PvFBoardDescriptionPopupView::UpdatedBet};
    DataGroup<PlayWithFriendsEntity, TimerSettingsComponent, SelectedTimerComponent> Timer{
        *this, &PvFBoardDescriptionPopupView::UpdatedTimer};
    // Both arrow groups share one method, which repaints both pairs whichever of them changed.
    DataGroup<PlayWithFriendsEntity, PopupBetSettingsUIComponent> BetArrows{
        *this, &PvFBoardDescriptionPopupView::UpdatedArrows, ecs::GroupEvent::AddedOrRemoved};
    DataGroup<PlayWithFriendsEntity, PopupTimerSettingsUIComponent> TimerArrows{
        *this, &PvFBoardDescriptionPopupView::UpdatedArrows, ecs::GroupEvent::AddedOrRemoved};

private:
    void ViewAwake() override;
    void PopupUpdated(const PopupRequestComponent& request, PopupEntity& popup) override;
    void UpdatedBet();
    void UpdatedTimer();
    void UpdatedArrows();
    void SetCode(const std::string& typed);

    engine::Ref<BoardView> _boardView;
    engine::Ref<engine::Text> _betText, _timeText, _vaultGainText;
    engine::Ref<engine::SceneObject> _vaultPanel;
    engine::Ref<engine::TextField> _codeField;
    engine::Ref<ButtonInput> _reduceBet, _increaseBet, _reduceTime, _increaseTime;
    LevelInfoComponent _level;
    engine::Subscription _typing;
};

}  // namespace game
