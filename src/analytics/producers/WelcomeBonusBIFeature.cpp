/*
 * Reports the welcome popup and the how-to-play popup in one table each, covering the opening and
 * the buttons that answer it. The rows have no conditions and no attributes, so the opening or tap
 * alone is enough.
 */
#include "analytics/EventTable.h"
#include "app/Features.h"
#include "popups/LobbyPopup.h"
#include "views/HowToPlayPopupView.h"
#include "views/WelcomePopupView.h"

namespace game {

/// The first popups of a new player.
void WelcomeBonusBIFeature(ecs::Feature& events, Contexts& contexts) {
    using namespace ViewsLookup;
    AddEvents(events, contexts, "welcome bonus",
              {
                  {Opened(LobbyPopup::Welcome), "Show"},
                  {Clicked(WelcomePopupViewName, WelcomePopupView::GetWelcomeBonus), "Click", "collect"},
              });
    // Both answers are taps on the same view, so only the name tells "Yes" from "No".
    AddEvents(events, contexts, "intro popup",
              {
                  {Opened(LobbyPopup::HowToPlay), "Show"},
                  {Clicked(HowToPlayPopupViewName, HowToPlayPopupView::YesButton), "Click", "Yes"},
                  {Clicked(HowToPlayPopupViewName, HowToPlayPopupView::NoButton), "Click", "No"},
              });
}

}  // namespace game
