/*
 * Shows a friend's invitation and handles the answer to it. PopupUpdated copies the inviter's
 * portrait, name and level and the offered terms from the popup entity into the view. Accepting
 * sets the matching state to Join, while closing leaves that state alone and creates an input
 * entity asking for the return to the pregame.
 */
#include "contexts/Input.h"
#include "contexts/PlayWithFriends.h"
#include "contexts/Popup.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Text.h"
#include "popups/MultiplayerPopup.h"
#include "popups/views/PopupView.h"
#include "ui/input/HandleViewInputSystem.h"
#include "ui/widgets/UrlImage.h"
#include "util/Numbers.h"
#include "views/PvFInvitationPopupView.h"

namespace game {
namespace {

/// Who invites, and to what.
class PvFInvitationPopupView final : public PopupView {
public:
    static const engine::ComponentClass type;

    PopupAlias GetPopupAlias() const override { return MultiplayerPopup::PvFInvitationPopup; }

private:
    void PopupUpdated(const PopupRequestComponent& request, PopupEntity& popup) override {
        // Without settings the fields keep what they showed before, but the base class still gets
        // the update. The request's Show is not looked at here, so an update that hides the popup
        // fills the fields as well.
        if (popup.hasInvitationPopupSettings()) {
            const InvitationPopupSettingsComponent& invitation = popup.invitationPopupSettings();
            _portrait->Show(invitation.AvatarUrl);
            _nickname->text(invitation.Nickname);
            _level->text(std::to_string(invitation.Level));
            _bet->text(ToPriceFormat(invitation.MinBet, 100'000));
            // The unit is part of the text, so 30 seconds per move reads "30 sec".
            _time->text(std::to_string(invitation.SecPerMove) + " sec");
        }
        PopupView::PopupUpdated(request, popup);
    }

    engine::Ref<UrlImage> _portrait;
    engine::Ref<engine::Text> _nickname, _level, _bet, _time;
};

}  // namespace

// Defined outside the unnamed namespace that holds the class, which is allowed because game
// encloses it.
const engine::ComponentClass PvFInvitationPopupView::type =
    engine::Describe<PvFInvitationPopupView>("PvFInvitationPopupView",
                                             {{"portrait", &PvFInvitationPopupView::_portrait},
                                              {"nickname", &PvFInvitationPopupView::_nickname},
                                              {"level", &PvFInvitationPopupView::_level},
                                              {"bet", &PvFInvitationPopupView::_bet},
                                              {"time", &PvFInvitationPopupView::_time}},
                                             {}, &PopupView::type);

static const ViewInput input(ViewsLookup::PvFInvitationPopupViewName,
                             [](Contexts& contexts, HandleViewInputSystem& on) {
                                 on.OnClick(ViewsLookup::PvFInvitationPopupView::Accept, [&] {
                                     contexts.playWithFriends().ReplacePvFMatchingState(PvFMatchingState::Join);
                                 });
                                 // The request travels as a new entity in the input context, so
                                 // nothing is closed or changed in this handler itself.
                                 on.OnClick(ViewsLookup::PvFInvitationPopupView::CloseButton,
                                            [&] { contexts.input().CreateEntity().isReturnToPvFPregame(true); });
                             });

}  // namespace game
