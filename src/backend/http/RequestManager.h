#pragma once

#include "analytics/GameEventType.h"
#include "backend/http/IRequestManager.h"
#include "backend/http/ParallelActionsScheduler.h"
#include "backend/http/WebRequestCore.h"

namespace engine {
class Preferences;
struct NetworkSettings;
}  // namespace engine

namespace game {

class RequestManager : public IRequestManager {
public:
    /// hostUrl: "https://play.example.com"
    RequestManager(Contexts& contexts, IWebRequestCore& core, std::string hostUrl);

    engine::Observable<engine::Unit> SendRequest(std::shared_ptr<RequestBase> request) override;
    void SetQueueSize(int size) override { _scheduler.SetQueueSize(size); }

private:
    engine::HttpRequest ToHttp(const RequestBase& request) const;
    void OnError(const RequestBase& request, std::exception_ptr failure);
    void Track(GameEventType event, const RequestBase& request, const std::string& url);

    Contexts& _contexts;
    IWebRequestCore& _core;
    std::string _hostUrl;
    ParallelActionsScheduler _scheduler;
    /// Events and errors are told in their order, and no answer that the player waits for stands in line behind them.
    ParallelActionsScheduler _reports{1};
};

/// As the player's device has it: through a proxy for those who look for faults.
engine::NetworkSettings ReadNetworkSettings(const engine::Preferences& preferences);

}  // namespace game
