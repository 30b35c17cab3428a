/*
 * Reports the opening, the buttons and the closing of the announcement popup. All rows share
 * Describe, which reads the news from the popup at that moment and adds the event it leads to.
 */
#include "analytics/EventTable.h"
#include "app/Features.h"
#include "app/ViewsLookup.h"
#include "contexts/Popup.h"
#include "contexts/TreasurePortal.h"
#include "events/treasure_portal/TreasurePortal.h"
#include "popups/LobbyPopup.h"
#include "popups/PopupRequests.h"
#include "views/AnnouncementPopupView.h"

namespace game {

static BIAttributes Describe(const Moment& moment) {
    const PopupEntity* popup =
        moment.popup ? moment.popup : GetPopupEntity(moment.contexts.popup(), LobbyPopup::Announcement);
    // Without a popup or its news the event carries no attributes.
    if (!popup || !popup->hasAnnouncementInfo()) return {};
    const AnnouncementInfoComponent& news = popup->announcementInfo();
    BIAttributes attributes{{"id", news.Id}, {"type", news.Type}};
    const TreasurePortalEntity* portal = TryGetConfig(moment.contexts.treasurePortal());
    // The portal's id is added when the news opens the portal and a portal config is there; other
    // news gets id and type alone, even while a portal runs.
    if (portal && news.Type == AnnouncementType::OpenTreasurePortal)
        attributes.Add("event_id", portal->treasurePortalConfig().Id);
    return attributes;
}

/// Announcements.
void AnnouncementBIFeature(ecs::Feature& events, Contexts& contexts) {
    using namespace ViewsLookup;
    const auto touch = [](int button) {
        return EventRow{Clicked(AnnouncementPopupViewName, button), std::string(GetElementNameById(button)), "click",
                        Describe};
    };
    AddEvents(events, contexts, "Announcement popup",
              {
                  {Opened(LobbyPopup::Announcement), "show", "", Describe},
                  touch(AnnouncementPopupView::ActionButton),
                  touch(AnnouncementPopupView::CloseButton),
                  touch(AnnouncementPopupView::OpenUrlButton),
                  {Closed(LobbyPopup::Announcement), "close", "", Describe},
              });
}

}  // namespace game
