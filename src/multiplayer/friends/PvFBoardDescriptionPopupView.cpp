/*
 * Runs the popup where a table for friends is set up: it paints the board, the bet, the time per
 * move and the arrows, and turns button clicks into matching states. PopupUpdated copies the level
 * out of the popup entity, and the Updated methods paint from the selected options, falling back
 * on that copy when nothing is selected. The data groups call the same methods again when their
 * entities change. Typed codes pass through SetCode to the matching state entity, while Start
 * serves the two buttons that lead on.
 */
#include "app/DataGroup.h"
#include "contexts/PlayWithFriends.h"
#include "contexts/PlayerData.h"
#include "contexts/Popup.h"
#include "contexts/shared/LevelInfo.h"
#include "economy/store/OutOfCoinsCaseEnum.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Text.h"
#include "engine/ui/TextField.h"
#include "gameflow/CanPay.h"
#include "lobby/BoardDescription.h"
#include "multiplayer/friends/Friends.h"
#include "popups/MultiplayerPopup.h"
#include "popups/PopupRequests.h"
#include "popups/views/PopupView.h"
#include "ui/input/ButtonInput.h"
#include "ui/input/HandleViewInputSystem.h"
#include "util/Logger.h"
#include "util/Numbers.h"
#include "views/PvFBoardDescriptionPopupView.h"

namespace game {
namespace {

template <class TArrows>
void ShowArrows(const TArrows& arrows, ButtonInput& reduce, ButtonInput& increase) {
    // With no arrows component both buttons are hidden, and the return below keeps its fields from
    // being read.
    reduce.object().SetActive(arrows && arrows->ShowSettings);
    increase.object().SetActive(arrows && arrows->ShowSettings);
    if (!arrows) return;
    // A shown arrow can still be inactive: with the first of three options selected, reduce is
    // visible but not interactable, while increase is both.
    reduce.SetInteractable(arrows->ActiveLeft, arrows->ActiveLeft);
    increase.SetInteractable(arrows->ActiveRight, arrows->ActiveRight);
}

// Does nothing unless the popup is being shown, and stops with a log entry if it carries no level,
// since the bet may have to come from there.
void Start(Contexts& contexts, PvFMatchingState state) {
    const PopupEntity* popup = GetPopupShowingEntity(contexts.popup(), MultiplayerPopup::PvFBoardDescriptionPopup);
    if (!popup || !popup->popupRequest().Show) return;
    if (!popup->hasLevelInfo()) return Log().Error("No level info");
    // Cleared before the payment check, so an earlier failure is forgotten even when the bet
    // cannot be paid and the state stays as it was.
    contexts.playWithFriends().isPvFMatchingFailed(false);
    const std::int64_t bet = ChosenBet(contexts.playWithFriends(), popup->levelInfo().Bet);
    // The bet is checked for the host's Invite alone; joining goes on to its state without it.
    if (state == PvFMatchingState::Invite && !CanPay(contexts, bet, OutOfCoinsCaseEnum::PWFPregame)) return;
    contexts.playWithFriends().ReplacePvFMatchingState(state);
}

/// The table for friends: its host chooses the terms and invites, its guest enters a code.
class PvFBoardDescriptionPopupView final : public PopupView {
public:
    static const engine::ComponentClass type;

    PopupAlias GetPopupAlias() const override { return MultiplayerPopup::PvFBoardDescriptionPopup; }

    // An entity must have both components to match, so this finds the chosen option among those
    // offered, and the arrow operator reads its bet settings.
    DataGroup<PlayWithFriendsEntity, BetSettingsComponent, SelectedBetComponent> Bet{
        *this, &PvFBoardDescriptionPopupView::UpdatedBet};
    DataGroup<PlayWithFriendsEntity, TimerSettingsComponent, SelectedTimerComponent> Timer{
        *this, &PvFBoardDescriptionPopupView::UpdatedTimer};
    // Removal counts too: when the component goes, the arrows have to be hidden.
    DataGroup<PlayWithFriendsEntity, PopupBetSettingsUIComponent> BetArrows{
        *this, &PvFBoardDescriptionPopupView::UpdatedArrows, AddedOrRemoved};
    DataGroup<PlayWithFriendsEntity, PopupTimerSettingsUIComponent> TimerArrows{
        *this, &PvFBoardDescriptionPopupView::UpdatedArrows, AddedOrRemoved};

private:
    void ViewAwake() override {
        _typing = _codeField->changed([this](const std::string& typed) { SetCode(typed); });
    }

    void PopupUpdated(const PopupRequestComponent& request, PopupEntity& popup) override {
        if (request.Show && popup.hasLevelInfo()) {
            // Must come before the Updated calls, which read the bet and the time from this copy
            // when no option is selected.
            _level = popup.levelInfo();
            ShowBoard(*_boardView, popup);
            _codeField->text("");
            UpdatedBet();
            UpdatedTimer();
            UpdatedArrows();
        }
        PopupView::PopupUpdated(request, popup);
    }

    void UpdatedBet() {
        // The gain is worked out from the bet actually displayed, so both change together; a gain
        // of zero hides the panel.
        const std::int64_t bet = Bet ? Bet->MinBet : _level.Bet, gain = VaultGain(C(), _level, bet);
        _betText->text(ToBalanceFormat(bet));
        _vaultPanel->SetActive(gain > 0);
        _vaultGainText->text(ToBalanceFormat(gain));
    }

    void UpdatedTimer() {
        // The cast drops fractions of a second, so 30.5 would show as 30 when the board's own time
        // is used.
        const auto seconds = static_cast<int>(_level.TimeForMove.totalSeconds());
        _timeText->text(std::to_string(Timer ? Timer->SecondsPerMove : seconds));
    }

    void UpdatedArrows() {
        ShowArrows(BetArrows, *_reduceBet, *_increaseBet);
        ShowArrows(TimerArrows, *_reduceTime, *_increaseTime);
    }

    /// A code has nothing but digits; what stands between them in a message comes along when it is copied.
    void SetCode(const std::string& typed) {
        std::string code = typed;
        std::erase_if(code, [](char letter) { return letter < '0' || letter > '9'; });
        // Text with other characters is written back stripped, and this call stores nothing:
        // "12-34" puts "1234" in the field. Text of digits alone, or none at all, passes on to the
        // state entity.
        if (code != typed) return _codeField->text(code);
        if (PlayWithFriendsEntity* state = C().playWithFriends().pvFMatchingStateEntity())
            state->ReplaceMatchingInviteCode(code);
    }

    engine::Ref<BoardView> _boardView;
    engine::Ref<engine::Text> _betText, _timeText, _vaultGainText;
    engine::Ref<engine::SceneObject> _vaultPanel;
    engine::Ref<engine::TextField> _codeField;
    engine::Ref<ButtonInput> _reduceBet, _increaseBet, _reduceTime, _increaseTime;
    LevelInfoComponent _level;
    // Declared last and so destroyed first, while the fields used by its callback still exist.
    engine::Subscription _typing;
};

// The initializer of a static member counts as class scope, which is why it may name the private
// fields.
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

// The arrow buttons of this view get their handlers in PvFSettingsFeature.cpp, under the same view
// name.
const ViewInput input(ViewsLookup::PvFBoardDescriptionPopupViewName, [](Contexts& contexts, HandleViewInputSystem& on) {
    using namespace ViewsLookup::PvFBoardDescriptionPopupView;
    on.OnClick(CloseButton, [&] { CloseByButton(contexts.popup(), MultiplayerPopup::PvFBoardDescriptionPopup); });
    on.OnClick(PlayButton, [&] { Start(contexts, PvFMatchingState::Invite); });
    on.OnClick(JoinButton, [&] { Start(contexts, PvFMatchingState::ShowInvitationSettingsPopup); });
});

}  // namespace
}  // namespace game
