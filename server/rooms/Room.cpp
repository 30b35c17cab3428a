/*
 * Runs the matches at one table as a state machine: Begin collects the stakes, StartTurn opens a
 * turn, Roll and Move carry it out, Offer and Answer interrupt it for a double, and End or CallOff
 * pays out. One board is kept, as white sees it, and turned for whoever looks or moves. Steps are
 * chained through Later and Await, which hold a single pending action; GoOn runs it when its timer
 * fires or the awaited players are ready. The folk play through the same methods as the players. A
 * separate clock ends the match when a turn takes too long.
 */
#include "server/rooms/Room.h"

#include <algorithm>
#include <optional>

#include "backend/records/CustomSetting.h"
#include "backend/records/DoubleInfo.h"
#include "backend/records/DoubleRequestInfo.h"
#include "backend/records/EmptyObject.h"
#include "backend/records/MatchEndInfo.h"
#include "backend/records/MatchStartInfo.h"
#include "backend/records/VirtualItemUsageInfo.h"
#include "engine/scene/Stage.h"
#include "match/PassFinder.h"
#include "practice/LastEnd.h"
#include "practice/Record.h"
#include "practice/Wallet.h"
#include "server/PracticeServer.h"
#include "server/answers/BreakTheBoard.h"
#include "server/answers/Chat.h"
#include "server/answers/Configuration.h"
#include "server/answers/Items.h"
#include "server/answers/Profile.h"
#include "server/answers/Quests.h"
#include "server/answers/Switches.h"
#include "server/answers/Wallet.h"
#include "server/opponent/Opponent.h"
#include "util/DateTime.h"

namespace game::practice {

/// Whose turn it is goes up the board, as everybody sees it for themselves.
constexpr auto up = GameplayPlayerType::Player;
/// Seconds: for a message on its way, to watch the other side's move, to arrive, and to read the rules of a new board
/// as long as no other player waits.
constexpr double grace = 1.5, toWatch = 15, toArrive = 60, toRead = 300;
// Doublings taken in one match. Each adds at most the current stake, so six of them make it 64
// times the first one at most.
constexpr unsigned highestCube = 6;

// The same position from the other side: places are swapped and signs turned, since own checkers
// count as positive and the other side's as negative. Way 0 is the bar and Side::Out the checkers
// borne off, so these change sides too.
static Board Mirrored(const Board& board) {
    const Side player(GameplayPlayerType::Player), opponent(GameplayPlayerType::Opponent);
    Board mirrored;
    for (int way = 0; way <= Side::Out; ++way) {
        mirrored[player.Index(way)] = -board[opponent.Index(way)];
        mirrored[opponent.Index(way)] = -board[player.Index(way)];
    }
    return mirrored;
}

/// Both sides number the points their own way.
static std::vector<PassInfo> Mirrored(std::vector<PassInfo> passes) {
    // Points run from 0 to 23, so "5" becomes "18" and "0" becomes "23". A place that doesn't
    // begin with a digit stays as it is.
    const auto mirror = [](std::string& place) {
        if (std::isdigit(static_cast<unsigned char>(place[0]))) place = std::to_string(23 - std::stoi(place));
    };
    for (PassInfo& pass : passes) {
        mirror(pass.From);
        mirror(pass.To);
    }
    return passes;
}

static Board FirstBoard(const Level& level) {
    if (!level.CustomSettingsData) return StartBoard();
    const CustomSetting& custom = *level.CustomSettingsData;
    return Board({custom.Bar.White, custom.Off.White, custom.Bar.Black, custom.Off.Black, custom.Points});
}

/// Then the client moves on without a roll.
static bool IsShutOut(const Board& board) {
    // Trying single values is enough: a checker on the bar has to enter before any other moves, so
    // if no value lets it in, no roll does.
    return board[Board::AllyBarIndex] > 0 && std::ranges::all_of(std::array{1, 2, 3, 4, 5, 6}, [&](int value) {
               return GetAvailablePasses(board, {value}, up).empty();
           });
}

/// What the winner's board shows, also if the loser gave up early: a gammon once the winner bears off and the loser
/// hasn't.
static MatchWinType WinType(const Board& board) {
    if (!board[Board::AllyOutIndex] || board[Board::EnemyOutIndex]) return MatchWinType::Normal;
    // From 18 on come the points of the winner's home and then the loser's bar. One checker of the
    // loser there makes it a backgammon.
    for (int index = 18; index <= Board::EnemyBarIndex; ++index)
        if (board[index] < 0) return MatchWinType::Backgammon;
    return MatchWinType::Gammon;
}

/// Has never finished a match.
static bool IsNovice(const Seat& seat) {
    return seat.player && !seat.player->Get<practice::Record>().Wins && !seat.player->Get<practice::Record>().Losses;
}

static bool IsUnwrapping(const Seat& seat) { return seat.player && seat.player->Get<practice::Wallet>().Promised; }

// The folk count as present from the start, so a match with one of them begins as soon as the
// player arrives. When the wait runs out, their seat is marked as left, and Start then reports
// that to a player who comes later.
Room::Room(PracticeServer& server, Game game, std::int64_t host, std::int64_t guest)
    : game(std::move(game)), _server(server) {
    seats[0].id = host;
    seats[1].id = guest;
    for (Seat& seat : seats) {
        seat.player = server.players.Find(seat.id);
        seat.isHere = !seat.player;
        if (seat.player) seat.player->Get<LastEnd>() = {};
    }
    // The folk go home when nobody comes. For somebody who still unwraps the welcome gift they wait.
    if (std::ranges::any_of(seats, IsUnwrapping)) return;
    Later(toArrive, [this] {
        for (Seat& seat : seats)
            if (!seat.player) seat = {.id = seat.id, .hasLeft = true};
    });
}

// Null also for a player who has left, so their late calls find no seat.
Seat* Room::SeatOf(const Player& player) {
    const auto seat = std::ranges::find(seats, &player, &Seat::player);
    return seat == seats.end() || seat->hasLeft ? nullptr : seat;
}

// The folk don't keep a room in use: it is left once no player remains in it.
bool Room::isLeft() const {
    return std::ranges::all_of(seats, [](const Seat& seat) { return seat.hasLeft || !seat.player; });
}

void Room::TellText(const Seat& seat, const std::string& method, const std::string& argument) const {
    if (seat.player) _server.hubs.SendText(seat.player, "GameplayHub", method, argument);
}

void Room::Start(Seat& seat) {
    // A second Start from somebody already here means that they have come back, and they are told
    // the state instead of beginning anew.
    if (seat.isHere) return TellState(seat);
    seat.isHere = true;
    if (Other(seat).isHere) return Begin();
    const double patience = Other(seat).hasLeft ? 0 : toArrive;
    // If the other side arrives first, the Later within Begin replaces this farewell.
    Later(patience, [this, &seat] { Tell(seat, "OpponentLeft", EmptyObject()); });
}

void Room::Call(const Seat& seat) const {
    Tell(seat, "Started", MatchStartInfo{_matchId, BoardState(SeenBy(seat)), seat.color, false});
}

void Room::Begin() {
    // Checked before either side pays: Stake would throw for an empty purse, possibly after the
    // other player's coins were already on the table.
    if (SmallerPurse() < game.board.MinBet) {
        for (const Seat& seat : seats) Tell(seat, "OpponentLeft", EmptyObject());
        return;
    }
    // Milliseconds and three random digits: 5000 ms and 42 give 5000042. It is never 0 from here
    // on, and hasEnded relies on that to tell a finished match from none at all.
    _matchId = UtcNow().milliseconds * 1000 + _server.chance.Below(1000);
    _board = FirstBoard(game.board);
    _state = State::Pause;
    _turns = 0;
    // Has to be zero before Stake below, which adds to it.
    _stake = 0;
    _doublings = 0;
    _cubeOwner = nullptr;
    Stake(game.board.MinBet);

    // With tutorials on, a novice gets white and so the first turn; otherwise chance decides. If
    // both are novices, the first seat has it.
    const auto novice = IsOn(_server, "tutorials") ? std::ranges::find_if(seats, IsNovice) : seats.end();
    Seat& white = novice == seats.end() ? seats[_server.chance.Below(2)] : *novice;
    white.color = CheckerColor::White;
    Other(white).color = CheckerColor::Black;
    // The ordered position serves one match only. It is meant as the player sees it, so it is
    // turned when one of the folk has white.
    if (const auto position = std::exchange(_server.rooms.nextPosition, {}))
        _board = white.player ? *position : Mirrored(*position);
    // Comes after the colours and the board are settled, because Call sends both.
    for (Seat& seat : seats) {
        seat.wantsRematch = false;
        seat.timeLeft = game.board.SecondsPerMatch * 1000;
        seat.result = {};
        if (seat.player) seat.player->Get<LastEnd>() = {};
        Call(seat);
        TellOfMascots(seat);
    }
    const bool canRead = game.board.AgainstTheClock && !(seats[0].player && seats[1].player);
    Await({&seats[0], &seats[1]}, canRead ? toRead : toArrive, [this, &white] { StartTurn(white); });
}

/// All else that players use is told with their rolls.
void Room::TellOfMascots(const Seat& seat) const {
    for (const Seat& owner : seats)
        for (const int item : ItemsInUse(_server, owner.id))
            if (ItemWithId(item).category == std::string_view("Mascots"))
                Tell(seat, "UsedVirtualItem", VirtualItemUsageInfo{item, {item}, owner.id});
}

/// For somebody who has lost the thread.
void Room::TellState(Seat& seat) {
    // Tells again what the client would have heard, in the same order, and changes nothing about
    // the match. Over without a match id means that none has begun yet, so there is nothing to
    // tell.
    if (hasEnded()) return _server.rooms.TellOfTheEnd(*seat.player);
    if (_state == State::Over) return;
    Call(seat);
    TellOfMascots(seat);
    // The cube has no owner yet when the first double was answered with another raise that is
    // still open.
    if (_doublings) Tell(seat, "DoubleResponse", AnswerOf(_cubeOwner ? *_cubeOwner : seat, DoubleState::Accept));
    if (_state == State::Answer && &seat == _asked) {
        // Offers come in the other side's turn.
        Tell(seat, "TurnStarted", TurnStartInfo{Other(seat).id, _turn.TimestampMs - 1, _turn.TimeoutMs});
        Tell(seat, "DoubleRequest", DoubleRequestInfo{CanDoubleAgain()});
    }
    // No turn is open here. StartClock will tell of it when the wait is over.
    if (_state == State::Pause || (_state == State::Answer && !_clock)) return;
    if (&seat == _mover && _state == State::Roll) TellOfDoubling(seat);
    Tell(seat, "TurnStarted", _turn);
    // The mover isn't told the dice: asking for them again gets the same roll from Roll.
    if (&seat != _mover && _state == State::Move) Tell(seat, "RolledDice", _roll);
}

void Room::TellOfDoubling(const Seat& seat) {
    _mayDouble = CanDouble(seat);
    Tell(seat, "CanDouble", DoubleInfo{_mayDouble, _mayDouble && OffersDouble(SeenBy(seat), up)});
}

void Room::StartTurn(Seat& seat) {
    _mover = &seat;
    // Somebody shut out may move without rolling, and that move must not be checked against the
    // dice of the turn before.
    _values.clear();
    ++_turns;
    TellOfDoubling(seat);
    // The client has to know that before its turn opens, or it rolls.
    Later(.15, [this] {
        StartClock(*_mover);
        _state = State::Roll;
        if (!_mover->player) Think();
    });
}

/// One of the folk is to move, and takes as long as a person.
void Room::Think() {
    const auto moment = [this] { return 1 + _server.chance.Below(1000) / 1000.; };
    constexpr int turnsInSilence = 7;
    // Counts the turns of both sides, so one of the folk comments on turns 7, 14 and so on, when
    // such a turn is theirs. The number passed is their lead in pips.
    if (_turns % turnsInSilence == 0) {
        const Board board = SeenBy(*_mover);
        Comment(_server, *this, *_mover, CountPips(board, GameplayPlayerType::Opponent) - CountPips(board, up));
    }
    Later(moment(), [this, moment] {
        // Leaves this chain: Offer sets a new action, and StartTurn calls Think again after the
        // answer.
        if (_mayDouble && OffersDouble(SeenBy(*_mover), up)) return Double(*_mover, DoubleState::Accept);
        Roll(*_mover);
        Later(moment(), [this] {
            const Play play = ChoosePlay(SeenBy(*_mover), _values, up);
            // Carries the resulting board as a client's move does, because Move compares it with
            // its own.
            MoveInfo move{{}, BoardState(play.Result)};
            for (const Pass& pass : play.Passes) move.Moves.push_back(Serialize(pass.From, pass.To));
            Move(*_mover, move);
        });
    });
}

DiceInfo Room::Roll(Seat& seat) {
    if (&seat != _mover || (_state != State::Roll && _state != State::Move))
        throw std::runtime_error("it isn't the player's turn to roll");
    // A repeated request gets the dice already thrown, so nobody can roll twice in a turn.
    if (_state == State::Move) return _roll;
    // Who is led through a first match begins with an easy roll, unless a test wants another.
    std::deque<int>& ordered = _server.chance.orders["dice"];
    if (_turns == 1 && IsOn(_server, "tutorials") && IsNovice(seat) && ordered.empty()) ordered = {6, 1};
    const int first = _server.chance.Die(), second = _server.chance.Die();
    _values = ValuesOfRoll(first, second);
    _roll = {{first, second}, ItemsInUse(_server, seat.id), seat.id};
    _state = State::Move;
    ++seat.result.rolls;
    for (const int item : _roll.ItemIds)
        if (!std::ranges::count(seat.result.itemsUsed, item)) seat.result.itemsUsed.push_back(item);
    Tell(Other(seat), "RolledDice", _roll);
    return _roll;
}

void Room::Preview(Seat& seat, const std::string& method, const PreviewMoveInfo& passes) {
    // Only passed on, with the points renumbered for the other side; the board stays as it is
    // until Move.
    if (&seat == _mover && _state == State::Move) Tell(Other(seat), method, PreviewMoveInfo{Mirrored(passes.Passes)});
}

void Room::Move(Seat& seat, const MoveInfo& move) {
    const Board before = SeenBy(seat);
    // A move without a roll is accepted only from somebody who is shut out.
    if (&seat != _mover || (_state != State::Move && !(_state == State::Roll && IsShutOut(before)))) return;
    const std::optional<Board> after = Follow(before, _values, move.Moves, up);
    Seat& other = Other(seat);
    // The passes are replayed on the server's own board, and the client's board must match the
    // outcome. The order counts: the client's board is converted only once it is known to be
    // valid. Any mismatch loses the match for the mover.
    if (!after || !IsValid(move.Board) || Board(move.Board) != *after)
        return End(other, EndGameReason::HackerInSetTurn);

    StopClock();
    _state = State::Pause;
    _board = seat.color == CheckerColor::White ? *after : Mirrored(*after);
    // The other side's checkers are negative: a bar that goes from 0 to -1 gives 0 - (-1) = 1 hit.
    const int hits = before[Board::EnemyBarIndex] - (*after)[Board::EnemyBarIndex];
    seat.result.hits += hits;
    if (seat.player) CountHits(_server, *seat.player, game.board.LevelId, hits);
    if (move.Moves.empty()) ++other.result.blocks;
    Tell(other, "OpponentMove", MoveInfo{Mirrored(move.Moves), BoardState(SeenBy(other))});
    // No pips left means that every checker is off. The other side has been sent the last move by
    // then.
    if (!CountPips(*after, up)) return End(seat, EndGameReason::NormalFinish);
    Await({&other}, toWatch, [this, &other] { StartTurn(other); });
}

void Room::Double(Seat& seat, DoubleState word) {
    // Until the clock runs, it is the word that led to the offer, told once more.
    if (_state == State::Answer && _clock && &seat == _asked && word != DoubleState::None) return Answer(word);
    // Accept has two meanings: from the mover before the roll it makes an offer, from the side
    // that is asked it takes one.
    if (_state == State::Roll && &seat == _mover && word == DoubleState::Accept && _mayDouble) Offer(seat);
}

/// One of the folk raises the stake again if the double looks like a mistake.
static DoubleState OpinionOf(const Board& board) {
    // Board as the asked side sees it. It raises again when it would itself have offered a double
    // here.
    if (!AcceptsDouble(board, up)) return DoubleState::Decline;
    return OffersDouble(board, up) ? DoubleState::Beaver : DoubleState::Accept;
}

void Room::Offer(Seat& seat) {
    StopClock();
    _state = State::Answer;
    _asked = &Other(seat);
    ++seat.result.offers;
    Tell(*_asked, "DoubleRequest", DoubleRequestInfo{CanDoubleAgain()});
    // The answering time starts only when the asked side is ready or the wait is over. Until then
    // the clock is empty, and Double takes no answer.
    Await({_asked}, toWatch, [this] {
        StartClock(*_asked);
        if (!_asked->player) Later(1.5, [this] { Answer(OpinionOf(SeenBy(*_asked))); });
    });
}

DoubleAnswerResponse Room::AnswerOf(const Seat& seat, DoubleState answer) const {
    return {ToText(answer), seat.id, _stake, _doublings, answer};
}

void Room::Answer(DoubleState answer) {
    StopClock();
    Seat& seat = *_asked;
    // Who declines doesn't hear it: there it would say that the opponent has declined.
    if (answer == DoubleState::Decline) {
        Tell(Other(seat), "DoubleResponse", AnswerOf(seat, answer));
        return End(Other(seat), EndGameReason::DeclineDoubleOffer);
    }
    // Decided before the stake and the count change, since CanDoubleAgain already reckons with the
    // raise to come. If it isn't possible, the answer counts as a plain acceptance.
    const bool isRaisedAgain = answer == DoubleState::Beaver && CanDoubleAgain();
    Stake(Raise());
    ++_doublings;
    ++seat.result.acceptances;
    if (isRaisedAgain) return Offer(seat);

    _state = State::Pause;
    // The cube goes to the side that isn't on turn, even after a second raise. The mover then
    // starts the turn over and, no longer allowed to double, can only roll.
    _cubeOwner = &Other(*_mover);
    for (const Seat& each : seats) Tell(each, "DoubleResponse", AnswerOf(*_cubeOwner, DoubleState::Accept));
    Await({_mover}, toWatch, [this] { StartTurn(*_mover); });
}

void Room::Resign(Seat& seat) {
    if (_state != State::Over) End(Other(seat), EndGameReason::ChoseToLose);
}

void Room::End(Seat& winner, EndGameReason reason) {
    // Whoever resigns, leaves or keeps silent instead of answering a double has declined it.
    const bool isDeclined = _state == State::Answer && &winner != _asked;
    // Clock, timer and pending action all go, so that no step planned earlier runs in a finished
    // match.
    StopClock();
    _timer.End();
    _action = nullptr;
    _state = State::Over;

    MatchWinType type = isDeclined ? MatchWinType::Normal : WinType(SeenBy(winner));
    // Under this rule a gammon or backgammon counts only once if nobody has doubled.
    const bool countsOnce = game.board.JacobyRule && !_doublings;
    const std::int64_t full = _stake * (countsOnce ? 1 : static_cast<int>(type));
    // No more than the loser can pay, whose stake is already on the table. With a stake of 100, a
    // smaller purse of 50 and 300 to win, 150 change hands: the loser settles at 100 - 150 = -50
    // and ends with 0, the winner gets 250.
    const std::int64_t coins = std::min({full, game.board.MaxBet, _stake + SmallerPurse()});
    ++winner.wins;
    for (Seat& seat : seats) {
        if (!seat.player) continue;
        const bool isWon = &seat == &winner;
        Settle(*seat.player, isWon ? _stake + coins : _stake - coins);
        seat.result.matchId = _matchId;
        seat.result.boardId = game.board.LevelId;
        seat.result.benchmarkId = game.benchmarkId;
        seat.result.bet = _stake;
        seat.result.coins = coins;
        seat.result.isWon = isWon;
        seat.result.winType = countsOnce ? MatchWinType::Normal : type;
    }
    // Only the message to the clients carries this type; the results filled in above hold Normal.
    if (countsOnce && type != MatchWinType::Normal) type = MatchWinType::JacobyNormal;
    const bool canRematch = !game.benchmarkId && reason != EndGameReason::OpponentLeave;
    for (Seat& seat : seats) {
        if (!seat.player) continue;
        const int xp = Finish(_server, *seat.player, seat.result);
        const MatchEndInfo end{
            coins,     winner.id,        0,    xp,    canRematch, HasQuestToCollect(_server, *seat.player),
            seat.wins, Other(seat).wins, type, reason};
        // Kept with the player after the message is sent; Begin and the constructor empty it for
        // the next match.
        seat.player->Get<LastEnd>().Told = std::make_shared<MatchEndInfo>(end);
        Tell(seat, "Ended", end);
        ShowWallet(_server, *seat.player);
    }
}

/// Before the first turn nobody has lost: who has just got up may not even know that there is another match.
void Room::CallOff(const Seat& left) {
    _state = State::Over;
    for (const Seat& seat : seats) {
        if (!seat.player) continue;
        // Exactly the stake goes back, so nobody wins or loses.
        Settle(*seat.player, _stake);
        ShowWallet(_server, *seat.player);
    }
    MatchEndInfo end;
    end.WinnerId = left.id;
    end.EndReason = EndGameReason::OpponentLeave;
    Tell(left, "Ended", end);
}

void Room::Rematch(Seat& seat) {
    Seat& other = Other(seat);
    // Begin clears the wish again, so a repeated request within the same pause does nothing.
    if (_state != State::Over || seat.wantsRematch || !seat.isHere || !other.isHere || game.benchmarkId) return;
    seat.wantsRematch = true;
    // One of the folk agrees after a second. Between two players the first wish is passed on, and
    // the second one begins the match.
    if (!other.player) return Later(1, [this] { Begin(); });
    if (other.wantsRematch) return Begin();
    Tell(other, "PlayAgain", EmptyObject());
}

void Room::Leave(Seat& seat) {
    // The count is 0 until the first turn, and then CallOff returns the stakes. After End the
    // state is Over, so only one of the two pays out.
    if (_state != State::Over && _turns) End(Other(seat), EndGameReason::OpponentLeave);
    if (_state != State::Over) CallOff(Other(seat));
    // Also stops a rematch that one of the folk has just agreed to, which would otherwise begin
    // without the player.
    _timer.End();
    seat.isHere = false;
    seat.hasLeft = true;
    Tell(Other(seat), "OpponentLeft", EmptyObject());
}

/// The time of day may be changed in the middle of a turn.
static double RealTime() { return engine::Stage::current().clock().realTime(); }

void Room::StartClock(Seat& seat) {
    const std::int64_t time = game.board.AgainstTheClock ? seat.timeLeft : TimePerMove();
    _timed = &seat;
    _timedSince = RealTime();
    // At least a millisecond after the turn before, even if the time of day was set back: after
    // 5000, a clock showing 4000 gives 5001.
    const std::int64_t start = std::max(UtcNow().milliseconds, _turn.TimestampMs + 1);
    _turn = {seat.id, start, start + time};
    for (const Seat& each : seats) Tell(each, "TurnStarted", _turn);
    // The clients are told the time without the grace: a turn of 30000 ms ends the match after
    // 31.5 s.
    _clock = engine::Stage::current().After(static_cast<double>(time) / 1000 + grace, [this, &seat] {
        End(Other(seat), game.board.AgainstTheClock ? EndGameReason::MatchTimeOut : EndGameReason::MoveTimeOut);
        // This callback doesn't pass through GoOn, which saves after the other steps.
        _server.players.Save();
    });
}

void Room::StopClock() {
    const auto used = static_cast<std::int64_t>(1000 * (RealTime() - _timedSince));
    // Has to come before the clock is ended. A clock that isn't running costs nothing, so Answer
    // and then Offer may both stop it. The grace can't push the rest below 0.
    if (_clock) _timed->timeLeft = std::max<std::int64_t>(_timed->timeLeft - used, 0);
    _clock.End();
}

/// More in a player's first match.
std::int64_t Room::TimePerMove() const {
    const bool isFirst = std::ranges::any_of(seats, IsNovice);
    // The longest of the three applies, and to both sides, even if only one of them is a novice.
    return 1000 * std::max({game.board.SecondsPerMove, isFirst ? secondsOfFirstMoves : 0, _server.rooms.shortestTurn});
}

bool Room::CanDouble(const Seat& seat) const {
    // Nobody doubles before the very first roll. The last two conditions make sure that Raise is
    // more than 0.
    return IsOn(_server, "double") && _turns > 1 && (!_cubeOwner || _cubeOwner == &seat) && _doublings < highestCube &&
           _stake < game.board.MaxBet && SmallerPurse() > 0;
}

bool Room::CanDoubleAgain() const {
    // Strictly less, so that something is left after this raise: with a stake of 100 and a smaller
    // purse of 100 it is false.
    return _doublings + 1 < highestCube && Raise() < std::min(SmallerPurse(), game.board.MaxBet - _stake);
}

// Can be less than a true double: a stake of 100 and a smaller purse of 60 give 60.
std::int64_t Room::Raise() const { return std::min({_stake, SmallerPurse(), game.board.MaxBet - _stake}); }

std::int64_t Room::SmallerPurse() const {
    return std::min(CoinsOf(_server, seats[0].id), CoinsOf(_server, seats[1].id));
}

void Room::Stake(std::int64_t amount) {
    // One side's share, not the sum on the table. The amount must not exceed the smaller purse, or
    // the payment throws; Begin's check and Raise see to that.
    _stake += amount;
    for (const Seat& seat : seats) {
        if (!seat.player) continue;
        practice::Stake(*seat.player, amount);
        ShowWallet(_server, *seat.player);
    }
}

Board Room::SeenBy(const Seat& seat) const { return seat.color == CheckerColor::White ? _board : Mirrored(_board); }

void Room::Later(double seconds, std::function<void()> action) {
    // A new step replaces the one still pending. Clearing the flags keeps a late Ready, meant for
    // the old step, from setting off the new one early.
    for (Seat& seat : seats) seat.isAwaited = false;
    _action = std::move(action);
    _timer = engine::Stage::current().After(seconds, [this] { GoOn(); });
}

void Room::Await(std::initializer_list<Seat*> whom, double seconds, std::function<void()> action) {
    // Goes before the flags are set, because Later clears them.
    Later(seconds, std::move(action));
    for (Seat* seat : whom) seat->isAwaited = seat->player;
    // If only the folk are waited for, the action runs at once, inside this call. Callers
    // therefore have their own state ready before it and do nothing afterwards.
    if (std::ranges::none_of(seats, &Seat::isAwaited)) GoOn();
}

void Room::Ready(Seat& seat) {
    // Counts once for each wait; the last awaited player to be ready sets off the step.
    if (std::exchange(seat.isAwaited, false) && !Other(seat).isAwaited) GoOn();
}

void Room::GoOn() {
    _timer.End();
    // Taken out before it runs, because the action may plan the next step and would otherwise
    // overwrite itself while running.
    if (const auto action = std::exchange(_action, nullptr)) action();
    _server.players.Save();
}

}  // namespace game::practice
