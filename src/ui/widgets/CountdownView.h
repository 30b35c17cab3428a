#pragma once

#include <optional>

#include "app/TimerName.h"
#include "engine/rx/Subscription.h"
#include "engine/scene/SceneObject.h"
#include "util/DateTime.h"

namespace engine {
class Text;
}

namespace game {

/// The time that is left, of a named timer or until an end:
///
///     <Use widget="timer"><CountdownView label="Row/Time" timer="Megabonus" format="short"/></Use>
///     _countdown->CountTo(UtcNow() + TimeSpan::FromSeconds(answer.SecondsLeft));
///
/// Its object is there only while something is left, and the one called urgent only near the end.
class CountdownView final : public engine::Component {
public:
    enum class Format { Clock, Minutes, Long, Short };

    static const engine::ComponentClass type;

    void CountTo(DateTime end);
    /// Seconds before the end.
    void alertFrom(std::int64_t seconds) { _alertFrom = seconds; }

private:
    void OnCreated() override { Follow(); }
    void Follow();
    TimeSpan Left() const;
    void Update();

    engine::Ref<engine::Text> _label;
    engine::Ref<engine::SceneObject> _urgent;
    std::optional<TimerName> _timer;
    Format _format = Format::Clock;
    std::int64_t _alertFrom = 0, _shown = -1;
    DateTime _end;
    engine::Subscription _frames;
};

}  // namespace game
