#pragma once

#include "util/Logger.h"

namespace game {

/// Takes messages from a level upwards, of some loggers or, if none is named, of all.
class BaseTarget : public ILogTarget {
public:
    BaseTarget(LogLevel minLevel, std::vector<std::string> acceptedLoggers)
        : _minLevel(minLevel), _acceptedLoggers(std::move(acceptedLoggers)) {}

    /// A message that can't be written is reported on the engine's console; its caller never notices.
    void Write(const LogMessage& message) final;

protected:
    virtual void DoWrite(const LogMessage& message) = 0;

private:
    LogLevel _minLevel;
    std::vector<std::string> _acceptedLoggers;
};

/// Writes to the engine's console, the logger's name coloured by level.
class EngineEditorTarget final : public BaseTarget {
public:
    using BaseTarget::BaseTarget;

protected:
    void DoWrite(const LogMessage& message) override;
};

}  // namespace game
