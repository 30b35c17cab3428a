#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "platform/AttributionEventName.h"

namespace game {

struct AttributionEvent {
    AttributionEventName Name;
    std::vector<std::pair<std::string, std::string>> Parameters{};
    /// Of what was bought.
    float PriceUsd = 0;
    std::string TransactionId{};
};

/// Counts for advertisers which of their players stay. It answers in the contexts: by AttributionId, its name for this
/// device, and by AttrConversionDataResponse, the advertisement that has led here. A link that came with it is received
/// like any other.
class IAttributionService {
public:
    virtual ~IAttributionService() = default;
    virtual void Initialize(std::int64_t playerId) = 0;
    /// Goes with everything that is counted from now on.
    virtual void SetSessionParameter(const std::string& name, const std::string& value) = 0;
    virtual void Track(const AttributionEvent& event) = 0;
};

}  // namespace game
