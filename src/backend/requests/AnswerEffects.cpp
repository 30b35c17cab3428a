/*
 * Looks at the concrete type of a request and applies what its answer brings: a login's session, a
 * hold on the wallet, an emptied spin or cards turned round. Each step casts the request and
 * passes over it when it is of another type, so one call goes through them all.
 */
#include "backend/requests/AnswerEffects.h"

#include <stdexcept>

#include "backend/http/RequestBase.h"
#include "backend/requests/BlackJackCasinoHitRequest.h"
#include "backend/requests/BlackJackCasinoSplitRequest.h"
#include "backend/requests/BlackjackCasinoPlayRequest.h"
#include "backend/requests/BlackjackCasinoStandRequest.h"
#include "backend/requests/CollectMegaBonusRequest.h"
#include "backend/requests/MobileLoginApiRequest.h"
#include "backend/requests/RequestDefaults.h"
#include "backend/requests/SpinSlotsRequest.h"
#include "contexts/Contexts.h"
#include "contexts/GameInfo.h"
#include "gameinfo/WalletHolds.h"
#include "util/Guid.h"

namespace game {

// Null when the request is of another type, which callers use as their test.
template <class TRequest>
static Request<TRequest>* As(RequestBase& request) {
    return dynamic_cast<Request<TRequest>*>(&request);
}

static void StartSession(const std::string& guid) {
    const std::optional<Guid> session = Guid::Parse(guid);
    if (!session) throw std::runtime_error("The answer to a login has no session.");
    // A default Guid parses well but doesn't replace the session known before.
    if (*session != Guid()) SessionGuid(guid);
}

/// The casino tells the last card first.
template <class TRequest>
static void FlipCards(RequestBase& request) {
    const auto play = As<TRequest>(request);
    if (!play) return;
    BlackjackGameStateData& state = play->Response;
    // Reverses the lists in place, so a second call on the same answer would bring the old order
    // back.
    for (auto* cards : {&state.Dealer.Cards, &state.Player.RightHand.Cards, &state.Player.LeftHand.Cards})
        std::ranges::reverse(*cards);
}

void ApplyAnswer(RequestBase& request, Contexts& contexts) {
    if (const auto login = As<MobileLoginApiRequest>(request)) StartSession(login->Response.Guid);
    if (const auto bonus = As<CollectMegaBonusRequest>(request); bonus && bonus->Response.Success)
        HoldWallet(contexts.gameInfo(), WalletHolder::MegaBonus);
    // Whoever reads a refused spin afterwards finds default values.
    if (const auto spin = As<SpinSlotsRequest>(request); spin && spin->isRefused()) spin->Response = {};
    FlipCards<BlackjackCasinoPlayRequest>(request);
    FlipCards<BlackJackCasinoHitRequest>(request);
    FlipCards<BlackjackCasinoStandRequest>(request);
    FlipCards<BlackJackCasinoSplitRequest>(request);
}

}  // namespace game
