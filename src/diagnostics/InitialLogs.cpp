/*
 * Writes log lines to a file of their own until LogUtils::IsNeedWriteInitialLogs is cleared, and
 * keeps a lock file that tells how the run ended. The lock is written at the start and on resume,
 * and deleted on pause and on quit. One found at the start therefore means that the run before
 * stopped in the foreground, and the end of its log is saved as the crash log.
 */
#include "diagnostics/InitialLogs.h"

#include <filesystem>

#include "engine/platform/Device.h"
#include "engine/platform/Files.h"
#include "engine/scene/Fields.h"
#include "util/DateTime.h"
#include "util/LogTypeNames.h"
#include "util/LogUtils.h"

namespace game {

const engine::ComponentClass InitialLogs::type = engine::Describe<InitialLogs>("InitialLogs");

static const Logger logger(typeid(InitialLogs));

// A file that isn't there is no error for std::filesystem::remove, so nothing is logged for it.
static void Delete(const std::string& path) {
    std::error_code error;
    std::filesystem::remove(path, error);
    if (error) logger.Warning("[InitialLogs] {0}", error.message());
}

static void Lock() { engine::WriteFile(LogUtils::GetPathToAppIsRunningLockFile(), LogUtils::ApplicationVersion()); }

static void WriteCrashLog(DateTime now) {
    const engine::Device& device = engine::Device::current();
    const std::string header =
        Format("0 | {0:yyyy.MM.dd HH:mm:ss} | ApplicationOpen | os {1}, viber false, device {2}, version {3}\n\n", now,
               device.operatingSystem, device.model, LogUtils::ApplicationVersion());
    engine::WriteFile(LogUtils::GetPathToCrashLogFile(), header + LogUtils::GetLastLines(500));
}

void InitialLogs::OnCreated() {
    // A second copy destroys itself before it touches the files of the first.
    if (Instance() != this) return object().Destroy();
    engine::Stage::current().Keep(object());

    Delete(LogUtils::GetPathToInitialLogFile());
    _listener = engine::AddLogListener([this](engine::LogType type, const std::string& message,
                                              const std::string& stackTrace) { WriteLine(type, message, stackTrace); });

    const auto lock = engine::ReadFile(LogUtils::GetPathToAppIsRunningLockFile());
    // The old lock has to be read before Lock() overwrites it. A lock left by another version of
    // the application doesn't count as a crash.
    LogUtils::IsNeedToSendCrashLogs = lock == LogUtils::ApplicationVersion();
    Lock();
    Delete(LogUtils::GetPathToCrashLogFile());
    if (LogUtils::IsNeedToSendCrashLogs) WriteCrashLog(ToLocalTime(UtcNow()));
}

// The system may end a paused application without calling OnApplicationQuit. With the lock gone,
// that isn't taken for a crash.
void InitialLogs::OnApplicationPause(bool paused) {
    if (paused)
        Delete(LogUtils::GetPathToAppIsRunningLockFile());
    else
        Lock();
}

void InitialLogs::OnApplicationQuit() {
    StopListening();
    Delete(LogUtils::GetPathToAppIsRunningLockFile());
}

void InitialLogs::StopListening() {
    engine::RemoveLogListener(_listener);
    _listener = 0;
}

void InitialLogs::WriteLine(engine::LogType type, const std::string& message, const std::string& stackTrace) {
    if (!LogUtils::IsNeedWriteInitialLogs) return StopListening();
    try {
        engine::AppendToFile(LogUtils::GetPathToInitialLogFile(),
                             Format("[{0}] {1}\n{2}\n\n", ToText(type), message, stackTrace));
    } catch (const std::exception& error) {
        // Stops before the warning, which could otherwise come back to this listener and fail in
        // the same way.
        StopListening();
        logger.Warning("[InitialLogs] {0}", error.what());
    }
}

}  // namespace game
