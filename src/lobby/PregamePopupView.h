#pragma once

#include "popups/views/PopupView.h"

namespace engine {
class Text;
}

namespace game {

class BoardView;
class Contexts;
struct LevelInfoComponent;

/// The card of a board before a match: how the checkers stand, and what it costs. Derived cards say more.
class PregamePopupView : public PopupView {
public:
    static const engine::ComponentClass type;

protected:
    /// Waits until the lobby has made room for it.
    void PopupUpdated(const PopupRequestComponent& request, PopupEntity& popup) override;
    virtual void ShowTerms(const LevelInfoComponent& board);

private:
    engine::Ref<BoardView> _boardView;
    engine::Ref<engine::Text> _boardNameText, _minBetText, _priceText, _secPerMoveTitleText, _secPerMoveText,
        _vaultGainText;
    engine::Ref<engine::SceneObject> _vaultPanel;
};

/// The player has chosen to play there. The situation says where coins ran out, if they do.
void PlayFromCard(Contexts& contexts, PopupAlias card, const char* situation);

}  // namespace game
