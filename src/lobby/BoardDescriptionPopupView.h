/*
 * Extends the popup before a match with the description, the highest bet and panels for special
 * rules, by overriding the two steps in which PregamePopupView fills itself.
 */
#pragma once

#include "lobby/PregamePopupView.h"
#include "popups/LobbyPopup.h"

namespace game {

/// Also tells the rules of the board.
class BoardDescriptionPopupView final : public PregamePopupView {
public:
    static const engine::ComponentClass type;

    PopupAlias GetPopupAlias() const override { return LobbyPopup::BoardDescriptionPopup; }

private:
    void PopupUpdated(const PopupRequestComponent& request, PopupEntity& popup) override;
    void ShowTerms(const LevelInfoComponent& board) override;

    // These references are filled by the names given in type; a new field needs an entry there
    // too.
    engine::Ref<engine::Text> _boardDescriptionText, _maxBetText;
    engine::Ref<engine::SceneObject> _customPositionPanel, _jacobyPanel, _checkersMultiplierPanel;
};

}  // namespace game
