#include "app/DesignPlatformManager.h"
#include "contexts/Contexts.h"
#include "contexts/GameFlow.h"
#include "engine/rx/Subscription.h"
#include "engine/scene/Component.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Layout.h"
#include "engine/ui/ScrollSnap.h"
#include "gameinfo/LevelInfos.h"
#include "lobby/LobbyLevelIconListView.h"

namespace game {
namespace {

/// Tells the row of boards where to stop: at the lobby's focus, at a chosen board, and where a card has closed. The
/// lobby hears which board is in the middle.
class LevelIconsScrollSnap final : public engine::Component, public engine::FrameHook {
public:
    static const engine::ComponentClass type;

    /// What the lobby wants to be seen waits until the boards stand still. Whoever drags them knows better.
    void OnFrame() override {
        GameInfoContext& gameInfo = Contexts::sharedInstance().gameInfo();
        if (_snap->isHeld()) _isFocusDue = false;
        if (!_isFocusDue || !_isInitialized || _isUpdateLevelInfoInProgress || _isScrollBlocked ||
            gameInfo.isSlideAnimationInProgress() || gameInfo.isUpdateLevelInfos())
            return;
        _isFocusDue = false;
        if (_listView->LobbyBoard) ShowFocus();
    }

private:
    void OnCreated() override {
        _listView = object().GetComponent<LobbyLevelIconListView>();
        _snap = object().GetComponent<engine::ScrollSnap>();
        _snap->isGap = [this](int index) { return isGap(index); };
        // Around a board that opens.
        _snap->isLocked = [] { return Contexts::sharedInstance().gameFlow().hasStartLevel(); };
        // Fingers need none.
        _snap->hasButtons = DesignPlatformManager::IsWeb();
    }

    void OnEnabled() override {
        LobbyLevelIconListView& list = *_listView;
        // It may have changed meanwhile.
        _isFocusDue = list.LobbyBoard && list.LobbyBoard->HighlightBoardId != _shownBoard;
        _isScrollBlocked = list.isScrollBlocked();
        _events += list.LobbyBoardChanged([this](engine::Unit) { _isFocusDue = true; });
        _events += list.SelectedBoardChanged([this](engine::Unit) { UpdatedSelectedBoard(); });
        _events += list.LevelInfoChanged([this](engine::Unit) { UpdatedLevelInfo(); });
        _events += list.LobbyBoardScrollBlocked([this](bool isBlocked) { _isScrollBlocked = isBlocked; });
        _events += list.ForceUpdatedAfterPopupClose([this](int index) { ReturnTo(index); });
        _events += _snap->chosen([this](int index) {
            _middle = _listView->Items()[index]->ViewId;
            Contexts::sharedInstance().gameInfo().ReplaceRecalculateLobbyType(index);
        });
        UpdatedLevelInfo();
    }

    void OnDisabled() override {
        _events.End();
        _update.End();
        _isUpdateLevelInfoInProgress = false;
    }

    void ShowFocus() {
        const auto& focus = _listView->LobbyBoard;
        const bool isFirst = std::exchange(_shownBoard, focus->HighlightBoardId).empty();
        int index = _listView->IndexOf(focus->HighlightBoardId);
        // The special boards are the last. Who looks at one of them stays there.
        if (focus->Type == LobbyBoardsType::SpecialBoards)
            index = std::max(GetDefaultBoardsAmount(Contexts::sharedInstance().gameInfo()), _snap->index());
        if (index < 0 || index >= count()) return;
        if (isFirst || !focus->IsSmoothScrolling)
            _snap->PlaceAt(index);
        else
            _snap->GlideTo(index);
    }

    void UpdatedSelectedBoard() {
        const auto& selected = _listView->SelectedBoard;
        if (selected && !_isScrollBlocked && selected->SelectedBoardIndex < count())
            _snap->GlideTo(selected->SelectedBoardIndex);
    }

    /// When the boards stand in their places again, the one in the middle is still there, whatever has come or gone
    /// beside it.
    void UpdatedLevelInfo() {
        if (std::exchange(_isUpdateLevelInfoInProgress, true)) return;
        _update = engine::rx::Frames(3)([this](engine::Unit) {
            _isUpdateLevelInfoInProgress = false;
            if (_snap->isHeld() || count() == 0) return;
            engine::LayoutRule::ArrangeAll();
            int index = _listView->IndexOf(_middle);
            if (index < 0) index = std::min(_snap->index(), count() - 1);
            if (index > 0 && isGap(index)) --index;
            _snap->PlaceAt(index);
            _isInitialized = true;
        });
    }

    void ReturnTo(int index) {
        if (index >= 0 && index < count()) _snap->PlaceAt(index);
    }

    bool isGap(int index) const { return _listView->Items()[index]->isEmpty(); }

    int count() const { return static_cast<int>(_listView->Items().size()); }

    engine::Ref<LobbyLevelIconListView> _listView;
    engine::Ref<engine::ScrollSnap> _snap;
    bool _isInitialized = false, _isScrollBlocked = false, _isUpdateLevelInfoInProgress = false, _isFocusDue = false;
    /// The last one that the lobby has put before the player.
    std::string _shownBoard;
    std::string _middle;
    engine::Subscriptions _events;
    engine::Subscription _update;
};

const engine::ComponentClass LevelIconsScrollSnap::type =
    engine::Describe<LevelIconsScrollSnap>("LevelIconsScrollSnap");

}  // namespace
}  // namespace game
