#pragma once

#include <concepts>
#include <functional>
#include <string>
#include <vector>

#include "backend/reports/ReportEvent.h"
#include "contexts/Contexts.h"
#include "ecs/Systems.h"
#include "util/WideEnums.h"

/// What players see and do, screen by screen, as the server is told of it. Each popup or control that counts has a row:
///
///     void SettingsBIFeature(ecs::Feature& events, Contexts& contexts) {
///         using namespace ViewsLookup;
///         AddEvents(events, contexts, "settings",
///                   {
///                       {Opened(PlatformPopup::Settings), "show", "", DescribeSettings},
///                       {Closed(PlatformPopup::Settings), "close"},
///                       {Clicked(SettingsPopupViewName, SettingsPopupView::MusicToggle), "click", "music"},
///                   });
///     }
///
/// What else happens is told by a rule, with ReportEvent.
namespace game {

class PopupEntity;
struct InputEventComponent;

/// A popup that opens or closes, or a control that is touched. The game is still as the player saw it: what follows
/// from a touch comes later.
struct Moment {
    Contexts& contexts;
    const PopupEntity* popup = nullptr;
    bool isOpening = false;
    const InputEventComponent* touch = nullptr;
};

/// What stands in a column of a row: a value, or a function of Contexts& or Moment that finds it.
template <class T>
class Column {
public:
    Column() = default;
    template <class TSource>
    requires(!std::same_as<TSource, Column>) Column(TSource source) {
        if constexpr (std::is_invocable_v<TSource, const Moment&>)
            _find = std::move(source);
        else if constexpr (std::is_invocable_v<TSource, Contexts&>)
            _find = [source = std::move(source)](const Moment& moment) { return source(moment.contexts); };
        else
            _find = [value = T(std::move(source))](const Moment&) { return value; };
    }

    bool isEmpty() const { return !_find; }
    T operator()(const Moment& moment) const { return isEmpty() ? T() : _find(moment); }

private:
    std::function<T(const Moment&)> _find;
};

using Condition = Column<bool>;

/// When a row is told, if the condition holds.
Condition Opened(PopupAlias popup, Condition condition = true);
Condition Closed(PopupAlias popup, Condition condition = true);
Condition Clicked(int view, int element, Condition condition = true);
/// For links, which don't wait until the finger is lifted.
Condition Pressed(int view, int element, Condition condition = true);

struct EventRow {
    Condition when;
    std::string type;
    Column<std::string> subtype{};
    Column<BIAttributes> attributes{};
};

void AddEvents(ecs::Feature& events, Contexts& contexts, const std::string& name, std::vector<EventRow> rows);
/// For what happens without a session: only the types are told, to the funnel that counts visitors without names.
void AddFunnelEvents(ecs::Feature& events, Contexts& contexts, const std::string& name, std::vector<EventRow> rows);

}  // namespace game
