#pragma once

/// The word in an answer that says how a request went.
namespace game::RequestStatusEnum {

inline constexpr char Error[] = "error";
inline constexpr char Ok[] = "ok";

}  // namespace game::RequestStatusEnum
