/*
 * Averages the frame rate over short windows of foreground time and reports when it has stayed
 * under the configured minimum for long enough. Each frame first picks up a changed configuration,
 * then feeds two clocks: one for the period, which limits how many reports go out, and one for the
 * window, which ends in a check of the average. Low windows add up in _lowTime until a report or a
 * good window sets it back to zero.
 */
#include "diagnostics/FPSMeasurer.h"

#include "backend/records/ConfigSignature.h"
#include "backend/records/ExtraArgs.h"
#include "backend/records/FPSMeasurement.h"
#include "backend/records/Ftrs.h"
#include "backend/reports/ReportEvent.h"
#include "contexts/BI.h"
#include "contexts/Contexts.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/Popup.h"
#include "engine/Log.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Stage.h"
#include "util/Format.h"
#include "util/WideEnums.h"

namespace game {

constexpr float MeasuringTime = .25f;  // seconds

const engine::ComponentClass FPSMeasurer::type = engine::Describe<FPSMeasurer>("FPSMeasurer");

void FPSMeasurer::OnFrame() {
    FollowConfig();
    // A timeout of 0 counts as switched off. Without this check _lowTime would reach it in each
    // window, even at a good frame rate.
    if (!_measurement || _measurement->EmergencyReportTimeout == 0) return;
    const float frameTime = engine::Stage::current().clock().unscaledDeltaTime();
    _periodTime += frameTime;
    if (_periodTime >= static_cast<float>(_measurement->PeriodDuration)) StartPeriod();
    if (!_isAppInFocus || _isAppOnPause) return;
    _windowTime += frameTime;
    _windowFrames++;
    if (_windowTime > MeasuringTime) CloseWindow();
}

void FPSMeasurer::FollowConfig() {
    GameInfoContext& gameInfo = Contexts::sharedInstance().gameInfo();
    const auto config = gameInfo.hasConfig() ? gameInfo.config().Config : nullptr;
    // Compares pointers, so the period restarts only when another configuration object is in
    // place.
    if (config == _config) return;
    _config = config;
    const bool isOn = config && config->Ftrs && config->Ftrs->FPSmesure.E;
    _measurement = isOn && config->ExtraArgs ? config->ExtraArgs->FPSMeasurement : nullptr;
    StartPeriod();
}

void FPSMeasurer::StartPeriod() {
    _periodTime = 0;
    _reports = 0;
}

void FPSMeasurer::CloseWindow() {
    // The window closes only after MeasuringTime has passed, so the divisor is above zero. 5
    // frames in 0.26 seconds give about 19.
    const float fps = static_cast<float>(_windowFrames) / _windowTime;
    _lowTime = fps < _measurement->FrameRateMinValue ? _lowTime + _windowTime : 0;
    _windowTime = 0;
    _windowFrames = 0;
    // At the limit _lowTime goes on growing, so a game that is still slow reports at the first low
    // window of the next period.
    if (_lowTime < _measurement->EmergencyReportTimeout || _reports >= _measurement->LimitPerPeriod) return;
    _lowTime = 0;
    _reports++;
    SendReport(fps);
}

void FPSMeasurer::SendReport(float fps) {
    Contexts& contexts = Contexts::sharedInstance();
    std::string popups;
    for (const PopupEntity& popup : contexts.popup().GetGroup(PopupMatcher::PopupRequest()).entities())
        if (popup.isPopupShowing()) popups += (popups.empty() ? "" : ",") + ToText(popup.popupRequest().Alias);

    GameFlowContext& gameFlow = contexts.gameFlow();
    ReportEvent(contexts.bI(), "emergency_low_fps", gameFlow.hasGameState() ? ToText(gameFlow.gameState().State) : "",
                popups,
                {{"frame_rate_min_value", _measurement->FrameRateMinValue},
                 {"emergency_report_timeout", _measurement->EmergencyReportTimeout},
                 {"limit_per_period", _measurement->LimitPerPeriod},
                 {"periodDuration", _measurement->PeriodDuration}})
        .AddBIEventAmount(static_cast<int>(fps));
    engine::LogInfo(
        Format("<color=red> [FPSMeasurer] Application frame rate fall to emergency level! FPS: {0} </color>", fps));
}

}  // namespace game
