#pragma once

#include <cstdint>
#include <string>

#include "engine/scene/Component.h"
#include "engine/scene/Routine.h"

namespace engine {
class Text;
}

namespace game {

/// Rolls the number in a text from its old value to a new one.
class CounterComponent final : public engine::Component {
public:
    static const engine::ComponentClass type;

    void SetNewValue(std::int64_t value);
    void CountTo(std::int64_t value, float seconds);
    std::string FormatValue(std::int64_t value) const;

private:
    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;

    engine::Routine Count();
    void Show(std::int64_t value);

    engine::Ref<engine::Text> _textLabel;
    float _countingDuration = 1, _stepDuration = 0;
    bool _isStartFromZero = false, _useFormatNum = false, _useBalanceFormatNum = false;
    int _minValue = -1;
    /// {0} is the number as it is written, {1} the same for a word that goes with it.
    std::string _textMask;

    std::int64_t _targetValue = 0, _currentValue = 0;
};

}  // namespace game
