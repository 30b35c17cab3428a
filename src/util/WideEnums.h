#pragma once

#include "util/Enum.h"

/// Enumerations that many files hold or write into a log, and fewer name the values of. Only those include their
/// headers, so that a new value doesn't compile the others.
namespace game {

enum class GameplayPlayerType;
enum class LocationTypeEnum;
enum class PopupAlias;

const EnumType& EnumTypeOf(GameplayPlayerType);
const EnumType& EnumTypeOf(LocationTypeEnum);
const EnumType& EnumTypeOf(PopupAlias);

}  // namespace game
