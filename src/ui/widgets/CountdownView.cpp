/*
 * Keeps a label at the time that is left and hides its object when nothing is. Follow asks the
 * stage for each frame; Update takes the time from Left, rounds it up to whole seconds and
 * rewrites the label only when that number changes.
 */
#include "ui/widgets/CountdownView.h"

#include "app/Timers.h"
#include "contexts/Contexts.h"
#include "contexts/Timers.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Stage.h"
#include "engine/ui/Text.h"

namespace game {

static engine::EnumNames EnumTypeOf(CountdownView::Format) {
    // These numbers are the values of Format and also pick the function in Update, so all three
    // orders must agree.
    static constexpr engine::EnumNames::Member members[] = {{0, "clock"}, {1, "minutes"}, {2, "long"}, {3, "short"}};
    return {members};
}

const engine::ComponentClass CountdownView::type =
    engine::Describe<CountdownView>("CountdownView", {{"label", &CountdownView::_label},
                                                      {"urgent", &CountdownView::_urgent, engine::Optional},
                                                      {"timer", &CountdownView::_timer},
                                                      {"format", &CountdownView::_format},
                                                      {"alert-from", &CountdownView::_alertFrom}});

void CountdownView::CountTo(DateTime end) {
    // Matters only without a named timer, which Left prefers.
    _end = end;
    Follow();
}

/// Hooks wouldn't run while it has hidden itself.
void CountdownView::Follow() {
    _frames = engine::Stage::current().EveryFrame([this] { Update(); });
    Update();
}

TimeSpan CountdownView::Left() const {
    if (!_timer) return _end - UtcNow();
    const TimersEntity* timer = GetTimerEntity(Contexts::sharedInstance().timers(), *_timer, TimerStatus::Running);
    // A timer that isn't running counts as no time left, so the object hides until it runs.
    return timer && timer->hasTimeLeft() ? timer->timeLeft().Value : TimeSpan();
}

void CountdownView::Update() {
    const TimeSpan left = Left();
    // Compared without rounding and before the early return: with 10, exactly ten seconds isn't
    // urgent yet, 9.9 is.
    if (_urgent) _urgent->SetActive(left.totalSeconds() < _alertFrom);
    // A second that has begun counts.
    const std::int64_t seconds = std::max<std::int64_t>(0, (left.milliseconds + 999) / 1000);
    // Starting at -1, the first pass always gets through, even with 0. With 2001 ms left it shows
    // 3 seconds, with 1 ms still 1.
    if (std::exchange(_shown, seconds) == seconds) return;
    object().SetActive(seconds > 0);
    if (seconds == 0) return;
    static constexpr std::string (*formats[])(TimeSpan) = {FormatTimeSpan, FormatTimeSpanMSOnly, FormatTimeSpanDHMS,
                                                           FormatTimeSpanShortDHMS};
    _label->text(formats[static_cast<int>(_format)]({seconds * 1000}));
}

}  // namespace game
