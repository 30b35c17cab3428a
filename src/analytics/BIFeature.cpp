/*
 * Turns BI entities into requests to the server and gathers the features that create such
 * entities. An entity passes through three steps: somebody adds BIEvent, the rule here sends it
 * and marks it, and the end of the frame destroys what is marked. The mark is the one link between
 * sending and cleaning up.
 */
#include "app/Features.h"
#include "backend/Ask.h"
#include "backend/requests/TrackBIEventRequest.h"
#include "contexts/BI.h"
#include "contexts/Contexts.h"

namespace game {

// Only the name is required. Type, subtype and attributes stay at their defaults if the entity
// lacks them, and the amount counts as 1, so an event without an amount stands for one occurrence.
static TrackBIEventRequest RequestOf(const BIEntity& event) {
    TrackBIEventRequest request{.EventName = event.bIEvent().Name, .Amount = 1};
    if (event.hasBIEventType()) request.Type = event.bIEventType().Value;
    if (event.hasBIEventSubType()) request.SubType = event.bIEventSubType().Value;
    if (event.hasBIEventAmount()) request.Amount = event.bIEventAmount().Value;
    if (event.hasBIEventAttributes()) request.Attributes = event.bIEventAttributes().Attributes;
    return request;
}

// FeatureRules is a function type, so this declares functions and no objects. A new feature needs
// its name both here and in the list for AddFeatures; declared alone, it isn't started from here.
FeatureRules GameEventsFeature, LoadingBIFeature, WelcomeBonusBIFeature, ConsentBIFeature, AccountBIFeature,
    SessionExpiredBIFeature, LobbyBIFeature, SettingsBIFeature, AnnouncementBIFeature, PregameBIFeature,
    PlayWithFriendsBIFeature, MatchingBIFeature, GamePlayBIFeature, ChatBIFeature, EndMatchBIFeature, OOCBIFeature,
    CoinStoreBIFeature, SpecialSaleBIFeature, PurchaseBIFeature, ViPurchaseBIFeature, CollectRewardBIFeature,
    SpinWheelBIFeature, QuestsBIFeature, TimedQuestsBIFeature, BreakTheBoardBIFeature, LuckyHeistBIFeature,
    TreasurePortalBIFeature;

/// Tells the server what players see and do, see analytics/EventTable.h. All of it only watches the game: the order is
/// that in which a player meets these things.
void BIFeature(ecs::Feature& events, Contexts& contexts) {
    BIContext& bI = contexts.bI();

    events.On("SendBIEventSystem", bI, {BIMatcher::BIEvent()}, [&](BIEntity& event) {
        // An entity that comes up again before it is destroyed must not be told twice.
        if (event.isBIEventSended()) return;
        Tell(contexts, RequestOf(event));
        event.isBIEventSended(true);
    });
    events.AtFrameEnd("CleanupBIEventsSystem", [&] {
        // Goes by the mark and not by BIEvent: an event created after the sending rule has run
        // stays alive until it has been sent.
        for (BIEntity& event : bI.GetGroup(BIMatcher::BIEventSended()).entities()) event.Destroy();
    });
    AddFeatures(events, contexts,
                {
                    GameEventsFeature,      LoadingBIFeature,        WelcomeBonusBIFeature,    ConsentBIFeature,
                    AccountBIFeature,       SessionExpiredBIFeature, LobbyBIFeature,           SettingsBIFeature,
                    AnnouncementBIFeature,  PregameBIFeature,        PlayWithFriendsBIFeature, MatchingBIFeature,
                    GamePlayBIFeature,      ChatBIFeature,           EndMatchBIFeature,        OOCBIFeature,
                    CoinStoreBIFeature,     SpecialSaleBIFeature,    PurchaseBIFeature,        ViPurchaseBIFeature,
                    CollectRewardBIFeature, SpinWheelBIFeature,      QuestsBIFeature,          TimedQuestsBIFeature,
                    BreakTheBoardBIFeature, LuckyHeistBIFeature,     TreasurePortalBIFeature,
                });
}

}  // namespace game
