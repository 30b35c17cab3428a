/*
 * Reports the steps that lead to a match with a friend: the button in the top bar, the board card,
 * the popup with the invite code, and the invitation. The first three need at most the invite code
 * from the play-with-friends context. The invitation rows read their settings from the popup
 * entity, and share one condition that keeps them from being sent without those settings.
 */
#include "analytics/EventTable.h"
#include "app/Features.h"
#include "contexts/PlayWithFriends.h"
#include "contexts/Popup.h"
#include "popups/MultiplayerPopup.h"
#include "popups/PopupRequests.h"
#include "views/PvFBoardDescriptionPopupView.h"
#include "views/PvFInvitationPopupView.h"
#include "views/PvFMatchingPopupView.h"
#include "views/TopBarPanelView.h"

namespace game {

// Takes the first entity in the group that has a code and ignores further ones; with none, the
// code is sent empty.
static std::string InviteCode(Contexts& contexts) {
    for (const PlayWithFriendsEntity& match :
         contexts.playWithFriends().GetGroup(PlayWithFriendsMatcher::MatchingInviteCode()).entities())
        return match.matchingInviteCode().Value;
    return "";
}

// Uses the popup that the moment carries, and otherwise looks the invitation up by its alias. A
// popup without invitation settings counts as none, so callers have a single null check to make.
static const PopupEntity* FindInvitation(const Moment& moment) {
    const PopupEntity* popup =
        moment.popup ? moment.popup : GetPopupEntity(moment.contexts.popup(), MultiplayerPopup::PvFInvitationPopup);
    return popup && popup->hasInvitationPopupSettings() ? popup : nullptr;
}

// The pointer becomes a bool: null means that the row is skipped.
static bool HasInvitation(const Moment& moment) { return FindInvitation(moment); }

// Dereferences the result of FindInvitation directly, so each row that uses this must have
// HasInvitation as its condition.
static BIAttributes DescribeInvitation(const Moment& moment) {
    const InvitationPopupSettingsComponent& match = FindInvitation(moment)->invitationPopupSettings();
    return {{"bet", match.MinBet}, {"sec_per_move", match.SecPerMove}};
}

/// Matches with friends, until they begin.
void PlayWithFriendsBIFeature(ecs::Feature& events, Contexts& contexts) {
    using namespace ViewsLookup;
    namespace Card = PvFBoardDescriptionPopupView;
    // Joining and copying send the same invite code under different keys, "code" and
    // "invitation_code", hence the two functions.
    const auto describeJoining = [](Contexts& contexts) { return BIAttributes{{"code", InviteCode(contexts)}}; };
    const auto describeCopy = [](Contexts& contexts) {
        return BIAttributes{{"invitation_code", InviteCode(contexts)}};
    };
    AddEvents(events, contexts, "pvf_button",
              {{Clicked(TopBarPanelViewName, TopBarPanelView::PlayWithFriendButton), "Click"}});
    AddEvents(events, contexts, "pvf_pregame",
              {
                  {Opened(MultiplayerPopup::PvFBoardDescriptionPopup), "Show"},
                  {Clicked(PvFBoardDescriptionPopupViewName, Card::PlayButton), "Click", "invite"},
                  {Clicked(PvFBoardDescriptionPopupViewName, Card::JoinButton), "Click", "join", describeJoining},
                  {Clicked(PvFBoardDescriptionPopupViewName, Card::CloseButton), "Click", "close"},
              });
    AddEvents(events, contexts, "pvf_matching",
              {
                  {Opened(MultiplayerPopup::PvFMatching), "Show"},
                  {Clicked(PvFMatchingPopupViewName, PvFMatchingPopupView::CloseButton), "Click", "close"},
                  {Clicked(PvFMatchingPopupViewName, PvFMatchingPopupView::CopyInviteCodeButton), "Click", "copy",
                   describeCopy},
                  {Closed(MultiplayerPopup::PvFMatching), "Closed"},
              });
    // Builds the row for one button and always attaches HasInvitation, which DescribeInvitation
    // depends on.
    const auto answer = [](int button, const char* word) {
        return EventRow{Clicked(PvFInvitationPopupViewName, button, HasInvitation), "click", word, DescribeInvitation};
    };
    AddEvents(events, contexts, "pvf_game_invitation_popup",
              {
                  {Opened(MultiplayerPopup::PvFInvitationPopup, HasInvitation), "show", "", DescribeInvitation},
                  answer(PvFInvitationPopupView::Accept, "accept"),
                  answer(PvFInvitationPopupView::CloseButton, "close"),
                  {Closed(MultiplayerPopup::PvFInvitationPopup, HasInvitation), "close", "", DescribeInvitation},
              });
}

}  // namespace game
