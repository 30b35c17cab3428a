#pragma once

#include <memory>

#include "engine/scene/Component.h"

namespace game {

struct ConfigSignature;
struct FPSMeasurement;

/// Tells analytics when the game has been slow for long, as often as the configuration allows.
class FPSMeasurer final : public engine::Component, public engine::FrameHook, public engine::ApplicationHook {
public:
    static const engine::ComponentClass type;

private:
    void OnFrame() override;
    void OnApplicationFocus(bool focused) override { _isAppInFocus = focused; }
    void OnApplicationPause(bool paused) override { _isAppOnPause = paused; }

    void FollowConfig();
    void StartPeriod();
    void CloseWindow();
    void SendReport(float fps);

    std::shared_ptr<ConfigSignature> _config;
    std::shared_ptr<FPSMeasurement> _measurement;  ///< null while switched off
    bool _isAppInFocus = true, _isAppOnPause = false;
    float _periodTime = 0, _windowTime = 0, _lowTime = 0;
    int _windowFrames = 0, _reports = 0;
};

}  // namespace game
