/*
 * Shows won prizes flying in, resting and flying on to their place. The base class moves and
 * shrinks the picture, and two popups use it. The one after a match shows a single prize: opening
 * brings it in, closing sends it off. The one in the lobby works through the queue of won prizes
 * in a routine, lighting a lantern for each, and then closes itself. A featured step opens it when
 * the queue isn't empty.
 */
#include <cmath>

#include "contexts/Achievements.h"
#include "contexts/Popup.h"
#include "diagnostics/TransformTracker.h"
#include "engine/animation/Tween.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Routine.h"
#include "engine/ui/Image.h"
#include "engine/ui/Particles.h"
#include "gameflow/featured/FeaturedStep.h"
#include "gameinfo/LevelInfos.h"
#include "popups/PopupRequests.h"
#include "popups/ProgressionPopup.h"
#include "popups/views/PopupView.h"
#include "progression/achievements/Ladder.h"
#include "ui/widgets/UrlImage.h"

namespace game {
namespace {

/// A prize on its way: it flies in, rests, and goes to where it will stay.
class PrizeFlightPopupView : public PopupView {
public:
    static const engine::ComponentClass type;

protected:
    // The two directions have easings of their own, which bends the path into a curve; with equal
    // ones the prize would fly straight.
    struct Flight {
        float seconds;
        engine::Ease across, up;
    };

    void ShowPicture(UserVIType kind, const std::string& url) {
        _prizeImage->standIn(PictureOf(kind));
        _prizeImage->Show(url);
    }
    void FlyIn(const Flight& flight) {
        // FlyAway leaves the container at a fifth of its size, so the next prize has to start by
        // growing back.
        _movingContainer->localScale({1, 1, 1});
        Fly(_flyFromPoint->position(), transform().position(), flight, {});
    }
    /// It gets smaller on the way.
    void FlyAway(const Flight& flight) {
        // Has to come before the position is read, or the prize might head for where the target
        // was before.
        _flyToPoint->RecalculatePosition();
        // Starts from the resting place, even if the flight in was cut short. Fly has to come
        // before the shrinking tween: it cancels what runs on the container and would end the
        // shrinking as well.
        Fly(transform().position(), _flyToPoint->transform().position(), flight, [this] { _arrival->Play(); });
        const auto shrink = [this](float share) {
            const float size = std::lerp(1.f, .2f, share);
            _movingContainer->localScale({size, size, 1});
        };
        engine::StartTween(_movingContainer->object(), {{flight.seconds, shrink, engine::Ease::InQuad}});
    }

private:
    // Moves the container with one tween for x and one for y. The steps read the present position
    // and change their own axis, so neither undoes the other. From 0 to 100 on both axes, OutQuad
    // across and InOutQuad up have reached x = 75 and y = 50 at half time.
    void Fly(engine::Vector3 from, engine::Vector3 to, const Flight& flight, std::function<void()> arrived) {
        const auto along = [this](float engine::Vector3::*axis, float start, float end) {
            return [this, axis, start, end](float share) {
                engine::Vector3 place = _movingContainer->position();
                place.*axis = std::lerp(start, end, share);
                _movingContainer->position(place);
            };
        };
        engine::SceneObject& prize = _movingContainer->object();
        // Tweens of an earlier flight would go on pulling the container away from its new start.
        engine::CancelTweens(prize);
        _movingContainer->position(from);
        // Only this tween gets the callback, so arrival is reported once; both last equally long.
        engine::StartTween(prize, {{flight.seconds, along(&engine::Vector3::x, from.x, to.x), flight.across}},
                           std::move(arrived));
        engine::StartTween(prize, {{flight.seconds, along(&engine::Vector3::y, from.y, to.y), flight.up}});
    }

    engine::Ref<UrlImage> _prizeImage;
    engine::Ref<engine::Transform> _movingContainer, _flyFromPoint;
    engine::Ref<TransformTracker> _flyToPoint;
    engine::Ref<engine::Particles> _arrival;
};

const engine::ComponentClass PrizeFlightPopupView::type =
    engine::Describe<PrizeFlightPopupView>("PrizeFlightPopupView",
                                           {{"prize", &PrizeFlightPopupView::_prizeImage},
                                            {"moves", &PrizeFlightPopupView::_movingContainer},
                                            {"from", &PrizeFlightPopupView::_flyFromPoint},
                                            {"to", &PrizeFlightPopupView::_flyToPoint},
                                            {"arrival", &PrizeFlightPopupView::_arrival}},
                                           {}, &PopupView::type);

/// After a match: the prize of the stage that was completed, on its way to the player's things.
class VirtualItemAchievedPopupView final : public PrizeFlightPopupView {
public:
    static const engine::ComponentClass type;

    PopupAlias GetPopupAlias() const override { return ProgressionPopup::VirtualItemAchieved; }

private:
    // Opening looks the stage up through the report and flies its prize in. If there is no report
    // or no such stage, the flight still takes place with the picture as it was.
    void PopupUpdated(const PopupRequestComponent& request, PopupEntity& popup) override {
        PopupView::PopupUpdated(request, popup);
        if (!request.Show) return FlyAway({.98f, engine::Ease::OutQuad, engine::Ease::InOutQuad});
        if (popup.hasAchievementsScoreProgress())
            if (const auto* stage = GetStage(C().achievements(), popup.achievementsScoreProgress().BenchmarkId))
                ShowPicture(stage->trigger().TriggerType, stage->eventBenchmarkPrizeItem().PrizeUrl);
        FlyIn({.6f, engine::Ease::InQuad, engine::Ease::Linear});
    }
};

const engine::ComponentClass VirtualItemAchievedPopupView::type =
    engine::Describe<VirtualItemAchievedPopupView>("VirtualItemAchievedPopupView", {}, {}, &PrizeFlightPopupView::type);

/// Back in the lobby: what was won sinks onto the pedestal of its board, one thing after the other.
class LobbyVirtualItemAchievedPopupView final : public PrizeFlightPopupView {
public:
    static const engine::ComponentClass type;

    PopupAlias GetPopupAlias() const override { return ProgressionPopup::LobbyVirtualItemAchieved; }

private:
    void ViewEnable() override { StartRoutine(ShowPrizes()); }

    /// What is still on its way counts, too.
    void PopupUpdated(const PopupRequestComponent& request, PopupEntity& popup) override {
        // The loop after this ends because LightLantern destroys one entry at a time. After the
        // routine has shown everything the queue is empty and the loop does nothing.
        PopupView::PopupUpdated(request, popup);
        while (!request.Show && NextPrizeToShow(C().achievements())) LightLantern(C().achievements());
    }

    // One prize takes 2.4 + 1 + .4 = 3.8 seconds: 1.33 to fly in, about 1.07 to rest, 1 to fly
    // away and .4 with the lantern lit. The queue is read anew for each, so a prize that is added
    // meanwhile gets its turn.
    engine::Routine ShowPrizes() {
        while (const AchievementsEntity* next = NextPrizeToShow(C().achievements())) {
            // A copy, and nothing of the entry is used after the first wait: closing the popup
            // destroys entries while the routine is suspended.
            const achievements::ShowItemInLobbyComponent prize = next->showItemInLobby();
            ShowPicture(prize.PrizeType, prize.IconUrl);
            _prizeIcon->sprite(IconOf(prize.PrizeType));
            FlyIn({1.33f, engine::Ease::OutCubic, engine::Ease::InCubic});
            co_await engine::Seconds(2.4);
            FlyAway({1, engine::Ease::InCubic, engine::Ease::InQuad});
            co_await engine::Seconds(1);
            // Waits for the flight to end, so that the lantern lights on arrival. It also takes
            // the prize out of the queue; without that the loop would show the same one for ever.
            LightLantern(C().achievements());
            co_await engine::Seconds(.4);
        }
        ClosePopup(C().popup(), GetPopupAlias(), *this);
    }

    engine::Ref<engine::Image> _prizeIcon;
};

const engine::ComponentClass LobbyVirtualItemAchievedPopupView::type =
    engine::Describe<LobbyVirtualItemAchievedPopupView>("LobbyVirtualItemAchievedPopupView",
                                                        {{"kind", &LobbyVirtualItemAchievedPopupView::_prizeIcon}}, {},
                                                        &PrizeFlightPopupView::type);

const FeaturedStep achievedItems({.Alias = FeaturedQueueStepAlias::AchievedItems,
                                  .Show =
                                      [](Contexts& contexts) {
                                          // Asked first so that an empty queue doesn't hold up the
                                          // other steps with an empty popup. Once opened, the step
                                          // lasts until the popup is gone, which the routine sees
                                          // to after the last prize.
                                          const AchievementsEntity* prize = NextPrizeToShow(contexts.achievements());
                                          if (!prize) return FeaturedStepStart::NothingToShow;
                                          OpenPopup(contexts.popup(), ProgressionPopup::LobbyVirtualItemAchieved);
                                          return FeaturedStepStart::Shown;
                                      },
                                  .EndsWhenGone = {ProgressionPopup::LobbyVirtualItemAchieved}});

}  // namespace
}  // namespace game
