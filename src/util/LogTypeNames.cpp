/*
 * Supplies the table that pairs the numbers of the engine's log types with their names.
 */
#include "util/LogTypeNames.h"

namespace engine {

// The argument's value is ignored; its type picks the overload. The table is static, so the
// returned reference stays valid.
const game::EnumType& EnumTypeOf(LogType) {
    static constexpr game::EnumType::Member members[] = {{0, "Error", "Error"},
                                                         {1, "Assert", "Assert"},
                                                         {2, "Warning", "Warning"},
                                                         {3, "Log", "Log"},
                                                         {4, "Exception", "Exception"}};
    static constexpr game::EnumType type{members, false};
    return type;
}

}  // namespace engine
