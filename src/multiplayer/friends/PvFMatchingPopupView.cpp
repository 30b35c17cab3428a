#include "multiplayer/friends/PvFMatchingPopupView.h"

#include "app/ViewsLookup.h"
#include "contexts/Input.h"
#include "contexts/Popup.h"
#include "engine/platform/Device.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Text.h"
#include "multiplayer/friends/Friends.h"
#include "popups/Bubbles.h"
#include "ui/input/HandleViewInputSystem.h"
#include "ui/input/InputBlocking.h"
#include "util/DateTime.h"

namespace game {

const engine::ComponentClass PvFMatchingPopupView::type = engine::Describe<PvFMatchingPopupView>(
    "PvFMatchingPopupView", {{"code", &PvFMatchingPopupView::_codeText}, {"timer", &PvFMatchingPopupView::_timerText}},
    {}, &MatchingPopupView::type);

void PvFMatchingPopupView::PopupUpdated(const PopupRequestComponent& request, PopupEntity& popup) {
    MatchingPopupView::PopupUpdated(request, popup);
    if (request.Show && !Wait) _timerText->text("--:--");
}

void PvFMatchingPopupView::UpdatedInviteCode() {
    _codeText->text(InviteCode && !InviteCode->Value.empty() ? InviteCode->Value : "--");
}

void PvFMatchingPopupView::UpdatedWait() {
    const bool isRunning = Wait.Get<TimerState>().Value == TimerStatus::Running;
    _timerText->text(isRunning ? FormatTimeSpanMSOnly(Wait->Value) : "--:--");
}

static void CopyCode(Contexts& contexts) {
    const std::string code = InviteCode(contexts.playWithFriends());
    if (code.empty()) return;
    engine::ClipboardText(code);
    ShowInfoBubble(contexts.popup(), "Invitation code copied!");
    BlockInput(contexts.input(), "CopyInviteCodeButton", 60);
}

static const ViewInput input(ViewsLookup::PvFMatchingPopupViewName, [](Contexts& contexts, HandleViewInputSystem& on) {
    on.OnClick(ViewsLookup::PvFMatchingPopupView::CloseButton,
               [&] { contexts.input().CreateEntity().isMatchingClose(true); });
    on.OnClick(ViewsLookup::PvFMatchingPopupView::CopyInviteCodeButton, [&] { CopyCode(contexts); });
});

}  // namespace game
