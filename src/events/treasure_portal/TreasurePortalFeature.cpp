/*
 * Keeps the event's state on one entity and ties it to the lobby, the matches and the server.
 * Update asks the server and then writes the answer to the entity, removes the entity, or runs a
 * fallback when no answer came. A change of the stored response marks the boards, while a progress
 * message first shows the gain in a popup and then asks the server again. The lobby button and the
 * featured queue both enter through EnterTreasurePortal.
 */
#include "app/Features.h"
#include "app/Timers.h"
#include "backend/records/TreasurePortalLocations.h"
#include "backend/records/treasureportal/TreasurePortalConfigurationResponse.h"
#include "backend/records/treasureportal/TreasurePortalLevelConfigurationResponse.h"
#include "backend/records/treasureportal/TreasurePortalResponse.h"
#include "backend/requests/GetTreasurePortalConfigRequest.h"
#include "backend/requests/TreasurePortalGetLocationsRequest.h"
#include "contexts/Backend.h"
#include "contexts/GameFlow.h"
#include "contexts/Popup.h"
#include "contexts/Timers.h"
#include "contexts/TreasurePortal.h"
#include "events/EventGame.h"
#include "events/treasure_portal/TreasurePortal.h"
#include "gameflow/ExtraModules.h"
#include "gameflow/GameStates.h"
#include "gameflow/featured/FeaturedQueue.h"
#include "gameflow/featured/FeaturedStep.h"
#include "gameinfo/FeatureSwitches.h"
#include "popups/EventsPopup.h"
#include "popups/PopupRequests.h"

namespace game {

TreasurePortalEntity* TryGetConfig(TreasurePortalContext& portal) {
    return portal.GetGroup(TreasurePortalMatcher::TreasurePortalConfig()).single();
}

static void TakeOver(Contexts& contexts, std::shared_ptr<treasureportal::TreasurePortalResponse> answer) {
    const treasureportal::TreasurePortalConfigurationResponse& event = *answer->Configuration;
    TreasurePortalEntity* known = TryGetConfig(contexts.treasurePortal());
    // An entity that exists is reused, so that TakeOver doesn't add a second one beside the single
    // one that TryGetConfig expects.
    TreasurePortalEntity& config = known ? *known : contexts.treasurePortal().CreateEntity();
    config.ReplaceTreasurePortalConfig(std::to_string(event.Id));
    config.ReplaceLevelToUnlock(answer->UnlockLevel);
    config.ReplaceCriticalDuration(event.CriticalDuration);
    config.ReplaceCollectedItems(event.CollectedItems);
    config.ReplaceCurrentLevel(event.LevelConfiguration ? event.LevelConfiguration->Level : 0);
    // The reference to the configuration stays valid for the timer below, as the entity now holds
    // the moved pointer.
    config.ReplaceTreasurePortalResponse(std::move(answer));
    StartEventTimer(contexts, TimerName::TreasurePortal, event.Duration);
}

/// An event that the server has ended is over without a word.
static void Forget(Contexts& contexts) {
    if (TreasurePortalEntity* config = TryGetConfig(contexts.treasurePortal())) config->Destroy();
    CancelTimer(contexts.timers(), TimerName::TreasurePortal);
}

static void Update(Contexts& contexts, const std::function<void()>& ifUnanswered) {
    // With the feature off nothing is asked, and ifUnanswered isn't called either.
    if (!IsTreasurePortalOn(contexts.gameInfo())) return;
    GetTreasurePortalConfigRequest request;
    request.Ack = true;
    const EventRequestFaults faults{"GetTreasurePortalConfig error with message: the server refuses it",
                                    "GetTreasurePortalConfig error with message: "};
    // The answer can come after Update has returned, so ifUnanswered is copied into the callback;
    // contexts is held by reference and must outlive the request.
    AskForEvent(contexts, std::move(request), faults, [&, ifUnanswered](const auto& answer) {
        // Three cases: an answer with a nonzero Id is an event, an answer without one ends the
        // event, and no answer leaves the entity as it is. The refresh ends in each case, with
        // false in the last two.
        const bool hasEvent = answer && answer->Configuration && answer->Configuration->Id;
        if (hasEvent)
            TakeOver(contexts, answer);
        else if (answer)
            Forget(contexts);
        EndModuleRefresh(contexts, ExtraModule::TreasurePortal, hasEvent);
        if (!answer) ifUnanswered();
    });
}

static std::optional<int> LevelToUnlock(Contexts& contexts) {
    const TreasurePortalEntity* config = TryGetConfig(contexts.treasurePortal());
    return config ? std::optional(config->levelToUnlock().Value) : std::nullopt;
}

static void MarkBoards(Contexts& contexts) {
    MarkBoardsWith<TreasurePortalInfoComponent, TreasurePortalGetLocationsRequest>(
        contexts,
        {"Wrong attempt to get TreasurePortalGetLocationsRequest!",
         "TreasurePortalGetLocationsRequest error with message: "},
        "TreasurePortalUpdateLocationsSystem: location with id: {0} not found with message: there is no such board");
}

// What the shared event code needs to run this event. TreasurePortalFeature passes it on by
// reference, so it has to outlive the features, as a static does.
static const EventGame portal{
    .Name = "TreasurePortal",
    .Module = ExtraModule::TreasurePortal,
    .State = GameState::TreasurePortal,
    .Timer = TimerName::TreasurePortal,
    .IsUpPopup = EventsPopup::TreasurePortalIsUpPopup,
    .IsUpStep = FeaturedQueueStepAlias::TreasurePortalTimeIsUp,
    .Update = Update,
    .LevelToUnlock = LevelToUnlock,
    .MakeAvailable = [](Contexts& contexts,
                        bool isAvailable) { contexts.treasurePortal().isFeatureAvailableForUser(isAvailable); },
    .MarkBoards = MarkBoards,
};

void EnterTreasurePortal(Contexts& contexts, ActionSource source) {
    // EnterModule is tried only for a player who has the feature. The source is recorded and the
    // queue ended only after it has succeeded, so a refused entry does neither.
    if (!contexts.treasurePortal().isFeatureAvailableForUser() ||
        !EnterModule(contexts.gameFlow(), ExtraModule::TreasurePortal))
        return;
    contexts.gameFlow().ReplaceSourceOfGoToAction(source, {});
    ForceFinishQueue(contexts.featured());
}

static const FeaturedStep forceOpen({.Alias = FeaturedQueueStepAlias::TreasurePortalForceOpen,
                                     .Show = [](Contexts& contexts) {
                                         EnterTreasurePortal(contexts, ActionSource::BackToLobby);
                                         // Told to the queue whether or not the portal was
                                         // entered; on success EnterTreasurePortal has already
                                         // ended the queue.
                                         return FeaturedStepStart::NothingToShow;
                                     }});

/// What a match has brought is told at the table, to those who can use it. The server says how many there are now, and
/// the game knows how many there were.
static void ShowGain(Contexts& contexts, int items) {
    const TreasurePortalEntity* config = TryGetConfig(contexts.treasurePortal());
    if (!config || !contexts.treasurePortal().isFeatureAvailableForUser() ||
        IsNotIn(contexts.gameFlow(), GameState::Gameplay))
        return;
    // With 9 known and 12 reported the gain is 3. A repeated or lower report gives 0 or less and
    // shows nothing.
    const int gain = items - config->collectedItems().Amount;
    if (gain <= 0) return;
    PopupEntity* popup = OpenPopup(contexts.popup(), EventsPopup::MinigameItemProgressPopup);
    // When OpenPopup gives no popup, one that exists already is used. If 12 and then 14 are
    // reported while 9 is still known, the gains are 3 and 5, and the 5 covers both.
    if (!popup) popup = GetPopupEntity(contexts.popup(), EventsPopup::MinigameItemProgressPopup);
    // Of several reports the largest counts.
    if (popup && (!popup->hasItemsProgression() || popup->itemsProgression().Amount < gain))
        popup->ReplaceItemsProgression(gain);
}

/// The Treasure Portal: digging for treasures, door after door. In lobby and match it stands for the pickaxes that the
/// player finds.
void TreasurePortalFeature(ecs::Feature& features, Contexts& contexts) {
    features.On("TreasurePortalUpdateLocationsInfoSystem", contexts.treasurePortal(),
                {TreasurePortalMatcher::TreasurePortalResponse()}, [&] {
                    if (contexts.treasurePortal().isFeatureAvailableForUser()) portal.MarkBoards(contexts);
                });
    features.Add(EventGameFeature, contexts, portal);
    features.On("TreasurePortalProgressionSystem", contexts.backend(), {BackendMatcher::MinigameProgressUpdate()},
                [&](const BackendEntity& update) {
                    const auto [alias, items] = update.minigameProgressUpdate();
                    if (alias != ExtraModule::TreasurePortal) return;
                    // Must run before Update: the answer replaces the known amount from which the
                    // gain is counted.
                    ShowGain(contexts, items);
                    // The server says all there is to it; if it can't, the pickaxes count at least.
                    Update(contexts, [&contexts, items = items] {
                        if (TreasurePortalEntity* config = TryGetConfig(contexts.treasurePortal()))
                            config->ReplaceCollectedItems(items);
                    });
                });
}

}  // namespace game
