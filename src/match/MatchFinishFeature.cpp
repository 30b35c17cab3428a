#include "match/MatchFinishFeature.h"

#include <charconv>

#include "backend/http/IRequestManager.h"
#include "backend/hubs/HubCalls.h"
#include "backend/hubs/SignalrManager.h"
#include "backend/requests/GetRoomRequest.h"
#include "contexts/DI.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/Input.h"
#include "contexts/PlayerData.h"
#include "contexts/Popup.h"
#include "gameinfo/PlayerInfos.h"
#include "gameinfo/Profiles.h"
#include "match/MatchLevel.h"
#include "match/MatchSystem.h"
#include "match/Turns.h"
#include "multiplayer/MatchingFlow.h"
#include "popups/Consts.h"

namespace game {
namespace {

class MatchFinisherSystem final : public MatchSystem<GameplayEntity> {
public:
    explicit MatchFinisherSystem(Contexts& contexts) : MatchSystem(contexts, {GameplayMatcher::Match()}) {}

private:
    bool Filter(GameplayEntity& match) override { return match.hasMatch() && !_gameplay.hasMatchResult(); }

    void Execute(const Entities&) override {
        const MatchStatus status = _gameplay.match().Status;
        if (status == MatchStatus::Resign || status == MatchStatus::TimeOut ||
            status == MatchStatus::PlayerDeclineDoubleOffer)
            ShowWaiting(_contexts.popup(), true, *this);
        if (status == MatchStatus::Resign) MakeSimpleCall(_contexts.backend(), gameplayhub::Method::EndMatch);
    }
};

MatchStatus StatusOf(EndGameReason reason) {
    switch (reason) {
        case EndGameReason::ChoseToLose: return MatchStatus::Resign;
        case EndGameReason::Disconnected: return MatchStatus::Disconnect;
        case EndGameReason::GameClosed: return MatchStatus::GameClosed;
        case EndGameReason::MoveTimeOut: return MatchStatus::TimeOut;
        case EndGameReason::DeclineDoubleOffer: return MatchStatus::PlayerDeclineDoubleOffer;
        case EndGameReason::OpponentLeave: return MatchStatus::OpponentLeave;
        default: return MatchStatus::Finished;
    }
}

class MatchFinishHandleSystem final : public MatchSystem<BackendEntity> {
public:
    explicit MatchFinishHandleSystem(Contexts& contexts)
        : MatchSystem(contexts, contexts.backend(), {BackendMatcher::MatchEnded()}) {}

private:
    bool Filter(BackendEntity& event) override { return event.hasMatchEnded(); }

    void Execute(const Entities& events) override {
        ClosePopup(_contexts.popup(), PopupAlias::Waiting, *this);
        if (HasPlayerLeft(_contexts))
            Log().Info("The player has left before the end.");
        else if (_gameplay.hasMatchResult())
            Log().Error("Match result already exists. Number of results received: {0}", events.size());
        else if (HasWinner(events[0].matchEnded()))
            Finish(events[0].matchEnded());
        else
            LeaveWithoutWinner();
        for (BackendEntity& event : events) event.isReadyToDestroy(true);
    }

    /// Nobody wins a match that is called off.
    static bool HasWinner(const MatchEndedComponent& end) {
        return end.WinnerId || end.EndReason == EndGameReason::GameClosed;
    }

    /// The purse will tell.
    void LeaveWithoutWinner() {
        FinishMatchingFlow(_contexts.matching());
        _contexts.gameFlow().isBackToLobbyInProgress(true);
        _contexts.gameFlow().ReplaceGameState(GameState::Lobby);
        _contexts.gameInfo().isCoinsUpdate(true);
        ShowInfoModalPopup(_contexts.popup(), "Your match is over. What you have won is in your purse.", "Match over",
                           "OK");
    }

    void Finish(const MatchEndedComponent& end) {
        if (MatchIs(_gameplay, MatchStatus::Started)) {
            const MatchComponent match = _gameplay.match();
            _gameplay.ReplaceMatch(match.Id, StatusOf(end.EndReason), match.PlayerColor, match.IsFree);
        }
        _gameplay.SetMatchResult(end.WinnerId, end.Coins, end.Tips, end.PlayerScore, end.OpponentScore, end.Xp,
                                 end.CanRematch, end.QuestsCollectAvailable, end.WinType);
    }
};

/// Goes on with what follows a match, once its last move has been shown.
class CheckForMatchResultSystem final : public MatchSystem<GameplayEntity> {
public:
    explicit CheckForMatchResultSystem(Contexts& contexts)
        : MatchSystem(contexts, {GameplayMatcher::MatchResult(), GameplayMatcher::MoveComplete()}) {}

private:
    bool Filter(GameplayEntity&) override {
        return _gameplay.hasMatchResult() && !_gameplay.hasEndMatchFlow() && !IsLastMoveBeingShown();
    }

    bool IsLastMoveBeingShown() {
        return MatchIs(_gameplay, MatchStatus::Finished) && IsMoveBy(_gameplay, GameplayPlayerType::Opponent) &&
               _gameplay.isOpponentMoveCanBeCompleted();
    }

    void Execute(const Entities&) override { _gameplay.ReplaceEndMatchFlow(EndMatchState::Init); }
};

class ShowMatchResultSystem final : public MatchSystem<GameplayEntity> {
public:
    explicit ShowMatchResultSystem(Contexts& contexts)
        : MatchSystem(contexts, {GameplayMatcher::ReadyToShowMatchResult()}) {}

private:
    void Execute(const Entities&) override {
        CloseLesserPopups();
        _contexts.gameInfo().isVirtualItemsStoreUpdateRequired(true);
        const GameInfoEntity* player = PlayerEntity(_contexts.gameInfo());
        if (!player)
            return Log().Error("ShowMatchResultSystem>> Player entity is null. Can't find 'GameplayPlayerType.Player'");
        if (!_gameplay.hasMatchResult()) return;
        const std::int64_t playerId = player->playerInfo().Id;
        const bool hasWon = _gameplay.matchResult().WinnerId == playerId;
        ShowResult(hasWon);
        if (_gameplay.hasMoveOrder())
            _gameplay.ReplaceMoveOrder(GameplayPlayerType::None, _gameplay.moveOrder().Number + 1);
        if (!MatchIs(_gameplay, MatchStatus::GameClosed)) Count(hasWon);
        _contexts.gameInfo().CreateEntity().AddUpdatePlayerDetails(playerId);
        ShowWaiting(_contexts.popup(), false, *this);
    }

    void CloseLesserPopups() {
        for (PopupEntity& popup : _contexts.popup().GetGroup(PopupMatcher::PopupRequest()).entities())
            if (popup.popupRequest().Show &&
                Consts::Popups::GetOverridedPopupOrderInfo(popup).Priority < Priority::High)
                ReplacePopupRequest(popup, popup.popupRequest().Alias, false, *this);
    }

    void ShowResult(bool hasWon) {
        const MatchResultComponent& result = _gameplay.matchResult();
        PopupEntity* popup =
            OpenPopup(_contexts.popup(), hasWon ? PopupAlias::EndGameYouWon : PopupAlias::YouLost, *this);
        if (!popup) return;
        popup->AddMatchResultPopup(hasWon ? result.Coins : -result.Coins, static_cast<int>(result.Xp),
                                   result.PlayerScore, result.OpponentScore, result.Tips, result.CanRematch,
                                   _gameplay.isOpponentLeft(), _gameplay.isOpponentPlayAgainOffer(), false,
                                   result.QuestsCollectAvailable, result.WinType);
    }

    /// Until the server tells its own figures.
    void Count(bool hasWon) {
        GameInfoContext& gameInfo = _contexts.gameInfo();
        if (hasWon)
            gameInfo.ReplaceNumberOfVictories(
                (gameInfo.hasNumberOfVictories() ? gameInfo.numberOfVictories().Value : 0) + 1);
        if (!IsPlayerProfileExist(_contexts.playerData())) return;
        PlayerDataEntity& profile = PlayerProfile(_contexts.playerData());
        if (hasWon)
            profile.ReplaceWins((profile.hasWins() ? profile.wins().Value : 0) + 1);
        else
            profile.ReplaceLosses((profile.hasLosses() ? profile.losses().Value : 0) + 1);
    }
};

/// Whether another match may be played on the same board.
class GetRoomStatusOnMatchResultSystem final : public MatchSystem<GameplayEntity> {
public:
    explicit GetRoomStatusOnMatchResultSystem(Contexts& contexts)
        : MatchSystem(contexts, {GameplayMatcher::ReadyToShowMatchResult()}) {}

private:
    void Execute(const Entities&) override {
        const LevelInfoComponent* level = LevelInfo(_gameplay);
        if (!level) return Log().Warning("Missing LevelInfo data in Gameplay context!");
        if (level->IsChallenge) return;
        int location = 0;
        const char* end = level->Index.data() + level->Index.size();
        if (std::from_chars(level->Index.data(), end, location).ptr != end || level->Index.empty())
            return Log().Warning("Int32.TryParse could not parse Location ID '{0}' to an int", level->Index);
        const auto answered = [this, index = level->Index](const Request<GetRoomRequest>& request) {
            GameplayEntity* board = LevelEntity(_gameplay);
            if (!request.Response.Success && board && board->levelInfo().Index == index) board->isLevelExpired(true);
        };
        _answer =
            _contexts.dI().requestManager()->Send(GetRoomRequest{.LocationId = location}).SwallowError()(answered);
    }

    engine::Subscription _answer;
};

/// After a heavy loss the lobby offers coins.
class DropPotentialRuleSystem final : public MatchSystem<GameplayEntity> {
public:
    explicit DropPotentialRuleSystem(Contexts& contexts) : MatchSystem(contexts, {GameplayMatcher::MatchResult()}) {}

private:
    struct DropPotentialRule {
        std::int64_t LowestBalance;
        int Percent;
    };
    static constexpr DropPotentialRule Rules[] = {{0, 75}, {1001, 50}, {10'001, 25}, {100'001, 10}, {500'001, 6}};

    bool Filter(GameplayEntity& entity) override {
        const GameInfoEntity* player = PlayerEntity(_contexts.gameInfo());
        return entity.hasMatchResult() && player && player->playerInfo().Id != entity.matchResult().WinnerId;
    }

    void Execute(const Entities&) override {
        const std::int64_t left = Coins(_contexts.playerData()), before = left + _gameplay.matchResult().Coins;
        int percent = 100;
        for (const DropPotentialRule& rule : Rules)
            if (before >= rule.LowestBalance) percent = rule.Percent;
        if (before > 0 && left * 100 <= before * percent) _contexts.gameInfo().isDropPotential(true);
    }
};

class ShowPreloaderOnMatchEndBeginningSystem final : public MatchSystem<BackendEntity> {
public:
    explicit ShowPreloaderOnMatchEndBeginningSystem(Contexts& contexts)
        : MatchSystem(contexts, contexts.backend(), {BackendMatcher::BeginMatchEnd()}) {}

private:
    bool Filter(BackendEntity& event) override { return event.isBeginMatchEnd() && !_gameplay.hasMatchResult(); }
    void Execute(const Entities&) override { ShowWaiting(_contexts.popup(), true, *this); }
};

/// During a match the server's last word follows; before and after it nobody else would tell the player.
class OpponentLeftSystem : public MatchSystem<GameplayEntity> {
protected:
    explicit OpponentLeftSystem(Contexts& contexts) : MatchSystem(contexts, {GameplayMatcher::OpponentLeft()}) {}

private:
    bool Filter(GameplayEntity&) final {
        return _gameplay.hasMatching() &&
               (!_gameplay.hasMatch() || (!MatchIs(_gameplay, MatchStatus::Started) && !_gameplay.hasMatchResult()));
    }
};

class GameplayOpponentLeftSystem final : public OpponentLeftSystem {
public:
    explicit GameplayOpponentLeftSystem(Contexts& contexts) : OpponentLeftSystem(contexts) {}

private:
    void Execute(const Entities&) override {
        ShowWaiting(_contexts.popup(), false, *this);
        OpenPopup(_contexts.popup(), PopupAlias::OpponentLeftPopup, *this);
    }
};

class SafeCleanupOnOpponentLeftSystem final : public OpponentLeftSystem {
public:
    explicit SafeCleanupOnOpponentLeftSystem(Contexts& contexts) : OpponentLeftSystem(contexts) {}

private:
    void Execute(const Entities&) override {
        for (GameplayEntity& entity : _gameplay.entities())
            if (!entity.isNotDestroyableDuringGameplay()) entity.isReadyToDestroy(true);
    }
};

class CleanupGameplaySystem final : public MatchSystem<GameFlowEntity> {
public:
    explicit CleanupGameplaySystem(Contexts& contexts)
        : MatchSystem(contexts, contexts.gameFlow(), {GameFlowMatcher::GameState()}) {}

private:
    bool Filter(GameFlowEntity& entity) override {
        return entity.hasGameState() && entity.gameState().State != GameState::Gameplay;
    }
    void Execute(const Entities&) override {
        for (GameplayEntity& entity : _gameplay.entities())
            if (entity.isAlive()) entity.Destroy();
    }
};

class ReportAppQuitOrSwitchToFromBackgroundSystem final : public MatchSystem<InputEntity> {
public:
    explicit ReportAppQuitOrSwitchToFromBackgroundSystem(Contexts& contexts)
        : MatchSystem(contexts, contexts.input(), {InputMatcher::ApplicationPause(), InputMatcher::ApplicationQuit()}) {
    }

private:
    void Execute(const Entities& events) override {
        const GameInfoEntity* player = PlayerEntity(_contexts.gameInfo());
        if (!player || !_contexts.gameInfo().isSrGameplayConnect()) return;
        PlayerStatusMessage status = PlayerStatusMessage::Closed;
        if (events[0].hasApplicationPause())
            status =
                events[0].applicationPause().Value ? PlayerStatusMessage::Background : PlayerStatusMessage::Foreground;
        _contexts.dI().signalRManager()->gameplayHub.PlayerActivityStatus(player->playerInfo().Id, status);
    }
};

}  // namespace

GameplayCleanupFeature::GameplayCleanupFeature(Contexts& contexts) {
    Add<SafeCleanupOnOpponentLeftSystem>(contexts);
    Add<CleanupGameplaySystem>(contexts);
}

OpponentLeftFeature::OpponentLeftFeature(Contexts& contexts) { Add<GameplayOpponentLeftSystem>(contexts); }

ActivityReportFeature::ActivityReportFeature(Contexts& contexts) {
    Add<ReportAppQuitOrSwitchToFromBackgroundSystem>(contexts);
}

MatchFinishFeature::MatchFinishFeature(Contexts& contexts) {
    Add<MatchFinisherSystem>(contexts);
    Add<MatchFinishHandleSystem>(contexts);
    Add<CheckForMatchResultSystem>(contexts);
    Add<ShowMatchResultSystem>(contexts);
    Add<GetRoomStatusOnMatchResultSystem>(contexts);
    Add<DropPotentialRuleSystem>(contexts);
    Add<ShowPreloaderOnMatchEndBeginningSystem>(contexts);
}

DestroyEntitiesGameplaySystem::DestroyEntitiesGameplaySystem(Contexts& contexts)
    : NextFrameCleanupSystem(contexts.gameplay(), GameplayMatcher::ReadyToDestroy()) {}

}  // namespace game
