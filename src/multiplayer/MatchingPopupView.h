#pragma once

#include "popups/views/PopupView.h"
#include "ui/input/HandleViewInputSystem.h"

namespace engine {
class Image;
class Text;
}  // namespace engine

namespace game {

class GameInfoEntity;
class MatchingAnimationController;
class OpponentDataEntity;

/// The player on one side, and on the other whoever is found.
class MatchingPopupView final : public PopupView {
public:
    static const engine::ComponentClass type;

    PopupAlias GetPopupAlias() const override { return PopupAlias::Matching; }

private:
    void PopupUpdated(const PopupRequestComponent& request, PopupEntity& popup) override;
    void Follow();
    void ShowPlayer(const GameInfoEntity& player);
    void ShowOpponent(const OpponentDataEntity& opponent);
    void SetCloseButton(bool isInteractable);

    engine::Ref<MatchingAnimationController> _reel;
    engine::Ref<engine::Text> _playerName, _playerLevel, _opponentName, _opponentLevel;
    engine::Ref<engine::Image> _playerPortrait;
    engine::Ref<engine::SceneObject> _opponentLevelFrame;
    engine::Ref<ButtonInput> _closeButton;
};

class HandleMatchingPopupViewInputSystem final : public HandleViewInputSystem {
public:
    explicit HandleMatchingPopupViewInputSystem(Contexts& contexts);
};

}  // namespace game
