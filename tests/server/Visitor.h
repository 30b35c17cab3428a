/*
 * Plays matches against a practice server and checks on the way that the other side's moves fit
 * the dice. A test calls Search or Meet and then Run again and again; each Run moves the game time
 * on and passes finished rolls to Move. The hub listeners do the rest: a found match is connected
 * and started, an own turn leads to act, and results gather in ends. The listeners hold this, so a
 * visitor must stay where it was made.
 */
#pragma once

#include <gmock/gmock.h>

#include <random>

#include "app/Features.h"
#include "backend/hubs/HubCalls.h"
#include "backend/hubs/SignalrManager.h"
#include "backend/records/EmptyObject.h"
#include "backend/records/RollDiceInfo.h"
#include "backend/records/StartMatchingInfo.h"
#include "backend/requests/RequestDefaults.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "server/opponent/Opponent.h"

namespace game {
FeatureRules BackendFeature;
}

namespace game::practice {

/// A client without screens, whose player does whatever the rules allow.
class Visitor {
public:
    Visitor(std::int64_t id, const std::string& host) : id(id), hubs(host) {
        contexts.dI().ReplaceSignalRManagerHolder(&hubs);
        contexts.gameFlow().ReplaceGameState(GameState::Lobby);
        contexts.gameFlow().ReplaceGameTimeMilliseconds(0);
        contexts.gameInfo().isApiConnectionEstablished(true);
        _systems.Add(BackendFeature, contexts);
        _systems.Initialize();
        ListenToMatch();
        ListenToDoubles();
        ListenToTheOther();
        // Connects after the listeners are in place, so that no early message is missed.
        hubs.ApiConnect();
    }

    void Run() {
        const std::int64_t now = contexts.gameFlow().gameTimeMilliseconds().Time;
        contexts.gameFlow().ReplaceGameTimeMilliseconds(now + 100);
        _systems.Execute();
        for (BackendEntity& call : contexts.backend().GetGroup(BackendMatcher::ResponseData()).entities())
            if (const auto* dice = ResponseOf<DiceInfo>(call)) {
                // Copied first, because dice points into the call that is destroyed next.
                const std::vector<int> rolled = dice->Dices;
                call.Destroy();
                Move(rolled);
            }
        _systems.Cleanup();
    }

    void Search(int board) {
        StartMatchingInfo wish;
        wish.LocationId = std::to_string(board);
        MakeSimpleCall(contexts.backend(), matchinghub::Method::StartMatching, wish);
    }
    /// Without a code it invites a friend.
    void Meet(const std::string& code) {
        StartMatchingInfo wish;
        wish.LocationId = "11";
        wish.InviteCode = code;
        MakeSimpleCall(contexts.backend(), matchinghub::Method::StartPvFMatching, wish);
    }
    void Rematch() { Call(gameplayhub::Method::Rematch, match.MatchingId); }
    void Leave() { Call(gameplayhub::Method::FinishMatching, match.MatchingId); }
    /// Sometimes twice.
    template <class... T>
    void Call(gameplayhub::Method method, const T&... argument) {
        // The server has to bear the same call twice. Roll doesn't go through here, as its
        // response leads to a move, so a turn asks for one roll.
        for (int times = Chance(repeats) ? 2 : 1; times > 0; --times)
            MakeSimpleCall(contexts.backend(), method, argument...);
    }

    const std::int64_t id;
    const std::string session = SessionGuid();
    Contexts contexts;
    SignalrManager hubs;

    /// Of a hundred.
    int repeats = 0, offers = 0, acceptances = 50, thoughts = 100;

    MatchingInfo match;
    MatchStartInfo start;
    Board board;
    std::int64_t stake = 0;
    std::vector<MatchEndInfo> ends;
    /// What the server has told.
    std::string heard;
    /// In the player's turn.
    std::function<void()> act = [this] { Act(); };
    /// To a double.
    std::function<void()> answer = [this] {
        // DoubleRequest serves both ways: here it answers the other side's double, while in Act it
        // makes one, also with Accept.
        Call(gameplayhub::Method::DoubleRequest, std::string(Chance(acceptances) ? "Accept" : "Decline"));
    };

private:
    // Draws 0 to 99, so a chance of 0 never comes true and 100 is certain.
    bool Chance(int ofHundred) { return static_cast<int>(_random() % 100) < ofHundred; }

    template <class T>
    void On(const engine::Subject<T>& event, const std::string& name, std::function<void(const T&)> act) {
        _listeners += event([this, name, act](const T& told) {
            // Noted before act runs, so heard keeps the order of arrival, for example
            // "MatchingFound Started ".
            heard += name + ' ';
            act(told);
        });
    }

    void ListenToMatch() {
        On<MatchingInfo>(hubs.matchingHub.OnMatchingFound, "MatchingFound", [this](const MatchingInfo& found) {
            match = found;
            // SessionGuid isn't tied to one visitor, so another may have set it since; this one
            // puts its own back before it connects.
            SessionGuid(session);
            hubs.GameplayConnect([this] { Call(gameplayhub::Method::Start, match.MatchingId); }, match.GameServerUrl);
        });
        On<MatchStartInfo>(hubs.gameplayHub.OnMatchStarted, "Started", [this](const MatchStartInfo& started) {
            start = started;
            board = Board(started.BoardState);
            stake = match.Settings->MinBet;
            _hasOffered = false;
            Call(gameplayhub::Method::Ready, EmptyObject());
        });
        On<TurnStartInfo>(hubs.gameplayHub.OnTurnStarted, "TurnStarted", [this](const TurnStartInfo& turn) {
            if (turn.UserId == id) act();
        });
        On<DiceInfo>(hubs.gameplayHub.OnRollDice, "RolledDice", [this](const DiceInfo& roll) { _dice = roll.Dices; });
        On<MoveInfo>(hubs.gameplayHub.OnOpponentMove, "OpponentMove", [this](const MoveInfo& move) {
            // Worked out before board is replaced, since the move is checked against the position
            // it started from. The dice are those of the last RolledDice, which has to come first,
            // or at throws.
            const std::vector<Play> plays =
                GetPlays(board, ValuesOfRoll(_dice.at(0), _dice.at(1)), GameplayPlayerType::Opponent);
            board = Board(move.Board);
            EXPECT_TRUE(std::ranges::count(plays, board, &Play::Result)) << "nothing that the dice allow";
            Call(gameplayhub::Method::Ready, EmptyObject());
        });
        On<MatchEndInfo>(hubs.gameplayHub.OnMatchEnded, "Ended",
                         [this](const MatchEndInfo& end) { ends.push_back(end); });
    }

    void ListenToTheOther() {
        // These events need no reaction; they just show up in heard.
        const auto nothing = [](const engine::Unit&) {};
        On<engine::Unit>(hubs.matchingHub.OnMatchingFailed, "MatchingFailed", nothing);
        On<engine::Unit>(hubs.gameplayHub.OnPlayAgain, "PlayAgain", nothing);
        On<engine::Unit>(hubs.gameplayHub.OnOpponentLeft, "OpponentLeft", nothing);
        On<ChatMessageTO>(hubs.chatHub.OnMessageReceived, "Message", [](const ChatMessageTO&) {});
    }

    void ListenToDoubles() {
        On<DoubleInfo>(hubs.gameplayHub.OnCanDouble, "CanDouble",
                       [this](const DoubleInfo& info) { _canDouble = info.CanDouble; });
        On<DoubleRequestInfo>(hubs.gameplayHub.OnDoubleRequest, "DoubleRequest", [this](const DoubleRequestInfo&) {
            // Only noted here; the answer waits for the player's next turn, when Act looks at it
            // before anything else.
            _isAsked = true;
            // Who raises the stake again has taken the first raise.
            if (std::exchange(_hasOffered, false)) stake = std::min(2 * stake, match.Settings->MaxBet);
            Call(gameplayhub::Method::Ready, EmptyObject());
        });
        On<DoubleAnswerResponse>(hubs.gameplayHub.OnDoubleResponse, "DoubleResponse",
                                 [this](const DoubleAnswerResponse& answer) {
                                     stake = answer.CurBet;
                                     _hasOffered = false;
                                     if (answer.DoubleOwner != id) Call(gameplayhub::Method::Ready, EmptyObject());
                                 });
    }

    void Act() {
        // One turn does one thing: answer, offer or roll. After an answer or an offer, the roll
        // waits for another TurnStarted.
        if (std::exchange(_isAsked, false))
            answer();
        else if (_canDouble && Chance(offers))
            _hasOffered = true, Call(gameplayhub::Method::DoubleRequest, std::string("Accept"));
        else
            MakeCall<DiceInfo>(contexts.backend(), gameplayhub::Method::Roll, RollDiceInfo());
    }

    void Move(const std::vector<int>& dice) {
        const std::vector<int> values = ValuesOfRoll(dice.at(0), dice.at(1));
        const std::vector<Play> plays = GetPlays(board, values, GameplayPlayerType::Player);
        // The random pick needs at least one entry in plays, even when the dice allow no move.
        const Play play =
            Chance(thoughts) ? ChoosePlay(board, values, GameplayPlayerType::Player) : plays[_random() % plays.size()];
        // Set without waiting for the server, as the next OpponentMove is checked against this
        // board.
        board = play.Result;
        MoveInfo move{{}, BoardState(board)};
        for (const Pass& pass : play.Passes) move.Moves.push_back(Serialize(pass.From, pass.To));
        Call(gameplayhub::Method::Move, move);
    }

    // The fixed seed gives each visitor the same draws in every run.
    std::mt19937 _random{1};
    bool _canDouble = false, _isAsked = false, _hasOffered = false;
    std::vector<int> _dice;
    ecs::Feature _systems;
    engine::Subscriptions _listeners;
};

}  // namespace game::practice
