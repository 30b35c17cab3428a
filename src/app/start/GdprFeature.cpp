#include "app/start/GdprFeature.h"

#include "contexts/Contexts.h"
#include "contexts/GameFlow.h"
#include "contexts/Plugins.h"
#include "contexts/Popup.h"
#include "gameflow/GameStates.h"
#include "platform/plugins/GdprService.h"
#include "util/Logger.h"

namespace game {
namespace {

void Replace(std::string& text, std::string_view from, std::string_view to) {
    for (std::size_t at = text.find(from); at != text.npos; at = text.find(from, at + to.size()))
        text.replace(at, from.size(), to);
}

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

/// Popups that go because the game starts over have no consent.
class GdprPopupClosedSystem final : public ecs::ReactiveSystem<PopupEntity> {
public:
    explicit GdprPopupClosedSystem(Contexts& contexts)
        : ReactiveSystem(contexts.popup(), {PopupMatcher::PopupRequest()}), _contexts(contexts) {}

private:
    bool Filter(PopupEntity& popup) override {
        if (!popup.hasPopupRequest() || popup.popupRequest().Show || popup.isPopupClosedByCloseButtonClick())
            return false;
        const PopupAlias alias = popup.popupRequest().Alias;
        return (alias == PopupAlias::ConsentPopup || alias == PopupAlias::TermsAndServicePopup) &&
               IsNotIn(_contexts.gameFlow(), GameState::ExitGame);
    }

    void Execute(const Entities&) override {
        static const Logger logger(typeid(GdprPopupClosedSystem));
        GdprService& consent = *_contexts.plugins().gdprService();
        consent.ApplyCurrentVersionAsAccepted(true);
        logger.Debug("{0}", consent.toString());
    }

    Contexts& _contexts;
};

}  // namespace

std::string ConvertTagsToLinks(std::string text) {
    static constexpr std::pair<std::string_view, std::string_view> tags[] = {{"<p align='center'", "<align=\"center\""},
                                                                             {"</p>", "</align>"},
                                                                             {"</a>", "</u></color></link>"},
                                                                             {"<br/>", "\n"}};
    for (const auto& [from, to] : tags) Replace(text, from, to);
    for (const std::string_view opening : {"<a target='_blank' href='", "<a href='event:"}) {
        for (std::size_t at = text.find(opening); at != text.npos; at = text.find(opening, at + 1)) {
            const std::size_t end = text.find("'>", at + opening.size());
            if (end == text.npos) break;
            text.replace(end, 1, "\"");
            text.replace(at, opening.size(), "<link=\"");
        }
    }
    return text;
}

GdprFeature::GdprFeature(Contexts& contexts) {
    Add<InitializeGDPRLinksSystem>(contexts);
    Add<GdprPopupClosedSystem>(contexts);
}

}  // namespace game
