/*
 * Passes each message to the registered targets, one after the other, before the logging call
 * returns.
 */
#include "util/Logger.h"

#include "ecs/Systems.h"
#include "util/TypeName.h"

namespace game {

std::vector<std::shared_ptr<ILogTarget>>& Logger::Targets() {
    // Made on first use, so loggers that are static objects elsewhere can't come too early.
    static std::vector<std::shared_ptr<ILogTarget>> targets;
    return targets;
}

Logger::Logger(const std::type_info& type) : _loggerName(TypeName(type)) {}

void Logger::Log(LogLevel level, const std::exception* exception, std::string_view format,
                 std::initializer_list<FormatArgument> values) const {
    // The message refers to the caller's data, so a target that keeps it beyond Write must copy
    // it.
    for (const auto& target : Targets()) target->Write({level, exception, _loggerName, format, values});
}

Logger Log() { return Logger("game::" + ecs::RunningSystem()); }

}  // namespace game
