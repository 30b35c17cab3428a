/*
 * Reports the player's progress, purchases and visits to the attribution service, and stores which
 * network and campaign it names as their source. The events come from entities of several contexts
 * and go through Track, which adds the player's data. The service is initialized with the player's
 * id when the config arrives; an attribution id that turns up is sent to the server together with
 * the device id.
 */
#include "app/EngineServices.h"
#include "app/Features.h"
#include "backend/Ask.h"
#include "backend/records/ConfigSignature.h"
#include "backend/records/UserInfo.h"
#include "backend/requests/SetAttributionIdRequest.h"
#include "contexts/GameFlow.h"
#include "contexts/Gameplay.h"
#include "contexts/Input.h"
#include "contexts/PlayerData.h"
#include "contexts/Plugins.h"
#include "contexts/Popup.h"
#include "contexts/Purchases.h"
#include "gameflow/GameStates.h"
#include "gameinfo/FeatureSwitches.h"
#include "gameinfo/LevelInfos.h"
#include "gameinfo/OnConfig.h"
#include "gameinfo/Profiles.h"
#include "gameinfo/Purchases.h"
#include "match/MatchLevel.h"
#include "platform/login/DeviceAssistant.h"
#include "platform/mobile/IAttributionService.h"
#include "popups/EconomyPopup.h"
#include "popups/PopupRequests.h"
#include "util/Logger.h"
#include "views/MegaBonusView.h"

namespace game {

using Event = AttributionEventName;

/// With who plays, how far they are and what they have.
static void Track(Contexts& contexts, AttributionEvent event) {
    IAttributionService* service = contexts.plugins().attributionService();
    // Events without a service or a player profile are dropped, not kept for later.
    if (!service || !IsPlayerProfileExist(contexts.playerData())) return;
    const PlayerDataEntity& player = PlayerProfile(contexts.playerData());
    // The common parameters come first and the event's own follow. The event was passed by value,
    // so rebuilding its list leaves the caller's untouched.
    std::vector<std::pair<std::string, std::string>> parameters{
        {"player_id", std::to_string(player.id().Value)},
        {"level", std::to_string(player.level().Value)},
        {"bankroll", std::to_string(Coins(contexts.playerData()))}};
    parameters.insert(parameters.end(), event.Parameters.begin(), event.Parameters.end());
    event.Parameters = std::move(parameters);
    service->Track(event);
}

// Level 7 sends LevelUp and ReachedLevel7, level 8 only LevelUp. The level has to match exactly: a
// jump from 6 to 8 sends no ReachedLevel7.
static void TrackLevel(Contexts& contexts, int level) {
    static const std::map<int, Event> milestones = {{1, Event::ReachedLevel1},   {7, Event::ReachedLevel7},
                                                    {12, Event::ReachedLevel12}, {15, Event::ReachedLevel15},
                                                    {18, Event::ReachedLevel18}, {20, Event::ReachedLevel20},
                                                    {25, Event::ReachedLevel25}, {27, Event::ReachedLevel27},
                                                    {28, Event::ReachedLevel28}, {29, Event::ReachedLevel29}};
    Track(contexts, {Event::LevelUp});
    if (const auto milestone = milestones.find(level); milestone != milestones.end())
        Track(contexts, {milestone->second});
}

// What happened in this session goes before the config, which may be older than the last purchase.
// If neither can tell, the answer is yes, so that a purchase isn't reported as the first by
// mistake.
static bool HasBoughtBefore(GameInfoContext& gameInfo) {
    if (gameInfo.hasFirstPurchaseMade()) return gameInfo.firstPurchaseMade().Value;
    const ConfigSignature* config = FindConfig(gameInfo);
    return !config || !config->UserInfo || config->UserInfo->HasAnyPurchase;
}

static void TrackPurchase(Contexts& contexts, const PurchasedProductComponent& product) {
    GameInfoContext& gameInfo = contexts.gameInfo();
    const PurchaseInProgressComponent* purchase = GetPurchaseInProgress(gameInfo, product.Id);
    // Source and price are known only from the purchase in progress, so a product without one
    // isn't reported.
    if (!product.IsSuccessful || !purchase) return;
    // Has to be read before the flag is set in the next line, or no purchase would count as the
    // first. If the config knows of no purchase, the first success sends FirstPurchase and the
    // second sends Purchase.
    const bool isFirst = !HasBoughtBefore(gameInfo);
    gameInfo.ReplaceFirstPurchaseMade(true);
    Track(contexts, {.Name = isFirst ? Event::FirstPurchase : Event::Purchase,
                     .Parameters = {{"store_type", purchase->Source}},
                     .PriceUsd = purchase->PriceUsd,
                     .TransactionId = product.TransactionId});
}

/// Where the player has sat down.
static void TrackTable(Contexts& contexts, GameState state) {
    std::string table;
    // The level info may be there in other states too, so the state is checked as well.
    if (const LevelInfoComponent* level = LevelInfo(contexts.gameplay()); level && state == GameState::Gameplay)
        table = GetRealLevelIndex(*level);
    // Blackjack takes its table from the game's level infos instead. Once an index is found, table
    // is no longer empty and later ones are passed over.
    if (state == GameState::BlackJack)
        for (const GameInfoEntity& level : contexts.gameInfo().GetGroup(GameInfoMatcher::LevelInfo()).entities())
            if (table.empty() && level.levelInfo().Type == LocationTypeEnum::BlackJack) table = level.levelInfo().Index;
    // In a game state that is neither of these two, slot_id is sent empty.
    Track(contexts, {Event::SlotLoad, {{"slot_id", table}}});
}

static void EventsFeature(ecs::Feature& events, Contexts& contexts) {
    // The level comes from the component that announces the level-up, not from the profile.
    events.On("AttrLevelUpEventSystem", contexts.gameFlow(), {GameFlowMatcher::ShowLevelUp()},
              [&](const GameFlowEntity& levelUp) { TrackLevel(contexts, levelUp.showLevelUp().Level); });
    events.On("AttrPurchaseEventSystem", contexts.purchases(), {PurchasesMatcher::PurchasedProduct()},
              [&](const PurchasesEntity& entity) { TrackPurchase(contexts, entity.purchasedProduct()); });
    events.On("AttrBjPlayerEventSystem", contexts.gameInfo(), {GameInfoMatcher::PlayerGotTenBj()},
              [&] { Track(contexts, {Event::BjPlayer}); });
    OnPopupOpened(events, "AttrEventOOCPopupSystem", contexts, {EconomyPopup::OutOfCoins},
                  [&] { Track(contexts, {Event::OutOfCoins}); });
    events.On("AttrEventMegaBonusCollectedSystem", contexts.input(), {InputMatcher::InputEvent()},
              [&](const InputEntity& input) {
                  const InputEventComponent& event = input.inputEvent();
                  // Input events come from every view, so view, element and kind of event all have
                  // to match.
                  if (event.ViewAlias == ViewsLookup::MegaBonusViewName &&
                      event.ElementAlias == ViewsLookup::MegaBonusView::CollectBonusButton &&
                      event.EventType == InputEventType::PointerClick)
                      Track(contexts, {Event::HourlyBonusCollected});
              });
    events.On("AttrEventSpinWheelRewardCollectedSystem", contexts.popup(), {PopupMatcher::SpinWheelCollectInProgress()},
              [&](const PopupEntity& wheel) {
                  // A spin with the extra wheel isn't the daily bonus and isn't reported.
                  if (!wheel.isUseExtraSpinWheel()) Track(contexts, {Event::DailyBonusCollected});
              });
    events.On("AttrEventLevelLoadedSystem", contexts.gameFlow(), {GameFlowMatcher::GameState()},
              [&](const GameFlowEntity& entity) {
                  const GameState state = entity.gameState().State;
                  // The state changes outside of games too, and those changes have no table to
                  // report.
                  if (IsInGame(state)) TrackTable(contexts, state);
              });
}

/// Learns which advertisement has led the player here, and lets the advertisers know how they get on.
void AttributionFeature(ecs::Feature& attribution, Contexts& contexts) {
    PluginsContext& plugins = contexts.plugins();

    OnConfig(attribution, "AttrInitOnConfigSystem", contexts, [&](const ConfigSignature&) {
        // The service is started with the player's id, so a config without a player profile leaves
        // it uninitialized.
        if (plugins.attributionService() && IsPlayerProfileExist(contexts.playerData()))
            plugins.attributionService()->Initialize(PlayerProfile(contexts.playerData()).id().Value);
    });
    attribution.On("AttrReceiveConversionDataCallbackSystem", contexts.gameInfo(),
                   {GameInfoMatcher::AttrConversionDataResponse()}, [&](GameInfoEntity& answer) {
                       // These are copies, so they outlive the entity destroyed in the next line.
                       // Destroying it before the check for ExitGame means that a discarded answer
                       // doesn't linger either.
                       const auto [network, campaign] = answer.attrConversionDataResponse();
                       answer.Destroy();
                       if (IsIn(contexts.gameFlow(), GameState::ExitGame))
                           return Log().Warning("Discard operation because we are in Exit game state");
                       // There is one marketing source for this priority: a later answer
                       // overwrites it, and an entity is created only for the first. Sources with
                       // other priorities are left alone.
                       const auto sources = plugins.GetGroup(PluginsMatcher::MarketingSource()).entities();
                       const auto known = std::ranges::find_if(sources, [](const PluginsEntity& source) {
                           return source.marketingSource().Priority == MarketingSourcePriorityEnum::Attribution;
                       });
                       (known == sources.end() ? plugins.CreateEntity() : *known)
                           .ReplaceMarketingSource(MarketingSourcePriorityEnum::Attribution, campaign, network);
                   });
    // Runs when the id is set, so the server isn't told anything until the service has one.
    attribution.On("AttrSetIdRequestSystem", plugins, {PluginsMatcher::AttributionId()}, [&] {
        Tell(contexts, SetAttributionIdRequest{plugins.attributionId().Value,
                                               DeviceAssistant::DeviceId(contexts.dI().application()->dataPath())});
    });
    attribution.Add(EventsFeature, contexts);
}

}  // namespace game
