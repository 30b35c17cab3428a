/*
 * Plays the spin for a result that has arrived. UpdatedResult turns the drawn number into an angle
 * and, while the interface is blocked, starts Run, which keeps wheel, track, ball and sound to one
 * timetable and at last asks for the popup. Otherwise it puts the ball straight on its number. The
 * sound is shared through _rolling, so that disabling the view can end it as well as the routine.
 */
#include "app/DataGroup.h"
#include "contexts/DI.h"
#include "contexts/Roulette.h"
#include "contexts/Sound.h"
#include "engine/animation/Tween.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Routine.h"
#include "minigames/roulette/RouletteTable.h"
#include "resources/ISoundManager.h"
#include "resources/SoundFeature.h"
#include "ui/widgets/Turning.h"

namespace game {
namespace {

/// The ball runs against the wheel, drops and comes to rest on the number that the server has drawn. Only then the
/// player hears of it.
class WheelView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

private:
    // Read once, before anything moves the ball: both ways of showing a result bring it back to
    // this height.
    void ViewAwake() override { _rest = _ball->transform().anchoredPosition().y; }
    void ViewDisable() override { StopRolling(); }

    void UpdatedResult() {
        const float pocket = AngleOf(Result->Number);
        // Two routines must not move the same ball, so an earlier one ends first.
        StopRoutines();
        if (C().roulette().isBlockUi()) return void(StartRoutine(Run(pocket)));
        // The ball has come to rest while the player was elsewhere.
        engine::CancelTweens(*_ball);
        _ball->transform().anchoredPosition({0, _rest});
        _track->StopAt(pocket, .1f);
    }

    engine::Routine Run(float pocket) {
        constexpr float running = 4, rim = -14;
        _wheel->Turn(-360);
        // The wheel stops a second after the track, 5 seconds from the start. It stops at 0, so
        // the angle of the number on the wheel can serve the track unchanged.
        _wheel->StopAt(0, running + 1);
        _track->Turn(620);
        _track->StopAt(pocket, running);
        // A share of 0 is the rim and 1 the place of rest. With _rest at -40, half the way is -14
        // - 26 * .5 = -27.
        const auto fall = [this](float share) {
            _ball->transform().anchoredPosition({0, rim + (_rest - rim) * share});
        };
        fall(0);
        engine::CancelTweens(*_ball);
        // For the first 2.4 seconds the ball stays on the rim, in the remaining 1.6 it falls.
        // Together they last as long as the track turns.
        engine::StartTween(*_ball, {{.seconds = running * .6f, .change = {}},
                                    {.seconds = running * .4f, .change = fall, .ease = engine::Ease::Dice}});
        _rolling = C().dI().soundManager()->Play(GetSoundName(GameSoundKey::RouletteBallSpin), SoundGroup::SoundEffect,
                                                 false, false, 0);
        co_await engine::Seconds(running);
        StopRolling();
        C().sound().CreateEntity().AddPlaySound(GameSoundKey::RouletteBallStop);
        // The popup comes 6.5 seconds after the start. A routine that is stopped before doesn't
        // ask for it.
        co_await engine::Seconds(2.5);
        C().roulette().CreateEntity().isRouletteShowWinLosePopup(true);
    }

    // The field is emptied in the same step, so no sound is released twice; when none is playing,
    // null is passed on.
    void StopRolling() { C().dI().soundManager()->ReleaseAudioSource(std::exchange(_rolling, nullptr), true); }

    DataGroup<RouletteEntity, RoulettePlayResponseComponent> Result{*this, &WheelView::UpdatedResult};

    engine::Ref<Turning> _wheel, _track;
    engine::Ref<engine::SceneObject> _ball;
    engine::AudioSource* _rolling = nullptr;
    float _rest = 0;
};

const engine::ComponentClass WheelView::type = engine::Describe<WheelView>(
    "WheelView", {{"wheel", &WheelView::_wheel}, {"track", &WheelView::_track}, {"ball", &WheelView::_ball}}, {},
    &ReactiveViewBase::type);

}  // namespace
}  // namespace game
