/*
 * Declares the view of the settings popup, whose two data groups redraw the toggles whenever the
 * sound settings or the signed-in profiles change.
 */
#pragma once

#include "app/DataGroup.h"
#include "contexts/GameFlow.h"
#include "contexts/Plugins.h"
#include "popups/views/PopupView.h"
#include "ui/input/HandleViewInputSystem.h"

namespace engine {
class Animator;
class Text;
}  // namespace engine

namespace game {

class SettingsPopupView final : public PopupView {
public:
    static const engine::ComponentClass type;

    DataGroup<GameFlowEntity, SoundSettingsComponent> SoundSettings{*this, &SettingsPopupView::UpdatedSettings};
    DataGroup<PluginsEntity, CurrentProfilesComponent> Profiles{*this, &SettingsPopupView::UpdatedSettings};

    PopupAlias GetPopupAlias() const override { return PopupAlias::Settings; }

private:
    void PopupUpdated(const PopupRequestComponent& request, PopupEntity& popup) override;

    void UpdatedSettings() { ShowToggles(false); }
    // True when the popup opens, false for a change of data; it decides which trigger the
    // animators get.
    void ShowToggles(bool isForced);
    /// Accounts that can't be reached on this device have no row.
    void ShowAccounts();

    engine::Ref<engine::Transform> _sheet;
    engine::Ref<engine::Animator> _musicToggle, _soundEffectsToggle, _facebookToggle, _googleToggle, _appleToggle;
    engine::Ref<engine::Text> _userId;
    engine::Ref<engine::SceneObject> _brag, _account, _revokeButton, _deleteButton;
    // Empty until the popup is first shown. From then on it is the sheet's height without account
    // rows, the fixed base to which ShowAccounts adds the visible ones.
    std::optional<float> _emptyHeight;
};

}  // namespace game
