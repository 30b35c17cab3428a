#include "match/DoubleOfferFeature.h"

#include <algorithm>

#include "app/Timers.h"
#include "contexts/Backend.h"
#include "contexts/Cleanup.h"
#include "contexts/PlayerData.h"
#include "contexts/Popup.h"
#include "contexts/Timers.h"
#include "gameinfo/Profiles.h"
#include "match/MatchLevel.h"
#include "match/MatchSystem.h"
#include "match/Turns.h"
#include "popups/PopupNoticeSystem.h"

namespace game {
namespace {

class DoubleOfferCanDoubleHandleSystem final : public MatchSystem<BackendEntity> {
public:
    explicit DoubleOfferCanDoubleHandleSystem(Contexts& contexts)
        : MatchSystem(contexts, contexts.backend(), {BackendMatcher::GameplayCanDouble()}) {}

private:
    bool Filter(BackendEntity& event) override { return event.hasGameplayCanDouble() && _gameplay.hasMatching(); }

    void Execute(const Entities& events) override {
        for (const BackendEntity& event : events)
            _gameplay.ReplaceCanDouble(event.gameplayCanDouble().IsDoubleAllowed,
                                       event.gameplayCanDouble().IsDoublePrompt);
    }
};

class DoubleOfferResponseHandleSystem final : public MatchSystem<BackendEntity> {
public:
    explicit DoubleOfferResponseHandleSystem(Contexts& contexts)
        : MatchSystem(contexts, contexts.backend(), {BackendMatcher::OnDoubleinfoResponse()}) {}

private:
    bool Filter(BackendEntity& event) override {
        return event.hasOnDoubleinfoResponse() && _gameplay.hasDoubleInfo() &&
               _gameplay.doubleInfo().Status != DoubleStatus::Successful;
    }

    void Execute(const Entities& events) override {
        const auto [step, bet, owner] = events[0].onDoubleinfoResponse();
        ClosePopup(_contexts.popup(), PopupAlias::DoubleOfferTimer, *this);
        _gameplay.ReplaceDoubleInfo(step, owner, bet, DoubleStatus::Successful);
        // A match that has just been taken up again goes on with the player's turn.
        const bool isTakenUp = _gameplay.moveOrder().Number == MoveOrderComponent::StartValue;
        if (owner != GameplayPlayerType::Opponent || (isTakenUp && !IsOpponentsTurn(_gameplay))) return;
        SendReady(_contexts.backend());
        TurnComplete(_gameplay, *this);
    }
};

/// The opponent's answer waits for the popup that shows the opponent thinking.
void KeepAnswer(Contexts& contexts, bool hasAccepted) {
    contexts.popup().CreateEntity().AddDoubleOfferPopupStatus(hasAccepted);
}

class DoubleOfferResponsePopupSystem final : public MatchSystem<GameplayEntity> {
public:
    explicit DoubleOfferResponsePopupSystem(Contexts& contexts)
        : MatchSystem(contexts, {GameplayMatcher::DoubleInfo()}) {}

private:
    bool Filter(GameplayEntity& cube) override {
        return cube.hasDoubleInfo() && cube.doubleInfo().Owner == GameplayPlayerType::Opponent &&
               cube.doubleInfo().Status == DoubleStatus::Successful;
    }
    void Execute(const Entities&) override { KeepAnswer(_contexts, true); }
};

class DoubleOfferReceiveHandleSystem final : public MatchSystem<BackendEntity> {
public:
    explicit DoubleOfferReceiveHandleSystem(Contexts& contexts)
        : MatchSystem(contexts, contexts.backend(), {BackendMatcher::OnDoubleOfferReceived()}) {}

private:
    bool Filter(BackendEntity& event) override {
        return event.hasOnDoubleOfferReceived() && MatchIs(_gameplay, MatchStatus::Started) &&
               IsOpponentsTurn(_gameplay);
    }

    void Execute(const Entities& events) override {
        PopupContext& popups = _contexts.popup();
        ClosePopup(popups, PopupAlias::Resign, *this);
        _contexts.playerData().isMakeOpponentWalletUpdate(true);
        PopupEntity* offer = OpenPopup(popups, PopupAlias::DoubleOffer, *this);
        if (!offer) offer = GetPopupEntity(popups, PopupAlias::DoubleOffer);
        offer->ReplaceDoubleOfferPopup(events[0].onDoubleOfferReceived().CanBeaver);
        const DoubleInfoComponent cube = _gameplay.doubleInfo();
        _gameplay.ReplaceDoubleInfo(cube.Step, cube.Owner, cube.CurrBet, DoubleStatus::Recieved);
        SendReady(_contexts.backend());
        TurnComplete(_gameplay, *this);
    }
};

class DoubleOfferEndGameSystem final : public MatchSystem<BackendEntity> {
public:
    explicit DoubleOfferEndGameSystem(Contexts& contexts)
        : MatchSystem(contexts, contexts.backend(), {BackendMatcher::MatchEnded()}) {}

private:
    bool Filter(BackendEntity& event) override { return event.hasMatchEnded(); }

    void Execute(const Entities&) override {
        ClosePopup(_contexts.popup(), PopupAlias::DoubleOffer, *this);
        ClosePopup(_contexts.popup(), PopupAlias::DoubleOfferTimer, *this);
        if (_gameplay.hasDoubleInfo() && _gameplay.doubleInfo().Status == DoubleStatus::Requested)
            KeepAnswer(_contexts, false);
    }
};

class DoubleOfferEndOnTurnStartSystem final : public MatchSystem<GameplayEntity> {
public:
    explicit DoubleOfferEndOnTurnStartSystem(Contexts& contexts)
        : MatchSystem(contexts, {GameplayMatcher::TurnStart()}) {}

private:
    bool Filter(GameplayEntity& turn) override { return turn.hasTurnStart(); }
    void Execute(const Entities&) override { _gameplay.isAskDoubleCommand(false); }
};

void ShowAnswer(Contexts& contexts, const Caller& caller) {
    PopupContext& popups = contexts.popup();
    const auto answers = popups.GetGroup(PopupMatcher::DoubleOfferPopupStatus()).entities();
    if (answers.size() == 0) return Logger("DoubleOffer").Error("DoubleOfferTimer closed, but has no status");
    const bool hasAccepted = answers[0].doubleOfferPopupStatus().OpponentAccepted;
    answers[0].Destroy();
    if (!IsShowingNowOrPending(popups, PopupAlias::DoubleOfferAcceptResponse) &&
        !IsShowingNowOrPending(popups, PopupAlias::DoubleOfferDeclineResponse))
        OpenPopup(popups, hasAccepted ? PopupAlias::DoubleOfferAcceptResponse : PopupAlias::DoubleOfferDeclineResponse,
                  caller);
}

class DoubleOfferShowResponsePopupOnTimeCloseSystem final : public PopupClosedSystem {
public:
    using PopupClosedSystem::PopupClosedSystem;

private:
    bool Concerns(PopupAlias alias) override {
        return alias == PopupAlias::DoubleOfferTimer && !_contexts.gameplay().hasMatchResult();
    }
    void OnNotice() override { ShowAnswer(_contexts, *this); }
};

class DoubleOfferShowResponsePopupOnResponseSystem final : public MatchSystem<PopupEntity> {
public:
    explicit DoubleOfferShowResponsePopupOnResponseSystem(Contexts& contexts)
        : MatchSystem(contexts, contexts.popup(), {PopupMatcher::DoubleOfferPopupStatus()}) {}

private:
    bool Filter(PopupEntity& answer) override {
        return answer.hasDoubleOfferPopupStatus() && _gameplay.hasMatchResult();
    }
    void Execute(const Entities&) override { ShowAnswer(_contexts, *this); }
};

class DoubleOfferResponseTimerStartSystem final : public MatchSystem<PopupEntity> {
public:
    explicit DoubleOfferResponseTimerStartSystem(Contexts& contexts)
        : MatchSystem(contexts, contexts.popup(), {PopupMatcher::PopupShowing()}) {}

private:
    bool Filter(PopupEntity& popup) override {
        return popup.isPopupShowing() && popup.hasPopupRequest() &&
               AreEquals(popup.popupRequest().Alias,
                         {PopupAlias::DoubleOfferAcceptResponse, PopupAlias::DoubleOfferDeclineResponse});
    }
    void Execute(const Entities&) override {
        StartTimer(_contexts.timers(), TimerName::ShowDoubleOfferResponsePopup, TimeSpan::FromSeconds(2));
    }
};

class DoubleOfferShowResponsePopupTimerCompletedSystem final : public MatchTimerSystem {
public:
    explicit DoubleOfferShowResponsePopupTimerCompletedSystem(Contexts& contexts)
        : MatchTimerSystem(contexts, TimerName::ShowDoubleOfferResponsePopup) {}

private:
    void OnCompleted() override {
        ClosePopup(_contexts.popup(), PopupAlias::DoubleOfferAcceptResponse, *this);
        ClosePopup(_contexts.popup(), PopupAlias::DoubleOfferDeclineResponse, *this);
    }
};

class DoubleOfferEndOnMatchEndSystem final : public MatchSystem<BackendEntity> {
public:
    explicit DoubleOfferEndOnMatchEndSystem(Contexts& contexts)
        : MatchSystem(contexts, contexts.backend(), {BackendMatcher::MatchEnded()}) {}

private:
    bool Filter(BackendEntity& event) override {
        if (!event.hasMatchEnded()) return false;
        const EndGameReason reason = event.matchEnded().EndReason;
        return reason == EndGameReason::Disconnected || reason == EndGameReason::GameClosed ||
               reason == EndGameReason::MatchTimeOut || reason == EndGameReason::MoveTimeOut;
    }
    void Execute(const Entities&) override { _gameplay.isAskDoubleCommand(false); }
};

/// The stake after the next doubling, as far as both sides can pay it.
class DoubleOfferCalculatePossibleBetSystem final : public ecs::ReactiveSystemBase {
public:
    explicit DoubleOfferCalculatePossibleBetSystem(Contexts& contexts)
        : ReactiveSystemBase(Triggers(contexts)), _contexts(contexts) {}

private:
    static std::vector<ecs::Trigger> Triggers(Contexts& contexts) {
        auto triggers = contexts.gameplay().Triggers({GameplayMatcher::LevelInfo(), GameplayMatcher::DoubleInfo()});
        triggers.push_back(contexts.playerData().Triggers({PlayerDataMatcher::Wallet()})[0]);
        return triggers;
    }

    bool FilterEntity(ecs::Entity&) override {
        return LevelInfo(_contexts.gameplay()) && IsPlayerProfileExist(_contexts.playerData()) &&
               IsOpponentProfileExist(_contexts.opponentData());
    }

    void ExecuteEntities(const std::vector<ecs::Entity*>&) override {
        GameplayContext& gameplay = _contexts.gameplay();
        const LevelInfoComponent& level = *LevelInfo(gameplay);
        const bool isDoubled = gameplay.hasDoubleInfo() && gameplay.doubleInfo().CurrBet > 0;
        const std::int64_t bet = isDoubled ? gameplay.doubleInfo().CurrBet : level.Bet;
        const std::int64_t raise = std::min({bet, Coins(_contexts.playerData()), Coins(_contexts.opponentData())});
        gameplay.ReplacePossibleDoubleCalculated(std::min(bet + raise, level.MaxBet));
    }

    Contexts& _contexts;
};

}  // namespace

CanDoubleFeature::CanDoubleFeature(Contexts& contexts) { Add<DoubleOfferCanDoubleHandleSystem>(contexts); }

DoubleOfferFeature::DoubleOfferFeature(Contexts& contexts) {
    Add<DoubleOfferResponseHandleSystem>(contexts);
    Add<DoubleOfferResponsePopupSystem>(contexts);
    Add<DoubleOfferReceiveHandleSystem>(contexts);
    Add<DoubleOfferEndGameSystem>(contexts);
    Add<DoubleOfferEndOnTurnStartSystem>(contexts);
    Add<DoubleOfferShowResponsePopupOnTimeCloseSystem>(contexts);
    Add<DoubleOfferShowResponsePopupOnResponseSystem>(contexts);
    Add<DoubleOfferResponseTimerStartSystem>(contexts);
    Add<DoubleOfferShowResponsePopupTimerCompletedSystem>(contexts);
    Add<DoubleOfferEndOnMatchEndSystem>(contexts);
    Add<DoubleOfferCalculatePossibleBetSystem>(contexts);
}

}  // namespace game
