/*
 * Fills the rows of the popup with the accounts found as Profile entities, each time it is asked
 * to show. ShowAccounts puts the chosen account first and gives one account to each ProfileView,
 * which handles the click itself.
 */
#include <vector>

#include "app/EngineServices.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/Plugins.h"
#include "contexts/Popup.h"
#include "engine/scene/Fields.h"
#include "platform/login/ProfileView.h"
#include "popups/PlatformPopup.h"
#include "popups/views/PopupView.h"
#include "ui/widgets/ShowRow.h"
#include "util/PlayerPrefsEnum.h"

namespace game {
namespace {

/// Lets the player choose when device and services know different accounts.
class SelectAccountPopupView final : public PopupView {
public:
    static const engine::ComponentClass type;
    PopupAlias GetPopupAlias() const override { return PlatformPopup::SelectAccountPopup; }

private:
    void PopupUpdated(const PopupRequestComponent& request, PopupEntity& popup) override {
        // The rows are filled before the base class handles the request. A request to hide leaves
        // them as they are.
        if (request.Show) ShowAccounts();
        PopupView::PopupUpdated(request, popup);
    }

    /// The one that the player used last comes first.
    void ShowAccounts() {
        const std::string current = C().dI().playerPrefs()->GetString(PlayerPrefsEnum::ChosenAccount);
        // These point into the entities' components, so they mustn't be kept beyond this call:
        // ChooseAccount destroys the entities.
        std::vector<const ProfileComponent*> accounts;
        for (const PluginsEntity& entity : C().plugins().GetGroup(PluginsMatcher::Profile()).entities())
            accounts.push_back(&entity.profile());
        const auto last = std::ranges::find(accounts, current, &ProfileComponent::Id);
        // With C as the current one, A, B, C becomes C, B, A. An empty list finds nothing, so
        // front() isn't reached.
        if (last != accounts.end()) std::swap(accounts.front(), *last);

        // Runs over the views: with three views and two accounts the third row is hidden, and
        // accounts beyond the last view get no row.
        for (std::size_t i = 0; i < _profileViews.size(); ++i) {
            const bool isUsed = i < accounts.size();
            ShowRow(*_sheet, _profileViews[i]->object(), isUsed);
            if (isUsed) _profileViews[i]->Show(*accounts[i], accounts[i]->Id == current);
        }
    }

    engine::Ref<engine::Transform> _sheet;
    std::vector<engine::Ref<ProfileView>> _profileViews;
};

const engine::ComponentClass SelectAccountPopupView::type = engine::Describe<SelectAccountPopupView>(
    "SelectAccountPopupView",
    {{"sheet", &SelectAccountPopupView::_sheet}, {"profiles", &SelectAccountPopupView::_profileViews}}, {},
    &PopupView::type);

}  // namespace
}  // namespace game
