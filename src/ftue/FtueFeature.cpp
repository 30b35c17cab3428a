#include <algorithm>
#include <set>

#include "app/Features.h"
#include "backend/records/ConfigSignature.h"
#include "backend/records/GameTutorial.h"
#include "backend/records/WorldTutorial.h"
#include "contexts/Ftue.h"
#include "gameinfo/OnConfig.h"
#include "util/Enum.h"
#include "util/Logger.h"

namespace game {

/// In the order in which they are to come. What has been seen since the start of the game stays so, also if the server
/// doesn't know it yet.
static void TakeItems(FtueContext& ftue, const ConfigSignature& config) {
    std::set<FtueActionType> seen;
    for (FtueEntity& item : ftue.GetGroup(FtueMatcher::FtueItem()).entities()) {
        if (!item.ftueItem().NeedToShow) seen.insert(item.ftueItem().ActionType);
        item.Destroy();
    }
    ftue.isFeatureEnabled(false);
    const auto take = [&](auto tutorials, FtueItemType type) {
        std::ranges::stable_sort(tutorials, {}, [](const auto& tutorial) { return tutorial.Index; });
        for (const auto& tutorial : tutorials) {
            const FtueActionType action = ToEnum(tutorial.Name, FtueActionType::None);
            if (action == FtueActionType::None)
                Log().Warning("Can't find Tutorials by name '{0}'.", tutorial.Name);
            else
                ftue.CreateEntity().AddFtueItem(action, type, tutorial.Show && !seen.contains(action));
            if (tutorial.Show) ftue.isFeatureEnabled(true);
        }
    };
    take(config.GameTutorials, FtueItemType::Gameplay);
    take(config.WorldTutorials, FtueItemType::Lobby);
}

FeatureRules HintsFeature, SpinWheelWordsFeature, FirstMatchFeature;

/// Shows new players around: hints during their first match, and later one for each thing that is new to them.
void FtueFeature(ecs::Feature& ftue, Contexts& contexts) {
    OnConfig(ftue, "FtueInitSystem", contexts,
             [&](const ConfigSignature& config) { TakeItems(contexts.ftue(), config); });
    AddFeatures(ftue, contexts, {HintsFeature, SpinWheelWordsFeature, FirstMatchFeature});
}

}  // namespace game
