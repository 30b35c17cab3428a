/*
 * Marks a match whose board has a jackpot, and shows the amount of that jackpot. The system
 * compares the match's board index with the jackpots and sets or removes the indication; the view
 * takes the index from there and picks the jackpot that belongs to it. Both sides meet only in the
 * indication, so the view needn't know the match's level info.
 */
#include "app/DataGroup.h"
#include "app/Features.h"
#include "contexts/GameInfo.h"
#include "contexts/Gameplay.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Text.h"
#include "events/EventBadgeView.h"
#include "util/Numbers.h"

namespace game {
namespace {

/// What the board's jackpot has come to. The events have the same place, and go first.
class JackpotIndicationView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

    DataGroup<GameplayEntity, JackpotIndicationComponent> Indication{*this, &JackpotIndicationView::UpdatedIndication,
                                                                     AddedOrRemoved};
    DataGroup<GameInfoEntity, JackpotInfoComponent> JackpotInfo{
        *this, &JackpotIndicationView::UpdatedJackpotInfo, AddedOrRemoved, [this](const GameInfoEntity& jackpot) {
            // Without an indication no jackpot fits, and the content stays hidden.
            return Indication && jackpot.jackpotInfo().LevelId == Indication->LocationIndex;
        }};

private:
    void UpdatedIndication() {
        // The filter of JackpotInfo reads the indication, so the jackpot has to be picked again
        // when that changes. Otherwise the amount of the former board would stay.
        JackpotInfo.Load();
        UpdatedJackpotInfo();
    }
    void UpdatedJackpotInfo() {
        // The order matters: HasEvent reads the board from JackpotInfo and can't be called without
        // one.
        _content->SetActive(JackpotInfo && !HasEvent());
        if (JackpotInfo) _amount->text(ToBalanceFormat(JackpotInfo->Amount));
    }
    bool HasEvent() const {
        return FindEventMultiplier(C(), ExtraModule::LuckyHeist, JackpotInfo->LevelId) ||
               FindEventMultiplier(C(), ExtraModule::TreasurePortal, JackpotInfo->LevelId);
    }

    engine::Ref<engine::SceneObject> _content;
    engine::Ref<engine::Text> _amount;
};

}  // namespace

const engine::ComponentClass JackpotIndicationView::type = engine::Describe<JackpotIndicationView>(
    "JackpotIndicationView",
    {{"content", &JackpotIndicationView::_content}, {"amount", &JackpotIndicationView::_amount}}, {},
    &ReactiveViewBase::type);

/// Marks a match on a board that has a jackpot.
void JackpotIndicationFeature(ecs::Feature& indication, Contexts& contexts) {
    indication.On(
        "JackpotIndicationSystem", contexts.gameplay(), {GameplayMatcher::LevelInfo()}, [&](GameplayEntity& match) {
            const std::string& board = match.levelInfo().Index;
            const auto jackpots = contexts.gameInfo().GetGroup(GameInfoMatcher::JackpotInfo()).entities();
            // A match that changes to a board without a jackpot loses the mark that it had.
            if (std::ranges::any_of(jackpots, [&](const auto& each) { return each.jackpotInfo().LevelId == board; }))
                match.ReplaceJackpotIndication(board);
            else if (match.hasJackpotIndication())
                match.RemoveJackpotIndication();
        });
}

}  // namespace game
