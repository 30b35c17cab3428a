#include "ftue/FtueItems.h"

#include "contexts/Ftue.h"

namespace game {

bool NeedToShow(FtueContext& ftue, FtueActionType type) {
    for (const FtueEntity& item : ftue.GetGroup(FtueMatcher::FtueItem()).entities())
        if (item.ftueItem().ActionType == type) return item.ftueItem().NeedToShow;
    return false;
}

bool IsGameplayFtueRunning(FtueContext& ftue) {
    return ftue.isFeatureEnabled() && ftue.hasGameplayFtue() && ftue.gameplayFtue().IsActive;
}

}  // namespace game
