/*
 * Makes MD5 keys from the fields of a request and a salt from the environment. The order of the
 * fields is part of the key, so another order gives another key.
 */
#include "backend/requests/Signatures.h"

#include <cstdlib>

#include "backend/requests/BlackjackCasinoPlayRequest.h"
#include "backend/requests/XpActionRequest.h"
#include "engine/platform/Codecs.h"
#include "util/Format.h"

namespace game {

/// Without a setting both ends are for practice.
static std::string Salt(const char* setting) {
    const char* salt = std::getenv(setting);
    return salt ? salt : "practice000000000000";
}

std::string ItemHash(std::int64_t userId, int itemId) {
    // The numbers are added, not joined: user 1000 and item 7 give 1007 before the salt.
    return engine::Md5(Format("{0}{1}", userId + static_cast<std::uint32_t>(itemId), Salt("PIPVALE_ITEM_SALT")));
}

// Time and Guid go into the key, so they must be set before this is called.
std::string ActionKey(const XpActionRequest& request) {
    return engine::Md5(Format("{0}{1}{2}{3}{4}{5}", Salt("PIPVALE_XP_SALT"), request.ActionId, request.Count,
                              request.Method, request.Time, request.Guid));
}

std::string ActionKey(const BlackjackCasinoPlayRequest& request) {
    return engine::Md5(Format("{0}{1}{2}{3}{4}{5}{6}", Salt("PIPVALE_CASINO_SALT"), request.BenchmarkId, request.Bet,
                              request.LocationId, request.Method, request.Time, request.Guid));
}

}  // namespace game
