/*
 * Keeps the pedestal below a lobby card in step with the game's state. Changes in the watched
 * groups lead to one full refresh, which finds its board by the ViewId of the list item above it
 * and works out podium, highlight, circle and lanterns anew. A prize still waiting to be shown
 * keeps its lantern unlit, and the lantern of the next one to be shown is tagged as the place it
 * flies to. Once that prize no longer waits, the refresh can light the lantern.
 */
#include "app/DataGroup.h"
#include "contexts/Achievements.h"
#include "contexts/GameInfo.h"
#include "diagnostics/TransformTrackingTag.h"
#include "engine/scene/Fields.h"
#include "gameinfo/FeatureSwitches.h"
#include "gameinfo/LevelInfos.h"
#include "lobby/LobbyLevelIconListViewItem.h"
#include "progression/achievements/AchievementsPedestalView.h"
#include "progression/achievements/Ladder.h"

namespace game {
namespace {

/// What the card of a board stands on in the lobby: what the player has won there, and could win.
class LevelPedestalView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

    DataGroup<GameInfoEntity, LobbyBoardComponent> Board{*this, &LevelPedestalView::Update, AddedOrRemoved};
    DataGroup<GameInfoEntity, LevelInfoLockComponent> Locks{*this, &LevelPedestalView::Update, AddedOrRemoved};
    DataGroup<GameInfoEntity, ConfigComponent> Config{*this, &LevelPedestalView::Update};
    DataGroup<AchievementsEntity, achievements::PodiumIndicationComponent> Podium{*this, &LevelPedestalView::Update,
                                                                                  AddedOrRemoved};
    DataGroup<AchievementsEntity, achievements::ShowItemInLobbyComponent> Prizes{*this, &LevelPedestalView::Update,
                                                                                 AddedOrRemoved};

private:
    void Update();
    /// A prize that is still to be shown is on its way here.
    bool IsOnItsWay(const std::string& board, UserVIType kind);

    engine::Ref<engine::SceneObject> _podium, _highlight, _circle;
    engine::Ref<AchievementsPedestalView> _lanterns;
};

const engine::ComponentClass LevelPedestalView::type =
    engine::Describe<LevelPedestalView>("LevelPedestalView",
                                        {{"podium", &LevelPedestalView::_podium},
                                         {"highlight", &LevelPedestalView::_highlight},
                                         {"circle", &LevelPedestalView::_circle},
                                         {"lanterns", &LevelPedestalView::_lanterns}},
                                        {}, &ReactiveViewBase::type);

void LevelPedestalView::Update() {
    // The list item is used without a test, so this view has to sit below a
    // LobbyLevelIconListViewItem.
    const std::string& board = object().GetComponentInParent<LobbyLevelIconListViewItem>()->ViewId;
    _podium->SetActive(IsAchievementsFeatureOn(C().gameInfo()));
    // The test for an empty id keeps a card without a board from matching a highlight that names
    // none.
    _highlight->SetActive(Board && !board.empty() && Board->HighlightBoardId == board);

    // An unknown board gives null here, which leaves the circle off just as a lock does.
    const GameInfoEntity* level = GetLevelInfo(C().gameInfo(), board);
    _circle->SetActive(level && !level->hasLevelInfoLock());

    std::vector<AchievementsPedestalView::Lantern> lanterns;
    // A prize that was achieved but still waits is passed on as unlit: a Cup with Achieved set and
    // a ShowItemInLobby entity for this board gives true && !true.
    for (const AchievementsEntity& entity :
         C().achievements().GetGroup(AchievementsMatcher::PodiumIndication()).entities())
        if (const achievements::PodiumIndicationComponent& place = entity.podiumIndication(); place.LevelId == board)
            lanterns.push_back({place.Type, place.Achieved && !IsOnItsWay(board, place.Type)});
    _lanterns->Show(lanterns);

    // Where it flies to.
    const AchievementsEntity* next = NextPrizeToShow(C().achievements());
    // Each kind gets its tag written on every refresh, so the mark of an earlier goal is cleared.
    // As there is one next prize, at most one lantern of this pedestal carries PodiumIndicator.
    // Find is used without a test, so the lanterns need an object for all three kinds, even on a
    // board without such a prize.
    for (const UserVIType kind : {UserVIType::Dice, UserVIType::Cup, UserVIType::Mascot}) {
        const bool isGoal =
            next && next->showItemInLobby().LevelId == board && next->showItemInLobby().PrizeType == kind;
        _lanterns->Find(kind)->GetComponent<TransformTrackingTag>()->Tag =
            isGoal ? TransformTag::PodiumIndicator : TransformTag::None;
    }
}

// Board and kind are the whole match: two waiting prizes of one kind on the same board keep the
// lantern unlit until both are gone.
bool LevelPedestalView::IsOnItsWay(const std::string& board, UserVIType kind) {
    const auto prizes = C().achievements().GetGroup(AchievementsMatcher::ShowItemInLobby()).entities();
    return std::ranges::any_of(prizes, [&](const AchievementsEntity& prize) {
        return prize.showItemInLobby().LevelId == board && prize.showItemInLobby().PrizeType == kind;
    });
}

}  // namespace
}  // namespace game
