/*
 * Fetches a user's statistics from the server and finds the icons for the items in them among the
 * loaded resources.
 */
#include "gameinfo/Statistics.h"

#include "backend/http/IRequestManager.h"
#include "backend/requests/GetUserStatsRequest.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/GameResources.h"
#include "engine/Log.h"

namespace game {

// A refused answer is dropped silently and a failure is only logged, so use may never be called:
// don't rely on it to end a waiting state. What it captures has to live until the answer comes.
void AskForStats(Contexts& contexts, std::int64_t userId, std::function<void(const UserStats&)> use) {
    const auto onAnswer = [use = std::move(use)](const Request<GetUserStatsRequest>& answered) {
        if (!answered.isRefused()) use(answered.Response);
    };
    const auto onFailure = [](std::exception_ptr failure) {
        engine::LogError("OpenGameStatsProfilePopupSystem.GetUserStatsRequest error " + engine::WhatOf(failure));
    };
    contexts.dI().requestManager()->Send(GetUserStatsRequest{.UserId = userId})(onAnswer, onFailure).Forget();
}

engine::SpritePtr FindItemIcon(Contexts& contexts, int itemId) {
    for (const GameResourcesEntity& entity :
         contexts.gameResources().GetGroup(GameResourcesMatcher::VirtualStoreItemResource()).entities())
        if (entity.virtualStoreItemResource().ItemId == itemId) return entity.virtualStoreItemResource().Icon;
    return nullptr;
}

}  // namespace game
