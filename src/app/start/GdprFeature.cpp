/*
 * Prepares the consent text and records the consent. When the bootstrap is initialized, the
 * service's description is read, converted and written back. Later a click on the accept button of
 * the consent or the terms popup makes the service take the current version as accepted.
 */
#include "app/start/GdprFeature.h"

#include <boost/algorithm/string/replace.hpp>

#include "app/ViewsLookup.h"
#include "contexts/Contexts.h"
#include "contexts/Input.h"
#include "contexts/Plugins.h"
#include "platform/plugins/GdprService.h"
#include "util/Logger.h"

namespace game {
namespace {

class InitializeGDPRLinksSystem final : public ecs::ReactiveSystem<PluginsEntity> {
public:
    explicit InitializeGDPRLinksSystem(Contexts& contexts)
        : ReactiveSystem(contexts.plugins(), {PluginsMatcher::BootstrapInitialized()}), _plugins(contexts.plugins()) {}

private:
    bool Filter(PluginsEntity& entity) override { return entity.isBootstrapInitialized(); }

    void Execute(const Entities&) override {
        GdprService& consent = *_plugins.gdprService();
        consent.SetDescriptionText(ConvertTagsToLinks(consent.GetDescriptionText()));
    }

    PluginsContext& _plugins;
};

/// Only this button is a consent, whatever else may close its popup.
class AcceptConsentSystem final : public ecs::ReactiveSystem<InputEntity> {
public:
    explicit AcceptConsentSystem(Contexts& contexts)
        : ReactiveSystem(contexts.input(), {InputMatcher::InputEvent()}), _plugins(contexts.plugins()) {}

private:
    bool Filter(InputEntity& entity) override {
        // The event is checked first, since the line reads its fields. Other kinds of input on the
        // same button don't count.
        if (!entity.hasInputEvent() || entity.inputEvent().EventType != InputEventType::PointerClick) return false;
        // An element is compared only together with its view, so that an equal id in another view
        // isn't taken for a consent.
        const auto [view, element] = std::pair(entity.inputEvent().ViewAlias, entity.inputEvent().ElementAlias);
        return (view == ViewsLookup::ConsentPopupViewName && element == ViewsLookup::ConsentPopupView::Accept) ||
               (view == ViewsLookup::TermsPopupViewName && element == ViewsLookup::TermsPopupView::Accept);
    }

    // However many clicks come in one batch, the version is accepted once.
    void Execute(const Entities&) override {
        static const Logger logger(typeid(AcceptConsentSystem));
        GdprService& consent = *_plugins.gdprService();
        consent.ApplyCurrentVersionAsAccepted();
        logger.Debug("{0}", consent.toString());
    }

    PluginsContext& _plugins;
};

}  // namespace

std::string ConvertTagsToLinks(std::string text) {
    // The pattern for the paragraph stops before the closing bracket, so the bracket already in
    // the text ends the new tag.
    static constexpr std::pair<std::string_view, std::string_view> tags[] = {{"<p align='center'", "<align=\"center\""},
                                                                             {"</p>", "</align>"},
                                                                             {"</a>", "</u></color></link>"},
                                                                             {"<br/>", "\n"}};
    for (const auto& [from, to] : tags) boost::algorithm::replace_all(text, from, to);
    // Both kinds of link lose their whole opening, including "event:" where it stands. What is
    // left up to the quote becomes the link's value: event:terms gives terms.
    for (const std::string_view opening : {"<a target='_blank' href='", "<a href='event:"}) {
        for (std::size_t at = text.find(opening); at != text.npos; at = text.find(opening, at + 1)) {
            const std::size_t end = text.find("'>", at + opening.size());
            // If no end follows this opening, none follows a later one either, so the rest stays
            // as it is.
            if (end == text.npos) break;
            // The end is changed before the beginning: the new opening has another length, and
            // replacing it first would shift the text and make the found position wrong.
            text.replace(end, 1, "\"");
            text.replace(at, opening.size(), "<link=\"");
        }
    }
    return text;
}

GdprFeature::GdprFeature(Contexts& contexts) {
    Add<InitializeGDPRLinksSystem>(contexts);
    Add<AcceptConsentSystem>(contexts);
}

}  // namespace game
