/*
 * Ties the names of the server's methods in a match to the subjects that the game listens to, and
 * sends the player's own messages the other way. The constructor does all the tying, and from then
 * on HubBase finds the right subject for each call. The end of a match goes through ReadEnd
 * instead of the usual reading.
 */
#include "backend/hubs/GameplayHub.h"

#include <boost/json.hpp>

#include "backend/records/PingTO.h"
#include "backend/records/PlayerStatusRequest.h"
#include "backend/requests/Signatures.h"
#include "util/Logger.h"

namespace game {

/// The end of a match is told only once: what can't be read of it keeps its default.
static MatchEndInfo ReadEnd(const boost::json::value& argument) {
    // What isn't an object at all gives an end with nothing but defaults, and the match ends all
    // the same.
    MatchEndInfo end;
    if (!argument.is_object()) return end;
    for (const auto& [key, value] : argument.get_object()) {
        try {
            // Each member is read as an object of its own into the same result. One that throws is
            // logged, and those before and after it still count.
            ReadJson(boost::json::object{{key, value}}, &end, valueType<MatchEndInfo>);
        } catch (const std::exception& failure) {
            Logger(typeid(GameplayHub)).Warning("A match has ended, but {0}", failure.what());
        }
    }
    return end;
}

GameplayHub::GameplayHub() : HubBase("GameplayHub") {
    Register("Started", OnMatchStarted);
    Register("TurnStarted", OnTurnStarted);
    Register("BeginMatchEnd", OnBeginMatchEnd);
    Register("OpponentLeft", OnOpponentLeft);
    Register("PlayAgain", OnPlayAgain);
    // An error takes the log along to the server.
    Register<engine::Unit>("SendLogs", [](const engine::Unit&) {
        static const Logger logger(typeid(GameplayHub));
        logger.Error("<color=green>SendLogs received</color>");
    });
    // Register would read the argument as a whole, and one bad member would make Receive drop the
    // message. Listen hands over the raw JSON, so that ReadEnd can save the rest.
    Listen("Ended", [this](const boost::json::value& end) { OnMatchEnded.Next(ReadEnd(end)); }).Forget();
    Register("OpponentMove", OnOpponentMove);
    Register("RolledDice", OnRollDice);
    Register("CanDouble", OnCanDouble);
    Register("DoubleResponse", OnDoubleResponse);
    Register("DoubleRequest", OnDoubleRequest);
    Register("UsedVirtualItem", OnUsedVirtualItem);
    Register("UnusedVirtualItem", OnUnusedVirtualItem);
    Register("UseEmoticon", OnEmoticonReceived);
    Register("Pong", OnPong);
    Register("Pass", OnPass);
    Register("Undo", OnUndo);
}

void GameplayHub::Ping(std::int64_t time) {
    // The answer to this call and a Pong that the server calls by itself end up in the same
    // subject. Without a connection the ping is dropped, as the returned 0 is not looked at.
    CallServer({.method = "Ping",
                .argument = WriteJson(PingTO{time}),
                .onResult = [this](const boost::json::value& pong) { OnPong.Next(ReadJson<PongTO>(pong)); }});
}

void GameplayHub::SendEmoticon(std::int64_t userId, int emoticonId) {
    CallServer({.method = "UseEmoticon", .argument = WriteJson(EmoticonRequest{userId, emoticonId})});
}

void GameplayHub::PlayerActivityStatus(std::int64_t userId, PlayerStatusMessage status) {
    CallServer({.method = "PlayerActivityStatus", .argument = WriteJson(PlayerStatusRequest{userId, status})});
}

VirtualItemUseInfo GameplayHub::CreateVirtualItemWithHash(std::int64_t userId, int itemId) {
    // The user's id goes into the hash, and what is returned has just the item and that hash.
    return {itemId, ItemHash(userId, itemId)};
}

}  // namespace game
