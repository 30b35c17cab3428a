#pragma once

#include "app/DataGroup.h"
#include "contexts/Challenge.h"
#include "contexts/GameFlow.h"
#include "contexts/GameResources.h"

namespace engine {
class Animator;
class Image;
class Slider;
class Text;
}  // namespace engine

namespace game {

/// A stop on the road: the board of a step, or the gift behind it. Its view id is that of the step.
class ChallengeScrollItemView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

    void Updated(ChallengeEntity* benchmark);
    const BenchmarkComponent& Benchmark() const { return _benchmark; }

    void SetData(bool isGift, bool isLastBenchmark);
    /// The states of its animators: how it looks itself, and the way to the next stop.
    void Show(std::string_view look, std::string_view way);

    DataGroup<GameResourcesEntity, LevelIconResourceComponent> Icon{
        *this, &ChallengeScrollItemView::UpdatedIcon, ecs::GroupEvent::Added, [this](const GameResourcesEntity& icon) {
            return icon.levelIconResource().LevelIndex == _benchmark.LocationIndex;
        }};
    DataGroup<GameFlowEntity, StartLevelComponent> StartLevel{*this, &ChallengeScrollItemView::UpdateProgress,
                                                              AddedOrRemoved};
    DataGroup<GameResourcesEntity, BoardResourcesDownloadProgressComponent> Download{
        *this, &ChallengeScrollItemView::UpdateProgress};

private:
    void ShowBoard();
    void ShowPicture(const engine::SpritePtr& picture);
    void UpdatedIcon();
    void UpdateProgress();

    BenchmarkComponent _benchmark;
    bool _isDiscovered = false;
    engine::Ref<engine::Animator> _boardAnimator, _giftAnimator, _pathStraightAnimator, _pathUpAnimator,
        _pathDownAnimator;
    /// In colour and, for as long as it is locked, in grey.
    std::vector<engine::Ref<engine::Image>> _boardIconImages;
    engine::Ref<engine::Image> _boardBageIconImage;
    engine::Ref<engine::Text> _boardNameText, _downloadPercentage;
    /// On the sign, and on the button.
    std::vector<engine::Ref<engine::Text>> _minBetTexts;
    engine::Ref<engine::Slider> _progress;
    engine::Ref<engine::SceneObject> _undiscovered;
};

}  // namespace game
