/*
 * Runs a whole practice server frame by frame and checks that a client is paid once, whatever is
 * repeated, lost, damaged or restarted. The fixture makes one player whose session is guid; Ask
 * posts a request, lets some frames pass and returns what came back. The bonus request tells the
 * wallet in its answer, so many tests read there what the server has done. Players outlive a
 * restart through the data folder, which Start hands to each new server.
 */
#include "server/PracticeServer.h"

#include "TemporaryFolder.h"
#include "backend/records/CoinsUpdateData.h"
#include "backend/records/EventsUpdate.h"
#include "backend/requests/BootstrapRequest.h"
#include "engine/Stepped.h"
#include "engine/net/Network.h"
#include "engine/platform/Files.h"
#include "practice/Session.h"
#include "server/Answer.h"
#include "server/Command.h"

using namespace engine;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

namespace game::practice {
namespace {

/// A request that pays coins.
struct TestBonus {
    int Amount = 0;

    using Answer = CoinsUpdateData;
    static constexpr RequestTarget target{RequestType::BACKEND, CommandAlias::FBInit, "/test/bonus?api_token="};
    static const RecordType type;
};

constexpr RecordField fields[] = {{"amount", offsetof(TestBonus, Amount), &valueType<int>, FieldMode::Plain}};
const RecordType TestBonus::type{"TestBonus", fields};

// The wallet is raised before the checks, so 101 throws when the player is already changed and the
// server has to undo it. Exactly 100 pays and also leaves an event for the client.
const Answer<TestBonus> bonus([](Call& call, const TestBonus& request) {
    auto& coins = call.player->Get<CoinsUpdateData>();
    coins.Wallet += request.Amount;
    if (request.Amount > 100) throw std::runtime_error("too much");
    if (request.Amount == 100) call.player->Get<EventsUpdate>().UpdXp = true;
    return coins;
});

class PracticeServerTests : public Stepped {
protected:
    PracticeServerTests() {
        Start();
        server->players.Create().Get<Session>().Guid = guid;
        // Saved at once, since a restart finds only those players that are in the folder.
        server->players.Save();
    }

    void Start() {
        const int port = server ? server->http.port() : 0;
        // The old server must be gone before the new one takes the same port and folder, so the
        // port is read before this line. The pointer in network has to be renewed afterwards.
        server.reset();
        server = std::make_unique<PracticeServer>(PracticeServer::Settings{.port = port, .dataFolder = _folder.path()});
        network.server = &server->http;
    }

    void Frames(int count) {
        for (; count > 0; --count) {
            network.RunFrame();
            Frame();
        }
    }

    /// The answer, or the status without one; "" if there is none after so many frames.
    std::string Ask(const std::string& path, const std::string& body, int frames = 1) {
        // Declared before call, whose callback writes to it. The call ends on return, so an answer
        // that takes more frames isn't read, although the server may have done the work.
        std::string text;
        const HttpCall call({server->http.url() + "/api" + path, "POST", {}, body}, [&](const HttpAnswer& answer) {
            text = answer.isSuccess() ? answer.body : std::to_string(answer.status);
        });
        Frames(frames);
        return text;
    }
    std::string AskForBonus(int amount, int time, int frames = 1) {
        // The same amount and time sent again are a repeat of one request. A new time makes a new
        // request, so a test raises it to be paid again.
        return Ask("/test/bonus?api_token=" + guid,
                   R"({"amount":")" + std::to_string(amount) + R"(","time":")" + std::to_string(time) + R"("})",
                   frames);
    }

    const std::string guid = "0f8fad5b-d9cb-469f-a165-70867728950e";
    Network network{stage.clock()};
    std::unique_ptr<PracticeServer> server;
    TemporaryFolder _folder;
};

}  // namespace

TEST_F(PracticeServerTests, ARepeatedRequestPaysOnceEvenAfterARestart) {
    const std::string first = R"({"wallet":5,"status":"ok"})", second = R"({"wallet":10,"status":"ok"})";
    // Time 1 pays 5 once although it is sent three times, the last after a restart. Time 2 then
    // brings the wallet to 10.
    EXPECT_EQ(AskForBonus(5, 1), first);
    EXPECT_EQ(AskForBonus(5, 1), first);
    Start();
    EXPECT_EQ(AskForBonus(5, 1), first);
    EXPECT_EQ(AskForBonus(5, 2), second);
    EXPECT_EQ(server->players.WithSession(guid)->id(), 1000);
    EXPECT_EQ(server->players.Create().id(), 1001);

    server->players.WithSession(guid)->Get<Session>().Guid = "another";
    // This very request got its 10 a moment ago, but the old guid finds no player now, so the
    // remembered answer isn't given.
    EXPECT_EQ(AskForBonus(5, 2), R"({"status":"error","code":401})") << "that session is over";
}

TEST_F(PracticeServerTests, AFailedRequestChangesNothing) {
    // 101 is added before the throw. Had that stayed, the next answer would show 106 and not 5.
    EXPECT_EQ(AskForBonus(101, 1), "500");
    EXPECT_THAT(complaints, ElementsAre(HasSubstr("too much")));
    EXPECT_EQ(AskForBonus(5, 2), R"({"wallet":5,"status":"ok"})");
}

TEST_F(PracticeServerTests, OnlyKnownPlayersAreAnswered) {
    EXPECT_EQ(Ask("/test/bonus?api_token=", "{}"), R"({"status":"error","code":401})");
    EXPECT_EQ(Ask("/unknown", "{}"), "404");
    for (const char* nonsense : {"", "{", "[]", "&&=", "{\"amount\":{}}"})
        Ask("/test/bonus?api_token=" + guid, nonsense);
    EXPECT_EQ(AskForBonus(5, 1), R"({"wallet":5,"status":"ok"})");
}

TEST_F(PracticeServerTests, FilesAreNamedByTheAddressThatAClientKnows) {
    const std::string path = server->http.url() + "/api" + BootstrapRequest::target.path;
    struct Case {
        HttpFields headers;
        std::string address;
    };
    for (const Case& expected :
         {Case{{}, server->http.url()}, Case{{{"Host", "inn.local:8080"}}, "http://inn.local:8080"},
          Case{{{"Origin", "https://inn.example"}}, "https://inn.example"}}) {
        std::string text;
        const HttpCall call({path, "POST", expected.headers}, [&](const HttpAnswer& answer) { text = answer.body; });
        Frames(1);
        EXPECT_THAT(text, HasSubstr('"' + expected.address + "/bundles\""));
    }
}

TEST_F(PracticeServerTests, ThePageNamesItsOwnAddress) {
    const TemporaryFolder page;
    WriteFile(page / "index.html", "ADDRESS/picture.png");
    // The packed copy doesn't hold the client's address, so the plain page has to be served
    // although the client accepts gzip.
    WriteFile(page / "index.html.gz", "packed");
    PracticeServer inn({.dataFolder = _folder.path(), .pageFolder = page.path()});
    network.server = &inn.http;
    std::string text;
    const HttpFields headers{{"Host", "inn.local:8080"}, {"Accept-Encoding", "gzip"}};
    const HttpCall call({inn.http.url() + "/?from=chat", "GET", headers},
                        [&](const HttpAnswer& answer) { text = answer.body; });
    Frames(2);
    EXPECT_EQ(text, "http://inn.local:8080/picture.png");
}

TEST_F(PracticeServerTests, EventsComeWithTheNextAnswer) {
    EXPECT_THAT(AskForBonus(100, 1), HasSubstr(R"("upd_xp":true)"));
    EXPECT_EQ(AskForBonus(1, 2), R"({"wallet":101,"status":"ok"})");

    auto& events = server->players.WithSession(guid)->Get<EventsUpdate>();
    events.UpdXp = events.SwitchSession = true;
    // A body without a time can't be known as a repeat. So upd_xp is told but stays pending, and
    // switch_session is held back; the request with time 3 gets both.
    EXPECT_THAT(Ask("/test/bonus?api_token=" + guid, "{}"),
                AllOf(HasSubstr(R"("upd_xp":true)"), HasSubstr(R"("switch_session":false)")))
        << "it can't be given again, if it is lost";
    EXPECT_THAT(AskForBonus(1, 3), AllOf(HasSubstr(R"("upd_xp":true)"), HasSubstr(R"("switch_session":true)")));

    // Whoever asks for what has changed would ask again and again.
    events.UpdCoins = std::make_shared<CoinsUpdateData>();
    events.UpdStore = events.UpdL = true;
    // Each path returns the very thing that its event announces, so the event is left out of that
    // answer.
    for (const auto& [path, news] : {std::pair("/wallet", R"("upd_coins":{)"),
                                     {"/tryGetStore", R"("upd_store":true)"},
                                     {"/locations/get", R"("upd_l":true)"}})
        EXPECT_THAT(Ask(path + ("?api_token=" + guid), "{}"), Not(HasSubstr(news)));
}

TEST_F(PracticeServerTests, ThingsGoWrongOnDemand) {
    Command::Run(*server, "fail /test/bonus 2");
    // Both failures come before any payment: the third try has the same time and still pays its 1.
    EXPECT_EQ(AskForBonus(1, 1), "500");
    EXPECT_EQ(AskForBonus(1, 1), "500");
    EXPECT_EQ(AskForBonus(1, 1), R"({"wallet":1,"status":"ok"})");

    Command::Run(*server, "delay * 2");
    // 19 frames are too few for this delay, yet the coin is paid. The repeat is answered within
    // one frame with the same 2, so the delay was used up by one request.
    EXPECT_EQ(AskForBonus(1, 2, 19), "");
    EXPECT_EQ(AskForBonus(1, 2), R"({"wallet":2,"status":"ok"})") << "it was paid before";
    Command::Run(*server, "delay * 1");
    EXPECT_EQ(AskForBonus(1, 3, 12), R"({"wallet":3,"status":"ok"})");

    Command::Run(*server, "cut 1");
    // The status is 0 when the connection is cut. Afterwards 4 is right whether or not this try
    // was paid, since both have time 4.
    EXPECT_EQ(AskForBonus(1, 4), "0");
    Frames(10);
    EXPECT_EQ(AskForBonus(1, 4), R"({"wallet":4,"status":"ok"})");
    EXPECT_THROW(Command::Run(*server, "explode"), std::runtime_error);
}

TEST_F(PracticeServerTests, DamagedPlayersAreSetAside) {
    WriteFile(_folder / "players.json", "{\"players\":[{");
    Start();
    EXPECT_THAT(complaints, ElementsAre(HasSubstr(_folder / "players.json")));
    EXPECT_EQ(ReadFile(_folder / "players.json.damaged"), "{\"players\":[{");
    EXPECT_NE(server->players.WithSession(guid), nullptr) << "the copy is whole";

    // The first player has no usable id, the second has a broken Session part, and the third is
    // whole. One bad entry must not cost the others.
    WriteFile(_folder / "players.json",
              R"({"players":[{"id":[]},{"id":1001,"parts":[{"name":"practice::Session","content":"{"}]},)"
              R"({"id":1002,"parts":[{"name":"practice::Session","content":"{\"guid\":\"here\"}"}]}],"answers":[]})");
    Start();
    EXPECT_EQ(server->players.WithSession("here")->id(), 1002);
    EXPECT_THAT(ReadFile(_folder / "players.json.damaged"), testing::Optional(HasSubstr("\"id\":[]")));
    // An answered request makes the server save. The part that couldn't be read is written back
    // under a name ending in .damaged instead of being dropped.
    Ask("/test/bonus?api_token=here", R"({"amount":1})");
    EXPECT_THAT(ReadFile(_folder / "players.json"), testing::Optional(HasSubstr("practice::Session.damaged")));
}

TEST_F(PracticeServerTests, AClientCanStartBeforeItsLogin) {
    EXPECT_THAT(Ask("/bootstrap", R"({"version":"1.0"})"), HasSubstr(R"("assets_url":"http://127.0.0.1:)"));
    EXPECT_THAT(Ask("/preloadsettings/get" + guid, R"({"time":"1","method":""})"),
                testing::StartsWith(R"({"tips":[")"));
    EXPECT_EQ(Ask("/tracking/funnel", R"({"guid":"x","device_type":"Android","type":"loaded"})"), R"({"status":"ok"})");
    EXPECT_EQ(server->received().back().path, "/api/tracking/funnel");

    // The first message holds characters that mean something in a form or in JSON, so it checks
    // both escapes. The second, of 100'000 letters, has to stay out of the log.
    for (const std::string& message : {std::string("a+b & \"c\""), std::string(100'000, 'x')}) {
        const HttpCall report({server->http.url() + "/Services/FlexErrorHandler.ashx",
                               "POST",
                               {},
                               FormText({{"err_message", message}, {"user_id", "7"}})},
                              {});
        Frames(1);
    }
    EXPECT_THAT(*ReadFile(_folder / "errors.log"),
                AllOf(HasSubstr(R"("err_message":"a+b & \"c\"")"), Not(HasSubstr("xxx"))))
        << "nobody fills the disk";
}

TEST_F(PracticeServerTests, HubsAreCalledFromBothEnds) {
    Command::Run(*server, "fail PlayerHub.Ping");
    const std::string query = "?guid=" + guid + "&connectionData=%5B%7B%22name%22%3A%22playerhub%22%7D%5D";
    const HttpCall negotiation({server->http.url() + "/signalr/negotiate" + query}, [](const HttpAnswer& answer) {
        EXPECT_THAT(answer.body, HasSubstr(R"("ConnectionToken":")"));
    });
    // substr(4) cuts off http and leaves the rest from the colon on, so the socket gets a ws
    // address with the same host and port.
    WebSocket player("ws" + server->http.url().substr(4) + "/signalr/connect" + query);
    WebSocket stranger("ws" + server->http.url().substr(4) + "/signalr/connect?guid=1");
    std::vector<std::string> heard;
    player.onText = [&](const std::string& text) { heard.push_back(text); };
    stranger.onClosed = [&](const std::string&) { heard.push_back("stranger"); };
    Frames(3);
    EXPECT_THAT(heard, testing::UnorderedElementsAre(R"({"C":"s-0","S":1,"M":[]})", "stranger"));

    heard.clear();
    const std::string now = std::to_string(stage.clock().unixMilliseconds());
    player.Send(R"({"H":"PlayerHub","M":"Ping","A":[{"time":5}],"I":1})");
    player.Send(R"({"H":"PlayerHub","M":"Ping","A":[{"time":6}],"I":"2"})");
    player.Send(R"({"H":"PlayerHub","M":"Dance","A":[],"I":3})");
    Frames(1);
    EXPECT_THAT(heard,
                ElementsAre(R"({"I":1,"E":"refused on demand"})",
                            R"({"C":"s-1","M":[{"H":"PlayerHub","M":"Pong","A":[{"timestamp_ms":)" + now + "}]}]}",
                            R"({"I":"2","R":{"timestamp_ms":)" + now + "}}",
                            R"({"I":3,"E":"Nobody answers PlayerHub.Dance."})"));
}

}  // namespace game::practice
