/*
 * Counts a number in a label towards a target over several frames. SetNewValue and CountTo set the
 * target, the Count routine moves _currentValue towards it, and Show writes the label. If the two
 * values differ, OnEnabled starts the count again and OnDisabled jumps to its end.
 */
#include "util/CounterComponent.h"

#include <cmath>

#include "engine/scene/Fields.h"
#include "engine/scene/Stage.h"
#include "engine/ui/Text.h"
#include "util/Format.h"
#include "util/Numbers.h"

namespace game {

const engine::ComponentClass CounterComponent::type =
    engine::Describe<CounterComponent>("CounterComponent", {{"label", &CounterComponent::_textLabel, engine::Optional},
                                                            {"duration", &CounterComponent::_countingDuration},
                                                            {"step", &CounterComponent::_stepDuration},
                                                            {"starts-from-zero", &CounterComponent::_isStartFromZero},
                                                            {"is-price", &CounterComponent::_useFormatNum},
                                                            {"is-balance", &CounterComponent::_useBalanceFormatNum},
                                                            {"min-value", &CounterComponent::_minValue},
                                                            {"mask", &CounterComponent::_textMask}});

void CounterComponent::OnCreated() {
    if (!_textLabel) _textLabel = object().GetComponent<engine::Text>();
}

void CounterComponent::OnEnabled() {
    if (_currentValue != _targetValue) StartRoutine(Count());
}

/// Whoever looks again sees the whole sum.
void CounterComponent::OnDisabled() {
    // Show also sets _currentValue, so the next OnEnabled finds nothing left to count.
    if (_currentValue != _targetValue) Show(_targetValue);
}

void CounterComponent::SetNewValue(std::int64_t value) {
    _targetValue = value;
    if (_isStartFromZero) _currentValue = 0;
    // A count still running must stop first, or two routines would move _currentValue. The new one
    // starts from the value reached so far, or from zero.
    StopRoutines();
    if (isActiveAndEnabled()) StartRoutine(Count());
}

void CounterComponent::CountTo(std::int64_t value, float seconds) {
    _countingDuration = seconds;
    SetNewValue(value);
    // Also where nobody sees it yet. What was never seen begins there by itself.
    if (seconds <= 0 && _textLabel) Show(value);
}

engine::Routine CounterComponent::Count() {
    const std::int64_t start = _currentValue;
    float time = 0, sinceStep = 0;
    while (_currentValue != _targetValue && time < _countingDuration) {
        co_await engine::EndOfFrame();
        const float frameTime = engine::Stage::current().clock().deltaTime();
        time += frameTime;
        sinceStep += frameTime;
        const double share = std::min(time / _countingDuration, 1.f);
        // Taken from the start each time, so rounding doesn't add up: 100 to 200 in one second
        // gives 125 after 0.25 s. From 0 to 1 the target is reached at half the time, which ends
        // the loop.
        _currentValue = start + std::llround(static_cast<double>(_targetValue - start) * share);
        // The value moves each frame, the text once per step; the Show after the loop writes what
        // the last step left out.
        if (sinceStep < _stepDuration) continue;
        sinceStep = 0;
        Show(_currentValue);
    }
    Show(_targetValue);
}

void CounterComponent::Show(std::int64_t value) {
    _currentValue = value;
    if (_textLabel) _textLabel->text(FormatValue(value));
}

std::string CounterComponent::FormatValue(std::int64_t value) const {
    std::string text = std::to_string(value);
    if (_useFormatNum) text = ToPriceFormat(value, _minValue < 0 ? 100'000 : _minValue);
    if (_useBalanceFormatNum) text = ToBalanceFormat(value);
    // With the mask "{0} {1:coin|coins}" and no number format, 1 gives "1 coin" and 5 gives "5
    // coins".
    return _textMask.empty() ? text : Format(_textMask, text, value);
}

}  // namespace game
