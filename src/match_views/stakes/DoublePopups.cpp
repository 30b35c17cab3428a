#include "match_views/stakes/DoublePopups.h"

#include "app/ViewsLookup.h"
#include "contexts/Popup.h"
#include "engine/animation/Tween.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Image.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "gameinfo/PlayerInfos.h"
#include "match/Doubling.h"
#include "match/MatchLevel.h"
#include "match/Turns.h"
#include "ui/input/HandleViewInputSystem.h"
#include "util/Format.h"
#include "util/Numbers.h"

namespace game {

const engine::ComponentClass DoublePopupView::type = engine::Describe<DoublePopupView>(
    "DoublePopupView", {{"headline", &DoublePopupView::_headline}}, {}, &PopupView::type);
const engine::ComponentClass TimedDoublePopupView::type =
    engine::Describe<TimedDoublePopupView>("TimedDoublePopupView",
                                           {{"side", &TimedDoublePopupView::_side},
                                            {"time-bar", &TimedDoublePopupView::_timeBar},
                                            {"time", &TimedDoublePopupView::_time}},
                                           {}, &DoublePopupView::type);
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
const engine::ComponentClass DoubleOfferTimerPopupView::type =
    engine::Describe<DoubleOfferTimerPopupView>("DoubleOfferTimerPopupView", {}, {}, &TimedDoublePopupView::type);
const engine::ComponentClass DoubleOfferAcceptResponsePopupView::type =
    engine::Describe<DoubleOfferAcceptResponsePopupView>("DoubleOfferAcceptResponsePopupView",
                                                         {{"prize", &DoubleOfferAcceptResponsePopupView::_prize}}, {},
                                                         &DoublePopupView::type);
const engine::ComponentClass DoubleOfferDeclineResponsePopupView::type =
    engine::Describe<DoubleOfferDeclineResponsePopupView>("DoubleOfferDeclineResponsePopupView", {}, {},
                                                          &DoublePopupView::type);

constexpr int LastStep = 6;

/// An offer that was received isn't counted yet.
void DoublePopupView::ViewEnable() {
    if (!C().gameplay().hasDoubleInfo()) return;
    const DoubleInfoComponent& state = C().gameplay().doubleInfo();
    const int step = state.Step + (state.Status == DoubleStatus::Recieved);
    _headline->text(
        Format("DOUBLE <size=100><sprite name=double_cube_{0}></size> BET", 1 << std::clamp(step, 1, LastStep)));
}

void TimedDoublePopupView::ViewEnable() {
    DoublePopupView::ViewEnable();
    _timeBar->value(1);
    _secondsLeft = 0;
}

/// It moves with each whole second, and is empty in the last one.
void TimedDoublePopupView::UpdatedGameTimer() {
    const LevelInfoComponent* board = LevelInfo(C().gameplay());
    if (!board || !IsMoveBy(C().gameplay(), _side) || GameTimer->TimeLeft < 0) return;
    const auto left = static_cast<int>(GameTimer->TimeLeft / 1000);
    if (left == std::exchange(_secondsLeft, left)) return;
    _time->text(Format("{0} sec", left));
    const float from = _timeBar->value();
    const float to = left > 1 ? static_cast<float>(left / board->TimeForMove.totalSeconds()) : 0;
    engine::CancelTween(_tween);
    _tween = engine::StartTween(object(),
                                {{1, [this, from, to](float share) { _timeBar->value(from + (to - from) * share); }}});
}

void DoubleOfferPopupView::PopupUpdated(const PopupRequestComponent& request, PopupEntity& popup) {
    _doubleAgainButton->SetActive(popup.hasDoubleOfferPopup() && popup.doubleOfferPopup().CanBeaver);
    PopupView::PopupUpdated(request, popup);
}

/// Once the offer is answered, the next double would be another one.
void DoubleOfferPopupView::UpdatedPossibleDouble() {
    GameplayContext& gameplay = C().gameplay();
    if (!gameplay.hasDoubleInfo() || gameplay.doubleInfo().Status != DoubleStatus::Recieved) return;
    _bet->text(Format("Your bet: {0} →", ToBalanceFormat(CurrentBet(gameplay))));
    _prize->text(ToBalanceFormat(PossibleDouble->DoubledBet));
}

void DoubleOfferPopupView::ShowPlayers() {
    for (const GameplayEntity& entity : C().gameplay().GetGroup(GameplayMatcher::PipCounter()).entities()) {
        const PipCounterComponent& pips = entity.pipCounter();
        engine::Text& label = pips.GameplayPlayerType == GameplayPlayerType::Player ? *_playerPips : *_opponentPips;
        label.text(Format("<b>{0}</b> pips", pips.CounterValue));
    }
    for (const GameInfoEntity& entity : C().gameInfo().GetGroup(GameInfoMatcher::PlayerInfo()).entities()) {
        const PlayerInfoComponent& player = entity.playerInfo();
        if (player.Avatar)
            (player.Type == GameplayPlayerType::Player ? _playerAvatar : _opponentAvatar)->sprite(player.Avatar);
    }
}

void DoubleOfferAcceptResponsePopupView::ViewEnable() {
    DoublePopupView::ViewEnable();
    _prize->text(ToBalanceFormat(CurrentBet(C().gameplay())));
}

static const ViewInput input(ViewsLookup::DoubleOfferPopupViewName, [](Contexts& contexts, HandleViewInputSystem& on) {
    using namespace ViewsLookup::DoubleOfferPopupView;
    on.OnClick(YesButton, [&] { AnswerDouble(contexts, DoubleState::Accept); });
    on.OnClick(DoubleAgainButton, [&] { AnswerDouble(contexts, DoubleState::Beaver); });
    on.OnClick(GiveUpButton, [&] { AnswerDouble(contexts, DoubleState::Decline); });
});

}  // namespace game
