#include "backend/hubs/HoldConnectionFeature.h"

#include "backend/hubs/SignalrManager.h"
#include "contexts/DI.h"
#include "contexts/GameFlow.h"
#include "contexts/Popup.h"
#include "gameinfo/ConfigSystem.h"
#include "popups/PopupRequests.h"

namespace game {
namespace {

/// All in milliseconds.
constexpr std::int64_t FirstPing = 1000, EmergencyPingInterval = 10'000, PingPongInterval = 5000, PoorDelay = 300;

class PingUpdateInitSystem final : public ConfigSystem {
public:
    using ConfigSystem::ConfigSystem;

private:
    void OnConfig(const ConfigSignature&) override {
        GameFlowContext& gameFlow = _contexts.gameFlow();
        gameFlow.ReplaceGameServerTime(0, 0, 0);
        gameFlow.ReplaceConnectionSpeed(ConnectionSpeedEnum::Fast);
        for (GameFlowEntity& ping : gameFlow.GetGroup(GameFlowMatcher::ConnectionPingUpdate()).entities())
            ping.Destroy();
        const std::int64_t next = gameFlow.gameTimeMilliseconds().Time + FirstPing;
        for (const auto type : {SignalrConnectionType::PlayerApi, SignalrConnectionType::Gameplay})
            gameFlow.CreateEntity().AddConnectionPingUpdate(type, 0, 0, 0, next, true, false);
    }
};

class PingPongSystem final : public ecs::System, public ecs::InitializePhase, public ecs::ExecutePhase {
public:
    explicit PingPongSystem(Contexts& contexts)
        : _contexts(contexts),
          _gameFlow(contexts.gameFlow()),
          _pings(_gameFlow.GetGroup(GameFlowMatcher::ConnectionPingUpdate())) {}

    void Initialize() override {
        SignalrManager& hubs = *_contexts.dI().signalRManager();
        _playerPongs =
            hubs.playerHub.OnPong([this](const PongTO& pong) { OnPong(SignalrConnectionType::PlayerApi, pong); });
        _gameplayPongs =
            hubs.gameplayHub.OnPong([this](const PongTO& pong) { OnPong(SignalrConnectionType::Gameplay, pong); });
    }

    void Execute() override {
        const std::int64_t now = _gameFlow.gameTimeMilliseconds().Time;
        for (GameFlowEntity& entity : _pings.entities()) {
            const ConnectionPingUpdateComponent last = entity.connectionPingUpdate();
            if (now < last.NextUpdate || !IsNeeded(last.Type)) continue;
            entity.ReplaceConnectionPingUpdate(last.Type, now, 0, 0, now + EmergencyPingInterval, false,
                                               !last.Complete);
            SignalrManager& hubs = *_contexts.dI().signalRManager();
            if (last.Type == SignalrConnectionType::PlayerApi) {
                hubs.playerHub.Ping(now);
            } else {
                hubs.gameplayHub.Ping(now);
                if (!last.Complete) _gameFlow.ReplaceConnectionSpeed(ConnectionSpeedEnum::Absent);
            }
        }
    }

private:
    bool IsNeeded(SignalrConnectionType type) {
        GameInfoContext& gameInfo = _contexts.gameInfo();
        return type == SignalrConnectionType::PlayerApi ? gameInfo.isSrApiConnect() : gameInfo.isSrGameplayConnect();
    }

    void OnPong(SignalrConnectionType type, const PongTO& pong) {
        const std::int64_t now = _gameFlow.gameTimeMilliseconds().Time;
        for (GameFlowEntity& entity : _pings.entities()) {
            const ConnectionPingUpdateComponent ping = entity.connectionPingUpdate();
            if (ping.Type != type) continue;
            const std::int64_t delay = now - ping.PingTime;
            entity.ReplaceConnectionPingUpdate(type, ping.PingTime, now, delay,
                                               delay <= PingPongInterval ? now + PingPongInterval : now, true,
                                               ping.IsEmergency);
            if (type == SignalrConnectionType::Gameplay && !ping.IsEmergency)
                _gameFlow.ReplaceConnectionSpeed(delay > PoorDelay ? ConnectionSpeedEnum::Poor
                                                                   : ConnectionSpeedEnum::Fast);
        }
        if (type == SignalrConnectionType::Gameplay)
            _gameFlow.ReplaceGameServerTime(pong.TimestampMs, now, _gameFlow.gameServerTime().CurrentTime);
        else
            _gameFlow.ReplaceApiServerTime(pong.TimestampMs, now,
                                           _gameFlow.hasApiServerTime() ? _gameFlow.apiServerTime().CurrentTime : 0);
    }

    Contexts& _contexts;
    GameFlowContext& _gameFlow;
    ecs::GroupOf<GameFlowEntity> _pings;
    engine::Subscription _playerPongs, _gameplayPongs;
};

/// What a server's clock shows by now. It never goes back.
std::int64_t Estimate(const auto& time, GameFlowContext& gameFlow) {
    const std::int64_t passed = gameFlow.gameTimeMilliseconds().Time - time.LastUpdateTime;
    return std::max(time.CurrentTime, time.LastTimeStamp + passed);
}

class ServerTimeUpdateSystem final : public ecs::System, public ecs::ExecutePhase {
public:
    explicit ServerTimeUpdateSystem(Contexts& contexts) : _gameFlow(contexts.gameFlow()) {}

    void Execute() override {
        if (!_gameFlow.hasGameServerTime() || !_gameFlow.gameServerTime().LastTimeStamp) return;
        const GameServerTimeComponent time = _gameFlow.gameServerTime();
        _gameFlow.ReplaceGameServerTime(time.LastTimeStamp, time.LastUpdateTime, Estimate(time, _gameFlow));
    }

private:
    GameFlowContext& _gameFlow;
};

/// Once a second will do here.
class ApiServerTimeUpdateSystem final : public ecs::ReactiveSystem<GameFlowEntity> {
public:
    explicit ApiServerTimeUpdateSystem(Contexts& contexts)
        : ReactiveSystem(contexts.gameFlow(), {GameFlowMatcher::GameTime()}), _gameFlow(contexts.gameFlow()) {}

private:
    bool Filter(GameFlowEntity&) override { return _gameFlow.hasApiServerTime(); }

    void Execute(const Entities&) override {
        const ApiServerTimeComponent time = _gameFlow.apiServerTime();
        _gameFlow.ReplaceApiServerTime(time.LastTimeStamp, time.LastUpdateTime, Estimate(time, _gameFlow));
    }

    GameFlowContext& _gameFlow;
};

class ResetServerTimeOnMatchingCompleteSystem final : public ecs::ReactiveSystem<GameInfoEntity> {
public:
    explicit ResetServerTimeOnMatchingCompleteSystem(Contexts& contexts)
        : ReactiveSystem(contexts.gameInfo(), {ecs::Removed(GameInfoMatcher::SrGameplayConnect())}),
          _contexts(contexts) {}

private:
    bool Filter(GameInfoEntity&) override { return !_contexts.gameInfo().isSrGameplayConnect(); }
    void Execute(const Entities&) override { _contexts.gameFlow().ReplaceGameServerTime(0, 0, 0); }

    Contexts& _contexts;
};

class ConnectionEstablishmentHandleSystem final : public ecs::ReactiveSystem<GameInfoEntity> {
public:
    explicit ConnectionEstablishmentHandleSystem(Contexts& contexts)
        : ReactiveSystem(contexts.gameInfo(), {ecs::AddedOrRemoved(GameInfoMatcher::SrApiConnect()),
                                               ecs::AddedOrRemoved(GameInfoMatcher::SrGameplayConnect()),
                                               ecs::AddedOrRemoved(GameInfoMatcher::ApiConnectionEstablished())}),
          _contexts(contexts) {}

private:
    bool Filter(GameInfoEntity&) override {
        const GameState state = _contexts.gameFlow().gameState().State;
        return state != GameState::Initialising && state != GameState::Preloader &&
               state != GameState::CustomPreloader && state != GameState::SignIn && state != GameState::ExitGame;
    }

    void Execute(const Entities&) override {
        GameInfoContext& gameInfo = _contexts.gameInfo();
        // A match goes on, whatever becomes of requests meanwhile.
        const bool isConnected =
            gameInfo.isSrApiConnect() && (gameInfo.isApiConnectionEstablished() || gameInfo.isSrGameplayConnect());
        ShowReconnectionPopup(_contexts.popup(), !isConnected, *this);
    }

    Contexts& _contexts;
};

}  // namespace

HoldConnectionFeature::HoldConnectionFeature(Contexts& contexts) {
    Add<PingUpdateInitSystem>(contexts);
    Add<PingPongSystem>(contexts);
    Add<ServerTimeUpdateSystem>(contexts);
    Add<ApiServerTimeUpdateSystem>(contexts);
    Add<ResetServerTimeOnMatchingCompleteSystem>(contexts);
    Add<ConnectionEstablishmentHandleSystem>(contexts);
}

}  // namespace game
