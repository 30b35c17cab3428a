#include "backend/http/NetworkFeatures.h"

#include "backend/http/IRequestManager.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/DeviceInfo.h"
#include "contexts/GameFlow.h"
#include "contexts/Popup.h"
#include "popups/PopupRequests.h"
#include "util/Enum.h"
#include "util/Logger.h"

namespace game {
namespace {

class UpdateInternetReachabiltyExecuteSystem final : public ecs::System,
                                                     public ecs::InitializePhase,
                                                     public ecs::ExecutePhase {
public:
    UpdateInternetReachabiltyExecuteSystem(Contexts& contexts, std::function<NetworkReachability()> getNetworkState)
        : _deviceInfo(contexts.deviceInfo()), _getNetworkState(std::move(getNetworkState)) {}

    void Initialize() override { _deviceInfo.ReplaceInternetReachability(_getNetworkState()); }

    void Execute() override {
        const NetworkReachability state = _getNetworkState();
        if (state != _deviceInfo.internetReachability().Value) _deviceInfo.ReplaceInternetReachability(state);
    }

private:
    DeviceInfoContext& _deviceInfo;
    std::function<NetworkReachability()> _getNetworkState;
};

class SchedulerQueueSizeSetSystem final : public ecs::ReactiveSystem<DeviceInfoEntity> {
public:
    explicit SchedulerQueueSizeSetSystem(Contexts& contexts)
        : ReactiveSystem(contexts.deviceInfo(), {DeviceInfoMatcher::InternetReachability()}), _contexts(contexts) {}

private:
    static constexpr int MobileApiRequestsCount = 5;
    static constexpr int WifiApiRequestsCount = 3;
    /// The same on every network, and from the start.
    static constexpr int AssetRequestsCount = 3;

    bool Filter(DeviceInfoEntity& entity) override { return entity.hasInternetReachability(); }

    void Execute(const Entities& entities) override {
        static const Logger logger(typeid(SchedulerQueueSizeSetSystem));
        const NetworkReachability state = entities[0].internetReachability().Value;
        if (state == NetworkReachability::NotReachable) return logger.Warning("Switch to '{0}' state", state);
        const bool isMobile = state == NetworkReachability::ReachableViaCarrierDataNetwork;
        const int count = isMobile ? MobileApiRequestsCount : WifiApiRequestsCount;
        logger.Warning("Switch to '{0}' state. Update queues sizes : API = {1}, Assets = {2}", state, count,
                       AssetRequestsCount);
        _contexts.dI().requestManager()->SetQueueSize(count);
    }

    Contexts& _contexts;
};

class ShowDisconnectInPreloaderSystem final : public ecs::ReactiveSystem<GameFlowEntity> {
public:
    explicit ShowDisconnectInPreloaderSystem(Contexts& contexts)
        : ReactiveSystem(contexts.gameFlow(), {GameFlowMatcher::GameState(), GameFlowMatcher::NetworkStatus()}),
          _contexts(contexts) {}

private:
    bool Filter(GameFlowEntity&) override {
        GameFlowContext& gameFlow = _contexts.gameFlow();
        if (!gameFlow.hasNetworkStatus() || !gameFlow.hasGameState()) return false;
        const InternetStatus status = gameFlow.networkStatus().Status;
        const GameState state = gameFlow.gameState().State;
        return (status == InternetStatus::NoDnsConnection || status == InternetStatus::WalledGarden) &&
               (state == GameState::Initialising || state == GameState::Preloader ||
                state == GameState::CustomPreloader || state == GameState::SignIn);
    }

    void Execute(const Entities&) override { ShowNoInternetPopup(_contexts.popup(), *this); }

    Contexts& _contexts;
};

class HideDisconnectInLobbySystem final : public ecs::ReactiveSystem<GameFlowEntity> {
public:
    explicit HideDisconnectInLobbySystem(Contexts& contexts)
        : ReactiveSystem(contexts.gameFlow(), {GameFlowMatcher::GameState()}), _popups(contexts.popup()) {}

private:
    bool Filter(GameFlowEntity& entity) override {
        return entity.hasGameState() && entity.gameState().State == GameState::Lobby;
    }

    /// Without these texts it says that the connection to a match was lost.
    void Execute(const Entities&) override {
        const PopupEntity* popup = GetPopupEntity(_popups, PopupAlias::ConnectionLost);
        if (popup && popup->hasTextsInPopup()) ClosePopup(_popups, PopupAlias::ConnectionLost, *this);
    }

    PopupContext& _popups;
};

}  // namespace

InternetReachabilityFeature::InternetReachabilityFeature(Contexts& contexts,
                                                         std::function<NetworkReachability()> getNetworkState) {
    Add<UpdateInternetReachabiltyExecuteSystem>(contexts, std::move(getNetworkState));
    Add<SchedulerQueueSizeSetSystem>(contexts);
}

NetworkDisconnectFeature::NetworkDisconnectFeature(Contexts& contexts) {
    Add<ShowDisconnectInPreloaderSystem>(contexts);
    Add<HideDisconnectInLobbySystem>(contexts);
}

}  // namespace game
