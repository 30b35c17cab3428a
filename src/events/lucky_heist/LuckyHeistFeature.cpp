/*
 * Joins the heist to the common handling of events and keeps its ConfigResponse up to date. The
 * table named heist hands Update, LevelToUnlock and MarkBoards to EventGameFeature; Update asks
 * the server for the configuration, and TakeDynamites writes later counts into a copy of it. Views
 * and the marking of boards react to a replaced response, so the stored record isn't edited in
 * place. EnterLuckyHeist is the way in for both the lobby button and the step of the featured
 * queue.
 */
#include "app/Features.h"
#include "backend/records/LuckyHeistConfigurationResponse.h"
#include "backend/records/LuckyHeistLocationsData.h"
#include "backend/requests/GetLuckyHeistConfigRequest.h"
#include "backend/requests/LuckyHeistGetLocationsRequest.h"
#include "contexts/Backend.h"
#include "contexts/Featured.h"
#include "contexts/GameFlow.h"
#include "contexts/Heist.h"
#include "contexts/Popup.h"
#include "events/EventGame.h"
#include "events/lucky_heist/LuckyHeist.h"
#include "gameflow/ExtraModules.h"
#include "gameflow/GameStates.h"
#include "gameflow/featured/FeaturedQueue.h"
#include "gameflow/featured/FeaturedStep.h"
#include "gameinfo/FeatureSwitches.h"
#include "popups/EventsPopup.h"
#include "popups/PopupRequests.h"

namespace game {

/// One that any level opens would be there for everybody.
static bool IsValid(const LuckyHeistResponse& heist) {
    if (heist.UnlockedLevel >= 0) return true;
    Log().Error("LuckyHeist Id: '{0}' - Unlocked Player Level cannot be smaller than 0.", heist.Configuration->ID);
    return false;
}

static void Update(Contexts& contexts, const std::function<void()>& ifUnanswered) {
    if (!IsLuckyHeistFeatureOn(contexts.gameInfo())) return;
    GetLuckyHeistConfigRequest request;
    request.Ack = true;
    const EventRequestFaults faults{"GetLuckyHeistConfig error with message: the server refuses it",
                                    "GetLuckyHeistConfig error with message: "};
    // ifUnanswered is copied because the answer may come after Update has returned; contexts is
    // held by reference and has to outlive the request.
    AskForEvent(contexts, std::move(request), faults, [&, ifUnanswered](std::shared_ptr<LuckyHeistResponse> answer) {
        // The checks go from the outside in, so that nothing is read through a null pointer.
        const bool hasEvent = answer && answer->Configuration && answer->Configuration->ID && IsValid(*answer);
        if (hasEvent) {
            contexts.heist().ReplaceConfigResponse(answer);
            StartEventTimer(contexts, TimerName::Heist, answer->Configuration->Duration);
        }
        // Reached with and without an event, so a failed request ends the refresh too.
        EndModuleRefresh(contexts, ExtraModule::LuckyHeist, hasEvent);
        // Only a null answer counts as unanswered, not an answer without a usable event.
        if (!answer) ifUnanswered();
    });
}

static std::optional<int> LevelToUnlock(Contexts& contexts) {
    HeistContext& heist = contexts.heist();
    return heist.hasConfigResponse() ? std::optional(heist.configResponse().Value->UnlockedLevel) : std::nullopt;
}

static void MarkBoards(Contexts& contexts) {
    MarkBoardsWith<HeistInfoComponent, LuckyHeistGetLocationsRequest>(
        contexts,
        {"Wrong attempt to get LuckyHeistGetLocationsRequest!", "LuckyHeistGetLocationsRequest error with message: "},
        "UpdateLuckyHeistLocationsInfoSystem: location with id: {0} not found with message: there is no such board");
}

static const EventGame heist{
    .Name = "Heist",
    .Module = ExtraModule::LuckyHeist,
    .State = GameState::LuckyHeist,
    .Timer = TimerName::Heist,
    .IsUpPopup = EventsPopup::HeistIsUpPopup,
    .IsUpStep = FeaturedQueueStepAlias::HeistTimeIsUp,
    .Update = Update,
    .LevelToUnlock = LevelToUnlock,
    .MakeAvailable = [](Contexts& contexts,
                        bool isAvailable) { contexts.heist().isFeatureAvailableForUser(isAvailable); },
    .MarkBoards = MarkBoards,
};

float ShareOfDynamites(const LuckyHeistResponse& heist) {
    const LuckyHeistConfigurationResponse& event = *heist.Configuration;
    // A target of 0 gives 0, so it never counts as enough. Otherwise 30 of 40 gives 0.75 and 50 of
    // 40 gives 1.25; a caller that needs a limit sets it itself.
    if (event.TargetItemsAmount == 0) return 0;
    return static_cast<float>(event.CollectedItems) / static_cast<float>(event.TargetItemsAmount);
}

void EnterLuckyHeist(Contexts& contexts, ActionSource source) {
    // Availability is checked first, so EnterModule isn't tried for a closed heist. If either
    // refuses, the source of the action and the featured queue stay as they are.
    if (!contexts.heist().isFeatureAvailableForUser() || !EnterModule(contexts.gameFlow(), ExtraModule::LuckyHeist))
        return;
    contexts.gameFlow().ReplaceSourceOfGoToAction(source, {});
    ForceFinishQueue(contexts.featured());
}

static const FeaturedStep forceOpen({.Alias = FeaturedQueueStepAlias::LuckyHeistForceOpen,
                                     .Show = [](Contexts& contexts) {
                                         // The step reports nothing to show in either case: a
                                         // successful entry has already forced the queue to
                                         // finish.
                                         EnterLuckyHeist(contexts, ActionSource::BackToLobby);
                                         return FeaturedStepStart::NothingToShow;
                                     }});

/// Together with those that wait to be told.
static void TellFound(PopupContext& popups, int found) {
    PopupEntity* popup = OpenPopup(popups, EventsPopup::HeistCollectDynamitePopup);
    // Null from OpenPopup is taken to mean that such a popup exists already. The new find is added
    // to its amount: 2 waiting and 3 found make 5.
    if (!popup) popup = GetPopupEntity(popups, EventsPopup::HeistCollectDynamitePopup);
    const int waiting = popup->hasItemsProgression() ? popup->itemsProgression().Amount : 0;
    popup->ReplaceItemsProgression(waiting + found);
}

/// What a match has brought flies to its place at the table; what comes at other times is only counted.
static void TakeDynamites(Contexts& contexts, int items) {
    HeistContext& heist = contexts.heist();
    if (!heist.hasConfigResponse()) return;
    // Copying the response alone would leave both copies pointing to the same Configuration, so
    // that is copied too before the count changes.
    const auto event = std::make_shared<LuckyHeistResponse>(*heist.configResponse().Value);
    event->Configuration = std::make_shared<LuckyHeistConfigurationResponse>(*event->Configuration);
    // items is the new total, not an increase: from 12 to 15, found is 3. A total that stays or
    // falls gives 0 or less and is stored without a popup.
    const int found = items - std::exchange(event->Configuration->CollectedItems, items);
    if (found > 0 && heist.isFeatureAvailableForUser() && IsIn(contexts.gameFlow(), GameState::Gameplay))
        TellFound(contexts.popup(), found);
    // This has to come after TellFound: the ring beside the board holds back a new share only if
    // the popup is already pending when the response changes.
    heist.ReplaceConfigResponse(event);
}

/// The Lucky Heist: safes to crack, and what lies in them. In lobby and match it stands for the dynamites that the
/// player finds.
void LuckyHeistFeature(ecs::Feature& features, Contexts& contexts) {
    features.On("HeistUpdateLocationsInfoSystem", contexts.heist(), {HeistMatcher::ConfigResponse()}, [&] {
        if (contexts.heist().isFeatureAvailableForUser()) heist.MarkBoards(contexts);
    });
    features.Add(EventGameFeature, contexts, heist);
    features.On("HeistUpdateDynamitesSystem", contexts.backend(), {BackendMatcher::MinigameProgressUpdate()},
                [&](const BackendEntity& entity) {
                    const MinigameProgressUpdateComponent& update = entity.minigameProgressUpdate();
                    if (update.Alias == ExtraModule::LuckyHeist) TakeDynamites(contexts, update.Items);
                });
}

}  // namespace game
