/*
 * Reports how players answer the terms, the data consent and the request for notifications. The
 * first two go through AddFunnelEvents, the last through AddEvents with the kind of consent the
 * server has configured.
 */
#include "analytics/EventTable.h"
#include "app/Features.h"
#include "backend/records/ConfigSignature.h"
#include "backend/records/NotificationConsent.h"
#include "backend/records/Popups.h"
#include "contexts/GameInfo.h"
#include "gameinfo/FeatureSwitches.h"
#include "popups/PlatformPopup.h"
#include "views/ConsentPopupView.h"
#include "views/NotificationConsentPopupView.h"
#include "views/TermsPopupView.h"

namespace game {

/// What the server asks for.
static std::string TypeOfConsent(Contexts& contexts) {
    const ConfigSignature* config = FindConfig(contexts.gameInfo());
    // Each step of the chain may be null, and the order of the tests keeps the next from being
    // read too early. If one is missing, the type is empty and the event is still reported.
    const bool isThere = config && config->Popups && config->Popups->NotificationConsent;
    return isThere ? config->Popups->NotificationConsent->Type : "";
}

/// What players are asked to agree to. Before they have signed in it counts for the funnel only.
void ConsentBIFeature(ecs::Feature& events, Contexts& contexts) {
    using namespace ViewsLookup;
    AddFunnelEvents(events, contexts, "tos",
                    {
                        {Opened(PlatformPopup::TermsAndServicePopup), "show"},
                        {Clicked(TermsPopupViewName, TermsPopupView::Accept), "accept"},
                        {Closed(PlatformPopup::TermsAndServicePopup), "close"},
                    });
    AddFunnelEvents(events, contexts, "gdpr",
                    {
                        {Opened(PlatformPopup::ConsentPopup), "show"},
                        {Clicked(ConsentPopupViewName, ConsentPopupView::Accept), "accept"},
                        {Closed(PlatformPopup::ConsentPopup), "close"},
                    });
    // The three buttons differ only in their id and the choice reported, so a new button needs one
    // more line below. A tap on close counts as a choice of its own, apart from "refuse".
    const auto choose = [](int button, const char* choice) {
        return EventRow{Clicked(NotificationConsentPopupViewName, button), "Click", choice};
    };
    AddEvents(events, contexts, "notification_consent",
              {
                  {Opened(PlatformPopup::NotificationConsent), "Show", TypeOfConsent},
                  choose(NotificationConsentPopupView::AllowButton, "allow"),
                  choose(NotificationConsentPopupView::RefuseButton, "refuse"),
                  choose(NotificationConsentPopupView::CloseButton, "close"),
              });
}

}  // namespace game
