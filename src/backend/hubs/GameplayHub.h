/*
 * Offers a match as a set of subjects to listen to and a few messages to send. Subjects fire when
 * the server calls the method tied to them, and they belong to the hub, so listeners needn't
 * subscribe again after a reconnection. The senders return nothing.
 */
#pragma once

#include "backend/PlayerStatusMessage.h"
#include "backend/hubs/HubBase.h"
#include "backend/records/DiceInfo.h"
#include "backend/records/DoubleAnswerResponse.h"
#include "backend/records/DoubleInfo.h"
#include "backend/records/DoubleRequestInfo.h"
#include "backend/records/EmoticonRequest.h"
#include "backend/records/MatchEndInfo.h"
#include "backend/records/MatchStartInfo.h"
#include "backend/records/MoveInfo.h"
#include "backend/records/PongTO.h"
#include "backend/records/PreviewMoveInfo.h"
#include "backend/records/TurnStartInfo.h"
#include "backend/records/VirtualItemUsageInfo.h"
#include "backend/records/VirtualItemUseInfo.h"

namespace game {

/// A running match.
class GameplayHub final : public HubBase {
public:
    GameplayHub();

    /// The answer comes as OnPong.
    void Ping(std::int64_t time);
    // Sent once and not repeated: without a connection it is lost, and the caller isn't told.
    void SendEmoticon(std::int64_t userId, int emoticonId);
    void PlayerActivityStatus(std::int64_t userId, PlayerStatusMessage status);

    engine::Subject<MatchStartInfo> OnMatchStarted;
    engine::Subject<TurnStartInfo> OnTurnStarted;
    // These carry no data. Whatever argument the server sends along is ignored, so it can't fail
    // to be read.
    engine::Subject<engine::Unit> OnBeginMatchEnd, OnOpponentLeft, OnPlayAgain;
    // Members that couldn't be read have their defaults here, so a listener can't tell them from
    // real ones.
    engine::Subject<MatchEndInfo> OnMatchEnded;
    engine::Subject<MoveInfo> OnOpponentMove;
    engine::Subject<DiceInfo> OnRollDice;
    engine::Subject<DoubleInfo> OnCanDouble;
    engine::Subject<DoubleAnswerResponse> OnDoubleResponse;
    engine::Subject<DoubleRequestInfo> OnDoubleRequest;
    engine::Subject<VirtualItemUsageInfo> OnUsedVirtualItem, OnUnusedVirtualItem;
    engine::Subject<EmoticonRequest> OnEmoticonReceived;
    engine::Subject<PongTO> OnPong;
    // Both bring the same type, so a listener that serves the two must remember which one it
    // heard.
    engine::Subject<PreviewMoveInfo> OnPass, OnUndo;

    /// Says that the player uses an item, in a way that the server can trust.
    static VirtualItemUseInfo CreateVirtualItemWithHash(std::int64_t userId, int itemId);
};

}  // namespace game
