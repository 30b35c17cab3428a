#include "backend/hubs/SignalRInfoFeature.h"

#include <algorithm>

#include "analytics/BIEventNameEnum.h"
#include "backend/hubs/HubCalls.h"
#include "backend/hubs/SignalrManager.h"
#include "backend/records/CollectMessageData.h"
#include "contexts/BI.h"
#include "contexts/Chat.h"
#include "contexts/DI.h"
#include "contexts/GameFlow.h"
#include "contexts/Gameplay.h"
#include "contexts/Input.h"
#include "contexts/MegaBonus.h"
#include "contexts/PlayerData.h"
#include "contexts/Popup.h"
#include "contexts/VirtualItems.h"
#include "gameinfo/ConfigSystem.h"
#include "gameinfo/PlayerInfos.h"
#include "multiplayer/MatchingFlow.h"
#include "popups/PopupRequests.h"
#include "util/Logger.h"

namespace game {
namespace {

class SignalRConnectionInfoSystem final : public ConfigSystem {
public:
    using ConfigSystem::ConfigSystem;

private:
    void OnConfig(const ConfigSignature&) override { _contexts.dI().signalRManager()->ApiConnect(); }
};

/// Listens to the hubs from the start of the game to its end.
class HubListener : public ecs::System, public ecs::InitializePhase {
protected:
    explicit HubListener(Contexts& contexts) : _contexts(contexts) {}

    SignalrManager& hubs() { return *_contexts.dI().signalRManager(); }

    Contexts& _contexts;
    engine::Subscriptions _subscriptions;
};

/// Unix milliseconds that can be reckoned with, whatever the server says.
std::int64_t Moment(std::int64_t milliseconds) {
    constexpr std::int64_t latest = 253'402'300'800'000;  // the year 10,000
    return std::clamp<std::int64_t>(milliseconds, 0, latest);
}

class GameplayHubHandleSystem final : public HubListener {
public:
    explicit GameplayHubHandleSystem(Contexts& contexts) : HubListener(contexts) {}

    void Initialize() override {
        GameplayHub& hub = hubs().gameplayHub;
        _subscriptions += hub.OnMatchStarted([this](const MatchStartInfo& match) {
            const BoardState& board = match.BoardState;
            Event().AddOnMatchStart(match.MatchId, board.BarPlayer, board.OffPlayer, board.BarOpponent,
                                    board.OffOpponent, board.Points, match.Color, match.IsFree);
        });
        _subscriptions += hub.OnTurnStarted([this](const TurnStartInfo& turn) {
            Event().AddOnTurnStart(Moment(turn.TimestampMs), turn.UserId, Moment(turn.TimeoutMs));
        });
        _subscriptions += hub.OnRollDice([this](const DiceInfo& dice) { OnRollDice(dice); });
        _subscriptions +=
            hub.OnOpponentMove([this](const MoveInfo& move) { Event().AddOnOpponentMove(move.Moves, move.Board); });
        _subscriptions += hub.OnPass([this](const PreviewMoveInfo& move) { Event().AddOpponentPass(move.Passes); });
        _subscriptions += hub.OnUndo([this](const PreviewMoveInfo& move) { Event().AddOpponentUndo(move.Passes); });
        _subscriptions += hub.OnCanDouble(
            [this](const DoubleInfo& info) { Event().AddGameplayCanDouble(info.CanDouble, info.Prompt); });
        _subscriptions += hub.OnDoubleRequest(
            [this](const DoubleRequestInfo& request) { Event().AddOnDoubleOfferReceived(request.CanBeaver); });
        _subscriptions +=
            hub.OnDoubleResponse([this](const DoubleAnswerResponse& answer) { OnDoubleResponse(answer); });
        _subscriptions += hub.OnBeginMatchEnd([this](const engine::Unit&) { Event().isBeginMatchEnd(true); });
        _subscriptions += hub.OnMatchEnded([this](const MatchEndInfo& end) { OnMatchEnded(end); });
        _subscriptions += hub.OnOpponentLeft([this](const engine::Unit&) { Event().isOnOpponentLeft(true); });
        _subscriptions += hub.OnPlayAgain([this](const engine::Unit&) { Event().isPlayAgainReceived(true); });
        _subscriptions += hub.OnUsedVirtualItem([this](const VirtualItemUsageInfo& use) {
            _contexts.virtualItems().CreateEntity().AddUseSended(use.ItemId, PlayerOf(use.UserId));
        });
        _subscriptions += hub.OnUnusedVirtualItem([this](const VirtualItemUsageInfo& use) {
            _contexts.virtualItems().CreateEntity().AddReceiveUnUsed(use.ItemId, PlayerOf(use.UserId));
        });
        _subscriptions += hub.OnEmoticonReceived([this](const EmoticonRequest& emoticon) {
            _contexts.chat().CreateEntity().AddEmojiMessage(GameplayPlayerType::Opponent,
                                                            static_cast<ChatEmojiType>(emoticon.Message));
        });
    }

private:
    BackendEntity& Event() { return CreateEvent(_contexts.backend()); }
    GameplayPlayerType PlayerOf(std::int64_t userId) { return GetPlayerType(_contexts.gameInfo(), userId); }

    void OnRollDice(const DiceInfo& dice) {
        const bool isRoll =
            dice.Dices.size() == 2 && std::ranges::all_of(dice.Dices, [](int die) { return die >= 1 && die <= 6; });
        if (!isRoll) throw std::runtime_error("These are no dice.");
        _contexts.virtualItems().ReplaceRollVirtualItemsUsed(dice.ItemIds, PlayerOf(dice.UserId));
        Event().AddDiceRolled(PlayerOf(dice.UserId), dice.Dices);
    }

    /// Stays until the end of the match has been shown.
    void OnMatchEnded(const MatchEndInfo& end) {
        _contexts.backend().CreateEntity().AddMatchEnded(end.WinnerId, end.Coins, end.Tips, end.PlayerScore,
                                                         end.OpponentScore, end.Xp, end.CanRematch,
                                                         end.QuestsCollectAvailable, end.WinType, end.EndReason);
    }

    void OnDoubleResponse(const DoubleAnswerResponse& answer) {
        static const Logger logger(typeid(GameplayHubHandleSystem));
        if (answer.State == DoubleState::Accept) {
            const GameplayPlayerType owner = PlayerOf(answer.DoubleOwner);
            if (owner == GameplayPlayerType::None)
                return logger.Error("OnDoubleResponse>> Owner is null. Received '{0}'", answer.DoubleOwner);
            Event().AddOnDoubleinfoResponse(static_cast<int>(answer.DoubleStep), answer.CurBet, owner);
        } else if (answer.State == DoubleState::Decline && _contexts.gameplay().hasMatch()) {
            const MatchComponent match = _contexts.gameplay().match();
            if (match.Status == MatchStatus::OpponentDeclineDoubleOffer) return;
            _contexts.gameplay().ReplaceMatch(match.Id, MatchStatus::OpponentDeclineDoubleOffer, match.PlayerColor,
                                              match.IsFree);
        }
    }
};

class PlayerHubInputSystem final : public HubListener {
public:
    explicit PlayerHubInputSystem(Contexts& contexts) : HubListener(contexts) {}

    void Initialize() override {
        PlayerHub& hub = hubs().playerHub;
        _subscriptions += hub.OnWalletUpdate(
            [this](const WalletData& wallet) { Input().AddSrWalletUpdate(wallet.Uid, wallet.Coins); });
        _subscriptions += hub.OnJackpotWinUpdate([this](const JackpotWinSystemUpdate& win) {
            Input().AddSrJackpotWinnerData(win.WinnerId, win.WinnerName, win.AvatarUrl, win.LocationId, win.Amount,
                                           win.NextAttempt, win.JackpotId);
        });
        _subscriptions += hub.OnVaultProgressUpdate([this](const VaultProgressUpdate& vault) {
            Input().AddSrVaultProgressUpdate(vault.UserId, vault.CurrentValue, vault.PreviousValue, vault.MaxValue,
                                             vault.SessionId);
        });
        _subscriptions += hub.OnCheckersProgressUpdate([this](const CheckersProgress& checkers) {
            if (GameInfoEntity* player = PlayerEntity(_contexts.gameInfo()))
                player->ReplaceCheckersProgress(checkers.CheckersTotal, checkers.CheckersAmount,
                                                checkers.CheckersLevel);
        });
        _subscriptions += hub.OnMegaBonusUpdate([this](const MegaBonusUpdate& bonus) {
            _contexts.megaBonus().ReplaceCurrentBonus(bonus.Stage, TimeSpan::FromSeconds(bonus.DisplayDuration));
        });
        _subscriptions += hub.OnRiskDataUpdate([this](const RiskData& risk) {
            _contexts.playerData().ReplaceRiskInfo(risk.Risk, risk.AverageBet);
            _contexts.playerData().ReplaceBetInfo(risk.AverageBet, risk.LastBet);
        });
        _subscriptions += hub.OnCollectNotificationReceived([this](const std::vector<CollectAttachmentData>& messages) {
            _contexts.gameFlow().ReplaceUpdateCollectMessageData(std::make_shared<CollectMessageData>(messages));
        });
        _subscriptions += hub.OnMinigamesProgressUpdate(
            [this](const std::vector<ProgressAttachmentData>& games) { OnMinigamesProgress(games); });
    }

private:
    InputEntity& Input() { return _contexts.input().CreateEntity(); }

    void OnMinigamesProgress(const std::vector<ProgressAttachmentData>& games) {
        static const Logger logger(typeid(PlayerHubInputSystem));
        for (const ProgressAttachmentData& game : games) {
            if (const EnumType::Member* module = EnumTypeOf(ExtraModule()).WithName(game.MinigameName))
                CreateEvent(_contexts.backend())
                    .AddMinigameProgressUpdate(static_cast<ExtraModule>(module->value), game.ItemsProgress);
            else
                logger.Warning("Nobody knows the mini-game '{0}'.", game.MinigameName);
        }
    }
};

/// A match and a message stay until somebody has dealt with them.
class MatchingHubInputSystem final : public HubListener {
public:
    explicit MatchingHubInputSystem(Contexts& contexts) : HubListener(contexts) {}

    void Initialize() override {
        BackendContext& backend = _contexts.backend();
        _subscriptions += hubs().matchingHub.OnMatchingFailed(
            [&backend](const engine::Unit&) { CreateEvent(backend).isMatchingFailed(true); });
        _subscriptions += hubs().matchingHub.OnMatchingFound([&backend](const MatchingInfo& match) {
            backend.CreateEntity().AddMatchingFound(match.MatchingId, std::make_shared<PlayerData>(match.Opponent),
                                                    match.GameServerUrl);
        });
        _subscriptions += hubs().chatHub.OnMessageReceived(
            [&backend](const ChatMessageTO& message) { backend.CreateEntity().AddResponseData(message); });
    }
};

class SignalrReconnectionSystem final : public HubListener {
public:
    explicit SignalrReconnectionSystem(Contexts& contexts) : HubListener(contexts) {}

    void Initialize() override {
        _subscriptions += hubs().ConnectionStatus([this](const ConnectionInfo& connection) {
            const GameState state = _contexts.gameFlow().gameState().State;
            if (state != GameState::SignIn && state != GameState::ExitGame) OnConnection(connection);
        });
    }

private:
    void OnConnection(const ConnectionInfo& connection) {
        static const Logger logger(typeid(SignalrReconnectionSystem));
        logger.Debug("OnSrConnectionHandle state: {0} type: {1}", connection.State, connection.Type);
        GameInfoContext& gameInfo = _contexts.gameInfo();
        const bool isApi = connection.Type == SignalrConnectionType::PlayerApi;
        if (connection.State == ConnectionState::Connected) {
            GameInfoEntity& notice = gameInfo.CreateEntity();
            notice.isConnectionRestored(true);
            notice.isReadyToDestroy(true);
            if (isApi) MakeSimpleCall(_contexts.backend(), playerhub::Method::OnInitialized);
        } else if (connection.State == ConnectionState::Disconnected &&
                   (gameInfo.isSrApiConnect() || gameInfo.isSrGameplayConnect())) {
            BIEntity& event = _contexts.bI().CreateEntity();
            event.AddBIEvent(BIEventNameEnum::CantConnect);
            event.AddBIEventSubType(ToText(connection.Type));
        }
        if (isApi) gameInfo.isSrApiConnect(connection.State == ConnectionState::Connected);
        // A match would wait for its server for ever.
        const bool isNeeded = isApi || IsInState(_contexts.matching(), MatchingState::Active);
        if (isNeeded && connection.State == ConnectionState::Closed) {
            ClosePopup(_contexts.popup(), PopupAlias::Reconnection);
            if (hubs().isSessionRefused())
                _contexts.gameFlow().ReplaceSessionExpired(SessionExpiredType::NotAutorized);
            else
                OpenPopup(_contexts.popup(), PopupAlias::ConnectionLost);
        }
    }
};

}  // namespace

SignalRInfoFeature::SignalRInfoFeature(Contexts& contexts) {
    Add<SignalRConnectionInfoSystem>(contexts);
    Add<GameplayHubHandleSystem>(contexts);
    Add<PlayerHubInputSystem>(contexts);
    Add<MatchingHubInputSystem>(contexts);
    Add<SignalrReconnectionSystem>(contexts);
}

}  // namespace game
