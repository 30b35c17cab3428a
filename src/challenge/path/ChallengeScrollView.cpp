/*
 * Lays out the road, scrolls it to where the player stands, and turns taps into a started board, a
 * popup or a look into a gift. A change in the watched data leads to Update, which rebuilds the
 * stops; ShowPlayer then derives their looks from the status of the steps and the state of the
 * walk, and MoveTo scrolls. PathAnimationFeature moves the walk and the unlocking on, while the
 * view just reads them.
 */
#include "app/DesignPlatformManager.h"
#include "challenge/ChallengeState.h"
#include "challenge/path/ChallengeScrollItemView.h"
#include "challenge/path/Gifts.h"
#include "contexts/GameInfo.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Stage.h"
#include "engine/ui/Image.h"
#include "engine/ui/Layout.h"
#include "engine/ui/ScrollSnap.h"
#include "gameinfo/LevelInfos.h"
#include "popups/ChallengePopup.h"
#include "popups/PopupRequests.h"
#include "ui/ComponentListView.h"
#include "ui/input/HandleViewInputSystem.h"
#include "util/Logger.h"
#include "views/ChallengeFinalGiftItemView.h"
#include "views/ChallengeScrollItemView.h"

namespace game {
namespace {

/// What waits where the road ends. Its view id is that of the last step.
class ChallengeFinalGiftItemView final : public ViewBase {
public:
    static const engine::ComponentClass type;

    void SetData(const BenchmarkComponent& last) {
        ViewId = std::to_string(last.Id);
        // A prize that still waits to be claimed leaves the box closed; it opens once the step is
        // passed.
        _box->sprite(IsOneOf(last, {BenchmarkStatus::Passed}) ? _open : _closed);
    }

private:
    engine::Ref<engine::Image> _box;
    engine::SpritePtr _closed, _open;
};

const engine::ComponentClass ChallengeFinalGiftItemView::type =
    engine::Describe<ChallengeFinalGiftItemView>("ChallengeFinalGiftItemView",
                                                 {{"box", &ChallengeFinalGiftItemView::_box},
                                                  {"closed", &ChallengeFinalGiftItemView::_closed},
                                                  {"open", &ChallengeFinalGiftItemView::_open}},
                                                 {}, &ViewBase::type);

/// The road: a stop for each step of the challenge, one behind it for its gift, and the last gift at its end. It only
/// shows what the data say, whatever moves on it.
class ChallengeScrollView final : public ComponentListView<ChallengeEntity, ChallengeScrollItemView> {
public:
    static const engine::ComponentClass type;

private:
    DataGroup<ChallengeEntity, BenchmarkComponent> Benchmarks{*this, &ChallengeScrollView::Update, AddedOrRemoved};
    DataGroup<ChallengeEntity, GiftDiscoveredComponent> Discovered{*this, &ChallengeScrollView::Update};
    DataGroup<ChallengeEntity, PathAnimationComponent> Walk{*this, &ChallengeScrollView::Update};
    // The removal matters as much as the arrival: it turns the look of the open stop from "Unlock"
    // to "Ready".
    DataGroup<ChallengeEntity, PlayingUnlockAnimationComponent> Unlock{*this, &ChallengeScrollView::Update,
                                                                       AddedOrRemoved};
    // Update does nothing while this is there, so the road keeps its old state. Its removal calls
    // Update again, which catches up with what has changed meanwhile.
    DataGroup<ChallengeEntity, BlockBenchmarkUpdateInChallengeScreenComponent> Block{
        *this, &ChallengeScrollView::Update, AddedOrRemoved};

    /// Fingers need no buttons.
    void ViewAwake() override { _snap->hasButtons = DesignPlatformManager::IsWeb(); }
    // With -1 the next MoveTo places the road instead of gliding from where it was left.
    void ViewEnable() override { _place = -1; }
    // Ends the placing or gliding still to come, so that it doesn't run on a road that has been
    // closed.
    void ViewDisable() override { _start.End(); }

    // A step with a prize is listed twice in a row, first for its board and then for its gift.
    // With prizes on the first and the last of three steps the stops are 0, 0, 1, 2: the prize of
    // the last belongs to the final gift.
    std::vector<ChallengeEntity*> OnSort(std::vector<ChallengeEntity*> benchmarks) override {
        std::ranges::sort(benchmarks, {}, [](const ChallengeEntity* entity) { return entity->benchmark().Order; });
        std::vector<ChallengeEntity*> stops;
        for (ChallengeEntity* benchmark : benchmarks)
            stops.insert(stops.end(), HasPrize(benchmark->benchmark()) && benchmark != benchmarks.back() ? 2 : 1,
                         benchmark);
        return stops;
    }

    // Holds for the second of two neighbours with the same id, and so depends on the order that
    // OnSort makes.
    bool IsGift(int place) const { return place > 0 && Items()[place]->ViewId == Items()[place - 1]->ViewId; }

    void Update() {
        if (Block) return;
        // The stops have to be made first, since what follows reads their number, ids and steps.
        Show(C().challenge().GetGroup(ChallengeMatcher::Benchmark()));
        for (int i = 0; i < count(); ++i) Items()[i]->SetData(IsGift(i), i == count() - 1);
        const bool hasFinalGift = count() > 0 && HasPrize(Items().back()->Benchmark());
        _finalGift->object().SetActive(hasFinalGift);
        // Stops added just now may have come behind the final gift, so it goes to the last index
        // again.
        _finalGift->object().siblingIndex(_itemsRoot->childCount() - 1);
        if (hasFinalGift) _finalGift->SetData(Items().back()->Benchmark());
        ShowPlayer();
    }

    // Signed, so that an empty road gives -1 for count() - 1 and not a huge number.
    int count() const { return static_cast<int>(Items().size()); }
    /// The last gift stands behind the stops.
    int End() const { return _finalGift->object().activeSelf() ? count() : std::max(0, count() - 1); }

    /// What lies behind the player has been won there. Who has won everything stands at the last gift.
    int PlaceOfPlayer() const {
        // Counts the won stops from the start. A prize waiting to be claimed makes the board won
        // but not its gift: with stops 0, 0, 1 and step 0 in that state the player stands at 1,
        // and at 2 once it is passed. If everything is won the result is count(), one behind the
        // last stop, which is the place of the final gift.
        int place = 0;
        for (; place < count(); ++place) {
            const BenchmarkComponent& benchmark = Items()[place]->Benchmark();
            const bool isWon = IsOneOf(benchmark, {BenchmarkStatus::Passed}) ||
                               (!IsGift(place) && IsOneOf(benchmark, {BenchmarkStatus::PendingPrizeClaim}));
            if (!isWon) break;
        }
        return place;
    }

    /// A walk that isn't over leads to where the player stands.
    void ShowPlayer() {
        const int place = PlaceOfPlayer();
        // No walk is the same as one that has ended.
        const auto walk = Walk ? Walk->AnimationState : ChallengePathAnimationState::Ended;
        const bool isThere = walk == ChallengePathAnimationState::Ended;
        for (int i = 0; i < count(); ++i) {
            // At most one stop is open, the player's own, and not before the walk has arrived
            // there.
            const bool isOpen = i == place && isThere &&
                                IsOneOf(Items()[i]->Benchmark(),
                                        {BenchmarkStatus::Active, BenchmarkStatus::Started,
                                         BenchmarkStatus::PendingKeepProgress, BenchmarkStatus::PendingPrizeClaim});
            const char* look = i < place ? "Completed" : !isOpen ? "Locked" : Unlock ? "Unlock" : "Ready";
            const char* way = i < place ? "Completed" : isOpen ? "Ready" : "Locked";
            // The piece of path that leads to the player follows the walk. For a player at 3, stop
            // 2 shows "Ready" while the walk is pending, "Walk" while it plays and "Completed"
            // after that.
            if (i == place - 1 && !isThere) way = walk == ChallengePathAnimationState::Play ? "Walk" : "Ready";
            Items()[i]->Show(look, way);
        }
        // A pending walk keeps the road one stop back, so that it glides along once the walk
        // plays. The clamp turns -1 into 0, and count() into the last stop if there is no final
        // gift.
        MoveTo(std::clamp(walk == ChallengePathAnimationState::Pending ? place - 1 : place, 0, End()));
    }

    void MoveTo(int place) {
        if (place == _place) return;
        // The exchange stores the new place and yields the old one. An old place of 0 or more
        // means the road is already open and can glide; -1 goes on to the delayed placing below.
        if (std::exchange(_place, place) >= 0) return _snap->GlideTo(place);
        // The stops have their places from the next frame on.
        _start = engine::Stage::current().After(0, [this] { ShowAtOnce(); });
    }

    /// The first time the road is seen from its end.
    void ShowAtOnce() {
        // An empty road returns before the flag is cleared, so it doesn't use up the first
        // showing.
        if (count() == 0) return;
        if (!std::exchange(_isFirstTimeOpened, false)) return _snap->PlaceAt(_place);
        _snap->PlaceAt(End());
        // Reads _place when the glide starts, so a place that has changed during the wait is
        // respected.
        _start = engine::Stage::current().After(1, [this] { _snap->GlideTo(_place); });
    }

    engine::Ref<ChallengeFinalGiftItemView> _finalGift;
    engine::Ref<engine::ScrollSnap> _snap;
    /// Where the road has moved to; -1 as long as it has just opened.
    int _place = -1;
    bool _isFirstTimeOpened = true;
    engine::Subscription _start;
};

const engine::ComponentClass ChallengeScrollView::type =
    engine::Describe<ChallengeScrollView>("ChallengeScrollView",
                                          {{"template", &ChallengeScrollView::_itemTemplate},
                                           {"root", &ChallengeScrollView::_itemsRoot},
                                           {"final-gift", &ChallengeScrollView::_finalGift},
                                           {"snap", &ChallengeScrollView::_snap}},
                                          {}, &ReactiveViewBase::type);

// Starts the board of the tapped step by putting a StartLevelComponent, which happens only when
// the configuration, the step and its level info have been found. The component also works as a
// lock: as long as it is there, further taps end in a warning.
void EnterBoard(Contexts& contexts, const std::string& viewId) {
    ChallengeContext& challenge = contexts.challenge();
    if (contexts.gameFlow().hasStartLevel()) return Log().Warning("User making spam clicking!");
    if (!challenge.hasChallengeConfig()) return Log().Error("OnEnterPointerClick - No challenge config");
    const ChallengeEntity* benchmark = FindBenchmark(challenge, viewId);
    const GameInfoEntity* board =
        benchmark ? GetLevelInfo(contexts.gameInfo(), benchmark->benchmark().LocationIndex) : nullptr;
    if (!board) return Log().Error("OnEnterPointerClick - No Level Info for current benchmark id");
    // ChallengeScrollItemView compares BenchmarkId with its own step to decide which stop shows
    // the download bar.
    contexts.gameFlow().Put(StartLevelComponent{.LevelKey = board->levelInfo().Index,
                                                .NeedBoardDescriptionPopup = true,
                                                .IsChallenge = true,
                                                .IsAchievements = board->levelInfo().IsAchievements,
                                                .ChallengeId = static_cast<int>(challenge.challengeConfig().Id),
                                                .BenchmarkId = benchmark->benchmark().Id});
}

const ViewInput stop(ViewsLookup::ChallengeScrollItemViewName, [](Contexts& contexts, HandleViewInputSystem& on) {
    using namespace ViewsLookup::ChallengeScrollItemView;
    on.OnClick(Enter, [&](const InputEventComponent& event) { EnterBoard(contexts, event.ViewId); });
    on.OnClick(Collect, [&] { OpenPopup(contexts.popup(), ChallengePopup::ChallengeCollect); });
    on.OnClick(Gift, [&](const InputEventComponent& event) { LookIntoGift(contexts, event, {15, 0}); });
});

const ViewInput finalGift(ViewsLookup::ChallengeFinalGiftItemViewName, [](Contexts& contexts,
                                                                          HandleViewInputSystem& on) {
    on.OnClick(ViewsLookup::ChallengeFinalGiftItemView::Gift, [&](const InputEventComponent& event) {
        // A negative bias pulls the label in over the gift. With a gift 200 wide it stands 100 -
        // 50 = 50 from the centre, where a stop's gift of that width would have it at 115.
        LookIntoGift(contexts, event, {-50, 0});
    });
});

}  // namespace
}  // namespace game
