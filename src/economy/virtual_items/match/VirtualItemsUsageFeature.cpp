/*
 * Takes blessings out of use once the match is no longer running: a change of the match component
 * starts a pass over the virtual items, which sends one message for each blessing in use.
 */
#include "app/Features.h"
#include "contexts/Contexts.h"
#include "contexts/GameInfo.h"
#include "contexts/Gameplay.h"
#include "economy/virtual_items/VirtualItems.h"
#include "match/Turns.h"

namespace game {

/// A blessing lasts for one match.
void VirtualItemsUsageFeature(ecs::Feature& usage, Contexts& contexts) {
    usage.On("UnuseBlessingAfterMatchCompleteSystem", contexts.gameplay(), {GameplayMatcher::Match()}, [&] {
        // The match component also changes during play, and then the blessings have to stay on.
        if (MatchIs(contexts.gameplay(), MatchStatus::Started)) return;
        for (const GameInfoEntity& entity : contexts.gameInfo().GetGroup(GameInfoMatcher::VirtualItem()).entities())
            if (entity.virtualItem().IsInUse && entity.virtualItem().Category == Categories::Blessings)
                TellOfItem(contexts, gameplayhub::Method::UnuseVirtualItem, entity.virtualItem().Id);
    });
}

}  // namespace game
