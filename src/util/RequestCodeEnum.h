#pragma once

/// The number in an answer that says what went wrong.
namespace game::RequestCodeEnum {

inline constexpr int NotAuthorized = 401;

}  // namespace game::RequestCodeEnum
