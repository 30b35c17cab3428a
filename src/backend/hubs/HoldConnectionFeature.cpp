/*
 * Pings the player's hub and the match's hub, and draws from the pongs both the speed of the
 * connection and the time on the servers. One entity for each connection holds the state of its
 * last ping: PingWhenDue writes it on sending, and OnPong completes it. A pong also stores the
 * server's time stamp, from which Estimate reckons the current time between pongs. Separately,
 * changes of the connection flags decide whether the reconnection popup is shown. StartPings has
 * to run first, since it makes the entities and the game server's time that the others rely on.
 */
#include "app/Features.h"
#include "backend/hubs/SignalrManager.h"
#include "contexts/DI.h"
#include "contexts/GameFlow.h"
#include "contexts/Popup.h"
#include "gameinfo/OnConfig.h"
#include "popups/CommonPopups.h"
#include "util/Logger.h"

namespace game {

/// All in milliseconds.
static constexpr std::int64_t FirstPing = 1000, EmergencyPingInterval = 10'000, PingPongInterval = 5000,
                              PoorDelay = 300;

static void StartPings(GameFlowContext& gameFlow) {
    // A time stamp of 0 stands for a clock not heard of yet. The component must exist nonetheless,
    // as OnPong reads its CurrentTime without asking.
    gameFlow.ReplaceGameServerTime(0, 0, 0);
    gameFlow.ReplaceConnectionSpeed(ConnectionSpeedEnum::Fast);
    // The config may come more than once, and pings left from before would double the traffic.
    for (GameFlowEntity& ping : gameFlow.GetGroup(GameFlowMatcher::ConnectionPingUpdate()).entities()) ping.Destroy();
    // Complete is set although nothing was sent, or else the first ping would count as an
    // emergency.
    for (const auto type : {SignalrConnectionType::PlayerApi, SignalrConnectionType::Gameplay})
        gameFlow.CreateEntity().Put(ConnectionPingUpdateComponent{
            .Type = type, .NextUpdate = gameFlow.gameTimeMilliseconds().Time + FirstPing, .Complete = true});
}

static bool IsConnected(GameInfoContext& gameInfo, SignalrConnectionType type) {
    return type == SignalrConnectionType::PlayerApi ? gameInfo.isSrApiConnect() : gameInfo.isSrGameplayConnect();
}

static void PingWhenDue(GameFlowEntity& entity, Contexts& contexts) {
    const std::int64_t now = contexts.gameFlow().gameTimeMilliseconds().Time;
    const ConnectionPingUpdateComponent last = entity.connectionPingUpdate();
    // While there is no connection a due ping just waits, and goes out in the first frame after
    // the connection is back.
    if (now < last.NextUpdate || !IsConnected(contexts.gameInfo(), last.Type)) return;
    // Written before the ping is sent, so that a pong finds the right PingTime. A ping at 1000
    // plans the next for 11000. A pong at 1200 moves that forward to 6200, and without one the
    // ping at 11000 is an emergency.
    entity.Put(ConnectionPingUpdateComponent{
        .Type = last.Type, .PingTime = now, .NextUpdate = now + EmergencyPingInterval, .IsEmergency = !last.Complete});
    SignalrManager& hubs = *contexts.dI().signalRManager();
    // The speed shown to the player is about the match, so a missing pong from the player's hub
    // doesn't touch it.
    if (last.Type == SignalrConnectionType::PlayerApi) return hubs.playerHub.Ping(now);
    hubs.gameplayHub.Ping(now);
    if (last.Complete) return;
    Log().Warning("PingGameplayHubSystem: Send emergency ping due to previous pong hasn't been received!");
    // Stays until a pong answers an ordinary ping, or until the pings are started anew.
    contexts.gameFlow().ReplaceConnectionSpeed(ConnectionSpeedEnum::Absent);
}

static void OnPong(SignalrConnectionType type, const PongTO& pong, GameFlowContext& gameFlow) {
    const std::int64_t now = gameFlow.gameTimeMilliseconds().Time;
    for (GameFlowEntity& entity : gameFlow.GetGroup(GameFlowMatcher::ConnectionPingUpdate()).entities()) {
        ConnectionPingUpdateComponent ping = entity.connectionPingUpdate();
        if (ping.Type != type) continue;
        ping.PongTime = now;
        // Counted from the latest ping, as a pong isn't matched to the one it answers. After an
        // emergency ping it may belong to the one before, and the delay would look too short.
        ping.Delay = now - ping.PingTime;
        // The first answer after a break tells nothing of the speed: the next one comes at once.
        ping.NextUpdate = !ping.IsEmergency && ping.Delay <= PingPongInterval ? now + PingPongInterval : now;
        ping.Complete = true;
        entity.Put(ping);
        // A delay of 300 is still Fast, and 301 is Poor. After an emergency the speed waits for
        // the next pong.
        if (type == SignalrConnectionType::Gameplay && !ping.IsEmergency)
            gameFlow.ReplaceConnectionSpeed(ping.Delay > PoorDelay ? ConnectionSpeedEnum::Poor
                                                                   : ConnectionSpeedEnum::Fast);
    }
    // The new stamp is stored with the local time of its arrival, while CurrentTime is kept, so
    // that the next estimate can't fall behind what was shown already. The clock of the player's
    // hub may not exist before its first pong, and then begins at 0.
    if (type == SignalrConnectionType::Gameplay)
        gameFlow.ReplaceGameServerTime(pong.TimestampMs, now, gameFlow.gameServerTime().CurrentTime);
    else
        gameFlow.ReplaceApiServerTime(pong.TimestampMs, now,
                                      gameFlow.hasApiServerTime() ? gameFlow.apiServerTime().CurrentTime : 0);
}

/// What was lost with one connection to a match tells nothing of the next.
static void PingMatchAnew(GameFlowContext& gameFlow) {
    const auto type = SignalrConnectionType::Gameplay;
    const std::int64_t now = gameFlow.gameTimeMilliseconds().Time;
    // The entity is overwritten as a whole, which also drops PingTime and IsEmergency. With
    // Complete set, the first ping on the new connection is an ordinary one and is due at once.
    for (GameFlowEntity& ping : gameFlow.GetGroup(GameFlowMatcher::ConnectionPingUpdate()).entities())
        if (ping.connectionPingUpdate().Type == type)
            ping.Put(ConnectionPingUpdateComponent{.Type = type, .NextUpdate = now, .Complete = true});
}

/// What a server's clock shows by now. It never goes back.
static std::int64_t Estimate(const auto& time, GameFlowContext& gameFlow) {
    const std::int64_t passed = gameFlow.gameTimeMilliseconds().Time - time.LastUpdateTime;
    // With a stamp of 50000 taken at 2000, the estimate at 2500 is 50500. If 50600 was shown
    // before, it stays at 50600 until the estimate has caught up.
    return std::max(time.CurrentTime, time.LastTimeStamp + passed);
}

static void FollowServerClocks(ecs::Feature& clocks, Contexts& contexts) {
    GameFlowContext& gameFlow = contexts.gameFlow();
    GameInfoContext& gameInfo = contexts.gameInfo();

    clocks.EachFrame("ServerTimeUpdateSystem", [&] {
        // Without a stamp the estimate would show the game's own running time as the server's.
        if (!gameFlow.hasGameServerTime() || !gameFlow.gameServerTime().LastTimeStamp) return;
        const GameServerTimeComponent time = gameFlow.gameServerTime();
        // Stamp and arrival go back in unchanged, and just the estimate moves. Renewing the
        // arrival without a new stamp would lose the time passed in between.
        gameFlow.ReplaceGameServerTime(time.LastTimeStamp, time.LastUpdateTime, Estimate(time, gameFlow));
    });
    // Once a second will do here.
    clocks.On("ApiServerTimeUpdateSystem", gameFlow, {GameFlowMatcher::GameTime()}, [&] {
        if (!gameFlow.hasApiServerTime()) return;
        const ApiServerTimeComponent time = gameFlow.apiServerTime();
        gameFlow.ReplaceApiServerTime(time.LastTimeStamp, time.LastUpdateTime, Estimate(time, gameFlow));
    });
    // The next match may be on a server whose clock is behind. Estimate takes CurrentTime as its
    // lower bound, so that has to go back to 0 as well.
    clocks.On("ResetServerTimeOnMatchingCompleteSystem", gameInfo, {Removed(GameInfoMatcher::SrGameplayConnect())},
              [&] { gameFlow.ReplaceGameServerTime(0, 0, 0); });
}

static void ShowWhetherConnected(Contexts& contexts) {
    // In these states the popup is left as it is, neither shown nor hidden.
    const GameState state = contexts.gameFlow().gameState().State;
    if (state == GameState::Initialising || state == GameState::Preloader || state == GameState::CustomPreloader ||
        state == GameState::SignIn || state == GameState::ExitGame)
        return;
    // The player's hub is needed in any case. With it, either working requests or a running match
    // is enough: a match whose requests fail shows no popup, but one that loses the player's hub
    // does.
    GameInfoContext& gameInfo = contexts.gameInfo();
    // A match goes on, whatever becomes of requests meanwhile.
    const bool isConnected =
        gameInfo.isSrApiConnect() && (gameInfo.isApiConnectionEstablished() || gameInfo.isSrGameplayConnect());
    // Once the session has ended nobody looks for the connection any more.
    ShowReconnectionPopup(contexts.popup(), !isConnected && !contexts.gameFlow().hasSessionExpired());
}

/// Keeps both connections to the hubs awake, follows the clocks of their servers, and tells the player when the server
/// is out of reach.
void HoldConnectionFeature(ecs::Feature& connection, Contexts& contexts) {
    GameFlowContext& gameFlow = contexts.gameFlow();
    // The callbacks below use this list after the function has returned, so it belongs to the
    // feature. The contexts are held by reference and must outlive it.
    auto& pongs = connection.Keep<engine::Subscriptions>();

    OnConfig(connection, "PingUpdateInitSystem", contexts, [&](const ConfigSignature&) { StartPings(gameFlow); });
    // The hubs are looked up when the feature starts, not while it is being put together.
    connection.AtStart("PingPongSystem", [&] {
        SignalrManager& hubs = *contexts.dI().signalRManager();
        pongs += hubs.playerHub.OnPong(
            [&](const PongTO& pong) { OnPong(SignalrConnectionType::PlayerApi, pong, gameFlow); });
        pongs += hubs.gameplayHub.OnPong(
            [&](const PongTO& pong) { OnPong(SignalrConnectionType::Gameplay, pong, gameFlow); });
        // Other states need nothing here: PingWhenDue checks the connection itself before it
        // sends.
        pongs += hubs.ConnectionStatus([&](const ConnectionInfo& connection) {
            if (connection.Type == SignalrConnectionType::Gameplay && connection.State == ConnectionState::Connected)
                PingMatchAnew(gameFlow);
        });
    });
    connection.EachFrame("PingPongSystem", [&] {
        for (GameFlowEntity& ping : gameFlow.GetGroup(GameFlowMatcher::ConnectionPingUpdate()).entities())
            PingWhenDue(ping, contexts);
    });
    FollowServerClocks(connection, contexts);
    // Both the setting and the clearing of each flag count, so the same function opens the popup
    // and closes it again.
    connection.On(
        "ConnectionEstablishmentHandleSystem", contexts.gameInfo(),
        {AddedOrRemoved(GameInfoMatcher::SrApiConnect()), AddedOrRemoved(GameInfoMatcher::SrGameplayConnect()),
         AddedOrRemoved(GameInfoMatcher::ApiConnectionEstablished())},
        [&] { ShowWhetherConnected(contexts); });
}

}  // namespace game
