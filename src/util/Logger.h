#pragma once

#include <exception>
#include <memory>
#include <string>
#include <typeinfo>
#include <vector>

#include "util/Format.h"
#include "util/LogLevel.h"

namespace game {

/// One call of a logger, on its way to the targets. Its text is only put together if a target wants it.
struct LogMessage {
    LogLevel Level;
    const std::exception* Exception;
    const std::string& LoggerName;
    std::string_view Format;
    std::initializer_list<FormatArgument> FormatArguments;
};

class ILogTarget {
public:
    virtual ~ILogTarget() = default;
    virtual void Write(const LogMessage& message) = 0;
};

/// Writes lines under the name of a class. Each class that logs has one:
///
///     static const Logger logger(typeid(SendLogsSystem));
///     logger.Warning("{0} of {1} messages were lost.", lost, all);
class Logger {
public:
    /// Where all loggers write to.
    static std::vector<std::shared_ptr<ILogTarget>>& Targets();

    explicit Logger(std::string name) : _loggerName(std::move(name)) {}
    explicit Logger(const std::type_info& type);

    template <class... TValues>
    void Trace(std::string_view format, const TValues&... values) const {
        Log(LogLevel::Trace, nullptr, format, {values...});
    }
    template <class... TValues>
    void Debug(std::string_view format, const TValues&... values) const {
        Log(LogLevel::Debug, nullptr, format, {values...});
    }
    template <class... TValues>
    void Info(std::string_view format, const TValues&... values) const {
        Log(LogLevel::Info, nullptr, format, {values...});
    }
    template <class... TValues>
    void Warning(std::string_view format, const TValues&... values) const {
        Log(LogLevel::Warning, nullptr, format, {values...});
    }
    template <class... TValues>
    void Error(std::string_view format, const TValues&... values) const {
        Log(LogLevel::Error, nullptr, format, {values...});
    }
    template <class... TValues>
    void Error(const std::exception& exception, std::string_view format, const TValues&... values) const {
        Log(LogLevel::Error, &exception, format, {values...});
    }

private:
    void Log(LogLevel level, const std::exception* exception, std::string_view format,
             std::initializer_list<FormatArgument> values) const;

    std::string _loggerName;
};

/// Under the name of the rule that runs.
Logger Log();

}  // namespace game
