#pragma once

#include <vector>

#include "app/DataGroup.h"
#include "contexts/BreakTheBoard.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/Gameplay.h"
#include "contexts/PlayerData.h"
#include "contexts/Popup.h"
#include "engine/scene/Routine.h"
#include "popups/MatchPopup.h"
#include "popups/views/PopupView.h"

namespace engine {
class Animator;
class Image;
class Selectable;
class Text;
}  // namespace engine

namespace game {

class CounterComponent;
class ParticlesSpawner;
class XpProgressBarWithLevel;

/// A button below the result of a match. One with an animator can be made to draw the eye.
struct ButtonMap {
    int Element;
    engine::Ref<engine::SceneObject> ButtonGO;
    engine::Ref<engine::Selectable> Button;
    engine::Ref<engine::Animator> Animator;
};

/// How a match has ended. What it has brought shows at once; what to do next, when the player has seen everything else
/// that the match has led to.
class MatchResultPopupView : public PopupView {
public:
    static const engine::ComponentClass type;

    DataGroup<PopupEntity, PopupRequestComponent, MatchResultPopupComponent> MatchResult{
        *this, &MatchResultPopupView::Refresh, ecs::GroupEvent::Added,
        [this](const PopupEntity& popup) { return popup.popupRequest().Alias == GetPopupAlias(); }};
    DataGroup<GameplayEntity, EndMatchFlowComponent> EndMatchFlow{*this, &MatchResultPopupView::Refresh};
    DataGroup<GameplayEntity, LevelExpiredComponent> LevelExpired{*this, &MatchResultPopupView::Refresh,
                                                                  AddedOrRemoved};
    DataGroup<BreakTheBoardEntity, BoardIdComponent> BoardId{*this, &MatchResultPopupView::Refresh, AddedOrRemoved};
    DataGroup<GameFlowEntity, PlayAgainInitiatedComponent> PlayAgainInitiated{*this, &MatchResultPopupView::Refresh,
                                                                              AddedOrRemoved};
    DataGroup<GameInfoEntity, PlayerXpDeltaComponent> XpDelta{*this, &MatchResultPopupView::UpdatedXpDelta};

protected:
    void ViewEnable() override;
    void ViewDisable() override;
    void PopupUpdated(const PopupRequestComponent& request, PopupEntity& popup) override;

    /// All zero before there is one.
    MatchResultPopupComponent Result() const;
    void LaunchXpAnimation();
    engine::Routine::Wait UntilInFront() const;

    engine::Ref<CounterComponent> _coins;

private:
    /// What happens by itself once the popup is there.
    virtual engine::Routine Celebrate() = 0;

    std::string WinType() const;
    /// Why the match has ended.
    std::string Reason() const;
    void ShowPlayers();
    void Refresh();
    bool IsVisible(int element);
    void ShowBubbles();
    void Highlight();
    void UpdatedXpDelta();

    std::string _normalWinType;
    std::vector<ButtonMap> _buttons;
    /// The element that draws the eye, or 0.
    int _highlighted = 0;
    bool _isXpLaunched = false;

    engine::Ref<engine::Text> _score, _winType, _reason, _xp, _playerName, _opponentName, _opponentWords;
    engine::Ref<engine::Image> _playerPortrait, _opponentPortrait;
    engine::Ref<XpProgressBarWithLevel> _progress;
    engine::Ref<ParticlesSpawner> _xpParticles;
    engine::Ref<engine::SceneObject> _sendingRequest;
    engine::Ref<engine::Animator> _playerBubble, _opponentBubble, _nextSteps;
};

class YouWonPopupView final : public MatchResultPopupView {
public:
    static const engine::ComponentClass type;

    PopupAlias GetPopupAlias() const override { return MatchPopup::EndGameYouWon; }

    DataGroup<PlayerDataEntity, WalletComponent> Wallet{*this, &YouWonPopupView::UpdatedWallet};

private:
    void PopupUpdated(const PopupRequestComponent& request, PopupEntity& popup) override;
    engine::Routine Celebrate() override;
    void UpdatedWallet();

    engine::Ref<CounterComponent> _wallet;
    /// Whether the coins of the match have arrived in it.
    bool _isPaid = false;
    engine::Ref<ParticlesSpawner> _coinsParticles;
    /// Seconds until a greater victory multiplies the bet.
    float _startDelay = 2.1f;
};

class YouLostPopupView final : public MatchResultPopupView {
public:
    static const engine::ComponentClass type;

    PopupAlias GetPopupAlias() const override { return MatchPopup::YouLost; }

private:
    engine::Routine Celebrate() override;
};

}  // namespace game
