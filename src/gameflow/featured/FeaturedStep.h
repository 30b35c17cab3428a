#pragma once

#include <vector>

#include "gameflow/FeaturedQueueStepAlias.h"
#include "util/WideEnums.h"

namespace game {

class Contexts;

/// What became of a step that has its turn. Who isn't ready yet is asked again in each frame, but not for ever.
enum class FeaturedStepStart { NothingToShow = 0, Shown, NotYet };

/// What the player sees when the featured queue comes to a step, said in the folder of the feature that it belongs to;
/// nothing else has to know of it:
///
///     static const FeaturedStep vault({.Alias = FeaturedQueueStepAlias::VaultLastChance,
///                                      .Show = ShowLastChance,
///                                      .EndsWhenGone = {EconomyPopup::VaultPopup}});
///
/// A step that names no popup, or whose popup has led nowhere, is ended by its feature: FinishFeaturedStep.
class FeaturedStep {
public:
    struct Description {
        FeaturedQueueStepAlias Alias;
        FeaturedStepStart (*Show)(Contexts& contexts);
        /// Any of these ends the step, though not while something is being bought.
        std::vector<PopupAlias> EndsWhenAskedToClose{}, EndsWhenGone{};
    };

    explicit FeaturedStep(Description description);
    FeaturedStep(const FeaturedStep&) = delete;

    const Description description;

    /// Null if nobody has described it.
    static const FeaturedStep* Find(FeaturedQueueStepAlias alias);
};

}  // namespace game
