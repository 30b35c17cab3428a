#include "match_views/CheckerProgressView.h"

#include "contexts/GameInfo.h"
#include "engine/animation/Tween.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "gameinfo/FeatureSwitches.h"
#include "match/Board.h"
#include "match/GameplayUtils.h"

namespace game {

const engine::ComponentClass CheckerProgressView::type =
    engine::Describe<CheckerProgressView>("CheckerProgressView",
                                          {{"panel", &CheckerProgressView::_panel},
                                           {"lead", &CheckerProgressView::_text},
                                           {"bar", &CheckerProgressView::_progressBar},
                                           {"longest-bar", &CheckerProgressView::_maxProgressBarHeight}},
                                          {}, &ReactiveViewBase::type);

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
    engine::CancelTweens(object());
    engine::StartTween(object(), {{.25f, [this, from = _progress, lead](float share) {
                                       Draw(from + (static_cast<float>(lead) - from) * share);
                                   }}});
}

void CheckerProgressView::Draw(float lead) {
    _progress = lead;
    const float height = std::abs(lead) / Board::TotalCheckers * _maxProgressBarHeight;
    engine::Transform& bar = _progressBar->transform();
    bar.size({bar.size().x, height});
    bar.anchoredPosition({bar.anchoredPosition().x, (lead > 0 ? -height : height) / 2});
    _progressBar->color(engine::FindColor(lead > 0 ? "lamp-amber" : "garnet").value());
}

}  // namespace game
