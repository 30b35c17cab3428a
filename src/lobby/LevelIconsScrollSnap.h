#pragma once

#include "engine/rx/Subscription.h"
#include "engine/scene/Component.h"

namespace engine {
class ScrollSnap;
}

namespace game {

class LobbyLevelIconListView;

/// Tells the row of boards where to stop: at the lobby's focus, at a chosen board, and where a card has closed. The
/// lobby hears which board is in the middle.
class LevelIconsScrollSnap final : public engine::Component, public engine::FrameHook {
public:
    static const engine::ComponentClass type;

    void OnFrame() override;

private:
    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;

    void ShowFocus();
    void UpdatedSelectedBoard();
    void UpdatedLevelInfo();
    void ReturnTo(int index);
    bool isGap(int index) const;
    int count() const;

    engine::Ref<LobbyLevelIconListView> _listView;
    engine::Ref<engine::ScrollSnap> _snap;
    bool _isInitialized = false, _isScrollBlocked = false, _isUpdateLevelInfoInProgress = false, _isFocusDue = false;
    /// The last one that the lobby has put before the player.
    std::string _shownBoard;
    engine::Subscriptions _events;
    engine::Subscription _update;
};

}  // namespace game
