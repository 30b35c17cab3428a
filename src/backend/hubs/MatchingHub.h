#pragma once

#include "backend/hubs/HubBase.h"
#include "backend/records/MatchingInfo.h"

namespace game {

/// Finds opponents.
class MatchingHub final : public HubBase {
public:
    MatchingHub();

    /// Of the match that was found last; none before the first.
    const Guid& MatchingId() const { return _matchingId; }

    engine::Subject<MatchingInfo> OnMatchingFound;
    engine::Subject<engine::Unit> OnMatchingFailed;

private:
    void MatchingFound(MatchingInfo info);

    Guid _matchingId;
};

}  // namespace game
