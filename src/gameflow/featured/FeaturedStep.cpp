/*
 * Enters each described step in a map by its alias, where the queue finds it.
 */
#include "gameflow/featured/FeaturedStep.h"

#include <map>

namespace game {

static std::map<FeaturedQueueStepAlias, const FeaturedStep*>& Steps() {
    // Made on first use, because steps are static objects of other source files, whose order of
    // construction isn't fixed.
    static std::map<FeaturedQueueStepAlias, const FeaturedStep*> steps;
    return steps;
}

FeaturedStep::FeaturedStep(Description description) : description(std::move(description)) {
    Steps()[this->description.Alias] = this;
}

const FeaturedStep* FeaturedStep::Find(FeaturedQueueStepAlias alias) {
    const auto found = Steps().find(alias);
    return found == Steps().end() ? nullptr : found->second;
}

}  // namespace game
