#pragma once

#include <vector>

#include "popups/views/PopupView.h"

namespace game {

class ProfileView;

/// Lets the player choose when device and services know different accounts.
class SelectAccountPopupView final : public PopupView {
public:
    static const engine::ComponentClass type;
    PopupAlias GetPopupAlias() const override { return PopupAlias::SelectAccountPopup; }

private:
    void PopupUpdated(const PopupRequestComponent& request, PopupEntity& popup) override;
    void ShowAccounts();

    std::vector<engine::Ref<ProfileView>> _profileViews;
};

}  // namespace game
