#include "match/AutoRollFeature.h"

#include "app/AbstractListenerSystem.h"
#include "app/Timers.h"
#include "contexts/Backend.h"
#include "contexts/Popup.h"
#include "contexts/Timers.h"
#include "ftue/FtueItems.h"
#include "match/GameplayUtils.h"
#include "match/MatchLevel.h"
#include "match/MatchSystem.h"
#include "match/Turns.h"
#include "match_views/DicesSelectPopup.h"
#include "popups/Consts.h"
#include "ui/IAbstractListener.h"

namespace game {
namespace {

int RollsLeft(GameplayContext& gameplay) {
    return gameplay.hasAutoRollSettings() ? gameplay.autoRollSettings().Count : 0;
}

void SwitchOff(GameplayContext& gameplay) {
    if (RollsLeft(gameplay) > 0) gameplay.ReplaceAutoRollSettings(0, AutoRollStatus::Off);
}

class DisableAutorollWhenMenuShowsSystem final : public MatchSystem<GameplayEntity> {
public:
    explicit DisableAutorollWhenMenuShowsSystem(Contexts& contexts)
        : MatchSystem(contexts, {GameplayMatcher::GameMenu()}) {}

private:
    bool Filter(GameplayEntity& menu) override { return menu.hasGameMenu() && menu.gameMenu().IsOpened; }
    void Execute(const Entities&) override { SwitchOff(_gameplay); }
};

class DisableAutorollOnDoubleOfferProposeSystem final : public MatchSystem<BackendEntity> {
public:
    explicit DisableAutorollOnDoubleOfferProposeSystem(Contexts& contexts)
        : MatchSystem(contexts, contexts.backend(), {BackendMatcher::OnDoubleOfferReceived()}) {}

private:
    bool Filter(BackendEntity&) override { return MatchIs(_gameplay, MatchStatus::Started); }
    void Execute(const Entities&) override { SwitchOff(_gameplay); }
};

class AutoRollShowPopupsSystem final : public MatchSystem<GameplayEntity> {
public:
    explicit AutoRollShowPopupsSystem(Contexts& contexts)
        : MatchSystem(contexts, {GameplayMatcher::AutoRollSettings()}) {}

private:
    bool Filter(GameplayEntity& settings) override { return settings.hasAutoRollSettings(); }

    void Execute(const Entities&) override {
        const AutoRollStatus status = _gameplay.autoRollSettings().Status;
        const bool isNews = std::exchange(_shown, status) != status && status != AutoRollStatus::None;
        if (!isNews || _contexts.popup().GetGroup(PopupMatcher::GenericPopup()).count() > 0) return;
        PopupEntity& popup = _contexts.popup().CreateEntity();
        popup.AddGenericPopup(nullptr,
                              status == AutoRollStatus::On ? "AUTO ROLL IS TURNED ON" : "AUTO ROLL IS TURNED OFF");
        ReplacePopupRequest(popup, PopupAlias::Generic, true, *this);
    }

    AutoRollStatus _shown = AutoRollStatus::None;
};

/// Whether the player's dice wait for the roll.
bool AreDiceReady(GameplayContext& gameplay) {
    const GameplayEntity* dice = GetCurrentDice(gameplay);
    return IsMoveBy(gameplay, GameplayPlayerType::Player) && dice &&
           dice->diceDrop().State == DiceDropState::ReadyToDrop;
}

class AutoRollSystem final : public MatchSystem<GameplayEntity> {
public:
    explicit AutoRollSystem(Contexts& contexts)
        : MatchSystem(contexts, {GameplayMatcher::DiceDrop(), GameplayMatcher::AutoRollSettings()}) {}

private:
    bool Filter(GameplayEntity& entity) override {
        const int left = RollsLeft(_gameplay);
        return AreDiceReady(_gameplay) && (entity.hasDiceDrop() ? left > 0 : left == Consts::Gameplay::AutoRollTimes);
    }

    void Execute(const Entities&) override {
        const int left = RollsLeft(_gameplay) - 1;
        _gameplay.ReplaceAutoRollSettings(left, left > 0 ? AutoRollStatus::On : AutoRollStatus::Off);
        _gameplay.isMakeDiceRoll(true);
    }
};

class AutoRollForLackOfOptionsSystem final : public MatchSystem<GameplayEntity> {
public:
    explicit AutoRollForLackOfOptionsSystem(Contexts& contexts)
        : MatchSystem(contexts, {GameplayMatcher::DiceDrop()}) {}

private:
    bool Filter(GameplayEntity&) override {
        return AreDiceReady(_gameplay) && !CanDouble(_gameplay) && !IsGameplayFtueRunning(_contexts.ftue()) &&
               _gameplay.moveOrder().Number != MoveOrderComponent::StartValue;
    }
    void Execute(const Entities&) override { _gameplay.isMakeDiceRoll(true); }
};

class StartTimerToShowDiceSelectPopupSystem final : public MatchSystem<GameplayEntity> {
public:
    explicit StartTimerToShowDiceSelectPopupSystem(Contexts& contexts)
        : MatchSystem(contexts, {AddedOrRemoved(GameplayMatcher::PointPotentialDrag())}) {}

private:
    bool Filter(GameplayEntity&) override { return IsMoveBy(_gameplay, GameplayPlayerType::Player); }

    void Execute(const Entities& points) override {
        for (GameplayEntity& point : points) {
            const bool isHeld = point.isAlive() && point.isPointPotentialDrag();
            const bool isWaiting = IsTimerRunning(_contexts.timers(), TimerName::ShowDiceSelectPopup);
            if (isHeld && !isWaiting && IsIdle()) {
                if (point.point().ChipsCount > 0) Wait(point.index().Value);
                continue;
            }
            if (!isHeld) _gameplay.ReplaceAttemptToShowPopupDiceSelect(true, NoPoint);
            if (isWaiting) CancelTimer(_contexts.timers(), TimerName::ShowDiceSelectPopup);
        }
    }

    static constexpr int NoPoint = -1;

    bool IsIdle() {
        return !_gameplay.hasAttemptToShowPopupDiceSelect() || _gameplay.attemptToShowPopupDiceSelect().IsFirst;
    }

    void Wait(int point) {
        ClosePopup(_contexts.popup(), PopupAlias::DiceSelect, *this);
        _gameplay.ReplaceAttemptToShowPopupDiceSelect(false, point);
        StartTimer(_contexts.timers(), TimerName::ShowDiceSelectPopup, Consts::Gameplay::ShowDiceSelectDelay);
    }
};

class ShowDiceSelectPopupSystem final : public MatchTimerSystem {
public:
    explicit ShowDiceSelectPopupSystem(Contexts& contexts)
        : MatchTimerSystem(contexts, TimerName::ShowDiceSelectPopup) {}

private:
    bool Matters() override {
        return _gameplay.hasAttemptToShowPopupDiceSelect() && IsMoveBy(_gameplay, GameplayPlayerType::Player);
    }

    void OnCompleted() override {
        const int index = _gameplay.attemptToShowPopupDiceSelect().PointId;
        const GameplayEntity* point = FindPoint(_gameplay, index);
        const GameplayEntity* step = GetLastActionEntity(_gameplay);
        const GameplayEntity* dice = GetCurrentDice(_gameplay);
        if (!point || !dice) return Log().Error("Can't take Point or Dice in Action entity");
        if (!point->hasPointRect()) return;
        PopupEntity& popup = _contexts.popup().CreateEntity();
        popup.AddDiceSelectPopup(index);
        popup.Put(step->action());
        popup.Put(dice->diceDrop());
        popup.Put(point->pointRect());
        ReplacePopupRequest(popup, PopupAlias::DiceSelect, true, *this);
    }
};

class HideDiceSelectPopupSystem final : public MatchSystem<GameplayEntity> {
public:
    explicit HideDiceSelectPopupSystem(Contexts& contexts) : MatchSystem(contexts, {GameplayMatcher::Action()}) {}

private:
    bool Filter(GameplayEntity&) override { return IsMoveBy(_gameplay, GameplayPlayerType::Player); }
    void Execute(const Entities&) override { ClosePopup(_contexts.popup(), PopupAlias::DiceSelect, *this); }
};

}  // namespace

AutoRollFeature::AutoRollFeature(Contexts& contexts) {
    Add<DisableAutorollWhenMenuShowsSystem>(contexts);
    Add<DisableAutorollOnDoubleOfferProposeSystem>(contexts);
    Add<AutoRollShowPopupsSystem>(contexts);
    Add<AutoRollSystem>(contexts);
    Add<AutoRollForLackOfOptionsSystem>(contexts);
    Add<AbstractListenerSystem<GameplayEntity>>(
        contexts.gameplay(), GameplayMatcher::AutoRollSettings(), contexts.eventHandlers(),
        EventHandlersMatcher::AutoRollListener(), [](EventHandlersEntity& listener, GameplayEntity& settings) {
            if (settings.hasAutoRollSettings())
                listener.autoRollListener().Listener->Updated(settings.autoRollSettings());
        });
}

DiceSelectPopupFeature::DiceSelectPopupFeature(Contexts& contexts) {
    Add<StartTimerToShowDiceSelectPopupSystem>(contexts);
    Add<ShowDiceSelectPopupSystem>(contexts);
    Add<HideDiceSelectPopupSystem>(contexts);
    Add<CloseDiceSelectIfMissClickSystem>(contexts);
}

}  // namespace game
