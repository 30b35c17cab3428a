#pragma once

#include <string>
#include <string_view>

/// Sessions, devices and tokens are keys to a player's account: what is logged or counted goes through here first.
namespace game {

std::string WithoutQuery(std::string_view url);

/// The start of a request's or an answer's JSON, with each secret value as "***".
std::string WithoutSecrets(std::string_view json);

}  // namespace game
