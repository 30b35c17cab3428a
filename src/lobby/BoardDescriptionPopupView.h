#pragma once

#include "popups/views/PopupView.h"

namespace engine {
class Text;
}

namespace game {

class BoardView;
struct LevelInfoComponent;

/// The card of a board before a match: how the checkers stand, the rules and what it costs.
class BoardDescriptionPopupView final : public PopupView {
public:
    static const engine::ComponentClass type;

    PopupAlias GetPopupAlias() const override { return PopupAlias::BoardDescriptionPopup; }

private:
    /// Waits until the lobby has made room for it.
    void PopupUpdated(const PopupRequestComponent& request, PopupEntity& popup) override;
    void ShowTerms(const LevelInfoComponent& board);

    engine::Ref<BoardView> _boardView;
    engine::Ref<engine::Text> _boardNameText, _boardDescriptionText, _minBetText, _maxBetText, _priceText;
    engine::Ref<engine::Text> _secPerMoveTitleText, _secPerMoveText, _vaultGainText;
    engine::Ref<engine::SceneObject> _customPositionPanel, _jacobyPanel, _checkersMultiplierPanel, _vaultPanel;
};

}  // namespace game
