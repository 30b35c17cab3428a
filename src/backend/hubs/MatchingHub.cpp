/*
 * Completes the server address of a found match and remembers its id before subscribers hear of
 * it; a match without id or address is refused by an exception.
 */
#include "backend/hubs/MatchingHub.h"

namespace game {

MatchingHub::MatchingHub() : HubBase("MatchingHub") {
    Register("MatchingFailed", OnMatchingFailed);
    Register<engine::Unit>("MatchingFinished", [](const engine::Unit&) {});
    Register<MatchingInfo>("MatchingFound", [this](const MatchingInfo& info) { MatchingFound(info); });
}

void MatchingHub::MatchingFound(MatchingInfo info) {
    if (info.MatchingId == Guid() || info.GameServerUrl.empty()) throw std::runtime_error("there is no way to join it");
    if (info.GameServerUrl.find("://") == std::string::npos) info.GameServerUrl.insert(0, "https://");
    // Stored first, so a subscriber that asks MatchingId() gets this match.
    _matchingId = info.MatchingId;
    OnMatchingFound.Next(info);
}

}  // namespace game
