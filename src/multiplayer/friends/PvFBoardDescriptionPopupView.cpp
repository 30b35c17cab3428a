#include "multiplayer/friends/PvFBoardDescriptionPopupView.h"

#include "app/ViewsLookup.h"
#include "contexts/PlayerData.h"
#include "contexts/Popup.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Text.h"
#include "engine/ui/TextField.h"
#include "gameflow/CanPay.h"
#include "lobby/BoardDescription.h"
#include "multiplayer/friends/Friends.h"
#include "popups/PopupRequests.h"
#include "ui/input/ButtonInput.h"
#include "ui/input/HandleViewInputSystem.h"
#include "util/Logger.h"
#include "util/Numbers.h"
#include "util/OutOfCoinsCaseEnum.h"

namespace game {

const engine::ComponentClass PvFBoardDescriptionPopupView::type =
    engine::Describe<PvFBoardDescriptionPopupView>("PvFBoardDescriptionPopupView",
                                                   {{"board", &PvFBoardDescriptionPopupView::_boardView},
                                                    {"bet", &PvFBoardDescriptionPopupView::_betText},
                                                    {"time", &PvFBoardDescriptionPopupView::_timeText},
                                                    {"vault", &PvFBoardDescriptionPopupView::_vaultPanel},
                                                    {"vault-gain", &PvFBoardDescriptionPopupView::_vaultGainText},
                                                    {"code", &PvFBoardDescriptionPopupView::_codeField},
                                                    {"reduce-bet", &PvFBoardDescriptionPopupView::_reduceBet},
                                                    {"increase-bet", &PvFBoardDescriptionPopupView::_increaseBet},
                                                    {"reduce-time", &PvFBoardDescriptionPopupView::_reduceTime},
                                                    {"increase-time", &PvFBoardDescriptionPopupView::_increaseTime}},
                                                   {}, &PopupView::type);

void PvFBoardDescriptionPopupView::ViewAwake() {
    _typing = _codeField->changed([this](const std::string& typed) { SetCode(typed); });
}

void PvFBoardDescriptionPopupView::PopupUpdated(const PopupRequestComponent& request, PopupEntity& popup) {
    if (request.Show && popup.hasLevelInfo()) {
        _level = popup.levelInfo();
        ShowBoard(*_boardView, popup);
        _codeField->text("");
        UpdatedBet();
        UpdatedTimer();
        UpdatedArrows();
    }
    PopupView::PopupUpdated(request, popup);
}

void PvFBoardDescriptionPopupView::UpdatedBet() {
    const std::int64_t bet = Bet ? Bet->MinBet : _level.Bet, gain = VaultGain(C(), _level, bet);
    _betText->text(ToBalanceFormat(bet));
    _vaultPanel->SetActive(gain > 0);
    _vaultGainText->text(ToBalanceFormat(gain));
}

void PvFBoardDescriptionPopupView::UpdatedTimer() {
    const auto seconds = static_cast<int>(_level.TimeForMove.totalSeconds());
    _timeText->text(std::to_string(Timer ? Timer->SecondsPerMove : seconds));
}

template <class TArrows>
static void ShowArrows(const TArrows& arrows, ButtonInput& reduce, ButtonInput& increase) {
    reduce.object().SetActive(arrows && arrows->ShowSettings);
    increase.object().SetActive(arrows && arrows->ShowSettings);
    if (!arrows) return;
    reduce.SetInteractable(arrows->ActiveLeft, arrows->ActiveLeft);
    increase.SetInteractable(arrows->ActiveRight, arrows->ActiveRight);
}

void PvFBoardDescriptionPopupView::UpdatedArrows() {
    ShowArrows(BetArrows, *_reduceBet, *_increaseBet);
    ShowArrows(TimerArrows, *_reduceTime, *_increaseTime);
}

/// A code has nothing but digits; what stands between them in a message comes along when it is copied.
void PvFBoardDescriptionPopupView::SetCode(const std::string& typed) {
    std::string code = typed;
    std::erase_if(code, [](char letter) { return letter < '0' || letter > '9'; });
    if (code != typed) return _codeField->text(code);
    if (PlayWithFriendsEntity* state = C().playWithFriends().pvFMatchingStateEntity())
        state->ReplaceMatchingInviteCode(code);
}

static void Start(Contexts& contexts, PvFMatchingState state) {
    const PopupEntity* popup = GetPopupShowingEntity(contexts.popup(), PopupAlias::PvFBoardDescriptionPopup);
    if (!popup || !popup->popupRequest().Show) return;
    if (!popup->hasLevelInfo()) return Log().Error("No level info");
    contexts.playWithFriends().isPvFMatchingFailed(false);
    const std::int64_t bet = ChosenBet(contexts.playWithFriends(), popup->levelInfo().Bet);
    if (state == PvFMatchingState::Invite && !CanPay(contexts, bet, OutOfCoinsCaseEnum::PWFPregame)) return;
    contexts.playWithFriends().ReplacePvFMatchingState(state);
}

static const ViewInput input(ViewsLookup::PvFBoardDescriptionPopupViewName, [](Contexts& contexts,
                                                                               HandleViewInputSystem& on) {
    using namespace ViewsLookup::PvFBoardDescriptionPopupView;
    on.OnClick(CloseButton, [&] { ClosePopup(contexts.popup(), PopupAlias::PvFBoardDescriptionPopup, {}, true); });
    on.OnClick(PlayButton, [&] { Start(contexts, PvFMatchingState::Invite); });
    on.OnClick(JoinButton, [&] { Start(contexts, PvFMatchingState::ShowInvitationSettingsPopup); });
});

}  // namespace game
