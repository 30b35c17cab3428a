/*
 * Shows the time left on a lobby card, and a mark if the card is that of the promotion's board.
 * Both data groups call the same Update, which works out the whole state anew, so it doesn't
 * matter which changes first.
 */
#include "app/DataGroup.h"
#include "contexts/BreakTheBoard.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Text.h"
#include "events/break_the_board/Promotion.h"
#include "lobby/LobbyLevelIconListViewItem.h"

namespace game {
namespace {

/// On the card of the board that everybody breaks: until when.
class BtbTimerView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

    // Removal counts too: when CloseBoard takes the timer away, Update must run once more to hide
    // the mark.
    DataGroup<BreakTheBoardEntity, TimerComponent> Timer{*this, &BtbTimerView::Update, AddedOrRemoved};
    DataGroup<BreakTheBoardEntity, CurrentBenchmarkComponent> CurrentBenchmark{*this, &BtbTimerView::Update,
                                                                               AddedOrRemoved};

private:
    void Update() {
        // The view has no board of its own; the id comes from the list item above it, so it must
        // be placed inside one.
        const std::string& board = object().GetComponentInParent<LobbyLevelIconListViewItem>()->ViewId;
        const bool isBreaking = CurrentBenchmark && CurrentBenchmark->Status != BreakTheBoardStatus::BreakTheBoard;
        _mark->SetActive(Timer && isBreaking && IsBtb(C().breakTheBoard(), board));
        // The text is left alone without a timer, as there is no value to read; the mark is hidden
        // then.
        if (Timer) _time->text(FormatTimeSpanShortDHMS(Timer->Value));
    }

    engine::Ref<engine::SceneObject> _mark;
    engine::Ref<engine::Text> _time;
};

const engine::ComponentClass BtbTimerView::type = engine::Describe<BtbTimerView>(
    "BtbTimerView", {{"mark", &BtbTimerView::_mark}, {"time", &BtbTimerView::_time}}, {}, &ReactiveViewBase::type);

}  // namespace
}  // namespace game
