#pragma once

#include <initializer_list>

#include "ecs/Systems.h"

namespace game {

class Contexts;

/// A feature is a function that adds its rules, see ecs::Feature. It stands in a file of its name and needs no header:
/// the list that gives it its place declares it.
///
///     FeatureRules StoreFeature, SpecialSaleFeature, SpinWheelFeature;
///
///     void GameInfoFeatures(ecs::Feature& features, Contexts& contexts) {
///         AddFeatures(features, contexts, {StoreFeature, SpecialSaleFeature, SpinWheelFeature});
///     }
using FeatureRules = void(ecs::Feature& feature, Contexts& contexts);

/// One after the other: their order is behaviour.
inline void AddFeatures(ecs::Feature& features, Contexts& contexts, std::initializer_list<FeatureRules*> rules) {
    for (FeatureRules* feature : rules) feature(features.Add<ecs::Feature>(), contexts);
}

}  // namespace game
