/*
 * Leads a roll through its steps: WaitBundleLoad, ShowBlessing, ShowCups, ShowDice and Ended. The
 * step and the roller live in the VirtualItemsFlow component, which Start, GoOn and End replace. A
 * dropped dice roll starts it; from there GoOn is called when the wait for bundles is over, when a
 * step's animation component tells of its end or when its timer runs out. DiceDropped leads to
 * End, which clears blessings and cups for the next roll. The handlers that end a step check IsAt
 * first, so that a late signal can't push a later one.
 */
#include <algorithm>

#include "app/Features.h"
#include "app/Timers.h"
#include "backend/reports/ReportEvent.h"
#include "contexts/Contexts.h"
#include "contexts/GameInfo.h"
#include "contexts/Gameplay.h"
#include "contexts/VirtualItems.h"
#include "economy/virtual_items/VirtualItems.h"
#include "gameinfo/FeatureSwitches.h"
#include "match/Turns.h"
#include "util/Enum.h"

namespace game {
namespace {

using StepType = VirtualItemsFlowStepType;

void ReportNotShown(Contexts& contexts, VirtualItemType type, GameplayPlayerType roller,
                    VirtualItemNotShownReason reason) {
    const VirtualItemsEntity* used = FindUsedItem(contexts.virtualItems(), type, roller);
    ReportEvent(contexts.bI(), "VirtualItemNotShown", "", "",
                {{"virtualItemId", used ? used->virtualItemUsed().ItemId : 0},
                 {"virtualItemType", type},
                 {"virtualItemPlayerType", roller},
                 {"virtualItemNotShownReason", reason}});
}

/// The looks of what the roller uses; null when there is nothing to show.
engine::AssetBundlePtr BundleToShow(Contexts& contexts, VirtualItemType type, GameplayPlayerType roller) {
    const VirtualItemsEntity* used = FindUsedItem(contexts.virtualItems(), type, roller);
    // Using nothing of a kind is normal and goes unreported; only a used item without a bundle is
    // reported.
    if (!used) return nullptr;
    const auto bundle = FindItemBundle(contexts.virtualItems(), used->virtualItemUsed().ItemId);
    if (!bundle) ReportNotShown(contexts, type, roller, VirtualItemNotShownReason::NoBundle);
    return bundle;
}

bool ShowBlessing(Contexts& contexts, GameplayPlayerType roller) {
    VirtualItemsContext& items = contexts.virtualItems();
    if (!BundleToShow(contexts, VirtualItemType::Blessing, roller)) return false;
    // This can't be null: BundleToShow has found the same item a moment ago.
    const int id = FindUsedItem(items, VirtualItemType::Blessing, roller)->virtualItemUsed().ItemId;
    items.ReplaceBlessingAnimation(id, roller, true);
    return true;
}

bool ShowCups(Contexts& contexts, GameplayPlayerType roller) {
    VirtualItemsContext& items = contexts.virtualItems();
    // Comes first, so that cups that are switched off aren't reported as not shown.
    if (!IsEngineCupsFeatureOn(contexts.gameInfo())) return false;
    const auto bundle = BundleToShow(contexts, VirtualItemType::Cups, roller);
    if (!bundle) return false;
    const int id = FindUsedItem(items, VirtualItemType::Cups, roller)->virtualItemUsed().ItemId;
    items.ReplaceCupsAnimation(id, bundle, roller, false);
    return true;
}

/// What may come before the dice fall.
constexpr struct {
    // The array must list its steps in the order of the enum, because GoOn takes the first
    // startable one beyond the current.
    StepType type;
    /// Whether there is something to show. Who shows it says when it is over.
    bool (*start)(Contexts& contexts, GameplayPlayerType roller);
    VirtualItemType item;
    TimerName limit;
} steps[] = {
    {StepType::ShowBlessing, ShowBlessing, VirtualItemType::Blessing, TimerName::ShowBlessingStep},
    {StepType::ShowCups, ShowCups, VirtualItemType::Cups, TimerName::ShowCupStep},
};

bool IsAt(Contexts& contexts, StepType step) {
    VirtualItemsContext& items = contexts.virtualItems();
    // Before the first roll there is no flow component, which counts as Ended.
    return (items.hasVirtualItemsFlow() ? items.virtualItemsFlow().StepType : StepType::Ended) == step;
}

/// To the next step that has something to show, and at last to the dice.
void GoOn(Contexts& contexts) {
    const auto [current, roller] = contexts.virtualItems().virtualItemsFlow();
    for (const auto& step : steps) {
        // Comes before the check, so that the timer of the step just done is stopped as well.
        CancelTimer(contexts.timers(), step.limit);
        // From ShowBlessing the first entry is skipped and the cups get their start; if that gives
        // false, the loop runs out and the dice follow.
        if (step.type <= current || !step.start(contexts, roller)) continue;
        // Whoever shows the step has five seconds; after that the OnTimer handler goes on without
        // it.
        StartTimer(contexts.timers(), step.limit, TimeSpan::FromSeconds(5));
        return contexts.virtualItems().ReplaceVirtualItemsFlow(step.type, roller);
    }
    contexts.virtualItems().ReplaceVirtualItemsFlow(StepType::ShowDice, roller);
    contexts.gameplay().isThrowDiceFromCup(FindUsedItem(contexts.virtualItems(), VirtualItemType::Cups, roller));
    contexts.gameplay().isShowDiceDrop(true);
}

/// Blessings and cups are named anew with each roll.
void End(Contexts& contexts) {
    VirtualItemsContext& items = contexts.virtualItems();
    if (items.hasBlessingAnimation()) items.RemoveBlessingAnimation();
    if (items.hasCupsAnimation()) items.RemoveCupsAnimation();
    for (const auto& step : steps) {
        CancelTimer(contexts.timers(), step.limit);
        // Both sides, as the last roll may have been the other player's. Dice and mascots aren't
        // in steps and stay in use.
        for (const auto side : {GameplayPlayerType::Player, GameplayPlayerType::Opponent})
            if (VirtualItemsEntity* used = FindUsedItem(items, step.item, side)) used->Destroy();
    }
    items.ReplaceVirtualItemsFlow(StepType::Ended, GameplayPlayerType::None);
}

bool IsMissingBundle(VirtualItemsContext& items, GameplayPlayerType roller) {
    // Mascots don't belong to a roll and hold nothing up. A kind that the roller doesn't use isn't
    // missing either.
    return std::ranges::any_of(std::array{VirtualItemType::Dice, VirtualItemType::Cups, VirtualItemType::Blessing},
                               [&](VirtualItemType type) {
                                   const VirtualItemsEntity* used = FindUsedItem(items, type, roller);
                                   return used && !FindItemBundle(items, used->virtualItemUsed().ItemId);
                               });
}

void Start(Contexts& contexts, GameplayPlayerType roller, const std::vector<int>& itemIds) {
    VirtualItemsContext& items = contexts.virtualItems();
    // Has to come before the items are set, or it would destroy the new blessing and cup.
    End(contexts);
    for (const int id : itemIds) {
        const VirtualItemComponent* item = FindVirtualItem(contexts.gameInfo(), id);
        if (item && item->Category != Categories::Mascots && item->Category != Categories::Gifts)
            SetVirtualItem(items, id, static_cast<VirtualItemType>(item->Category), roller);
    }
    items.ReplaceVirtualItemsFlow(StepType::WaitBundleLoad, roller);
    // With the needed bundles loaded the step is left at once; otherwise WaitBundleLoadSystem
    // takes over.
    if (!IsMissingBundle(items, roller)) GoOn(contexts);
}

}  // namespace

/// Before the dice fall, shows the blessing and the cup that their owner has chosen. Whatever goes wrong, they fall.
void VirtualItemsFlowFeature(ecs::Feature& flow, Contexts& contexts) {
    VirtualItemsContext& items = contexts.virtualItems();
    GameplayContext& gameplay = contexts.gameplay();

    // What the roll has named begins to load in the same frame. Nobody waits for what couldn't be loaded.
    flow.EachFrame("WaitBundleLoadSystem", [&] {
        // The wait lasts only while the timer runs, something is loading and the roller lacks a
        // bundle. If the only load fails, its marker goes, the count is 0 and the roll goes on
        // before the time is up.
        if (IsAt(contexts, StepType::WaitBundleLoad) &&
            !(IsTimerRunning(contexts.timers(), TimerName::WaitBundleLoad) &&
              items.GetGroup(VirtualItemsMatcher::VirtualItemBundleIsLoading()).count() > 0 &&
              IsMissingBundle(items, items.virtualItemsFlow().PlayerType)))
            GoOn(contexts);
    });
    flow.On("VirtualItemsFlowStartedSystem", gameplay, {GameplayMatcher::DiceDrop()}, [&](const GameplayEntity& dice) {
        if (dice.diceDrop().State != DiceDropState::Dropped || dice.hasTurnComplete()) return;
        const GameplayPlayerType roller = GetMoveOrderPlayerType(gameplay);
        // A list for this roller starts the flow even if another is running. Without one it starts
        // only when none is, and the dice aren't being shown already.
        const bool isNew = items.hasRollVirtualItemsUsed() && items.rollVirtualItemsUsed().PlayerType == roller;
        if (!isNew && (gameplay.isShowDiceDrop() || !IsAt(contexts, StepType::Ended))) return;
        std::vector<int> itemIds;
        if (isNew) {
            // Copied before the component that holds the list is removed. The removal keeps the
            // same list from starting a second flow.
            itemIds = items.rollVirtualItemsUsed().ItemIds;
            items.RemoveRollVirtualItemsUsed();
        }
        Start(contexts, roller, itemIds);
    });
    for (const auto& step : steps)
        OnTimer(flow, "VirtualItemsStepCompletedTimerSystem", contexts, step.limit, [&] {
            if (!IsAt(contexts, step.type)) return;
            ReportNotShown(contexts, step.item, items.virtualItemsFlow().PlayerType,
                           VirtualItemNotShownReason::Timeout);
            GoOn(contexts);
        });
    flow.On("BlessingStepCompletedSystem", items, {VirtualItemsMatcher::BlessingAnimation()}, [&] {
        if (!items.blessingAnimation().IsBlessingAnimationPlaying && IsAt(contexts, StepType::ShowBlessing))
            GoOn(contexts);
    });
    flow.On("CupsStepCompletedSystem", items, {VirtualItemsMatcher::CupsAnimation()}, [&] {
        if (items.cupsAnimation().IsDiceReadyToThrow && IsAt(contexts, StepType::ShowCups)) GoOn(contexts);
    });
    flow.On("DiceStepCompletedSystem", gameplay, {GameplayMatcher::DiceDropped()}, [&] {
        if (IsAt(contexts, StepType::ShowDice)) End(contexts);
    });
    // The last roll of a match is shown after its end.
    flow.On("VirtualItemsFlowEndedSystem", gameplay, {GameplayMatcher::TurnComplete(), GameplayMatcher::Match()},
            [&](const GameplayEntity& entity) {
                // Finished alone doesn't end the flow; it takes a status beyond that or a
                // completed turn.
                if (entity.hasTurnComplete() || gameplay.match().Status > MatchStatus::Finished) End(contexts);
            });
}

}  // namespace game
