/*
 * Show and RollTo both cancel the running tween before they write, so an old roll can't overwrite
 * a newer amount.
 */
#include "ui/widgets/RollingNumber.h"

#include <cmath>

#include "engine/animation/Tween.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Text.h"
#include "util/Numbers.h"

namespace game {

const engine::ComponentClass RollingNumber::type = engine::Describe<RollingNumber>(
    "RollingNumber",
    {{"text", &RollingNumber::_text}, {"sign", &RollingNumber::_sign}, {"seconds", &RollingNumber::_seconds}});

void RollingNumber::Show(std::int64_t amount) {
    engine::CancelTween(_tween);
    Write(amount);
}

void RollingNumber::RollTo(std::int64_t amount) {
    engine::CancelTween(_tween);
    // Write keeps _amount at what is on display, so a roll that is interrupted goes on from there.
    // From 100 to 200, a share of .25 shows 125.
    const auto roll = [this, from = _amount, amount](float share) {
        Write(from + std::llround(static_cast<double>(amount - from) * share));
    };
    _tween = engine::StartTween(object(), {{_seconds, roll, engine::Ease::Out}}, [this, amount] { Write(amount); });
}

void RollingNumber::Write(std::int64_t amount) {
    _amount = amount;
    _text->text(_sign + ToBalanceFormat(amount));
}

}  // namespace game
