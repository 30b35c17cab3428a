/*
 * Connects the game's request manager to a practice server in the same process and checks what
 * happens when an answer is lost or a session is unknown. A small purchase of its own goes out
 * through the simulated network, takes ten coins on the server and returns the purse. Frames move
 * the network and the game by hand, so waiting costs no real time.
 */
#include "TemporaryFolder.h"
#include "backend/http/RequestManager.h"
#include "backend/records/CoinsUpdateData.h"
#include "backend/requests/RequestDefaults.h"
#include "contexts/Contexts.h"
#include "contexts/GameFlow.h"
#include "engine/Stepped.h"
#include "engine/net/Network.h"
#include "practice/Session.h"
#include "server/Answer.h"
#include "server/Command.h"
#include "server/PracticeServer.h"

using testing::ElementsAre;

namespace game::practice {
namespace {

struct BuyRequest {
    // Set once, when the purchase is created. It is the only field sent, so a new purchase differs
    // from an earlier one by its time.
    std::string Time = UtcTimeStamp();

    using Answer = CoinsUpdateData;
    static constexpr RequestTarget target{RequestType::BACKEND, CommandAlias::Purchase, "/test/buy?api_token="};
    static const RecordType type;
};

// Stands outside the struct because offsetof needs the complete type.
constexpr RecordField fields[] = {{"time", offsetof(BuyRequest, Time), &valueType<std::string>, FieldMode::Plain}};
const RecordType BuyRequest::type{"BuyRequest", fields};

const Answer<BuyRequest> buy([](Call& call, const BuyRequest&) {
    auto& coins = call.player->Get<CoinsUpdateData>();
    // There is no lower limit, so every time this runs it shows in the purse, which begins at 0.
    coins.Wallet -= 10;
    return coins;
});

/// The game's requests, answered by the practice server.
class ClientTests : public Stepped {
protected:
    ClientTests() {
        server.players.Create().Get<Session>().Guid = "0f8fad5b-d9cb-469f-a165-70867728950e";
        server.players.Save();
        // The same guid on both sides makes the client this player.
        SessionGuid("0f8fad5b-d9cb-469f-a165-70867728950e");
        network.server = &server.http;
    }
    ~ClientTests() override { SessionGuid(""); }

    void Buy(int frames) {
        // The answer is listened for only during this call, so the frames must be enough for it to
        // arrive.
        const engine::Subscription answer = requests.Send(BuyRequest())(
            [this](const Request<BuyRequest>& request) { wallet.push_back(request.Response.Wallet); });
        for (; frames > 0; --frames) {
            network.RunFrame();
            Frame();
        }
    }

    // The order counts: the server needs the folder, and the request manager needs the contexts,
    // the core and the server's address.
    TemporaryFolder folder;
    engine::Network network{stage.clock()};
    PracticeServer server{{.dataFolder = folder.path()}};
    Contexts contexts;
    WebRequestCore core{contexts};
    RequestManager requests{contexts, core, server.http.url()};
    std::vector<std::int64_t> wallet;
};

}  // namespace

TEST_F(ClientTests, APurchaseWhoseAnswerIsLostIsPaidOnce) {
    Command::Run(server, "delay /test/buy 20");
    Buy(180);
    // The same purchase has arrived twice. Had both been carried out, the first purse below would
    // be -20 and not -10.
    EXPECT_EQ(server.received().size(), 2);
    Buy(2);
    EXPECT_THAT(wallet, ElementsAre(-10, -20));
}

TEST_F(ClientTests, AStrangersSessionEnds) {
    SessionGuid("7c9e6679-7425-40de-944b-e07fc1f90ae7");
    Buy(2);
    EXPECT_TRUE(contexts.gameFlow().hasSessionExpired());
}

}  // namespace game::practice
