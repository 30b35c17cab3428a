#pragma once

#include <string>

#include "app/AssetConfigurationType.h"

namespace game {

/// For which screen designs an object is made: all, unless it says otherwise. Of the objects of one group only the one
/// that suits best stays.
struct AssetConfiguration {
    AssetConfigurationType UsageTarget = ~AssetConfigurationType();
    /// The group is DesignGroupUid alone, without what its class would add.
    bool ForceToUseDesignGroupUidExplicitly = false;
    std::string DesignGroupUid;
    /// Switched on if it stays.
    bool ActiveInScene = false;

    bool HasUsageFor(AssetConfigurationType configuration) const {
        return (UsageTarget & configuration) == configuration;
    }
};

/// A component whose object has variants for other screen designs.
class IDesignConfigurable {
public:
    virtual const game::AssetConfiguration& AssetConfiguration() const = 0;
    virtual std::string GetDesignGroupUid() const = 0;

protected:
    ~IDesignConfigurable() = default;
};

}  // namespace game
