/*
 * Two independent features watch the connection. The first copies the device's kind of connection
 * into the device info context, and a change there sets how many requests the request manager runs
 * at once. The second reads the network status and game state from the game flow context and shows
 * or hides the no-internet popup. Neither calls the other: each acts through its context, whose
 * changes run the reactions registered here.
 */
#include "app/EngineServices.h"
#include "app/Features.h"
#include "backend/http/IRequestManager.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/DeviceInfo.h"
#include "contexts/GameFlow.h"
#include "contexts/Plugins.h"
#include "contexts/Popup.h"
#include "popups/PlatformPopup.h"
#include "popups/PopupRequests.h"
#include "util/Enum.h"
#include "util/Logger.h"

namespace game {

/// So many requests run at once as the network bears.
static void SetQueueSize(NetworkReachability state, IRequestManager& requests) {
    static constexpr int MobileApiRequestsCount = 5, WifiApiRequestsCount = 3;
    /// The same on every network, and from the start.
    static constexpr int AssetRequestsCount = 3;
    // Without a network the request manager isn't told anything, so the queue keeps the size it
    // last had until a connection returns.
    if (state == NetworkReachability::NotReachable) return Log().Warning("Switch to '{0}' state", state);
    const bool isMobile = state == NetworkReachability::ReachableViaCarrierDataNetwork;
    const int count = isMobile ? MobileApiRequestsCount : WifiApiRequestsCount;
    Log().Warning("Switch to '{0}' state. Update queues sizes : API = {1}, Assets = {2}", state, count,
                  AssetRequestsCount);
    // Just the API count is handed over; the asset count goes no further than the log line above.
    requests.SetQueueSize(count);
}

/// Follows how the device is connected.
void InternetReachabilityFeature(ecs::Feature& network, Contexts& contexts) {
    DeviceInfoContext& deviceInfo = contexts.deviceInfo();
    const auto update = [&] {
        const NetworkReachability state = contexts.dI().application()->GetNetworkState();
        // Replacing the component sets off the queue size reaction below, so it's done only on a
        // real change and not on every frame. The presence test must come first, as there is no
        // value to compare with on the first run.
        if (!deviceInfo.hasInternetReachability() || state != deviceInfo.internetReachability().Value)
            deviceInfo.ReplaceInternetReachability(state);
    };
    // Run at the start as well as on each frame, so that the first value doesn't have to wait for
    // a frame.
    network.AtStart("UpdateInternetReachabiltyExecuteSystem", update);
    network.EachFrame("UpdateInternetReachabiltyExecuteSystem", update);
    network.On("SchedulerQueueSizeSetSystem", deviceInfo, {DeviceInfoMatcher::InternetReachability()},
               [&] { SetQueueSize(deviceInfo.internetReachability().Value, *contexts.dI().requestManager()); });
}

// False until both components exist, since a change of either one may come first. NoDnsConnection
// during Preloader gives true; the same status in Lobby gives false, so a connection lost later
// doesn't bring up this popup.
static bool IsCutOffWhileStarting(GameFlowContext& gameFlow) {
    if (!gameFlow.hasNetworkStatus() || !gameFlow.hasGameState()) return false;
    const InternetStatus status = gameFlow.networkStatus().Status;
    const GameState state = gameFlow.gameState().State;
    return (status == InternetStatus::NoDnsConnection || status == InternetStatus::WalledGarden) &&
           (state == GameState::Initialising || state == GameState::Preloader || state == GameState::CustomPreloader ||
            state == GameState::SignIn);
}

/// Once the server has said how to start, the game goes on by itself.
static bool IsBackOnline(Contexts& contexts) {
    // Connected alone isn't enough: until the bootstrap is initialized the popup stays, even
    // though the server can be reached.
    GameFlowContext& gameFlow = contexts.gameFlow();
    return contexts.plugins().isBootstrapInitialized() && gameFlow.hasNetworkStatus() &&
           gameFlow.networkStatus().Status == InternetStatus::Connected;
}

/// Tells the player while the game starts that there is no internet.
void NetworkDisconnectFeature(ecs::Feature& network, Contexts& contexts) {
    GameFlowContext& gameFlow = contexts.gameFlow();
    PopupContext& popups = contexts.popup();

    // Listens to both components because either may complete the condition: the status may turn
    // bad during a starting state, or a starting state may be entered with the status already bad.
    network.On("ShowDisconnectInPreloaderSystem", gameFlow,
               {GameFlowMatcher::GameState(), GameFlowMatcher::NetworkStatus()}, [&] {
                   if (IsCutOffWhileStarting(gameFlow)) ShowNoInternetPopup(popups);
               });
    // Reaching the lobby hides the popup whatever the network status is. This also covers a
    // bootstrap that finishes after the status became Connected, which doesn't run the reaction
    // below.
    network.On("HideDisconnectInLobbySystem", gameFlow, {GameFlowMatcher::GameState()}, [&] {
        if (gameFlow.gameState().State == GameState::Lobby) HideNoInternetPopup(popups);
    });
    network.On("HideDisconnectWhenConnectedSystem", gameFlow, {GameFlowMatcher::NetworkStatus()}, [&] {
        if (IsBackOnline(contexts)) HideNoInternetPopup(popups);
    });
}

}  // namespace game
