#include "match_views/CheckerProgressView.h"

#include "contexts/GameInfo.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Text.h"
#include "gameinfo/FeatureSwitches.h"
#include "match/Board.h"
#include "match/GameplayUtils.h"

namespace game {

const engine::ComponentClass CheckerProgressView::type = engine::Describe<CheckerProgressView>(
    "CheckerProgressView", {{"panel", &CheckerProgressView::_panel}, {"lead", &CheckerProgressView::_text}}, {},
    &ReactiveViewBase::type);

void CheckerProgressView::UpdatedMatch() {
    if (Match && Match->Status != MatchStatus::Started) return;
    _panel->SetActive(false);
    if (Match) UpdatedLead();
}

void CheckerProgressView::UpdatedLead() {
    const Board board = GetBoard(C().gameplay());
    const int lead = board[Board::AllyOutIndex] + board[Board::EnemyOutIndex];
    if (lead != 0 && IsCheckerFeatureOn(C().gameInfo())) _panel->SetActive(true);
    _text->text((lead > 0 ? "+" : "") + std::to_string(lead));
    _text->color(engine::FindColor(lead > 0 ? "lamp-amber" : "on-dark").value());
}

}  // namespace game
