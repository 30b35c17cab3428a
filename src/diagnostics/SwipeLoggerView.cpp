/*
 * Watches for a fixed series of swipes and, once it is complete, shows a bubble and logs an
 * exception line. OnFrame keeps the point where the finger went down, turns the way to where it
 * went up into a letter and compares that with the next one expected. _currentIndex is the number
 * of swipes matched so far.
 */
#include "diagnostics/SwipeLoggerView.h"

#include <cmath>

#include "app/BuildSettings.h"
#include "contexts/Contexts.h"
#include "engine/Log.h"
#include "engine/scene/Fields.h"
#include "engine/ui/EventSystem.h"
#include "gameinfo/FeatureSwitches.h"
#include "popups/Bubbles.h"

namespace game {

const engine::ComponentClass SwipeLoggerView::type = engine::Describe<SwipeLoggerView>("SwipeLoggerView");

/// 'R', 'L', 'U' or 'D'; 0 while the finger hasn't gone far enough.
static char Direction(engine::Vector2 way) {
    const float threshold = 20;  // pixels
    const float x = std::abs(way.x), y = std::abs(way.y);
    // The longer axis wins: (30, -50) is 'D'. Equal lengths give 0.
    if (y > threshold && y > x) return way.y > 0 ? 'U' : 'D';
    if (x > threshold && x > y) return way.x > 0 ? 'R' : 'L';
    return 0;
}

void SwipeLoggerView::OnFrame() {
    const engine::EventSystem& events = engine::EventSystem::current();
    if (events.wentDown()) _start = events.position();
    // However long it is, a swipe counts once.
    if (!events.wentUp()) return;
    if (!BuildSettings::IsMobilePlatform() || !IsSwipeLogsFeatureOn(Contexts::sharedInstance().gameInfo())) return;
    const char direction = Direction(events.position() - _start);
    // A swipe without a direction keeps the progress.
    if (!direction) return;

    const std::string_view sequence = "RDLUDRUL";
    // A wrong swipe starts over and isn't taken as a new first one: R, D, R leaves 0, not 1.
    _currentIndex = direction == sequence[_currentIndex] ? _currentIndex + 1 : 0;
    if (_currentIndex < static_cast<int>(sequence.size())) return;
    _currentIndex = 0;
    ShowInfoBubble(Contexts::sharedInstance().popup(), "Logs has been sent!");
    engine::Log(engine::LogType::Exception, "SEND LOGS by swipe");
}

}  // namespace game
