#pragma once

#include "engine/Log.h"
#include "util/Singleton.h"

namespace game {

/// Writes down what happens before the log systems run, and notices that the run before has crashed: its lock file is
/// still there.
class InitialLogs final : public Singleton<InitialLogs>, public engine::ApplicationHook {
public:
    static const engine::ComponentClass type;

private:
    void OnCreated() override;
    void OnDestroyed() override { StopListening(); }
    void OnApplicationPause(bool paused) override;
    void OnApplicationQuit() override;

    void StopListening();
    void WriteLine(engine::LogType type, const std::string& message, const std::string& stackTrace);

    int _listener = 0;
};

}  // namespace game
