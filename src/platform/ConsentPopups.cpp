/*
 * Shows the privacy notice, the policy behind it and the terms of service, with texts from the
 * GDPR service. The consent popup holds two pages in one view: a tap on the "gdpr" link leads to
 * the policy, the back button to the notice. Neither tap touches the view directly. It leaves a
 * mark on the popup entity and flags the entity as updated; PopupUpdated then reads the mark,
 * switches the page and removes it. Other web links are handed to the application to open.
 */
#include <boost/algorithm/string/replace.hpp>

#include "app/EngineServices.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/Plugins.h"
#include "contexts/Popup.h"
#include "engine/scene/Fields.h"
#include "engine/ui/EventReceiver.h"
#include "engine/ui/Screen.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Text.h"
#include "platform/plugins/GdprService.h"
#include "popups/PlatformPopup.h"
#include "popups/PopupRequests.h"
#include "popups/views/PopupView.h"
#include "ui/input/HandleViewInputSystem.h"
#include "views/ConsentPopupView.h"
#include "views/TermsPopupView.h"

namespace game {

/// The server writes its policy in the markup of web pages: the same in the tags of our texts.
static std::string PolicyToRichText(std::string policy) {
    // The first pair leaves out the closing bracket, so the one in the source also closes the new
    // tag: "<p align='left'>Hi</p>" becomes "<align="left">Hi</align>". Tags that aren't listed
    // pass through unchanged.
    static constexpr std::pair<std::string_view, std::string_view> tags[] = {
        {"<p align='left'", "<align=\"left\""}, {"</p>", "</align>"}, {"<ul>", ""}, {"</ul>", "\n"},
        {"<li>", "\n<line-indent=2%>"},         {"</li>", ""}};
    for (const auto& [from, to] : tags) boost::algorithm::replace_all(policy, from, to);
    return policy;
}

namespace {

using TextRef = engine::Ref<engine::Text>;

// One popup with two pages that share the same title, text and scroll view; the back button tells
// them apart, as it is active on the policy alone.
class ConsentPopupView final : public PopupView {
public:
    static const engine::ComponentClass type;
    PopupAlias GetPopupAlias() const override { return PlatformPopup::ConsentPopup; }

private:
    // Tells a change of page from an ordinary update by the marks on the entity. A change of page
    // doesn't reach the base class, which handles showing and closing requests.
    void PopupUpdated(const PopupRequestComponent& request, PopupEntity& popup) override {
        if (popup.isBackButtonClicked()) {
            ShowNotice();
            // Taken back once used; a mark left in place would send later updates, closing among
            // them, into this branch again.
            popup.isBackButtonClicked(false);
        } else if (popup.hasTextFieldClickAction()) {
            ShowPolicy();
            popup.RemoveTextFieldClickAction();
        } else {
            // An opened popup starts on the notice, even if it was closed on the policy. A closing
            // request leaves the texts alone.
            if (request.Show) ShowNotice();
            PopupView::PopupUpdated(request, popup);
        }
    }

    void ShowNotice() {
        // Puts colour and underline in front of each link: "<link=gdpr>" becomes
        // "<color=#005bcc><u><link=gdpr>". The copying variant is used, so the service's own text
        // isn't altered.
        Show(boost::algorithm::replace_all_copy(Gdpr().GetDescriptionText(), "<link=", "<color=#005bcc><u><link="),
             false);
    }
    void ShowPolicy() { Show(PolicyToRichText(Gdpr().GetPolicyText()), true); }

    void Show(std::string description, bool isPolicy) {
        _backButton->SetActive(isPolicy);
        _title->text(Gdpr().GetTitleText());
        _description->text(std::move(description));
        // Both pages share one scroll view, so its position is set anew; otherwise a page would
        // open as far down as the last one was scrolled.
        _page->normalizedPosition({0, 1});
    }

    static const GdprService& Gdpr() { return *C().plugins().gdprService(); }

    engine::Ref<engine::SceneObject> _backButton;
    engine::Ref<engine::ScrollView> _page;
    TextRef _title, _description;
};

// Has a single page, so it fills in its texts when shown and passes the request on to the base
// class.
class TermsPopupView final : public PopupView {
public:
    static const engine::ComponentClass type;
    PopupAlias GetPopupAlias() const override { return PlatformPopup::TermsAndServicePopup; }

private:
    void PopupUpdated(const PopupRequestComponent& request, PopupEntity& popup) override {
        // There is no second page to turn to here: the mark is removed and the update ends, with
        // texts and visibility as they were.
        if (popup.hasTextFieldClickAction()) return popup.RemoveTextFieldClickAction();
        if (request.Show) {
            const GdprService& gdpr = *C().plugins().gdprService();
            _title->text(gdpr.GetTitleText());
            _description->text(
                boost::algorithm::replace_all_copy(gdpr.GetDescriptionText(), "<link=", "<color=#005bcc><u><link="));
            _button->text(gdpr.GetButtonText());
        }
        PopupView::PopupUpdated(request, popup);
    }

    TextRef _title, _description, _button;
};

/// On a text with links: the one called "gdpr" leads to the policy, the others out of the game.
class OpenGDPRPopupByLink final : public engine::Component, public engine::EventReceiver {
public:
    static const engine::ComponentClass type;

    bool Receives(engine::EventKind kind) const override { return kind == engine::EventKind::PointerClick; }

    void OnEvent(engine::EventKind, const engine::EventData& data) override {
        // Event data comes as a base type; if it isn't pointer data there is no position to look
        // up, and the event is ignored.
        const auto* pointer = dynamic_cast<const engine::PointerInputData*>(data.get());
        if (!pointer) return;
        // The pointer's position is turned into world coordinates first, as LinkAt is asked with
        // that point.
        const engine::Vector2 point = engine::Screen::current().ToWorld(pointer->position);
        const std::optional<std::string> link = object().GetComponent<engine::Text>()->LinkAt(point);
        if (link) Open(*link);
    }

private:
    static void Open(const std::string& link) {
        Contexts& contexts = Contexts::sharedInstance();
        if (link == "gdpr") {
            PopupEntity* popup = GetPopupEntity(contexts.popup(), PlatformPopup::ConsentPopup);
            // The policy is a page of the consent popup, so without that popup's entity the link
            // does nothing.
            if (!popup) return;
            // The mark goes on before the update flag, so that the view finds it when it is told
            // to update.
            popup->ReplaceTextFieldClickAction(link);
            popup->isPopupUpdated(true);
        } else if (link.starts_with("https://") || link.starts_with("http://")) {
            contexts.dI().application()->OpenUrl(link);
        }
    }
};

}  // namespace

// The names in quotes tie the fields to the objects of the scene, so renaming one here means
// renaming it there too.
const engine::ComponentClass ConsentPopupView::type =
    engine::Describe<ConsentPopupView>("ConsentPopupView",
                                       {{"back", &ConsentPopupView::_backButton},
                                        {"page", &ConsentPopupView::_page},
                                        {"title", &ConsentPopupView::_title},
                                        {"description", &ConsentPopupView::_description}},
                                       {}, &PopupView::type);
const engine::ComponentClass TermsPopupView::type =
    engine::Describe<TermsPopupView>("TermsPopupView",
                                     {{"title", &TermsPopupView::_title},
                                      {"description", &TermsPopupView::_description},
                                      {"button", &TermsPopupView::_button}},
                                     {}, &PopupView::type);
const engine::ComponentClass OpenGDPRPopupByLink::type = engine::Describe<OpenGDPRPopupByLink>("OpenGDPRPopupByLink");

// Constructed during static initialisation, with the view's name and a function that adds the
// handlers; nothing else in this file refers to it.
static const ViewInput consentInput(ViewsLookup::ConsentPopupViewName, [](Contexts& contexts,
                                                                          HandleViewInputSystem& on) {
    on.OnClick(ViewsLookup::ConsentPopupView::Accept,
               [&] { ClosePopup(contexts.popup(), PlatformPopup::ConsentPopup); });
    on.OnClick(ViewsLookup::ConsentPopupView::BackButton, [&] {
        PopupEntity* popup = GetPopupEntity(contexts.popup(), PlatformPopup::ConsentPopup);
        if (!popup) return;
        // Asks for the notice by a mark; ConsentPopupView::PopupUpdated turns the page and clears
        // it.
        popup->isBackButtonClicked(true);
        popup->isPopupUpdated(true);
    });
});

static const ViewInput termsInput(ViewsLookup::TermsPopupViewName, [](Contexts& contexts, HandleViewInputSystem& on) {
    on.OnClick(ViewsLookup::TermsPopupView::Accept,
               [&] { ClosePopup(contexts.popup(), PlatformPopup::TermsAndServicePopup); });
});

}  // namespace game
