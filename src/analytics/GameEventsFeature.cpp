/*
 * Notes what happens in the game as entities with GameEvent: popups, screens, buttons and the
 * start of the engine. Every rule goes through NoteGameEvent, which holds the type against the
 * list that the config has put into the BI context. The entities are short-lived and are left to a
 * cleanup system, so whoever wants them must read them soon.
 */
#include <algorithm>
#include <sstream>

#include "app/Features.h"
#include "app/ViewsLookup.h"
#include "backend/records/ConfigSignature.h"
#include "backend/records/Ftrs.h"
#include "backend/reports/GameEvents.h"
#include "contexts/BI.h"
#include "contexts/GameFlow.h"
#include "contexts/Input.h"
#include "contexts/Popup.h"
#include "gameflow/GameStates.h"
#include "gameinfo/OnConfig.h"
#include "util/Logger.h"
#include "util/WideEnums.h"

namespace game {

// Null if the type isn't wanted, so callers must check before they add anything. No list and an
// empty list are opposites: before a config has been read each type passes, whereas an empty list
// stops them all.
BIEntity* NoteGameEvent(BIContext& events, GameEventType type, const std::string& item) {
    if (events.hasActiveGameEventsList() && !std::ranges::count(events.activeGameEventsList().GameEvents, type))
        return nullptr;
    BIEntity& event = events.CreateEntity();
    event.AddGameEvent(type);
    event.AddGameEventItem(item);
    return &event;
}

/// "PopupShown, ButtonClicked"; names that aren't known are left out.
static std::vector<GameEventType> ReadTypes(const std::string& list) {
    std::vector<GameEventType> types;
    std::istringstream names(list);
    // From "PopupShown , ButtonClicked" the first round reads "PopupShown " up to the comma and
    // the second skips the blank before "ButtonClicked".
    for (std::string name; std::getline(names >> std::ws, name, ',');) {
        // Cuts blanks at the end, which would keep the name from being recognised. If nothing but
        // blanks is left, npos + 1 is 0 and the name becomes empty.
        name.erase(name.find_last_not_of(' ') + 1);
        if (const auto* type = EnumTypeOf(GameEventType()).WithWire(name))
            types.push_back(static_cast<GameEventType>(type->value));
    }
    return types;
}

// Goes to the debug log alone and doesn't depend on the list of wanted types.
static void LogStep(const char* name) { Log().Debug("ServiceCall.SendSimplifiedEvent (Name: '{0}')", name); }

void GameEventsFeature(ecs::Feature& events, Contexts& contexts) {
    BIContext& bI = contexts.bI();

    OnConfig(events, "ReadActiveEventsFromConfigSystem", contexts, [&](const ConfigSignature& config) {
        const TrackingGameEvents wanted = config.Ftrs ? config.Ftrs->TrackingGameEvents : TrackingGameEvents();
        // Each config replaces the whole list. The filter counts only if E is set, and a config
        // without Ftrs is treated like one with default settings.
        bI.ReplaceActiveGameEventsList(ReadTypes(wanted.E ? wanted.EventsFilter : ""));
    });
    events.AtStart("ReportEngineInitializedSystem", [&] {
        NoteGameEvent(bI, GameEventType::EngineInitialized);
        LogStep("Initialized");
    });
    events.On("ReportPopupShownSystem", contexts.popup(), {PopupMatcher::PopupShowing()},
              [&](const PopupEntity& popup) {
                  // Showing alone isn't enough: the request must still ask for the popup to be
                  // shown.
                  if (popup.hasPopupRequest() && popup.popupRequest().Show)
                      NoteGameEvent(bI, GameEventType::PopupShown, ToText(popup.popupRequest().Alias));
              });
    // Closing is a request too, with Show off, so it is noted when it is asked for.
    events.On("ReportPopupClosedSystem", contexts.popup(), {PopupMatcher::PopupRequest()},
              [&](const PopupEntity& popup) {
                  if (!popup.popupRequest().Show)
                      NoteGameEvent(bI, GameEventType::PopupClosed, ToText(popup.popupRequest().Alias));
              });
    events.On("ReportScreenShownSystem", contexts.gameFlow(), {GameFlowMatcher::GameState()}, [&] {
        const GameState state = contexts.gameFlow().gameState().State;
        // Other states, such as those passed through while loading, count as no screen unless
        // IsLobbyExtended accepts them.
        if (state == GameState::Gameplay || IsLobbyExtended(state))
            NoteGameEvent(bI, GameEventType::ScreenShow, ToText(state));
        if (state == GameState::Lobby) LogStep("LobbyShown");
        if (state == GameState::Challenge) LogStep("ChallengeShown");
    });
    events.On("ReportButtonClickedSystem", contexts.input(), {InputMatcher::InputEvent()},
              [&](const InputEntity& input) {
                  const InputEventComponent& touch = input.inputEvent();
                  // Pressing down isn't a click yet; the other kinds of input are left out as
                  // well.
                  if (touch.EventType != InputEventType::PointerUp && touch.EventType != InputEventType::PointerClick &&
                      touch.EventType != InputEventType::Submit)
                      return;
                  const std::string element(ViewsLookup::GetElementNameById(touch.ElementAlias));
                  // The view is added afterwards, and only if the event was wanted at all.
                  if (BIEntity* event = NoteGameEvent(bI, GameEventType::ButtonClicked, element))
                      event->AddGameEventView(std::string(ViewsLookup::GetElementNameById(touch.ViewAlias)));
              });
    events.Add<ecs::NextFrameCleanupSystem>(bI, BIMatcher::GameEvent());
}

}  // namespace game
