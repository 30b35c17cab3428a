/*
 * Reports the opening of a board's promotion and the taps on its play and close buttons, each with
 * the board's id. "Closed" stands for a tap on the close button, not for the popup going away.
 */
#include "analytics/EventTable.h"
#include "app/Features.h"
#include "contexts/BreakTheBoard.h"
#include "popups/EventsPopup.h"
#include "views/BTBPregamePopupView.h"

namespace game {

static bool IsRunning(Contexts& contexts) { return contexts.breakTheBoard().hasBoardId(); }

// Reads the id without asking whether there is one, so each row that uses it has IsRunning as its
// condition.
static BIAttributes Describe(Contexts& contexts) { return {{"boardId", contexts.breakTheBoard().boardId().Value}}; }

/// The promotion of a board.
void BreakTheBoardBIFeature(ecs::Feature& events, Contexts& contexts) {
    using namespace ViewsLookup;
    AddEvents(events, contexts, "Break The Board",
              {
                  {Opened(EventsPopup::BtbPregamePopup, IsRunning), "Show", "", Describe},
                  {Clicked(BTBPregamePopupViewName, BTBPregamePopupView::PlayBtn, IsRunning), "Click", "", Describe},
                  {Clicked(BTBPregamePopupViewName, BTBPregamePopupView::CloseBtn, IsRunning), "Closed", "", Describe},
              });
}

}  // namespace game
