#pragma once

#include "app/DataGroup.h"
#include "contexts/GameInfo.h"
#include "contexts/Gameplay.h"
#include "match/GameplayPlayerType.h"
#include "popups/views/PopupView.h"

namespace engine {
class Image;
class Slider;
class Text;
}  // namespace engine

/// What the players hear when one of them wants to double the bet.
namespace game {

class DoublePopupView : public PopupView {
public:
    static const engine::ComponentClass type;

protected:
    /// Names the double that is at issue.
    void ViewEnable() override;

private:
    engine::Ref<engine::Text> _headline;
};

/// Counts down the time for the answer of one side.
class TimedDoublePopupView : public DoublePopupView {
public:
    static const engine::ComponentClass type;

    DataGroup<GameplayEntity, GameTimerComponent> GameTimer{
        *this, &TimedDoublePopupView::UpdatedGameTimer, ecs::GroupEvent::Added,
        [this](const GameplayEntity& entity) { return entity.gameTimer().PlayerType == _side; }};

protected:
    void ViewEnable() override;

private:
    void UpdatedGameTimer();

    GameplayPlayerType _side = GameplayPlayerType::Player;
    engine::Ref<engine::Slider> _timeBar;
    engine::Ref<engine::Text> _time;
    int _secondsLeft = 0, _tween = 0;
};

/// The opponent offers to double: the player answers.
class DoubleOfferPopupView final : public TimedDoublePopupView {
public:
    static const engine::ComponentClass type;

    PopupAlias GetPopupAlias() const override { return PopupAlias::DoubleOffer; }

    DataGroup<GameplayEntity, PossibleDoubleCalculatedComponent> PossibleDouble{
        *this, &DoubleOfferPopupView::UpdatedPossibleDouble};
    DataGroup<GameplayEntity, PipCounterComponent> PipCounter{*this, &DoubleOfferPopupView::ShowPlayers};
    DataGroup<GameInfoEntity, PlayerInfoComponent> PlayerInfo{*this, &DoubleOfferPopupView::ShowPlayers};

private:
    void PopupUpdated(const PopupRequestComponent& request, PopupEntity& popup) override;
    void UpdatedPossibleDouble();
    void ShowPlayers();

    engine::Ref<engine::Text> _bet, _prize, _playerPips, _opponentPips;
    engine::Ref<engine::Image> _playerAvatar, _opponentAvatar;
    engine::Ref<engine::SceneObject> _doubleAgainButton;
};

/// The player has offered, and waits.
class DoubleOfferTimerPopupView final : public TimedDoublePopupView {
public:
    static const engine::ComponentClass type;

    PopupAlias GetPopupAlias() const override { return PopupAlias::DoubleOfferTimer; }
};

class DoubleOfferAcceptResponsePopupView final : public DoublePopupView {
public:
    static const engine::ComponentClass type;

    PopupAlias GetPopupAlias() const override { return PopupAlias::DoubleOfferAcceptResponse; }

private:
    void ViewEnable() override;

    engine::Ref<engine::Text> _prize;
};

class DoubleOfferDeclineResponsePopupView final : public DoublePopupView {
public:
    static const engine::ComponentClass type;

    PopupAlias GetPopupAlias() const override { return PopupAlias::DoubleOfferDeclineResponse; }
};

}  // namespace game
