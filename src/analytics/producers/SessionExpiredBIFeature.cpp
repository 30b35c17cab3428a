#include "analytics/EventTable.h"
#include "app/Features.h"
#include "contexts/GameFlow.h"
#include "popups/PlatformPopup.h"
#include "views/SessionExpiredPopupView.h"

namespace game {

static bool IsNews(Contexts& contexts) { return !contexts.gameFlow().isReloadApplication(); }

/// The session has ended, so only the funnel can tell of it.
void SessionExpiredBIFeature(ecs::Feature& events, Contexts& contexts) {
    using namespace ViewsLookup;
    AddFunnelEvents(events, contexts, "session_expired",
                    {
                        {Opened(PlatformPopup::SessionExpired, IsNews), "show"},
                        {Clicked(SessionExpiredPopupViewName, SessionExpiredPopupView::ReloadButton), "refresh"},
                    });
}

}  // namespace game
