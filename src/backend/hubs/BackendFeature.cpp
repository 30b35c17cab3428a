/*
 * Carries calls from entities to the server's hubs and brings the answers back to the same
 * entities. Each frame Execute looks at the calls without a response and sends those that are new
 * or have waited too long. SendTime says when a call was last sent, and RequestInfo keeps its
 * number and its refusals between attempts. A call leaves the group by getting ResponseData or by
 * being marked ReadyToDestroy, and the cleanup system takes the marked ones. A lost connection
 * resets this state, so that the next Execute sends the call again.
 */
#include <boost/json.hpp>

#include "app/Features.h"
#include "backend/hubs/HubCalls.h"
#include "backend/hubs/SignalrManager.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/GameFlow.h"
#include "contexts/Popup.h"
#include "popups/Bubbles.h"
#include "util/Logger.h"

namespace game {
namespace {

class SendServerRequestSystem final : public ecs::System, public ecs::InitializePhase, public ecs::ExecutePhase {
public:
    explicit SendServerRequestSystem(Contexts& contexts)
        : _contexts(contexts),
          _unanswered(contexts.backend().GetGroup(
              BackendMatcher::AllOf({BackendMatcher::HubInfo(), BackendMatcher::RequestData()})
                  .NoneOf({BackendMatcher::ResponseData(), BackendMatcher::ReadyToDestroy()}))) {}

    void Initialize() override {
        _connections = _contexts.dI().signalRManager()->ConnectionStatus(
            [this](const ConnectionInfo& connection) { OnConnection(connection); });
    }

    void Execute() override {
        const std::int64_t now = _contexts.gameFlow().gameTimeMilliseconds().Time;
        // A call without a send time is due at once. One sent at 10000 and still unanswered is due
        // again at 15000.
        for (BackendEntity& call : _unanswered.entities())
            if (!call.hasSendTime() || now - call.sendTime().Time >= MillisecondsToAnswer) Send(call, now);
    }

private:
    // OnRefused writes the shorter wait into the send time, so Execute needs to know just the
    // longer one.
    static constexpr std::int64_t MillisecondsToAnswer = 5000, MillisecondsAfterRefusal = 1000;
    /// Then it is given up, as requests are. A match stands still without its calls, and so they last longer.
    static constexpr int MaxRefusals = 3, MaxRefusalsInMatch = 30;

    /// What is under way is lost with its connection, and is sent again on the next. But what was meant for one match
    /// must never reach another.
    void OnConnection(const ConnectionInfo& connection) {
        // The other states all mean that calls under way can no longer be answered on this
        // connection.
        if (connection.State == ConnectionState::Connected) return;
        const bool isGameplay = connection.Type == SignalrConnectionType::Gameplay;
        for (BackendEntity& call : _unanswered.entities()) {
            // The match has a connection to itself. The hubs for the player, the chat and matching
            // are all counted to the other one, so a break on one side leaves the calls of the
            // other alone.
            if ((call.hubInfo().Hub == HubName::Gameplay) != isGameplay) continue;
            // Without its send time the call is due in the next frame, whatever was left of its
            // wait.
            if (call.hasSendTime()) call.RemoveSendTime();
            if (connection.State != ConnectionState::Init) continue;
            // In Init the number and the count of refusals are forgotten, and the call starts
            // afresh. In other states they stay, and the call is sent again under its old number.
            if (call.hasRequestInfo()) call.RemoveRequestInfo();
            if (isGameplay) call.isReadyToDestroy(true);
        }
    }

    HubBase& FindHub(HubName name) {
        SignalrManager& hubs = *_contexts.dI().signalRManager();
        switch (name) {
            case HubName::Player: return hubs.playerHub;
            case HubName::Gameplay: return hubs.gameplayHub;
            case HubName::Chat: return hubs.chatHub;
            default: return hubs.matchingHub;
        }
    }

    void Send(BackendEntity& call, std::int64_t now) {
        // The entity may be destroyed before the answer comes, so both callbacks hold it weakly
        // and do nothing once it is gone. They hold this as well, so the system must outlive them.
        const auto answered = [this, call = ecs::WeakEntity(call)](const boost::json::value& answer) {
            if (ecs::Entity* entity = call.get()) OnResult(static_cast<BackendEntity&>(*entity), answer);
        };
        const auto refused = [this, call = ecs::WeakEntity(call)](const std::string& error) {
            if (ecs::Entity* entity = call.get()) OnRefused(static_cast<BackendEntity&>(*entity), error);
        };
        // A call that is sent again passes on the number it had. A new one passes the component's
        // default.
        const RequestInfoComponent info = call.hasRequestInfo() ? call.requestInfo() : RequestInfoComponent();
        const std::uint64_t number = FindHub(call.hubInfo().Hub)
                                         .CallServer({.method = call.hubInfo().MethodName,
                                                      .argument = call.requestData().Argument,
                                                      .onResult = answered,
                                                      .onFailed = refused,
                                                      .number = info.InvocationId});
        // 0 means there is no connection. The send time is left as it was, so the call stays due
        // and is tried again in the next frame.
        if (!number) return;
        // The count of refusals is carried over. Starting it anew with each attempt would keep it
        // from ever reaching its limit.
        call.ReplaceRequestInfo(number, info.Refusals);
        call.ReplaceSendTime(now);
    }

    void OnResult(BackendEntity& call, const boost::json::value& answer) {
        // A call that was sent twice may be answered twice: the first answer counts.
        if (call.hasResponseData()) return;
        const ResponseReader read = call.requestData().Read;
        // Whoever gave no reader wants no response, so the call is done as soon as it is answered.
        if (!read) return call.isReadyToDestroy(true);
        try {
            // The reader gets objects and arrays as they are, and null in place of a plain number,
            // text or boolean. If it throws, the call is given up without another attempt.
            call.AddResponseData(read(answer.is_structured() ? answer : boost::json::value()));
        } catch (const std::exception& failure) {
            OnFail(call, failure.what());
        }
    }

    void OnRefused(BackendEntity& call, const std::string& error) {
        const RequestInfoComponent info = call.requestInfo();
        const int most = call.hubInfo().Hub == HubName::Gameplay ? MaxRefusalsInMatch : MaxRefusals;
        // The refusal that reaches the limit ends the call. With a limit of 3, two refusals are
        // followed by another attempt and the third is not.
        if (info.Refusals + 1 == most) return OnFail(call, error);
        call.ReplaceRequestInfo(info.InvocationId, info.Refusals + 1);
        // Dates the call back so that Execute finds it due after a second. Refused at 20000, it
        // gets the send time 16000, and 5000 milliseconds have passed at 21000.
        call.ReplaceSendTime(_contexts.gameFlow().gameTimeMilliseconds().Time - MillisecondsToAnswer +
                             MillisecondsAfterRefusal);
    }

    void OnFail(BackendEntity& call, const std::string& error) {
        static const Logger logger(typeid(SendServerRequestSystem));
        logger.Error("{0}.{1} has failed: {2}", call.hubInfo().Hub, call.hubInfo().MethodName, error);
        ShowFailureBubble(_contexts.popup());
        // A mark is enough here: the callers still hold a reference to the entity, and the cleanup
        // system deals with it later.
        call.isReadyToDestroy(true);
    }

    Contexts& _contexts;
    ecs::GroupOf<BackendEntity> _unanswered;
    // Holds on to the subscription made in Initialize, whose callback uses this system.
    engine::Subscription _connections;
};

}  // namespace

/// Sends the calls that systems make, and clears the Backend context.
void BackendFeature(ecs::Feature& calls, Contexts& contexts) {
    calls.Add<SendServerRequestSystem>(contexts);
    calls.Add<ecs::NextFrameCleanupSystem>(contexts.backend(), BackendMatcher::ReadyToDestroy());
}

}  // namespace game
