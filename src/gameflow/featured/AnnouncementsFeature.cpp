/*
 * Keeps the announcements of the configuration as entities, shows them in the featured queue and
 * remembers which have been seen. A new configuration replaces the entities; a step of the queue
 * then opens the first suitable one and copies its data to the popup. Once the popup is showing,
 * its pictures are loaded and the announcement is marked as shown here and at the server. The way
 * the popup closes decides whether the queue goes on.
 */
#include "app/Features.h"
#include "backend/Ask.h"
#include "backend/records/AnnouncementButton.h"
#include "backend/records/AnnouncementControlData.h"
#include "backend/records/AnnouncementsConfigSection.h"
#include "backend/records/ConfigSignature.h"
#include "backend/records/Popups.h"
#include "backend/requests/AcknowledgeAnnouncementShownRequest.h"
#include "contexts/Featured.h"
#include "contexts/GameFlow.h"
#include "contexts/Popup.h"
#include "contexts/private/AnnouncementResource.h"
#include "gameflow/featured/FeaturedQueue.h"
#include "gameflow/featured/FeaturedStep.h"
#include "gameinfo/OnConfig.h"
#include "popups/LobbyPopup.h"
#include "popups/PopupPictures.h"
#include "popups/PopupRequests.h"

namespace game {

// Flattens the configuration into the component that both the list and the popup use. An unknown
// type becomes None, which ShowAnnouncement leaves out. Without controls or a button, the fields
// for them keep their defaults, and the view has its own position for a button without one.
static AnnouncementInfoComponent ToInfo(const AnnouncementsConfigSection& config, int priority) {
    AnnouncementInfoComponent info{.Id = config.Id,
                                   .Type = FromWire(config.Type, AnnouncementType::None),
                                   .Closable = config.Closable,
                                   .ShowOnTop = config.ShowOnTop,
                                   .Priority = priority,
                                   .BackgroundUrl = config.Background};
    if (config.Controls) info.ControlParameter = config.Controls->Parameter;
    if (const AnnouncementButton* button = config.Button.get()) {
        info.ButtonRegularUrl = button->Up;
        info.ButtonHoverUrl = button->Hover;
        info.ButtonDownUrl = button->Down;
        info.ButtonXPosition = button->X;
        info.ButtonYPosition = button->Y;
    }
    return info;
}

static auto Announcements(Contexts& contexts) {
    return contexts.gameInfo().GetGroup(GameInfoMatcher::AnnouncementInfo()).entities();
}

static GameInfoEntity* FindAnnouncement(Contexts& contexts, int id) {
    for (GameInfoEntity& entity : Announcements(contexts))
        if (entity.announcementInfo().Id == id) return &entity;
    return nullptr;
}

/// Who has seen one doesn't see it again, also when the configuration still has it.
static void Take(Contexts& contexts, const std::vector<AnnouncementsConfigSection>& news) {
    std::vector<GameInfoEntity*> old;
    // The old entities are collected before new ones join the same group, so the last loop
    // destroys just the old ones.
    for (GameInfoEntity& entity : Announcements(contexts)) old.push_back(&entity);
    int priority = 0;
    for (const AnnouncementsConfigSection& config : news) {
        const GameInfoEntity* known = FindAnnouncement(contexts, config.Id);
        // The mark lives on the old entity and must be read while that still exists. If 7 was
        // shown and 8 wasn't, a new list of 7 and 9 keeps 7 as shown, adds 9 as not shown and
        // drops 8.
        const bool isShown = known && known->isShown();
        GameInfoEntity& entity = contexts.gameInfo().CreateEntity();
        // The priority is the place in the list, counted from 0: three announcements get 0, 1 and
        // 2.
        entity.Put(ToInfo(config, priority++));
        entity.isShown(isShown);
    }
    for (GameInfoEntity* entity : old) entity->Destroy();
}

static void Acknowledge(Contexts& contexts) {
    const PopupEntity* popup = GetPopupShowingEntity(contexts.popup(), LobbyPopup::Announcement);
    if (!popup || !popup->hasAnnouncementInfo()) return;
    const int id = popup->announcementInfo().Id;
    // An announcement opened by OpenAnnouncementActionFeature may not be in the list. Then there
    // is nothing to mark, but the server is told all the same.
    if (GameInfoEntity* announcement = FindAnnouncement(contexts, id)) announcement->isShown(true);
    AcknowledgeAnnouncementShownRequest request;
    request.AnnouncementId = id;
    Tell(contexts, std::move(request),
         "[AcknowledgeAnnouncementShownSystem] Request 'announcement/seen' has been excepted with message:{0}");
}

/// Who has followed an announcement wants to see nothing else; whoever has closed it, what comes next.
static void EndStep(Contexts& contexts, const PopupEntity& closed) {
    const FeaturedQueueStepAlias step = GetCurrentStepAlias(contexts.featured());
    // The popup can also be opened outside the queue. In that case the current step is another one
    // and must not be ended from here.
    if (step != FeaturedQueueStepAlias::Announcement && step != FeaturedQueueStepAlias::ForceUpdate) return;
    const bool isInformational =
        closed.hasAnnouncementInfo() && closed.announcementInfo().Type == AnnouncementType::Informational;
    // An informational announcement has nothing to follow, so its button counts as closing. After
    // any other action the rest of the queue is dropped, so that no further popup covers what the
    // player asked for.
    if (closed.isPopupClosedByCloseButtonClick() || isInformational)
        FinishFeaturedStep(contexts.featured());
    else
        ForceFinishQueue(contexts.featured());
}

/// News that the server shows in a popup with a picture.
void AnnouncementsFeature(ecs::Feature& news, Contexts& contexts) {
    OnConfig(news, "InitAnnouncementsSystem", contexts, [&](const ConfigSignature& config) {
        if (config.Popups) Take(contexts, config.Popups->Announcements);
    });
    OnPopupOpened(news, "AcknowledgeAnnouncementShownSystem", contexts, {LobbyPopup::Announcement},
                  [&] { Acknowledge(contexts); });
    news.On("PopupAnnouncementDownloadResourcesSystem", contexts.popup(), {PopupMatcher::PopupShowing()},
            [&](PopupEntity& popup) {
                // The trigger covers popups of all kinds, so the others are sorted out here.
                if (!popup.hasPopupRequest() || popup.popupRequest().Alias != LobbyPopup::Announcement ||
                    !popup.hasAnnouncementInfo())
                    return;
                const AnnouncementInfoComponent& info = popup.announcementInfo();
                LoadPictures(
                    contexts, popup,
                    {info.BackgroundUrl, info.ButtonRegularUrl, info.ButtonHoverUrl, info.ButtonDownUrl},
                    [](PopupEntity& popup, const std::vector<engine::SpritePtr>& pictures) {
                        // The places follow the list of addresses above: background, regular,
                        // hover, pressed. Putting the component on the popup is what the view
                        // waits for; if the background or the regular picture is null, it falls
                        // back to its default background or to words.
                        popup.Put(AnnouncementResourceComponent{pictures[0], pictures[1], pictures[2], pictures[3]});
                    });
            });
    news.On("EndAnnouncementStepSystem", contexts.popup(), {PopupMatcher::PopupRequest()},
            [&](const PopupEntity& popup) {
                const auto& [alias, show] = popup.popupRequest();
                // Requests to show pass through here too; only a request to hide ends a step.
                if (alias == LobbyPopup::Announcement && !show) EndStep(contexts, popup);
            });
}

// The announcement is copied to the popup, which from then on doesn't depend on the entity in the
// list. The result is false when no popup could be opened.
static bool Open(Contexts& contexts, const AnnouncementInfoComponent& info) {
    PopupEntity* popup = OpenPopup(contexts.popup(), LobbyPopup::Announcement);
    if (popup) popup->Put(info);
    return popup;
}

/// Shows an announcement of the server when somebody wants it.
void OpenAnnouncementActionFeature(ecs::Feature& action, Contexts& contexts) {
    GameFlowContext& gameFlow = contexts.gameFlow();

    action.On("OpenAnnouncementActionSystem", gameFlow, {GameFlowMatcher::OpenAnnouncementAction()}, [&] {
        // The shared pointer is copied before the component that holds it is removed, so the
        // configuration lives until the popup has its data.
        const std::shared_ptr<AnnouncementsConfigSection> config = gameFlow.openAnnouncementAction().Config;
        gameFlow.RemoveOpenAnnouncementAction();
        if (config) Open(contexts, ToInfo(*config, 0));
    });
}

template <class TCondition>
static FeaturedStepStart ShowFirst(Contexts& contexts, TCondition condition) {
    // The first entity that fits ends the search, even if its popup can't be opened; then the
    // answer is NotYet, and no other announcement is tried. NothingToShow means that none fitted.
    for (const GameInfoEntity& entity : Announcements(contexts))
        if (condition(entity))
            return Open(contexts, entity.announcementInfo()) ? FeaturedStepStart::Shown : FeaturedStepStart::NotYet;
    return FeaturedStepStart::NothingToShow;
}

// Whether it was shown before doesn't matter here: a forced update comes back as long as the
// configuration has it.
static FeaturedStepStart ShowForceUpdate(Contexts& contexts) {
    return ShowFirst(contexts, [](const GameInfoEntity& entity) {
        return entity.announcementInfo().Type == AnnouncementType::ForceUpdate;
    });
}

static FeaturedStepStart ShowAnnouncement(Contexts& contexts) {
    using enum AnnouncementType;
    // ForceUpdate is in this list because it has a step of its own; the others are never opened by
    // the queue.
    static constexpr AnnouncementType neverShown[] = {None, PlayTournamentBoard, TournamentLobby, NewVersionAvailable,
                                                      ForceUpdate};
    return ShowFirst(contexts, [](const GameInfoEntity& entity) {
        return !entity.isShown() && !std::ranges::count(neverShown, entity.announcementInfo().Type);
    });
}

// Each step ties an alias to the function that tries to show something. EndStep checks for the
// same two aliases, so a new step with this popup must be added there as well.
static const FeaturedStep steps[] = {
    FeaturedStep({.Alias = FeaturedQueueStepAlias::ForceUpdate, .Show = ShowForceUpdate}),
    FeaturedStep({.Alias = FeaturedQueueStepAlias::Announcement, .Show = ShowAnnouncement})};

}  // namespace game
