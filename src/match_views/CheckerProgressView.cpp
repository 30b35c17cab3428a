/*
 * Shows the difference between the two trays as a signed number. A change of the match hides the
 * panel and a change in the trays refreshes it; both end in UpdatedLead, which reads the whole
 * board afresh.
 */
#include "app/DataGroup.h"
#include "contexts/GameInfo.h"
#include "contexts/Gameplay.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Text.h"
#include "gameinfo/FeatureSwitches.h"
#include "match/Board.h"
#include "match/GameplayUtils.h"

namespace game {
namespace {

/// By how many borne-off checkers the player leads, or is behind. It appears with the first lead of a match.
class CheckerProgressView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

    DataGroup<GameplayEntity, MatchComponent> Match{*this, &CheckerProgressView::UpdatedMatch, AddedOrRemoved};
    DataGroup<GameplayEntity, PointComponent, OutComponent> BorneOff{*this, &CheckerProgressView::UpdatedLead};

private:
    void UpdatedMatch() {
        // Any status but Started leaves the panel as it is; only a match that is gone, or has
        // started, hides it.
        if (Match && Match->Status != MatchStatus::Started) return;
        _panel->SetActive(false);
        if (Match) UpdatedLead();
    }

    void UpdatedLead() {
        const Board board = GetBoard(C().gameplay());
        // The trays count with opposite signs: 5 and -3 make a lead of 2.
        const int lead = board[Board::AllyOutIndex] + board[Board::EnemyOutIndex];
        // Nothing here switches it off again, so a lead that falls back to 0 stays visible as "0".
        if (lead != 0 && IsCheckerFeatureOn(C().gameInfo())) _panel->SetActive(true);
        _text->text((lead > 0 ? "+" : "") + std::to_string(lead));
        _text->color(engine::FindColor(lead > 0 ? "lamp-amber" : "on-dark").value());
    }

    engine::Ref<engine::SceneObject> _panel;
    engine::Ref<engine::Text> _text;
};

const engine::ComponentClass CheckerProgressView::type = engine::Describe<CheckerProgressView>(
    "CheckerProgressView", {{"panel", &CheckerProgressView::_panel}, {"lead", &CheckerProgressView::_text}}, {},
    &ReactiveViewBase::type);

}  // namespace
}  // namespace game
