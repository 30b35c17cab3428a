#include "app/DataGroup.h"
#include "contexts/GameInfo.h"
#include "contexts/Gameplay.h"
#include "contexts/Popup.h"
#include "engine/animation/Tween.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Image.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "gameinfo/PlayerInfos.h"
#include "match/Doubling.h"
#include "match/GameplayPlayerType.h"
#include "match/MatchLevel.h"
#include "match/Turns.h"
#include "popups/MatchPopup.h"
#include "popups/views/PopupView.h"
#include "ui/input/HandleViewInputSystem.h"
#include "util/Format.h"
#include "util/Numbers.h"
#include "views/DoubleOfferPopupView.h"

/// What the players hear when one of them wants to double the bet.
namespace game {
namespace {

constexpr int LastStep = 6;

class DoublePopupView : public PopupView {
public:
    static const engine::ComponentClass type;

protected:
    /// Names the double that is at issue: one that was offered by the opponent isn't counted yet.
    void ViewEnable() override {
        if (!C().gameplay().hasDoubleInfo()) return;
        const DoubleInfoComponent& state = C().gameplay().doubleInfo();
        const int step = state.Step + (state.Status == DoubleStatus::Recieved);
        _headline->text(
            Format("DOUBLE <size=100><sprite name=double_cube_{0}></size> BET", 1 << std::clamp(step, 1, LastStep)));
    }

private:
    engine::Ref<engine::Text> _headline;
};

const engine::ComponentClass DoublePopupView::type = engine::Describe<DoublePopupView>(
    "DoublePopupView", {{"headline", &DoublePopupView::_headline}}, {}, &PopupView::type);

/// Counts down the time for the answer of one side.
class TimedDoublePopupView : public DoublePopupView {
public:
    static const engine::ComponentClass type;

    DataGroup<GameplayEntity, GameTimerComponent> GameTimer{
        *this, &TimedDoublePopupView::UpdatedGameTimer, ecs::GroupEvent::Added,
        [this](const GameplayEntity& entity) { return entity.gameTimer().PlayerType == _side; }};

protected:
    void ViewEnable() override {
        DoublePopupView::ViewEnable();
        _timeBar->value(1);
        _secondsLeft = 0;
    }

private:
    /// It moves with each whole second, and is empty in the last one.
    void UpdatedGameTimer() {
        const LevelInfoComponent* board = LevelInfo(C().gameplay());
        if (!board || !IsMoveBy(C().gameplay(), _side) || GameTimer->TimeLeft < 0) return;
        const auto left = static_cast<int>(GameTimer->TimeLeft / 1000);
        if (left == std::exchange(_secondsLeft, left)) return;
        _time->text(Format("{0} sec", left));
        if (board->TimeForMove.totalSeconds() <= 0) return;
        const float from = _timeBar->value();
        const float to = left > 1 ? static_cast<float>(left / board->TimeForMove.totalSeconds()) : 0;
        engine::CancelTween(_tween);
        _tween = engine::StartTween(
            object(), {{1, [this, from, to](float share) { _timeBar->value(from + (to - from) * share); }}});
    }

    GameplayPlayerType _side = GameplayPlayerType::Player;
    engine::Ref<engine::Slider> _timeBar;
    engine::Ref<engine::Text> _time;
    int _secondsLeft = 0, _tween = 0;
};

const engine::ComponentClass TimedDoublePopupView::type =
    engine::Describe<TimedDoublePopupView>("TimedDoublePopupView",
                                           {{"side", &TimedDoublePopupView::_side},
                                            {"time-bar", &TimedDoublePopupView::_timeBar},
                                            {"time", &TimedDoublePopupView::_time}},
                                           {}, &DoublePopupView::type);

/// The opponent offers to double: the player answers.
class DoubleOfferPopupView final : public TimedDoublePopupView {
public:
    static const engine::ComponentClass type;

    PopupAlias GetPopupAlias() const override { return MatchPopup::DoubleOffer; }
    /// It comes unasked: a finger may be on its way to what lay there.
    void OnPopupShowAnimation(bool /*animationEnded*/) override { SetInteractAvailability(false); }

    DataGroup<GameplayEntity, PossibleDoubleCalculatedComponent> PossibleDouble{
        *this, &DoubleOfferPopupView::UpdatedPossibleDouble};
    DataGroup<GameplayEntity, PipCounterComponent> PipCounter{*this, &DoubleOfferPopupView::ShowPlayers};
    DataGroup<GameInfoEntity, PlayerInfoComponent> PlayerInfo{*this, &DoubleOfferPopupView::ShowPlayers};

private:
    void PopupUpdated(const PopupRequestComponent& request, PopupEntity& popup) override {
        _doubleAgainButton->SetActive(popup.hasDoubleOfferPopup() && popup.doubleOfferPopup().CanBeaver);
        PopupView::PopupUpdated(request, popup);
    }

    /// Once the offer is answered, the next double would be another one.
    void UpdatedPossibleDouble() {
        GameplayContext& gameplay = C().gameplay();
        if (!gameplay.hasDoubleInfo() || gameplay.doubleInfo().Status != DoubleStatus::Recieved) return;
        _bet->text(Format("Your bet: {0} →", ToBalanceFormat(CurrentBet(gameplay))));
        _prize->text(ToBalanceFormat(PossibleDouble->DoubledBet));
    }

    void ShowPlayers() {
        for (const GameplayEntity& entity : C().gameplay().GetGroup(GameplayMatcher::PipCounter()).entities()) {
            const PipCounterComponent& pips = entity.pipCounter();
            engine::Text& label = pips.GameplayPlayerType == GameplayPlayerType::Player ? *_playerPips : *_opponentPips;
            label.text(Format("<b>{0}</b> {0:pip|pips}", pips.CounterValue));
        }
        for (const GameInfoEntity& entity : C().gameInfo().GetGroup(GameInfoMatcher::PlayerInfo()).entities()) {
            const PlayerInfoComponent& player = entity.playerInfo();
            if (player.Avatar)
                (player.Type == GameplayPlayerType::Player ? _playerAvatar : _opponentAvatar)->sprite(player.Avatar);
        }
    }

    engine::Ref<engine::Text> _bet, _prize, _playerPips, _opponentPips;
    engine::Ref<engine::Image> _playerAvatar, _opponentAvatar;
    engine::Ref<engine::SceneObject> _doubleAgainButton;
};

const engine::ComponentClass DoubleOfferPopupView::type =
    engine::Describe<DoubleOfferPopupView>("DoubleOfferPopupView",
                                           {{"bet", &DoubleOfferPopupView::_bet},
                                            {"prize", &DoubleOfferPopupView::_prize},
                                            {"player-pips", &DoubleOfferPopupView::_playerPips},
                                            {"player-portrait", &DoubleOfferPopupView::_playerAvatar},
                                            {"opponent-pips", &DoubleOfferPopupView::_opponentPips},
                                            {"opponent-portrait", &DoubleOfferPopupView::_opponentAvatar},
                                            {"double-again", &DoubleOfferPopupView::_doubleAgainButton}},
                                           {}, &TimedDoublePopupView::type);

/// The player has offered, and waits.
class DoubleOfferTimerPopupView final : public TimedDoublePopupView {
public:
    static const engine::ComponentClass type;

    PopupAlias GetPopupAlias() const override { return MatchPopup::DoubleOfferTimer; }
};

const engine::ComponentClass DoubleOfferTimerPopupView::type =
    engine::Describe<DoubleOfferTimerPopupView>("DoubleOfferTimerPopupView", {}, {}, &TimedDoublePopupView::type);

class DoubleOfferAcceptResponsePopupView final : public DoublePopupView {
public:
    static const engine::ComponentClass type;

    PopupAlias GetPopupAlias() const override { return MatchPopup::DoubleOfferAcceptResponse; }

private:
    void ViewEnable() override {
        DoublePopupView::ViewEnable();
        _prize->text(ToBalanceFormat(CurrentBet(C().gameplay())));
    }

    engine::Ref<engine::Text> _prize;
};

const engine::ComponentClass DoubleOfferAcceptResponsePopupView::type =
    engine::Describe<DoubleOfferAcceptResponsePopupView>("DoubleOfferAcceptResponsePopupView",
                                                         {{"prize", &DoubleOfferAcceptResponsePopupView::_prize}}, {},
                                                         &DoublePopupView::type);

class DoubleOfferDeclineResponsePopupView final : public DoublePopupView {
public:
    static const engine::ComponentClass type;

    PopupAlias GetPopupAlias() const override { return MatchPopup::DoubleOfferDeclineResponse; }
};

const engine::ComponentClass DoubleOfferDeclineResponsePopupView::type =
    engine::Describe<DoubleOfferDeclineResponsePopupView>("DoubleOfferDeclineResponsePopupView", {}, {},
                                                          &DoublePopupView::type);

const ViewInput input(ViewsLookup::DoubleOfferPopupViewName, [](Contexts& contexts, HandleViewInputSystem& on) {
    using namespace ViewsLookup::DoubleOfferPopupView;
    on.OnClick(YesButton, [&] { AnswerDouble(contexts, DoubleState::Accept); });
    on.OnClick(DoubleAgainButton, [&] { AnswerDouble(contexts, DoubleState::Beaver); });
    on.OnClick(GiveUpButton, [&] { AnswerDouble(contexts, DoubleState::Decline); });
});

}  // namespace
}  // namespace game
