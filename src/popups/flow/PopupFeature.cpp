#include "popups/flow/PopupFeature.h"

#include "app/Features.h"
#include "backend/http/IRequestManager.h"
#include "backend/requests/AckFbConnectPopupShownRequest.h"
#include "contexts/Challenge.h"
#include "contexts/Cleanup.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/Gameplay.h"
#include "contexts/PlayWithFriends.h"
#include "contexts/Popup.h"
#include "engine/scene/Stage.h"
#include "gameflow/GameStates.h"
#include "gameinfo/FeatureSwitches.h"
#include "gameinfo/LevelInfos.h"
#include "popups/PopupNoticeSystem.h"
#include "popups/PopupRequests.h"
#include "popups/flow/PopupFlowFeature.h"
#include "popups/flow/PopupLoadingFeature.h"
#include "resources/ISoundManager.h"
#include "ui/bubbles/BubbleFeature.h"
#include "util/SoundsEnum.h"

namespace game {
namespace {

bool IsOf(const PopupEntity& popup, PopupAlias alias) {
    return popup.hasPopupRequest() && popup.popupRequest().Alias == alias;
}

class ResignPopupSystem final : public ecs::ReactiveSystem<PopupEntity> {
public:
    explicit ResignPopupSystem(Contexts& contexts)
        : ReactiveSystem(contexts.popup(), {PopupMatcher::ResignPopup()}), _gameplay(contexts.gameplay()) {}

private:
    bool Filter(PopupEntity& popup) override { return popup.hasResignPopup() && popup.resignPopup().IsResign; }

    void Execute(const Entities&) override {
        if (_gameplay.hasMatchResult() || !_gameplay.hasMatch()) return;
        const MatchComponent match = _gameplay.match();
        _gameplay.ReplaceMatch(match.Id, MatchStatus::Resign, match.PlayerColor, match.IsFree);
    }

    GameplayContext& _gameplay;
};

/// Two throws decide: the player's, then the dealer's. All times count from when the popup shows.
class PopupDoubleOrNothingSystem final : public ecs::ReactiveSystem<PopupEntity> {
public:
    explicit PopupDoubleOrNothingSystem(Contexts& contexts)
        : ReactiveSystem(contexts.popup(), {PopupMatcher::PopupShowing()}), _contexts(contexts) {}

private:
    static constexpr double _throwYourDiceDelay = 1, _throwDealerDiceDelay = 3, _closePopupDelay = 6,
                            _hideDicesDelay = 6.2, _goToLobbyDelay = 6.5;

    bool Filter(PopupEntity& popup) override {
        return IsOf(popup, PopupAlias::DoubleOrNothingDice) && _contexts.gameplay().hasDoubleOrNothingResult();
    }

    void Execute(const Entities&) override {
        const DoubleOrNothingResultComponent result = _contexts.gameplay().doubleOrNothingResult();
        Play(SoundsEnum::DrumRollEnding);
        _steps.End();
        After(_throwYourDiceDelay, [this, result] { Throw(true, result.PlayerDices); });
        After(_throwDealerDiceDelay, [this, result] { Throw(false, result.DealerDices); });
        After(_closePopupDelay, [this] { ClosePopup(_contexts.popup(), PopupAlias::DoubleOrNothingDice, *this); });
        After(_hideDicesDelay, [this] { HideDices(); });
        After(_goToLobbyDelay, [this] { OpenPopup(_contexts.popup(), PopupAlias::DoubleOrNothingResult, *this); });
    }

    void After(double seconds, std::function<void()> action) {
        _steps += engine::Stage::current().After(seconds, std::move(action));
    }

    void Throw(bool isPlayer, const std::array<int, 2>& dices) {
        Play(SoundsEnum::DiceRollSoundId);
        _contexts.gameplay().CreateEntity().AddDoubleOrNothingDiceDrop(isPlayer, dices[0], dices[1]);
    }

    void HideDices() {
        for (GameplayEntity& dices :
             _contexts.gameplay().GetGroup(GameplayMatcher::DoubleOrNothingDiceDrop()).entities())
            dices.Destroy();
    }

    void Play(const char* sound) { _contexts.dI().soundManager()->PlayOnce(sound, SoundGroup::SoundEffect); }

    Contexts& _contexts;
    engine::Subscriptions _steps;
};

class DoubleOrNothingStarterSystem final : public ecs::ReactiveSystem<GameplayEntity> {
public:
    explicit DoubleOrNothingStarterSystem(Contexts& contexts)
        : ReactiveSystem(contexts.gameplay(), {GameplayMatcher::DoubleOrNothingBet()}), _contexts(contexts) {}

private:
    bool Filter(GameplayEntity&) override { return true; }

    void Execute(const Entities&) override {
        if (IsDoubleOrNothingFeatureOn(_contexts.gameInfo()))
            OpenPopup(_contexts.popup(), PopupAlias::DoubleOrNothingOffer, *this);
        else
            ReturnToLobby(_contexts.gameFlow());
    }

    Contexts& _contexts;
};

/// Shows what the level brings, then goes by itself.
class LevelUpPopupSystem final : public ecs::ReactiveSystem<PopupEntity> {
public:
    explicit LevelUpPopupSystem(Contexts& contexts)
        : ReactiveSystem(contexts.popup(), {PopupMatcher::PopupShowing()}) {}

private:
    static constexpr double _updateDelay = 2, _closeDelay = 0.8;

    bool Filter(PopupEntity& popup) override { return IsOf(popup, PopupAlias::LevelUp) && popup.popupRequest().Show; }

    void Execute(const Entities& popups) override {
        const ecs::WeakEntity popup(popups[0]);
        _step = engine::Stage::current().After(_updateDelay, [this, popup] {
            if (popup.get()) static_cast<PopupEntity*>(popup.get())->isPopupUpdated(true);
        });
        _end = engine::Stage::current().After(_updateDelay + _closeDelay, [this, popup] {
            if (popup.get())
                ReplacePopupRequest(static_cast<PopupEntity&>(*popup.get()), PopupAlias::LevelUp, false, *this);
        });
    }

    engine::Subscription _step, _end;
};

/// After the last popup of a match: back to where it was started.
class ProcessMatchEndSystem final : public PopupClosedSystem {
public:
    using PopupClosedSystem::PopupClosedSystem;

private:
    bool Concerns(PopupAlias alias) override {
        return _contexts.popup().hasEndMatchBackToLobbyProcess() &&
               AreEquals(alias, {PopupAlias::OpponentLeftPopup, PopupAlias::EndGameYouWon, PopupAlias::YouLost,
                                 PopupAlias::FbConnection});
    }

    void OnNotice() override {
        _contexts.popup().RemoveEndMatchBackToLobbyProcess();
        if (WasChallenge())
            _contexts.challenge().isTryOpenChallengeScreen(true);
        else
            ReturnToLobby(_contexts.gameFlow());
    }

    bool WasChallenge() const {
        if (!_contexts.gameFlow().hasLastPlayedLevel() || _contexts.playWithFriends().isPlayWithFriend()) return false;
        const GameInfoEntity* level = GetLevelInfo(_contexts.gameInfo(), _contexts.gameFlow().lastPlayedLevel().Index);
        return level && level->levelInfo().IsChallenge;
    }
};

class CloseJackpotPopupByAnyOtherPopupSystem final : public ecs::ReactiveSystem<PopupEntity> {
public:
    explicit CloseJackpotPopupByAnyOtherPopupSystem(Contexts& contexts)
        : ReactiveSystem(contexts.popup(), {PopupMatcher::PopupRequest()}), _popups(contexts.popup()) {}

private:
    bool Filter(PopupEntity& popup) override {
        return popup.hasPopupRequest() && popup.popupRequest().Show && !IsOf(popup, PopupAlias::JackpotInfo);
    }
    void Execute(const Entities&) override { ClosePopup(_popups, PopupAlias::JackpotInfo, *this); }

    PopupContext& _popups;
};

bool IsFbConnectionWanted(Contexts& contexts) {
    return IsIn(contexts.gameFlow(), GameState::Lobby) && contexts.gameFlow().isShowFbConnectionPopup() &&
           IsFbConnectionPopupFeatureOn(contexts.gameInfo());
}

class ShowFbConnectionPopupWhenEventReceivedSystem final : public ecs::ReactiveSystem<GameFlowEntity> {
public:
    explicit ShowFbConnectionPopupWhenEventReceivedSystem(Contexts& contexts)
        : ReactiveSystem(contexts.gameFlow(), {GameFlowMatcher::ShowFbConnectionPopup()}), _contexts(contexts) {}

private:
    bool Filter(GameFlowEntity&) override { return IsFbConnectionWanted(_contexts); }

    void Execute(const Entities&) override {
        if (!IsShowingNowOrPending(_contexts.popup(), PopupAlias::MiniGames))
            OpenPopup(_contexts.popup(), PopupAlias::FbConnection, *this);
    }

    Contexts& _contexts;
};

class ShowFbConnectionPopupWhenMinigamesClosedSystem final : public PopupClosedSystem {
public:
    using PopupClosedSystem::PopupClosedSystem;

private:
    bool Concerns(PopupAlias alias) override {
        return alias == PopupAlias::MiniGames && IsFbConnectionWanted(_contexts);
    }
    void OnNotice() override { OpenPopup(_contexts.popup(), PopupAlias::FbConnection, *this); }
};

class SendAckWhenConnectionPopupShownSystem final : public ecs::ReactiveSystem<PopupEntity> {
public:
    explicit SendAckWhenConnectionPopupShownSystem(Contexts& contexts)
        : ReactiveSystem(contexts.popup(), {PopupMatcher::PopupShowing()}), _contexts(contexts) {}

private:
    bool Filter(PopupEntity& popup) override {
        return IsOf(popup, PopupAlias::FbConnection) && popup.isPopupShowing() &&
               _contexts.dI().hasRequestManagerHolder();
    }
    void Execute(const Entities&) override {
        _contexts.dI().requestManager()->Send(AckFbConnectPopupShownRequest())([](const auto&) {}).Forget();
    }

    Contexts& _contexts;
};

}  // namespace

FeatureRules EndGamePopupSrInputFeature;

PopupFeature::PopupFeature(Contexts& contexts) {
    // The order is behaviour.
    Add<PopupLoadingFeature>(contexts);
    Add<ResignPopupSystem>(contexts);
    Add<PopupDoubleOrNothingSystem>(contexts);
    Add<LevelUpPopupSystem>(contexts);
    Add(EndGamePopupSrInputFeature, contexts);
    Add<ProcessMatchEndSystem>(contexts);
    Add<CloseJackpotPopupByAnyOtherPopupSystem>(contexts);
    Add<ShowFbConnectionPopupWhenEventReceivedSystem>(contexts);
    Add<ShowFbConnectionPopupWhenMinigamesClosedSystem>(contexts);
    Add<SendAckWhenConnectionPopupShownSystem>(contexts);
    Add<DoubleOrNothingStarterSystem>(contexts);
    Add<PopupFlowFeature>(contexts);
    Add<BubbleFeature>(contexts);
}

}  // namespace game
