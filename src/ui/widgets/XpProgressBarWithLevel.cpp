/*
 * InitProgressData stores both ends of a gain and shows the old one, and AnimateProgress then runs
 * from there to the new one. Level and share of the bar are joined into one number, so a single
 * tween crosses level borders at an even speed. Show writes the texts and the bar for each step.
 */
#include "ui/widgets/XpProgressBarWithLevel.h"

#include <cmath>

#include "contexts/GameInfo.h"
#include "engine/animation/Tween.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "util/Format.h"
#include "util/Numbers.h"
#include "util/StringFormats.h"

namespace game {

const engine::ComponentClass XpProgressBarWithLevel::type = engine::Describe<XpProgressBarWithLevel>(
    "XpProgressBarWithLevel", {{"level", &XpProgressBarWithLevel::_playerLevel},
                               {"xp", &XpProgressBarWithLevel::_playerXp},
                               {"bar", &XpProgressBarWithLevel::_xpBar}});

float XpProgressBarWithLevel::Progress::share() const {
    // A level without a largest value gives an empty bar instead of a division by 0.
    return largest > 0 ? std::clamp(static_cast<float>(xp) / static_cast<float>(largest), 0.f, 1.f) : 0;
}

void XpProgressBarWithLevel::InitProgressData(const PlayerXpDeltaComponent& delta, float tweenXpTime) {
    engine::CancelTween(_tween);
    _from = {delta.PreviousLevel, delta.PreviousXp, delta.PreviousNextLevelXp};
    _to = {delta.NewLevel, delta.NewXp, delta.NewNextLevelXp};
    _time = tweenXpTime;
    Show(_from);
}

void XpProgressBarWithLevel::UpdateProgressData(const PlayerXpDeltaComponent& delta) {
    // Called for its cancelling too: a tween still running would write over the new state.
    InitProgressData(delta, 0);
    Show(_to);
}

/// The way goes through the rest of the old level, whole levels between them, and the beginning of the new one.
void XpProgressBarWithLevel::AnimateProgress() {
    const float start = static_cast<float>(_from.level) + _from.share();
    const float end = static_cast<float>(_to.level) + _to.share();
    // Without a gain, or after a loss, there is nothing to animate.
    if (end <= start) return Show(_to);
    const auto show = [this, start, end](float passed) {
        // From level 3 with 50 of 100 to level 5 with 20 of 200 the way is 3.5 to 5.1. Halfway the
        // place is 4.3: level 4 with 60 of 200.
        const float place = start + (end - start) * passed, level = std::floor(place);
        // Only the old level's largest value and the new one's are known, so levels between them
        // borrow the new one's.
        Progress now = static_cast<int>(level) == _from.level ? _from : _to;
        now.level = static_cast<int>(level);
        now.xp = static_cast<int>(std::lround((place - level) * static_cast<float>(now.largest)));
        Show(now);
    };
    _tween = engine::StartTween(object(), {{_time, show}}, [this] { Show(_to); });
}

void XpProgressBarWithLevel::Show(const Progress& progress) {
    _playerLevel->text(std::to_string(progress.level));
    _playerXp->text(Format(StringFormats::XpFormat, ToXpFormat(progress.xp), ToXpFormat(progress.largest)));
    _xpBar->value(progress.share());
}

}  // namespace game
