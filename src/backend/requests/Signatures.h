#pragma once

#include <cstdint>
#include <string>

/// Client and server agree on salts, settings of both: PIPVALE_ITEM_SALT, PIPVALE_XP_SALT and PIPVALE_CASINO_SALT. With
/// them a player can't pretend to have earned or used something.
namespace game {

struct BlackjackCasinoPlayRequest;
struct XpActionRequest;

/// Goes with the use of an item.
std::string ItemHash(std::int64_t userId, int itemId);

std::string ActionKey(const XpActionRequest& request);
std::string ActionKey(const BlackjackCasinoPlayRequest& request);

}  // namespace game
