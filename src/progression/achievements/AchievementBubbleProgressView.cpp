/*
 * Feeds the token bubble with the first achievements score: Amount returns its current value and,
 * on the way, sets the icon that belongs to the score's stage.
 */
#include "contexts/Achievements.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Image.h"
#include "progression/achievements/Ladder.h"
#include "ui/bubbles/TokenBubbleView.h"

namespace game {
namespace {

/// Points that count for the next prize of a board.
class AchievementBubbleProgressView final : public TokenBubbleView {
public:
    static const engine::ComponentClass type;

    BubbleAlias Alias() const override { return BubbleAlias::AchievementTokenProgress; }

private:
    std::int64_t Amount() override {
        const AchievementsScoreProgressComponent* score = FirstScore(C().achievements());
        // The stage is found through the score's BenchmarkId. If there is none, the number is
        // still right and the icon stays as it was; without a score the amount is 0.
        const AchievementsEntity* stage = score ? GetStage(C().achievements(), score->BenchmarkId) : nullptr;
        if (stage) _tokenImage->sprite(IconOf(stage->trigger().TriggerType));
        return score ? score->CurrentValue : 0;
    }

    // Changed only as a side effect of Amount, so it is as fresh as the last call.
    engine::Ref<engine::Image> _tokenImage;
};

const engine::ComponentClass AchievementBubbleProgressView::type = engine::Describe<AchievementBubbleProgressView>(
    "AchievementBubbleProgressView", {{"token", &AchievementBubbleProgressView::_tokenImage}}, {},
    &TokenBubbleView::type);

}  // namespace
}  // namespace game
