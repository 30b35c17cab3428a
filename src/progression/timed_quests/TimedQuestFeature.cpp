#include "app/Features.h"
#include "contexts/Contexts.h"
#include "contexts/Quests.h"

namespace game {

FeatureRules TimedQuestDataFeature, TimedQuestProgressFeature, TimedQuestScreenFeature, TimedQuestActionsFeature;

/// Quests of the day and of the week, and what they bring.
void TimedQuestFeature(ecs::Feature& features, Contexts& contexts) {
    AddFeatures(features, contexts,
                {TimedQuestDataFeature, TimedQuestProgressFeature, TimedQuestScreenFeature, TimedQuestActionsFeature});
    features.Add<ecs::NextFrameCleanupSystem>(contexts.quests(), QuestsMatcher::ReadyToDestroy());
}

}  // namespace game
