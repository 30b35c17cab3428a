/*
 * Finds and updates the tutorial items, which are entities in the Ftue context, and answers
 * whether the lead through the first match is on.
 */
#include "ftue/FtueItems.h"

#include "backend/Ask.h"
#include "backend/requests/MarkTutorialShownRequest.h"
#include "contexts/Ftue.h"

namespace game {

FtueEntity* FindFtueItem(FtueContext& ftue, FtueActionType type) {
    for (FtueEntity& item : ftue.GetGroup(FtueMatcher::FtueItem()).entities())
        if (item.ftueItem().ActionType == type) return &item;
    return nullptr;
}

bool NeedToShow(FtueContext& ftue, FtueActionType type) {
    const FtueEntity* item = FindFtueItem(ftue, type);
    return item && item->ftueItem().NeedToShow;
}

void MarkFtueItemAsShown(Contexts& contexts, FtueActionType type) {
    // Makes a second call do nothing, so the server isn't told twice, and ensures that the item
    // dereferenced below exists.
    if (!NeedToShow(contexts.ftue(), type)) return;
    FtueEntity& entity = *FindFtueItem(contexts.ftue(), type);
    FtueItemComponent item = entity.ftueItem();
    item.NeedToShow = false;
    entity.Put(item);
    MarkTutorialShownRequest request;
    request.Name = ToText(type);
    Tell(contexts, request);
}

void ShowFtueItemAgain(FtueContext& ftue, FtueActionType type) {
    FtueEntity* item = FindFtueItem(ftue, type);
    (item ? *item : ftue.CreateEntity()).ReplaceFtueItem(type, FtueItemType::Lobby, true);
    // While this flag is set no hint of the lobby opens, so it has to go for the item to come
    // back.
    ftue.isInterruptedByPlayer(false);
}

bool IsGameplayFtueRunning(FtueContext& ftue) {
    return ftue.isFeatureEnabled() && ftue.hasGameplayFtue() && ftue.gameplayFtue().IsActive;
}

bool IsGuided(FtueContext& ftue) {
    // Goes by range, so it depends on the order of the values in FtueType.
    return ftue.hasGameplayFtue() && ftue.gameplayFtue().Type >= FtueType::FirstMove &&
           ftue.gameplayFtue().Type <= FtueType::OpponentsTurn;
}

}  // namespace game
