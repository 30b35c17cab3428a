#pragma once

#include "engine/rx/Observable.h"
#include "engine/scene/Component.h"
#include "engine/ui/EventReceiver.h"

namespace engine {
class ScrollView;
}

namespace game {

class LobbyLevelIconListView;

/// Lets the row of boards rest only where one of them stands in the middle. Drags look ahead by their speed, the wheel
/// goes board by board; the lobby's focus, a chosen board and a closed card move it too.
class LevelIconsScrollSnap final : public engine::Component, public engine::FrameHook, public engine::EventReceiver {
public:
    static const engine::ComponentClass type;

    void Left() { Step(-1); }
    void Right() { Step(1); }

    void OnFrame() override;
    bool Receives(engine::EventKind kind) const override;
    void OnEvent(engine::EventKind kind, const engine::EventData& data) override;

private:
    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;

    void UpdatedLobbyBoard(bool isInstant);
    void UpdatedSelectedBoard();
    void UpdatedLevelInfo();
    void ReturnTo(int index);

    /// Where the row stands when that board is in the middle.
    float PointOf(int index) const;
    int FindClosestFrom(float position) const;
    bool isEmpty(int index) const;
    int count() const;
    /// The next board in that direction, over a gap; -1 beyond the last.
    int NextFrom(int index, int direction) const;
    void Step(int direction);
    void UpdateNavigationButtonsStates();
    /// Goes on at the speed that the row has.
    void GlideTo(int index);
    void PlaceAt(int index);
    void SnapBoardsIcons();
    void Wheel(engine::Vector2 notches);

    engine::Ref<LobbyLevelIconListView> _listView;
    engine::Ref<engine::ScrollView> _scrollRect;
    engine::Ref<engine::SceneObject> _left, _right;
    /// Seconds of its present speed by which a drag is taken further.
    float _lookAhead = .25f;
    float _checkIfScrollEndedDelay = .1f;

    /// The place of the board in the middle, or on its way there.
    int _closestPointIndex = 0;
    /// In units a second.
    float _speed = 0;
    /// Notches that haven't moved the row yet.
    float _wheel = 0;
    bool _isInitialized = false, _isGliding = false, _isScrollBlocked = false, _isUpdateLevelInfoInProgress = false;
    /// The player has a finger on the row: nothing else moves it.
    bool _isHeld = false;
    engine::Subscriptions _listEvents;
    engine::Subscription _scrollCheckDelay, _update;
};

}  // namespace game
