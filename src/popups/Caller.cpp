/*
 * Builds the log text: the running system's name after "game::", or an object's type name,
 * followed by its message in quotes if it has one.
 */
#include "popups/Caller.h"

#include "ecs/Systems.h"
#include "util/Format.h"
#include "util/TypeName.h"

namespace game {

Caller::Caller() : _message("game::" + ecs::RunningSystem()) {}

Caller::Caller(const std::type_info& type, const std::string& message)
    : _message(message.empty() ? TypeName(type) : Format("[{0}] '{1}'", TypeName(type), message)) {}

}  // namespace game
