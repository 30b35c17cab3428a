/*
 * Matches what happens on screen against tables of rows and reports those that fit. Watch listens
 * for popups that open or close and for touches, wraps each in a Moment and asks each row's
 * condition. AddEvents and AddFunnelEvents share this and differ in where a fitting row goes: to a
 * BI event or to the anonymous funnel.
 */
#include "analytics/EventTable.h"

#include "analytics/AnonymousAnalyticsService.h"
#include "contexts/BI.h"
#include "contexts/Input.h"
#include "contexts/Plugins.h"
#include "contexts/Popup.h"
#include "popups/PopupRequests.h"

namespace game {

// A touch has no popup, so such rows stay silent then. The extra condition comes last and is asked
// only about the right popup in the right direction.
static Condition IsPopup(PopupAlias popup, bool isOpening, Condition condition) {
    return [=](const Moment& moment) {
        return moment.popup && moment.isOpening == isOpening && moment.popup->popupRequest().Alias == popup &&
               condition(moment);
    };
}

Condition Opened(PopupAlias popup, Condition condition) { return IsPopup(popup, true, std::move(condition)); }

Condition Closed(PopupAlias popup, Condition condition) { return IsPopup(popup, false, std::move(condition)); }

// The counterpart for touches: view, element and kind must all agree. When a popup opens or
// closes, touch is null and the row doesn't fit.
static Condition IsTouch(int view, int element, InputEventType type, Condition condition) {
    return [=](const Moment& moment) {
        return moment.touch && moment.touch->ViewAlias == view && moment.touch->ElementAlias == element &&
               moment.touch->EventType == type && condition(moment);
    };
}

Condition Clicked(int view, int element, Condition condition) {
    return IsTouch(view, element, InputEventType::PointerClick, std::move(condition));
}

Condition Pressed(int view, int element, Condition condition) {
    return IsTouch(view, element, InputEventType::PointerDown, std::move(condition));
}

static void Watch(ecs::Feature& events, Contexts& contexts, const std::string& name, std::vector<EventRow> rows,
                  std::function<void(const EventRow& row, const Moment& moment)> tell) {
    // The rows move into the feature, which keeps them after this function has returned. The three
    // rules below copy this lambda, but the copies refer to the same table.
    const auto report = [tell = std::move(tell),
                         &table = events.Keep<std::vector<EventRow>>(std::move(rows))](const Moment& moment) {
        // There is no stop at the first hit: two rows that fit the same moment are both told, in
        // the order of the table.
        for (const EventRow& row : table)
            if (row.when(moment)) tell(row, moment);
    };
    // The notice carries just the alias, so the popup is looked up; if there is none by now,
    // nothing is told.
    events.On("Opened: " + name, contexts.input(), {InputMatcher::UiPopupPlayAnimation()},
              [=, &contexts](const InputEntity& notice) {
                  if (const auto* popup = GetPopupEntity(contexts.popup(), notice.uiPopupPlayAnimation().Alias))
                      report({.contexts = contexts, .popup = popup, .isOpening = true});
              });
    events.On("Closed: " + name, contexts.popup(), {PopupMatcher::ReadyToDestroy()},
              [=, &contexts](const PopupEntity& popup) {
                  // IsPopup reads the request, so a popup without one can't be matched. isOpening
                  // keeps its default, false.
                  if (popup.hasPopupRequest()) report({.contexts = contexts, .popup = &popup});
              });
    events.On(
        "Touched: " + name, contexts.input(), {InputMatcher::InputEvent()},
        [=, &contexts](const InputEntity& input) { report({.contexts = contexts, .touch = &input.inputEvent()}); });
}

void AddEvents(ecs::Feature& events, Contexts& contexts, const std::string& name, std::vector<EventRow> rows) {
    Watch(events, contexts, name, std::move(rows), [name](const EventRow& row, const Moment& moment) {
        BIContext& bI = moment.contexts.bI();
        // Without a column for attributes the event is reported without any, instead of with an
        // empty set.
        if (row.attributes.isEmpty())
            ReportEvent(bI, name, row.type, row.subtype(moment));
        else
            ReportEvent(bI, name, row.type, row.subtype(moment), row.attributes(moment));
    });
}

// Subtype and attributes of a row are not looked at here. Until the service is there, events are
// dropped and not kept for later.
void AddFunnelEvents(ecs::Feature& events, Contexts& contexts, const std::string& name, std::vector<EventRow> rows) {
    Watch(events, contexts, name, std::move(rows), [name](const EventRow& row, const Moment& moment) {
        PluginsContext& plugins = moment.contexts.plugins();
        if (plugins.hasAnonymousAnalyticsServiceHolder())
            plugins.anonymousAnalyticsService()->SendAnonymousBi(name, row.type);
    });
}

}  // namespace game
