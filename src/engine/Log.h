#pragma once

#include <functional>
#include <string>

namespace engine {

enum class LogType { Error, Assert, Warning, Log, Exception };

/// The engine's console. Lines of other threads are told on the main thread, in the next frame.
void Log(LogType type, const std::string& message, const std::string& stackTrace = "");

inline void LogInfo(const std::string& message) { Log(LogType::Log, message); }
inline void LogWarning(const std::string& message) { Log(LogType::Warning, message); }
inline void LogError(const std::string& message) { Log(LogType::Error, message); }
/// For the exception being handled; place says what was going on ("SettingsPopupView.OnEnabled").
void LogException(const std::string& place);

using LogListener = std::function<void(LogType, const std::string& message, const std::string& stackTrace)>;
/// Returns a number for RemoveLogListener.
int AddLogListener(LogListener listener);
void RemoveLogListener(int number);

/// Tells the listeners what other threads have logged; the stage does it each frame.
void TellLinesOfOtherThreads();

}  // namespace engine
