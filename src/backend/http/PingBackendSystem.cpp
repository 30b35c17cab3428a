/*
 * Keeps a timer going that sends a request for news and is set again by the answer or the failure.
 * Each StartTimer chooses the length of the wait afresh from the state of the connection. Changes
 * in session, pause and connection come in through ExecuteEntities, which ends the wait or begins
 * a new one.
 */
#include "backend/http/PingBackendSystem.h"

#include "backend/http/IRequestManager.h"
#include "backend/requests/GetEventMessagesRequest.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/Input.h"
#include "engine/scene/Stage.h"

namespace game {

static constexpr double PingInterval = 20;
/// Without a connection: the player waits for it.
static constexpr double PingIntervalWhileCutOff = 2;

// The connection flag counts only when it is removed: a loss must shorten the wait at once, while
// a recovery is taken into account at the next StartTimer.
static std::vector<ecs::Trigger> Triggers(Contexts& contexts) {
    std::vector<ecs::Trigger> triggers = contexts.gameFlow().Triggers({GameFlowMatcher::SessionExpired()});
    for (const ecs::Trigger& trigger : contexts.input().Triggers({InputMatcher::ApplicationPause()}))
        triggers.push_back(trigger);
    for (const ecs::Trigger& trigger :
         contexts.gameInfo().Triggers({ecs::Removed(GameInfoMatcher::ApiConnectionEstablished())}))
        triggers.push_back(trigger);
    return triggers;
}

PingBackendSystem::PingBackendSystem(Contexts& contexts)
    : ReactiveSystemBase(Triggers(contexts)), _contexts(contexts) {}

void PingBackendSystem::ExecuteEntities(const std::vector<ecs::Entity*>&) {
    const auto pauses = _contexts.input().GetGroup(InputMatcher::ApplicationPause()).entities();
    const bool isPaused = pauses.size() > 0 && pauses[0].applicationPause().Value;
    // While connected, a wait under way is left alone and only an ended one begins again. When cut
    // off, it is replaced: a wait with 15 seconds to go becomes one of 2.
    if (_contexts.gameFlow().hasSessionExpired() || isPaused)
        _timer.End();
    else if (!_timer || IsCutOff())
        StartTimer();
}

bool PingBackendSystem::IsCutOff() const {
    // Before the config has come a missing connection flag means nothing yet, so the normal
    // interval applies.
    return _contexts.gameInfo().hasConfig() && !_contexts.gameInfo().isApiConnectionEstablished();
}

void PingBackendSystem::StartTimer() {
    _timer = engine::Stage::current().After(IsCutOff() ? PingIntervalWhileCutOff : PingInterval, [this] { Ping(); });
}

void PingBackendSystem::Ping() {
    // Nothing is sent before the config is there; the next try comes after another full interval.
    if (!_contexts.gameInfo().hasConfig()) return StartTimer();
    // Failure sets the timer just as an answer does, otherwise one lost request would end the
    // pings.
    _answer = _contexts.dI().requestManager()->Send(GetEventMessagesRequest())(
        [this](const auto&) { StartTimer(); }, [this](std::exception_ptr) { StartTimer(); });
}

}  // namespace game
