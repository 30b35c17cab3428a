#pragma once

#include <string>

namespace game {

/// Counts for advertisers which of their players stay.
class IAttributionService {
public:
    virtual ~IAttributionService() = default;
    /// Goes with everything that is counted from now on.
    virtual void SetSessionParameter(const std::string& name, const std::string& value) = 0;
};

}  // namespace game
