/*
 * Declares the popup in which the host waits for a friend. Its two groups watch the invitation
 * code and the matching timer and call the method that paints each.
 */
#pragma once

#include "contexts/PlayWithFriends.h"
#include "contexts/Timers.h"
#include "multiplayer/MatchingPopupView.h"

namespace game {

/// The host waits for a friend, and has the code to tell.
class PvFMatchingPopupView final : public MatchingPopupView {
public:
    static const engine::ComponentClass type;

    PopupAlias GetPopupAlias() const override { return PopupAlias::PvFMatching; }

    DataGroup<PlayWithFriendsEntity, MatchingInviteCodeComponent> InviteCode{
        *this, &PvFMatchingPopupView::UpdatedInviteCode, ecs::GroupEvent::AddedOrRemoved};
    // A match needs time left and state together, so UpdatedWait can read both without testing for
    // either.
    DataGroup<TimersEntity, TimeLeft, TimerState> Wait{
        *this, &PvFMatchingPopupView::UpdatedWait, ecs::GroupEvent::Added, [](const TimersEntity& timer) {
            return timer.hasTimerType() && timer.timerType().Value == TimerName::PvFMatching;
        }};

private:
    void PopupUpdated(const PopupRequestComponent& request, PopupEntity& popup) override;
    void UpdatedInviteCode();
    void UpdatedWait();

    engine::Ref<engine::Text> _codeText, _timerText;
};

}  // namespace game
