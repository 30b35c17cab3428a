/*
 * Decides which log messages a target takes and how they look on the engine's console. Write drops
 * what is below the level or from a logger not listed, then leaves the output to the subclass's
 * DoWrite.
 */
#include "util/LogTargets.h"

#include "engine/Log.h"
#include "util/TypeName.h"

namespace game {

using engine::LogType;

void BaseTarget::Write(const LogMessage& message) {
    if (message.Level < _minLevel) return;
    if (!_acceptedLoggers.empty() && std::ranges::find(_acceptedLoggers, message.LoggerName) == _acceptedLoggers.end())
        return;
    try {
        DoWrite(message);
    } catch (const std::exception& error) {
        // Goes straight to the engine: a Logger would hand the report to the targets again.
        engine::LogError(Format("BaseTarget.Write: {0}", error.what()));
    }
}

static std::pair<const char*, LogType> StyleOf(LogLevel level) {
    switch (level) {
        case LogLevel::Trace: return {"[{0}] ", LogType::Log};
        case LogLevel::Debug: return {"<color=grey>[{0}]</color> ", LogType::Log};
        case LogLevel::Info: return {"<color=green>[{0}]</color> ", LogType::Log};
        case LogLevel::Warning: return {"<color=orange>[{0}]</color> ", LogType::Warning};
        case LogLevel::Error:
        case LogLevel::Fatal: return {"<color=red>[{0}]</color> ", LogType::Error};
    }
    // Reached by a value that is none of the enumerators.
    return {"<color=red>Unknown log level!</color> [{0}] ", LogType::Warning};
}

void EngineEditorTarget::DoWrite(const LogMessage& message) {
    const auto [prefix, type] = StyleOf(message.Level);
    // Prefix and message are formatted apart, because each counts its own arguments from {0}.
    std::string line = Format(prefix, message.LoggerName) + Format(message.Format, message.FormatArguments);
    // typeid on the dereferenced pointer names the exception's actual class, not std::exception.
    if (message.Exception) line += "\r\n" + TypeName(typeid(*message.Exception)) + ": " + message.Exception->what();
    engine::Log(type, line);
}

}  // namespace game
