#pragma once

#include <string>

/// The game's log on disk: numbered files of about 1000 lines, of which the newest six are kept, and what remains of
/// the run before.
namespace game::LogUtils {

/// Whether console lines go to the start-up log, because the log systems don't run yet.
extern bool IsNeedWriteInitialLogs;
/// Whether the run before ended in a crash that nobody has reported yet.
extern bool IsNeedToSendCrashLogs;

/// In the log of a crash report.
inline constexpr const char* ApplicationCrashError = "Application crash!";

/// Comes before everything else.
void Start(std::string folder, std::string applicationVersion);
const std::string& PathToLogFiles();
const std::string& ApplicationVersion();

std::string GetPathToInitialLogFile();
std::string GetPathToAppIsRunningLockFile();
std::string GetPathToCrashLogFile();

/// Empty if there is no such file.
std::string GetInitialLogFileContent();
std::string GetCrashLogFileContent();
/// All numbered files, oldest first.
std::string GetLogFileContent();
/// The end of what the numbered files hold.
std::string GetLastLines(int count);

/// After a failure nothing more is written in this run.
void AddTextToActualLogFile(const std::string& text);
/// What went wrong when writing, or empty.
const std::string& IssueWithWritingToFileMessage();

void DeleteAllLogFiles();

}  // namespace game::LogUtils
