#include "lobby/LevelIconsScrollSnap.h"

#include <cmath>

#include "contexts/Contexts.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Stage.h"
#include "engine/ui/Layout.h"
#include "engine/ui/ScrollView.h"
#include "gameinfo/LevelInfos.h"
#include "lobby/LobbyLevelIconListView.h"
#include "util/DesignPlatformManager.h"

namespace game {

using engine::EventKind;

const engine::ComponentClass LevelIconsScrollSnap::type = engine::Describe<LevelIconsScrollSnap>(
    "LevelIconsScrollSnap",
    {{"left", &LevelIconsScrollSnap::_left},
     {"right", &LevelIconsScrollSnap::_right},
     {"look-ahead", &LevelIconsScrollSnap::_lookAhead},
     {"wheel-delay", &LevelIconsScrollSnap::_checkIfScrollEndedDelay}},
    {{"Left", &LevelIconsScrollSnap::Left}, {"Right", &LevelIconsScrollSnap::Right}});

/// At which the row comes to rest within a third of a second.
constexpr float Stiffness = 15;

void LevelIconsScrollSnap::OnCreated() {
    _listView = object().GetComponent<LobbyLevelIconListView>();
    _scrollRect = object().GetComponent<engine::ScrollView>();
    _scrollRect->hasInertia = false;
}

void LevelIconsScrollSnap::OnEnabled() {
    LobbyLevelIconListView& list = *_listView;
    _isScrollBlocked = list.isScrollBlocked();
    _listEvents += list.LobbyBoardChanged([this](engine::Unit) { UpdatedLobbyBoard(false); });
    _listEvents += list.SelectedBoardChanged([this](engine::Unit) { UpdatedSelectedBoard(); });
    _listEvents += list.LevelInfoChanged([this](engine::Unit) { UpdatedLevelInfo(); });
    _listEvents += list.LobbyBoardScrollBlocked([this](bool isBlocked) { _isScrollBlocked = isBlocked; });
    _listEvents += list.ForceUpdatedAfterPopupClose([this](int index) { ReturnTo(index); });
    UpdatedLevelInfo();
}

void LevelIconsScrollSnap::OnDisabled() {
    _listEvents.End();
    _scrollCheckDelay.End();
    _update.End();
    _isUpdateLevelInfoInProgress = _isHeld = false;
}

int LevelIconsScrollSnap::count() const { return static_cast<int>(_listView->Items().size()); }

bool LevelIconsScrollSnap::isEmpty(int index) const { return _listView->Items()[index]->isEmpty(); }

float LevelIconsScrollSnap::PointOf(int index) const {
    const float middle = transform().worldRectangle().center().x;
    const float board = _listView->Items()[index]->transform().worldRectangle().center().x;
    return _scrollRect->content()->anchoredPosition().x + middle - board;
}

int LevelIconsScrollSnap::FindClosestFrom(float position) const {
    int closest = 0;
    float distance = 1e9f;
    for (int i = 0; i < count(); ++i) {
        const float other = std::abs(PointOf(i) - position);
        if (isEmpty(i) || other >= distance) continue;
        closest = i;
        distance = other;
    }
    return closest;
}

/// The focus that the lobby asks for.
void LevelIconsScrollSnap::UpdatedLobbyBoard(bool isInstant) {
    GameInfoContext& gameInfo = Contexts::sharedInstance().gameInfo();
    const auto& focus = _listView->LobbyBoard;
    if (!focus || _isHeld || _isScrollBlocked || gameInfo.isSlideAnimationInProgress() || gameInfo.isUpdateLevelInfos())
        return;
    int index = _listView->IndexOf(focus->HighlightBoardId);
    if (focus->Type == LobbyBoardsType::SpecialBoards) index = GetDefaultBoardsAmount(gameInfo);
    if (index < 0 || index >= count()) return;
    if (isInstant || !focus->IsSmoothScrolling)
        PlaceAt(index);
    else
        GlideTo(index);
}

void LevelIconsScrollSnap::UpdatedSelectedBoard() {
    const auto& selected = _listView->SelectedBoard;
    if (selected && !_isScrollBlocked && selected->SelectedBoardIndex < count()) GlideTo(selected->SelectedBoardIndex);
}

/// When the boards stand in their places again, the one in the middle is still there, or the focus at the first time.
void LevelIconsScrollSnap::UpdatedLevelInfo() {
    if (std::exchange(_isUpdateLevelInfoInProgress, true)) return;
    _update = engine::rx::Frames(3)([this](engine::Unit) {
        _isUpdateLevelInfoInProgress = false;
        if (_isHeld || count() == 0) return;
        engine::LayoutRule::ArrangeAll();
        const int index = std::min(_closestPointIndex, count() - 1);
        PlaceAt(isEmpty(index) ? std::max(0, NextFrom(index, -1)) : index);
        if (!std::exchange(_isInitialized, true)) UpdatedLobbyBoard(true);
    });
}

void LevelIconsScrollSnap::ReturnTo(int index) {
    if (index >= 0 && index < count()) PlaceAt(index);
}

int LevelIconsScrollSnap::NextFrom(int index, int direction) const {
    index += direction;
    while (index >= 0 && index < count() && isEmpty(index)) index += direction;
    return index < count() ? index : -1;
}

void LevelIconsScrollSnap::Step(int direction) {
    const int index = NextFrom(_closestPointIndex, direction);
    if (index >= 0) GlideTo(index);
}

/// Fingers need none.
void LevelIconsScrollSnap::UpdateNavigationButtonsStates() {
    const bool isWeb = DesignPlatformManager::IsWeb();
    _left->SetActive(isWeb && NextFrom(_closestPointIndex, -1) >= 0);
    _right->SetActive(isWeb && NextFrom(_closestPointIndex, 1) >= 0);
}

void LevelIconsScrollSnap::GlideTo(int index) {
    if (!_isGliding) _speed = _scrollRect->velocity.x;
    _scrollRect->velocity = {};
    _closestPointIndex = index;
    _isGliding = true;
    UpdateNavigationButtonsStates();
    Contexts::sharedInstance().gameInfo().ReplaceRecalculateLobbyType(index);
}

void LevelIconsScrollSnap::PlaceAt(int index) {
    GlideTo(index);
    _isGliding = false;
    engine::Transform& row = *_scrollRect->content();
    row.anchoredPosition({PointOf(index), row.anchoredPosition().y});
}

void LevelIconsScrollSnap::OnFrame() {
    if (!_isGliding || _closestPointIndex >= count()) return;
    const float time = engine::Stage::current().clock().deltaTime();
    engine::Transform& row = *_scrollRect->content();
    const float target = PointOf(_closestPointIndex), way = row.anchoredPosition().x - target;
    _isGliding = std::abs(way) >= .1f || std::abs(_speed) >= 10;
    if (!_isGliding) return row.anchoredPosition({target, row.anchoredPosition().y});
    // A spring that doesn't swing: the row has weight, and it never jerks when it is let go.
    const float pull = _speed + Stiffness * way, left = std::exp(-Stiffness * time);
    row.anchoredPosition({target + (way + pull * time) * left, row.anchoredPosition().y});
    _speed = (_speed - Stiffness * pull * time) * left;
}

bool LevelIconsScrollSnap::Receives(EventKind kind) const {
    return kind == EventKind::Drag || kind == EventKind::EndDrag || kind == EventKind::Scroll;
}

void LevelIconsScrollSnap::OnEvent(EventKind kind, const engine::EventData& data) {
    _isHeld = kind == EventKind::Drag;
    if (_isHeld) _isGliding = false;
    if (kind == EventKind::EndDrag) SnapBoardsIcons();
    if (kind == EventKind::Scroll) Wheel(dynamic_cast<const engine::PointerInputData&>(*data).scroll);
}

/// A notch of the wheel is a board, however finely a touchpad counts.
void LevelIconsScrollSnap::Wheel(engine::Vector2 notches) {
    _wheel += notches.x - notches.y;
    _scrollCheckDelay = engine::rx::Timer(_checkIfScrollEndedDelay)([this](engine::Unit) { _wheel = 0; });
    if (std::abs(_wheel) < 1) return;
    Step(_wheel > 0 ? 1 : -1);
    _wheel -= std::copysign(1.f, _wheel);
}

void LevelIconsScrollSnap::SnapBoardsIcons() {
    if (count() == 0) return;
    GlideTo(FindClosestFrom(_scrollRect->content()->anchoredPosition().x + _scrollRect->velocity.x * _lookAhead));
}

}  // namespace game
