/*
 * Rewrites the web markup in the consent text as rich-text tags once the bootstrap answer is in,
 * and writes the result back to the GDPR service. From the input events it picks clicks on two
 * accept buttons and has the service record the current version as accepted.
 */
#include "start/GdprFeature.h"

#include <boost/algorithm/string/replace.hpp>

#include "app/Features.h"
#include "contexts/Contexts.h"
#include "contexts/Input.h"
#include "contexts/Plugins.h"
#include "platform/plugins/GdprService.h"
#include "util/Logger.h"
#include "views/ConsentPopupView.h"
#include "views/TermsPopupView.h"

namespace game {
std::string ConvertTagsToLinks(std::string text) {
    // The first entry ends before the closing bracket, which stays in the text and closes the new
    // tag.
    static constexpr std::pair<std::string_view, std::string_view> tags[] = {{"<p align='center'", "<align=\"center\""},
                                                                             {"</p>", "</align>"},
                                                                             {"</a>", "</u></color></link>"},
                                                                             {"<br/>", "\n"}};
    for (const auto& [from, to] : tags) boost::algorithm::replace_all(text, from, to);
    for (const std::string_view opening : {"<a target='_blank' href='", "<a href='event:"}) {
        for (std::size_t at = text.find(opening); at != text.npos; at = text.find(opening, at + 1)) {
            const std::size_t end = text.find("'>", at + opening.size());
            // An opening without its end stays as it is, and so do later ones of its kind, since
            // no end can follow them either.
            if (end == text.npos) break;
            // The end is replaced first: the new opening has another length and would shift it.
            // The bracket after the quote is kept.
            text.replace(end, 1, "\"");
            text.replace(at, opening.size(), "<link=\"");
        }
    }
    return text;
}

/// Only this button is a consent, whatever else may close its popup.
static bool IsConsent(const InputEventComponent& event) {
    if (event.EventType != InputEventType::PointerClick) return false;
    const auto [view, element] = std::pair(event.ViewAlias, event.ElementAlias);
    // Element names are compared within their view, since both popups have an Accept.
    return (view == ViewsLookup::ConsentPopupViewName && element == ViewsLookup::ConsentPopupView::Accept) ||
           (view == ViewsLookup::TermsPopupViewName && element == ViewsLookup::TermsPopupView::Accept);
}

/// Prepares what the player is asked to agree to, and remembers the consent.
void GdprFeature(ecs::Feature& consent, Contexts& contexts) {
    // Both systems copy this, since the local ends with the function; the service itself is looked
    // up anew at each use.
    const auto service = [&]() -> GdprService& { return *contexts.plugins().gdprService(); };

    consent.On("InitializeGDPRLinksSystem", contexts.plugins(), {PluginsMatcher::BootstrapInitialized()},
               [service] { service().SetDescriptionText(ConvertTagsToLinks(service().GetDescriptionText())); });
    consent.On("AcceptConsentSystem", contexts.input(), {InputMatcher::InputEvent()},
               [service](const InputEntity& entity) {
                   if (!IsConsent(entity.inputEvent())) return;
                   service().ApplyCurrentVersionAsAccepted();
                   Log().Debug("{0}", service().toString());
               });
}

}  // namespace game
