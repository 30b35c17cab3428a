/*
 * Fills a request with an error or a crash, the compressed log and what is known of player and
 * device. Facts that aren't there yet stay empty or at their defaults, so a report doesn't have to
 * wait for them.
 */
#include "backend/requests/ErrorReport.h"

#include <random>

#include "contexts/Contexts.h"
#include "contexts/DeviceInfo.h"
#include "contexts/GameInfo.h"
#include "diagnostics/LogFeatures.h"
#include "engine/text/Characters.h"
#include "gameinfo/PlayerInfos.h"
#include "util/Enum.h"
#include "util/LogUtils.h"
#include "util/Texts.h"

namespace game {

static constexpr int LongestMessage = 300;

static std::string Log(bool isCrash) {
    std::string log = isCrash ? LogUtils::GetCrashLogFileContent() : LogUtils::GetLogFileContent();
    // Trouble with writing the log goes at its end before it is compressed, so that both travel
    // together.
    if (const std::string& issue = LogUtils::IssueWithWritingToFileMessage(); !issue.empty()) log += "\n\n" + issue;
    return CompressString(log);
}

FlexErrorHandler MakeErrorReport(const LogReport& report, Contexts& contexts, UserDevice device) {
    DeviceInfoContext& info = contexts.deviceInfo();
    std::random_device random;
    FlexErrorHandler request;
    // Both ends are included, and two reports may draw the same number.
    request.BugId = std::uniform_int_distribution(0, 9'999'999)(random);
    if (const GameInfoEntity* player = PlayerEntity(contexts.gameInfo())) request.UserId = player->playerInfo().Id;
    // The cut is made on characters, not bytes, so it can't split one that takes several bytes in
    // UTF-8.
    request.ErrMessage = report.isCrash
                             ? LogUtils::ApplicationCrashError
                             : engine::ToUtf8(engine::ToCharacters(report.message).substr(0, LongestMessage));
    request.Log = Log(report.isCrash);
    request.Stacktrace = report.isCrash ? "" : report.stackTrace;
    request.Player = request.AppVersion = LogUtils::ApplicationVersion();
    request.DeviceType = ToText(device);
    request.Device = device;
    request.OsVersion = info.hasOperatingSystem() ? info.operatingSystem().Value : "";
    request.DeviceName = info.hasDeviceModel() ? info.deviceModel().Value : "";
    return request;
}

}  // namespace game
