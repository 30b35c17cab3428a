/*
 * Answers what the client sends over the gameplay hub during a match, and one player hub call
 * about the opponent. Most calls go through TableCall, which finds the caller's room and seat and
 * hands both to a short function; that function converts or checks what was sent and leaves the
 * play itself to Room. Leaving a match and asking for the opponent's data look up the room
 * themselves, because they treat a missing room differently.
 */
#include "backend/records/DiceInfo.h"
#include "backend/records/EmptyObject.h"
#include "backend/records/MatchingData.h"
#include "backend/records/MoveInfo.h"
#include "backend/records/PlayerRankData.h"
#include "backend/records/PlayerStatusRequest.h"
#include "backend/records/PreviewMoveInfo.h"
#include "backend/records/RollDiceInfo.h"
#include "backend/records/VirtualItemUsageInfo.h"
#include "backend/records/VirtualItemUseInfo.h"
#include "backend/requests/BotMoveRequest.h"
#include "backend/requests/Signatures.h"
#include "server/Answer.h"
#include "server/HubAnswer.h"
#include "server/Hubs.h"
#include "server/PracticeServer.h"
#include "server/answers/Items.h"
#include "server/answers/Profile.h"
#include "server/answers/Wallet.h"
#include "util/Enum.h"

namespace game::practice {

namespace {

/// What somebody who sits at a table does there.
template <class TArgument, class TResult = void>
class TableCall : HubAnswer<TArgument, TResult> {
public:
    using Function = std::function<TResult(Room&, Seat&, const TArgument&)>;

    // Looks up the room anew on every call, so the given function never runs without one. If there
    // is no room, the player is told of the end and the client gets a default result, for Roll an
    // empty DiceInfo. The seat is dereferenced at once: a room found for a player must have a seat
    // for that player.
    TableCall(std::string_view method, Function give)
        : HubAnswer<TArgument, TResult>("GameplayHub", method, [give](HubClient& client, const TArgument& sent) {
              Room* room = client.server.rooms.Find(client.player);
              if (room) return give(*room, *room->SeatOf(client.player), sent);
              client.server.rooms.TellOfTheEnd(client.player);
              return TResult();
          }) {}
};

}  // namespace

static const TableCall<Guid> start("Start", [](Room& room, Seat& seat, const Guid&) {
    // A seat can be without a player, so the pointer is tested. The payment comes before
    // room.Start, which therefore finds it already made.
    if (seat.player) PayPromise(*seat.player);
    room.Start(seat);
});

static const TableCall<EmptyObject> ready("Ready",
                                          [](Room& room, Seat& seat, const EmptyObject&) { room.Ready(seat); });

/// Whatever dice the client claims to have, the server knows.
static const TableCall<RollDiceInfo, DiceInfo> roll("Roll", [](Room& room, Seat& seat, const RollDiceInfo&) {
    return room.Roll(seat);
});

// Pass and Undo take the same path through Room::Preview; the method name handed along is what
// tells them apart.
static const TableCall<PreviewMoveInfo> pass("Pass", [](Room& room, Seat& seat, const PreviewMoveInfo& passes) {
    room.Preview(seat, "Pass", passes);
});
static const TableCall<PreviewMoveInfo> undo("Undo", [](Room& room, Seat& seat, const PreviewMoveInfo& passes) {
    room.Preview(seat, "Undo", passes);
});
static const TableCall<MoveInfo> move("Move",
                                      [](Room& room, Seat& seat, const MoveInfo& move) { room.Move(seat, move); });

// The client sends its word as text, which is turned into a DoubleState before the room sees it.
static const TableCall<std::string> raise("DoubleRequest", [](Room& room, Seat& seat, const std::string& word) {
    room.Double(seat, ToEnum(word, DoubleState::None));
});

static const TableCall<EmptyObject> resign("EndMatch",
                                           [](Room& room, Seat& seat, const EmptyObject&) { room.Resign(seat); });
static const TableCall<Guid> rematch("Rematch", [](Room& room, Seat& seat, const Guid&) { room.Rematch(seat); });

// The id has to be that of the present room. A late message about an earlier match thus doesn't
// take the player out of a new one, and without a room nothing happens at all.
static const HubAnswer<Guid, void> finish("GameplayHub", "FinishMatching", [](HubClient& client, const Guid& id) {
    const Room* room = client.server.rooms.Find(client.player);
    if (room && room->id == id) client.server.rooms.Leave(client.player);
});

// Checks first and tells afterwards: an id of zero or less, or a hash that doesn't fit this seat
// and item, ends in a 403 before anybody hears of it. Then all seats are told, the sender's own
// included.
static void TellOfItem(Room& room, const Seat& seat, const VirtualItemUseInfo& use, const std::string& method) {
    if (use.ItemId <= 0 || use.Hash != ItemHash(seat.id, use.ItemId)) throw Refusal(403);
    for (const Seat& each : room.seats)
        room.Tell(each, method, VirtualItemUsageInfo{use.ItemId, {use.ItemId}, seat.id});
}

static const TableCall<VirtualItemUseInfo> use("UseVirtualItem",
                                               [](Room& room, Seat& seat, const VirtualItemUseInfo& use) {
                                                   TellOfItem(room, seat, use, "UsedVirtualItem");
                                               });
static const TableCall<VirtualItemUseInfo> unuse("UnuseVirtualItem",
                                                 [](Room& room, Seat& seat, const VirtualItemUseInfo& use) {
                                                     TellOfItem(room, seat, use, "UnusedVirtualItem");
                                                     // This must stay second. TellOfItem throws on a
                                                     // wrong hash, and the player then keeps wearing the
                                                     // item.
                                                     TakeOff(*seat.player, use.ItemId);
                                                 });

/// Who shows no board gets no move. At a table the server plays by itself.
static const Answer<BotMoveRequest> botMove([](Call&, const BotMoveRequest&) { return MoveInfo(); });

/// The clock runs whether the player watches or not.
static const HubAnswer<PlayerStatusRequest, void> status("GameplayHub", "PlayerActivityStatus",
                                                         [](HubClient&, const PlayerStatusRequest&) {});

// The call itself returns nothing; the data travels back as a separate message,
// OpponentDataReceived. DetailsOf and CoinsOf take the ids of players and of the inn's folk alike,
// so it doesn't matter who sits opposite.
static const HubAnswer<MatchingData, void> rank(
    "PlayerHub", "GetOpponentData", [](HubClient& client, const MatchingData&) {
        Room* room = client.server.rooms.Find(client.player);
        if (!room) return;
        const std::int64_t id = room->Other(*room->SeatOf(client.player)).id;
        client.server.hubs.Send(
            client.player, "PlayerHub", "OpponentDataReceived",
            PlayerRankData{id, DetailsOf(client.server, id).RankInGame, CoinsOf(client.server, id)});
    });

}  // namespace game::practice
