#include <optional>
#include <utility>

#include "backend/http/IRequestManager.h"
#include "backend/requests/GetEventMessagesRequest.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/Input.h"
#include "ecs/Systems.h"
#include "engine/scene/Stage.h"

namespace game {
namespace {

class Pings {
public:
    explicit Pings(Contexts& contexts) : _contexts(contexts) {}

    void Start() {
        const double interval = IsCutOff() ? IntervalWhileCutOff : Interval;
        _timer = engine::Stage::current().After(interval, [this] { Ask(); });
    }

    /// Something has changed that they depend on.
    void Update() {
        const auto pauses = _contexts.input().GetGroup(InputMatcher::ApplicationPause()).entities();
        const bool isPaused = pauses.size() > 0 && pauses[0].applicationPause().Value;
        if (_contexts.gameFlow().hasSessionExpired() || isPaused)
            _timer.End();
        else if (!_timer || IsCutOff())
            Start();
    }

private:
    static constexpr double Interval = 20;
    /// Without a connection: the player waits for it.
    static constexpr double IntervalWhileCutOff = 2;

    bool IsCutOff() const {
        return _contexts.gameInfo().hasConfig() && !_contexts.gameInfo().isApiConnectionEstablished();
    }

    void Ask() {
        if (!_contexts.gameInfo().hasConfig()) return Start();
        if (std::exchange(_isAsking, true)) return;
        if (!_question) _question.emplace();
        const auto goOn = [this] {
            _isAsking = false;
            Start();
        };
        const auto onAnswer = [this, goOn](const auto&) {
            _question.reset();
            goOn();
        };
        const auto onFailure = [goOn](std::exception_ptr) { goOn(); };
        _answer = _contexts.dI().requestManager()->Send(*_question)(onAnswer, onFailure);
    }

    Contexts& _contexts;
    /// Comes again as it was until it is answered: the server tells its news once, and then only to the same question.
    std::optional<GetEventMessagesRequest> _question;
    bool _isAsking = false;
    /// Held from the start of the wait until a pause or the end of the session.
    engine::Subscription _timer;
    engine::Subscription _answer;
};

}  // namespace

/// Asks every twenty seconds what has happened to the player; the events come with the answer. When the server can't be
/// reached it asks more often, and so notices when it can. Rests while the game is paused, and ends with the session.
void PingBackendFeature(ecs::Feature& feature, Contexts& contexts) {
    auto& pings = feature.Keep<Pings>(contexts);
    const auto update = [&] { pings.Update(); };

    feature.AtStart("PingBackendSystem", [&] { pings.Start(); });
    feature.On("PingBackendSystem", contexts.gameFlow(), {GameFlowMatcher::SessionExpired()}, update);
    feature.On("PingBackendSystem", contexts.input(), {InputMatcher::ApplicationPause()}, update);
    feature.On("PingBackendSystem", contexts.gameInfo(), {Removed(GameInfoMatcher::ApiConnectionEstablished())},
               update);
}

}  // namespace game
