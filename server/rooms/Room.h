#pragma once

#include <array>
#include <functional>
#include <initializer_list>
#include <string>
#include <vector>

#include "backend/CheckerColor.h"
#include "backend/DoubleState.h"
#include "backend/EndGameReason.h"
#include "backend/records/DiceInfo.h"
#include "backend/records/DoubleAnswerResponse.h"
#include "backend/records/Json.h"
#include "backend/records/Level.h"
#include "backend/records/MoveInfo.h"
#include "backend/records/PreviewMoveInfo.h"
#include "backend/records/TurnStartInfo.h"
#include "engine/rx/Subscription.h"
#include "match/Board.h"
#include "server/answers/Results.h"
#include "util/Guid.h"

namespace game::practice {

/// What a match is played for, and how.
struct Game {
    Level board;
    /// The step of a challenge; 0: none.
    int benchmarkId = 0;
};

/// One side of a table.
struct Seat {
    std::int64_t id = 0;
    /// Null for one of the inn's folk: the server plays for them.
    Player* player = nullptr;

    bool isHere = false, hasLeft = false;
    CheckerColor color = CheckerColor::White;
    /// The match waits until the player has seen what happened.
    bool isAwaited = false;
    bool wantsRematch = false;
    int wins = 0;
    /// Milliseconds for all further turns, on boards against the clock.
    std::int64_t timeLeft = 0;
    MatchResult result{};
    /// What one of the folk is about to say.
    engine::Subscription reply{};
};

/// Two who play one match after the other. A call that doesn't fit the state of the match has come again or too late,
/// and changes nothing.
class Room {
public:
    Room(PracticeServer& server, Game game, std::int64_t host, std::int64_t guest);

    const Guid id = Guid::New();
    const Game game;
    std::array<Seat, 2> seats;

    /// Null for a stranger.
    Seat* SeatOf(const Player& player);
    Seat& Other(const Seat& seat) { return seats[&seat == &seats[0]]; }
    bool isLeft() const;

    /// What a client's match handles.
    template <class T>
    void Tell(const Seat& seat, const std::string& method, const T& argument) const {
        TellText(seat, method, WriteJson(argument));
    }

    bool hasEnded() const { return _matchId && _state == State::Over; }
    bool isUnderWay() const { return _state != State::Over; }
    /// Before the first turn there is nothing to come back to.
    bool hasBegun() const { return isUnderWay() && _turns; }
    /// The first word of a match, and for whoever comes back to it.
    void Call(const Seat& seat) const;
    void Start(Seat& seat);
    void Ready(Seat& seat);
    DiceInfo Roll(Seat& seat);
    /// Shows the other side what the player tries.
    void Preview(Seat& seat, const std::string& method, const PreviewMoveInfo& passes);
    void Move(Seat& seat, const MoveInfo& move);
    /// An offer to raise the stake, or the answer to one.
    void Double(Seat& seat, DoubleState word);
    void Resign(Seat& seat);
    void Rematch(Seat& seat);
    /// For good.
    void Leave(Seat& seat);

private:
    void TellText(const Seat& seat, const std::string& method, const std::string& argument) const;

    enum class State { Over, Pause, Roll, Move, Answer };

    void Begin();
    void TellState(Seat& seat);
    void TellOfMascots(const Seat& seat) const;
    void StartTurn(Seat& seat);
    void Think();
    /// The other side may take it, and even raise the stake once more: then it is for this one to answer.
    void Offer(Seat& seat);
    void Answer(DoubleState answer);
    DoubleAnswerResponse AnswerOf(const Seat& seat, DoubleState answer) const;
    void End(Seat& winner, EndGameReason reason);
    void CallOff(const Seat& left);

    void StartClock(Seat& seat);
    void StopClock();
    std::int64_t TimePerMove() const;

    bool CanDouble(const Seat& seat) const;
    /// Whether something is left to raise when the double that is offered has been taken.
    bool CanDoubleAgain() const;
    /// Before each turn of a player.
    void TellOfDoubling(const Seat& seat);
    /// What the next double costs each side.
    std::int64_t Raise() const;
    std::int64_t SmallerPurse() const;
    void Stake(std::int64_t amount);

    /// Up the board, whatever the colour.
    Board SeenBy(const Seat& seat) const;

    void Later(double seconds, std::function<void()> action);
    /// When they are ready, or after so many seconds at the latest.
    void Await(std::initializer_list<Seat*> whom, double seconds, std::function<void()> action);
    void GoOn();

    PracticeServer& _server;
    State _state = State::Over;
    std::int64_t _matchId = 0;
    /// As white sees it.
    Board _board;
    Seat* _mover = nullptr;
    int _turns = 0;
    DiceInfo _roll;
    std::vector<int> _values;

    std::int64_t _stake = 0;
    unsigned _doublings = 0;
    /// Null as long as both may double.
    Seat* _cubeOwner = nullptr;
    /// What the side that moves was told, whatever becomes of the purses.
    bool _mayDouble = false;
    /// Has to answer an offer.
    Seat* _asked = nullptr;

    Seat* _timed = nullptr;
    double _timedSince = 0;
    /// As the clients were told; each is later than the one before.
    TurnStartInfo _turn;
    engine::Subscription _clock;

    std::function<void()> _action;
    engine::Subscription _timer;
};

}  // namespace game::practice
