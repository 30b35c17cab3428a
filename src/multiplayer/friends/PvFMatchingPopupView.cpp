/*
 * Keeps the host informed while a friend is awaited: the invitation code, the time left, and a
 * button that copies the code. Two data groups feed the texts, one from the code component and one
 * from the matching timer, with dashes standing in where there is no value. Closing creates an
 * input entity and does not touch the matching state here.
 */
#include "contexts/Input.h"
#include "contexts/PlayWithFriends.h"
#include "contexts/Popup.h"
#include "contexts/Timers.h"
#include "engine/platform/Device.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Text.h"
#include "multiplayer/MatchingPopupView.h"
#include "multiplayer/friends/Friends.h"
#include "popups/Bubbles.h"
#include "popups/MultiplayerPopup.h"
#include "ui/input/HandleViewInputSystem.h"
#include "ui/input/InputBlocking.h"
#include "util/DateTime.h"
#include "views/PvFMatchingPopupView.h"

namespace game {
namespace {

void CopyCode(Contexts& contexts) {
    const std::string code = InviteCode(contexts.playWithFriends());
    // With no code yet, the clipboard keeps its content, no bubble claims a copy, and the button
    // is not blocked.
    if (code.empty()) return;
    engine::ClipboardText(code);
    ShowInfoBubble(contexts.popup(), "Invitation code copied!");
    BlockInput(contexts.input(), "CopyInviteCodeButton", 60);
}

/// The host waits for a friend, and has the code to tell.
class PvFMatchingPopupView final : public MatchingPopupView {
public:
    static const engine::ComponentClass type;

    PopupAlias GetPopupAlias() const override { return MultiplayerPopup::PvFMatching; }

    // Listens for removal as well, so that a code that is gone gives way to the dashes.
    DataGroup<PlayWithFriendsEntity, MatchingInviteCodeComponent> InviteCode{
        *this, &PvFMatchingPopupView::UpdatedInviteCode, AddedOrRemoved};
    // Timers of other kinds may share the context, so the filter checks that a type is present
    // before it compares it.
    DataGroup<TimersEntity, TimeLeft, TimerState> Wait{
        *this, &PvFMatchingPopupView::UpdatedWait, ecs::GroupEvent::Added, [](const TimersEntity& timer) {
            return timer.hasTimerType() && timer.timerType().Value == TimerName::PvFMatching;
        }};

private:
    void PopupUpdated(const PopupRequestComponent& request, PopupEntity& popup) override {
        MatchingPopupView::PopupUpdated(request, popup);
        // The dashes are set just when no matching timer exists; otherwise the time already
        // painted by UpdatedWait would be wiped.
        if (request.Show && !Wait) _timerText->text("--:--");
    }

    void UpdatedInviteCode() { _codeText->text(InviteCode && !InviteCode->Value.empty() ? InviteCode->Value : "--"); }

    void UpdatedWait() {
        // The arrow operator reads TimeLeft, the first component, so the state has to be fetched
        // by its type. A timer in any other state shows dashes, whatever time it has left.
        const bool isRunning = Wait.Get<TimerState>().Value == TimerStatus::Running;
        _timerText->text(isRunning ? FormatTimeSpanMSOnly(Wait->Value) : "--:--");
    }

    engine::Ref<engine::Text> _codeText, _timerText;
};

const engine::ComponentClass PvFMatchingPopupView::type = engine::Describe<PvFMatchingPopupView>(
    "PvFMatchingPopupView", {{"code", &PvFMatchingPopupView::_codeText}, {"timer", &PvFMatchingPopupView::_timerText}},
    {}, &MatchingPopupView::type);

const ViewInput input(ViewsLookup::PvFMatchingPopupViewName, [](Contexts& contexts, HandleViewInputSystem& on) {
    on.OnClick(ViewsLookup::PvFMatchingPopupView::CloseButton,
               [&] { contexts.input().CreateEntity().isMatchingClose(true); });
    on.OnClick(ViewsLookup::PvFMatchingPopupView::CopyInviteCodeButton, [&] { CopyCode(contexts); });
});

}  // namespace
}  // namespace game
