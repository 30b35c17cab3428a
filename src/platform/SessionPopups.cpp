/*
 * Covers the popups for an interrupted game: expired session, lost connection, reconnecting,
 * waiting, and a session that is to be continued here. The views only fill in texts, while the
 * button handlers below act on the contexts. Two of the buttons ask for a reload and close their
 * popup. Continuing a session asks the server first: input on the popup is blocked, an accepted
 * answer closes it and refreshes the game's state, and the block is lifted at the end.
 */
#include "app/BuildSettings.h"
#include "app/DataGroup.h"
#include "backend/Ask.h"
#include "backend/requests/SessionContinueRequest.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/Popup.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Text.h"
#include "popups/GamePopup.h"
#include "popups/PlatformPopup.h"
#include "popups/PopupRequests.h"
#include "popups/views/PopupView.h"
#include "ui/input/HandleViewInputSystem.h"
#include "views/ConnectionLostPopupView.h"
#include "views/SessionExpiredPopupView.h"
#include "views/SwitchSessionPopupView.h"

namespace game {
namespace {

using TextRef = engine::Ref<engine::Text>;

// Takes its texts from the expiration data rather than from the popup's request, through the data
// group's callback.
class SessionExpiredPopupView final : public PopupView {
public:
    static const engine::ComponentClass type;
    PopupAlias GetPopupAlias() const override { return PlatformPopup::SessionExpired; }

    DataGroup<GameFlowEntity, SessionExpiredComponent> ExpirationData{*this,
                                                                      &SessionExpiredPopupView::UpdatedExpirationData};

private:
    void UpdatedExpirationData() {
        // Idle time has its own header and message; any other type gets the general ones.
        const bool isIdle = ExpirationData->ExpirationType == SessionExpiredType::IdleTime;
        _header->text(isIdle ? IdleTimeHeader : NotAutorizedHeader);
        // In a browser the player has to refresh the page, elsewhere to reload the game. An idle
        // player on WebGL reads "Your session has expired due to inactivity." and, on the next
        // line, "Refresh the page to start over."
        const bool isPage = BuildSettings::CurrentPlatform() == BuildPlatform::WebGL;
        _message->text(std::string(isIdle ? IdleTimerMessage : NotAutorizedMessage) +
                       (isPage ? "\nRefresh the page to start over." : "\nReload the game to start over."));
    }

    static constexpr char NotAutorizedHeader[] = "SESSION EXPIRED", IdleTimeHeader[] = "LONG TIME NO SEE...",
                          NotAutorizedMessage[] = "Your session has expired.",
                          IdleTimerMessage[] = "Your session has expired due to inactivity.";

    TextRef _header, _message;
};

// Has no texts to fill in; it gives its alias, and the base class does the rest. Its button is
// handled by switchSessionInput.
class SwitchSessionPopupView final : public PopupView {
public:
    static const engine::ComponentClass type;
    PopupAlias GetPopupAlias() const override { return PlatformPopup::SwitchSessionPopup; }
};

// One popup for several messages: whoever opens it can attach texts, and without them it speaks of
// the internet connection.
class ConnectionLostPopupView final : public PopupView {
public:
    static const engine::ComponentClass type;
    PopupAlias GetPopupAlias() const override { return PlatformPopup::ConnectionLost; }

private:
    void PopupUpdated(const PopupRequestComponent& request, PopupEntity& popup) override {
        // The attached texts replace the defaults as a whole, not one by one, so a component with
        // an empty title shows an empty title.
        const TextsInPopupComponent texts =
            popup.hasTextsInPopup() ? popup.textsInPopup()
                                    : TextsInPopupComponent{"OK", "Please check your internet connection and try again",
                                                            "CONNECTION FAILED"};
        _title->text(texts.TitleText);
        _body->text(texts.BodyText);
        _button->text(texts.ButtonText);
        PopupView::PopupUpdated(request, popup);
    }

    TextRef _title, _body, _button;
};

// Needs nothing beyond its alias and the base class, and no input is set up for it in this file.
class ReconnectionPopup final : public PopupView {
public:
    static const engine::ComponentClass type;
    PopupAlias GetPopupAlias() const override { return PlatformPopup::Reconnection; }
};

// Shows a message while the player waits, if the popup entity carries one.
class WaitingPopupView final : public PopupView {
public:
    static const engine::ComponentClass type;
    PopupAlias GetPopupAlias() const override { return GamePopup::Waiting; }

private:
    void PopupUpdated(const PopupRequestComponent& request, PopupEntity& popup) override {
        if (popup.hasInfoMessage()) _text->text(popup.infoMessage().Message);
        // Without a message the text object is switched off, so words left from an earlier wait
        // aren't seen.
        _text->object().SetActive(popup.hasInfoMessage());
        PopupView::PopupUpdated(request, popup);
    }

    TextRef _text;
};

}  // namespace

// The names in quotes are what the scene's fields are matched by; they must change together with
// the scene.
const engine::ComponentClass SessionExpiredPopupView::type = engine::Describe<SessionExpiredPopupView>(
    "SessionExpiredPopupView",
    {{"header", &SessionExpiredPopupView::_header}, {"message", &SessionExpiredPopupView::_message}}, {},
    &PopupView::type);
const engine::ComponentClass SwitchSessionPopupView::type =
    engine::Describe<SwitchSessionPopupView>("SwitchSessionPopupView", {}, {}, &PopupView::type);
const engine::ComponentClass ConnectionLostPopupView::type =
    engine::Describe<ConnectionLostPopupView>("ConnectionLostPopupView",
                                              {{"title", &ConnectionLostPopupView::_title},
                                               {"body", &ConnectionLostPopupView::_body},
                                               {"button", &ConnectionLostPopupView::_button}},
                                              {}, &PopupView::type);
const engine::ComponentClass ReconnectionPopup::type =
    engine::Describe<ReconnectionPopup>("ReconnectionPopup", {}, {}, &PopupView::type);
const engine::ComponentClass WaitingPopupView::type =
    engine::Describe<WaitingPopupView>("WaitingPopupView", {{"text", &WaitingPopupView::_text}}, {}, &PopupView::type);

static const ViewInput sessionExpiredInput(ViewsLookup::SessionExpiredPopupViewName,
                                           [](Contexts& contexts, HandleViewInputSystem& on) {
                                               on.OnClick(ViewsLookup::SessionExpiredPopupView::ReloadButton, [&] {
                                                   // Just raises a flag in the game flow; the reload
                                                   // itself is done by whatever watches it.
                                                   contexts.gameFlow().isReloadApplication(true);
                                                   ClosePopup(contexts.popup(), PlatformPopup::SessionExpired);
                                               });
                                           });

static const ViewInput connectionLostInput(ViewsLookup::ConnectionLostPopupViewName,
                                           [](Contexts& contexts, HandleViewInputSystem& on) {
                                               on.OnClick(ViewsLookup::ConnectionLostPopupView::ReloadButton, [&] {
                                                   contexts.gameFlow().isReloadApplication(true);
                                                   ClosePopup(contexts.popup(), PlatformPopup::ConnectionLost);
                                               });
                                           });

/// While the server is asked, further taps do nothing.
static void BlockSwitchSession(PopupContext& popups, bool isBlocked) {
    PopupEntity* popup = GetPopupEntity(popups, PlatformPopup::SwitchSessionPopup);
    // The popup may be gone by the time the answer ends, and then there is nothing left to
    // unblock.
    if (!popup) return;
    popup->isBlockPopupInput(isBlocked);
    // The flag for input alone doesn't announce itself to the view; this marks the popup as
    // changed.
    popup->isPopupUpdated(true);
}

/// One tap is enough, also while the server is out of reach.
static void ContinueSession(Contexts& contexts, engine::Subscription& answer) {
    const PopupEntity* popup = GetPopupShowingEntity(contexts.popup(), PlatformPopup::SwitchSessionPopup);
    // Passes on just the first tap on a popup that is showing: the block set below stops a second
    // one until the request has ended.
    if (!popup || !popup->popupRequest().Show || popup->isBlockPopupInput()) return;
    // Set before the request goes out, so that no tap can slip in between.
    BlockSwitchSession(contexts.popup(), true);
    // These lambdas run after this function has returned. They capture contexts, which refers to
    // an object outside, and find the popup again by its alias; a captured local such as popup
    // would dangle.
    const auto onAnswer = [&](const Request<SessionContinueRequest>& answered) {
        // A refusal leaves the popup open and the game as it is; onEnd then lifts the block, and
        // the player can try again.
        if (answered.isRefused()) return;
        ClosePopup(contexts.popup(), PlatformPopup::SwitchSessionPopup);
        // The session goes on here, so the page's top panel buttons are released and the level
        // infos are asked for anew.
        contexts.gameFlow().isBlockJsTopPanelButtons(false);
        contexts.gameInfo().isUpdateLevelInfos(true);
    };
    const auto onEnd = [&] { BlockSwitchSession(contexts.popup(), false); };
    // The subscription is stored with the caller, since a local one would end with this function
    // while the answer is still on its way.
    answer = SendPatiently(contexts, SessionContinueRequest())(onAnswer, engine::LogFailure, onEnd);
}

static const ViewInput switchSessionInput(ViewsLookup::SwitchSessionPopupViewName, [](Contexts& contexts,
                                                                                      HandleViewInputSystem& on) {
    // The captures of this lambda are const, so the subscription sits behind a shared pointer
    // through which it can still be assigned. Copies of the handler share the same one.
    on.OnClick(ViewsLookup::SwitchSessionPopupView::ContinueAnyway,
               [&, answer = std::make_shared<engine::Subscription>()] { ContinueSession(contexts, *answer); });
});

}  // namespace game
