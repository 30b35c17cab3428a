/*
 * Fills and animates one stop of the road, which appears either as the board of a step or as the
 * gift behind it. Updated copies the step's data, SetData picks the face and the piece of path to
 * go with it, and Show sets the states of the animators. Data groups redraw the picture and the
 * download bar between those calls, comparing what they find with the copied step. So Updated has
 * to come before SetData.
 */
#include "challenge/path/ChallengeScrollItemView.h"

#include <cmath>

#include "challenge/ChallengeState.h"
#include "contexts/GameInfo.h"
#include "engine/animation/Animator.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Image.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "events/EventBadgeView.h"
#include "gameinfo/LevelInfos.h"
#include "lobby/BoardCard.h"
#include "util/Format.h"
#include "util/Numbers.h"

namespace game {

const engine::ComponentClass ChallengeScrollItemView::type =
    engine::Describe<ChallengeScrollItemView>("ChallengeScrollItemView",
                                              {{"board", &ChallengeScrollItemView::_boardAnimator},
                                               {"gift", &ChallengeScrollItemView::_giftAnimator},
                                               {"straight", &ChallengeScrollItemView::_pathStraightAnimator},
                                               {"up", &ChallengeScrollItemView::_pathUpAnimator},
                                               {"down", &ChallengeScrollItemView::_pathDownAnimator},
                                               {"pictures", &ChallengeScrollItemView::_boardIconImages},
                                               {"badge", &ChallengeScrollItemView::_boardBageIconImage},
                                               {"board-name", &ChallengeScrollItemView::_boardNameText},
                                               {"bets", &ChallengeScrollItemView::_minBetTexts},
                                               {"progress", &ChallengeScrollItemView::_progress},
                                               {"percentage", &ChallengeScrollItemView::_downloadPercentage},
                                               {"undiscovered", &ChallengeScrollItemView::_undiscovered}},
                                              {}, &ReactiveViewBase::type);

// A board and its gift take the same id here, and ChallengeScrollView tells them apart by that.
// Taps bring the id back, so that the step can be found again.
void ChallengeScrollItemView::Updated(ChallengeEntity* benchmark) {
    _benchmark = benchmark->benchmark();
    _isDiscovered = benchmark->isGiftDiscovered();
    ViewId = std::to_string(_benchmark.Id);
}

void ChallengeScrollItemView::SetData(bool isGift, bool isLastBenchmark) {
    _boardAnimator->object().SetActive(!isGift);
    _giftAnimator->object().SetActive(isGift);
    // A gift stands higher than the boards around it.
    const bool hasGift = HasPrize(_benchmark) && !isLastBenchmark;
    _pathDownAnimator->object().SetActive(isGift);
    _pathUpAnimator->object().SetActive(!isGift && hasGift);
    // The last step never counts as having a gift of its own. With a prize it keeps the straight
    // piece, which leads to the final gift; without one it shows no path, as nothing follows.
    _pathStraightAnimator->object().SetActive(!isGift && !hasGift && (!isLastBenchmark || HasPrize(_benchmark)));
    if (!isGift) ShowBoard();
}

void ChallengeScrollItemView::ShowBoard() {
    _boardNameText->text(_benchmark.LocationName);
    for (const auto& bet : _minBetTexts) bet->text(ToPriceFormat(_benchmark.MinBet));
    const GameInfoEntity* board = GetLevelInfo(C().gameInfo(), _benchmark.LocationIndex);
    EventBadgeView::InitiateAll(object(), _benchmark.LocationIndex);
    // Until the server's picture has come.
    if (board) ShowPicture(engine::Sprite::Find("places/" + PlaceOf(board->levelInfo()) + "-card"));
    // The filter of Icon compares with the location of the step held now, which may have changed
    // since the last look, so it loads anew before UpdatedIcon reads it.
    Icon.Load();
    UpdatedIcon();
    UpdateProgress();
}

void ChallengeScrollItemView::ShowPicture(const engine::SpritePtr& picture) {
    for (const auto& place : _boardIconImages) place->sprite(picture);
}

// Without an icon the picture set before stays, but the badge is cleared and hidden, so none is
// left over from another step.
void ChallengeScrollItemView::UpdatedIcon() {
    if (Icon) ShowPicture(Icon->Icon);
    const engine::SpritePtr badge = Icon ? Icon->SpecialBage : nullptr;
    _boardBageIconImage->sprite(badge);
    _boardBageIconImage->object().SetActive(badge != nullptr);
}

void ChallengeScrollItemView::UpdateProgress() {
    // No download counts as a finished one and hides the bar. A progress of .426 reads "43%", and
    // .996 already reads "100%" while the bar is still there.
    const float progress = Download ? Download->Value : 1;
    _progress->value(progress);
    _downloadPercentage->text(Format("{0}%", std::lrint(100 * progress)));
    _progress->object().SetActive(StartLevel && StartLevel->BenchmarkId == _benchmark.Id && progress < 1);
}

/// What it plays already goes on.
static void Play(const std::initializer_list<engine::Animator*>& animators, std::string_view state) {
    // The road calls Show again whenever its data change, so without the comparison an animation
    // under way would start over.
    for (engine::Animator* animator : animators)
        if (animator->currentState() != state) animator->Play(state);
}

void ChallengeScrollItemView::Show(std::string_view look, std::string_view way) {
    Play({_boardAnimator.get(), _giftAnimator.get()}, look);
    Play({_pathStraightAnimator.get(), _pathUpAnimator.get(), _pathDownAnimator.get()}, way);
    _undiscovered->SetActive(look == "Locked" && !_isDiscovered);
}

}  // namespace game
