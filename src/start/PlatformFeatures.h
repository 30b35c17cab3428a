#pragma once

#include "app/BuildSettings.h"
#include "app/Features.h"

namespace game {

/// For the lists of features: what only phones and tablets have.
template <FeatureRules* rules>
void OnMobile(ecs::Feature& feature, Contexts& contexts) {
    if (BuildSettings::IsMobilePlatform()) rules(feature, contexts);
}

/// What only the browser build has.
template <FeatureRules* rules>
void InBrowser(ecs::Feature& feature, Contexts& contexts) {
    if (!BuildSettings::IsMobilePlatform()) rules(feature, contexts);
}

}  // namespace game
