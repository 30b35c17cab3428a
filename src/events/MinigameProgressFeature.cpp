/*
 * Turns the hub's message about mini-games into backend events, one for each entry whose name is a
 * member of ExtraModule. An unknown name costs only its own entry: it is logged, and the rest of
 * the list still goes through.
 */
#include "backend/hubs/HubCalls.h"
#include "backend/hubs/OnMessage.h"
#include "backend/records/ProgressAttachmentData.h"
#include "contexts/Backend.h"
#include "util/Enum.h"
#include "util/Logger.h"

namespace game {

/// What matches have brought for the events with games of their own.
void MinigameProgressFeature(ecs::Feature& progress, Contexts& contexts) {
    using Games = std::vector<ProgressAttachmentData>;
    OnMessage<Games>(progress, contexts, "UpdateMinigamesProgress", [&](const Games& games) {
        static const Logger logger("game::PlayerHubInputSystem");
        for (const ProgressAttachmentData& game : games) {
            // The value comes from the enum's own description, so the cast yields a declared
            // member.
            if (const EnumType::Member* module = EnumTypeOf(ExtraModule()).WithName(game.MinigameName))
                CreateEvent(contexts.backend())
                    .AddMinigameProgressUpdate(static_cast<ExtraModule>(module->value), game.ItemsProgress);
            else
                logger.Warning("Nobody knows the mini-game '{0}'.", game.MinigameName);
        }
    });
}

}  // namespace game
