/*
 * The game's hub connections are tested here against a practice server in the same process, with
 * text commands making that server push, delay, refuse or cut. Each pass of the frame loop moves
 * the network first, then the clock and the systems, and gathers the answers before the systems
 * clean up. Connection changes and echoed numbers go into one shared list in the order they are
 * heard, and most tests compare that list or the calls the server received. Tests that start from
 * open connections empty the list first, so it holds only what happens afterwards.
 */
#include <gmock/gmock.h>

#include <boost/json.hpp>

#include "Certificate.h"
#include "Requests.h"
#include "app/Features.h"
#include "backend/hubs/HubCalls.h"
#include "backend/hubs/SignalrManager.h"
#include "backend/records/ConfigSignature.h"
#include "backend/records/PingTO.h"
#include "backend/records/WalletData.h"
#include "backend/requests/RequestDefaults.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/Matching.h"
#include "contexts/Popup.h"
#include "diagnostics/ContextsDump.h"
#include "engine/Stepped.h"
#include "engine/net/Network.h"
#include "popups/PlatformPopup.h"
#include "popups/PopupRequests.h"
#include "practice/Session.h"
#include "server/Command.h"
#include "server/HubAnswer.h"
#include "server/PracticeServer.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace game {
FeatureRules BackendFeature, SignalRInfoFeature, HoldConnectionFeature, WalletFeature, RiskFocusFeature,
    MinigameProgressFeature;
}

namespace game::practice {
namespace {

// Counts how often the work was really done, which tells a call that was merely sent again from
// one carried out twice. It outlives a single test, so the fixture sets it back to zero.
int echoes = 0;

/// Gives back what it is sent.
const auto echo = [](HubClient&, const PingTO& sent) {
    ++echoes;
    return PongTO{sent.Time};
};
// Nothing refers to these objects later: constructing them is what makes the server answer Echo on
// the two hubs.
const HubAnswer<PingTO, PongTO> matchingEcho("MatchingHub", "Echo", echo), gameplayEcho("GameplayHub", "Echo", echo);

/// The game's hubs and the practice server's on one clock, ten frames a second.
class HubTests : public Stepped {
protected:
    HubTests() {
        network.server = &server->http;
        echoes = 0;
        // The server's player must carry the same guid as the game. With any other the connection
        // is closed at once, as the test with the stranger shows.
        SessionGuid("0f8fad5b-d9cb-469f-a165-70867728950e");
        server->players.Create().Get<Session>().Guid = SessionGuid();
        // The player has to be in the data folder, because one test replaces the server by a new
        // one that has only this folder to know the session from.
        server->players.Save();
        contexts.dI().ReplaceSignalRManagerHolder(&hubs);
        contexts.gameFlow().ReplaceGameState(GameState::Lobby);
        contexts.gameFlow().ReplaceGameTimeMilliseconds(0);
        contexts.gameInfo().isApiConnectionEstablished(true);
        systems.Add(BackendFeature, contexts);
        systems.Initialize();
        // Type and state are joined into one word, such as "PlayerApiInit" or "GameplayConnected".
        states = hubs.ConnectionStatus([this](const ConnectionInfo& connection) {
            heard.push_back(ToText(connection.Type) + ToText(connection.State));
        });
    }
    // The guid is shared by the whole process, so it is emptied for the tests that follow.
    ~HubTests() override { SessionGuid(""); }

    void Frames(int count) {
        while (count-- > 0) {
            // The network comes first, so that what arrives in a frame is already there when the
            // systems run in it.
            network.RunFrame();
            Frame();
            // Adding .5 before the cast rounds to the nearest millisecond: 299.99 becomes 300,
            // where the cast alone would give 299.
            contexts.gameFlow().ReplaceGameTimeMilliseconds(
                static_cast<std::int64_t>(stage.clock().realTime() * 1000 + .5));
            systems.Execute();
            for (BackendEntity& call : contexts.backend().GetGroup(BackendMatcher::ResponseData()).entities())
                if (const auto* answer = ResponseOf<PongTO>(call)) {
                    // An answer is noted once and its entity destroyed, or the next frame would
                    // note it again. Responses of another type are left where they are.
                    heard.push_back(std::to_string(answer->TimestampMs));
                    call.Destroy();
                }
            systems.Cleanup();
        }
    }
    void ConnectBoth() {
        hubs.ApiConnect();
        // The surplus slashes check that an address may end in them.
        hubs.GameplayConnect([] {}, server->http.url() + "//");
        Frames(10);
        heard.clear();
    }
    // The number goes out as the time and comes back as the timestamp, so a call made with 7 is
    // heard as "7". The converter gives a PongTO, the type that the frame loop looks for.
    void Echo(HubName hub, std::int64_t time) {
        MakeCall(contexts.backend(), hub, "Echo", WriteJson(PingTO{time}),
                 [](const boost::json::value& answer) -> std::any { return ReadJson<PongTO>(answer); });
    }
    // Path and body are joined without a space, as in "GameplayHub.EndMatch{}". A call that was
    // sent twice stands here twice.
    std::vector<std::string> Received() const {
        std::vector<std::string> calls;
        for (const PracticeServer::Request& request : server->received()) calls.push_back(request.path + request.body);
        return calls;
    }

    // Members are built from top to bottom, and the order matters: the server needs the path of
    // the folder, and the hubs need the address of the server.
    TemporaryFolder folder;
    engine::Network network{stage.clock()};
    std::unique_ptr<PracticeServer> server{new PracticeServer({.dataFolder = folder.path()})};
    Contexts contexts;
    SignalrManager hubs{server->http.url()};
    ecs::Feature systems;
    std::vector<std::string> heard;
    // As the last member it is destroyed first, while the list that its callback writes to still
    // exists.
    engine::Subscription states;
};

}  // namespace

TEST_F(HubTests, EachConnectionHearsItsOwnAnswersInTheNextFrame) {
    int connected = 0;
    hubs.ApiConnect();
    hubs.GameplayConnect([&] { ++connected; }, server->http.url());
    Frames(10);
    EXPECT_THAT(heard, testing::UnorderedElementsAre("PlayerApiInit", "GameplayInit", "PlayerApiConnected",
                                                     "GameplayConnected"));
    EXPECT_EQ(connected, 1);

    heard.clear();
    // The gameplay call is sent first but answered a second later. The matching calls use the
    // other connection and don't wait for it, so 2 and 3 are heard before 1.
    Command::Run(*server, "delay GameplayHub.Echo 1");
    Echo(HubName::Gameplay, 1);
    Echo(HubName::Matching, 2);
    Echo(HubName::Matching, 3);
    // The first frame only sends the calls, and the answers are in with the second. Eleven more
    // frames cover the ten of the delay.
    Frames(1);
    EXPECT_THAT(heard, IsEmpty());
    Frames(1);
    EXPECT_THAT(heard, ElementsAre("2", "3"));
    Frames(11);
    EXPECT_THAT(heard, ElementsAre("2", "3", "1"));
}

TEST_F(HubTests, WhatComesAgainIsHeardOnce) {
    ConnectBoth();
    std::vector<std::int64_t> coins;
    const engine::Subscription wallet =
        hubs.playerHub.On<WalletData>("UpdateWallet", [&](const WalletData& data) { coins.push_back(data.Coins); });
    // The lag of a second holds the 20 back for ten frames: after five only the 10 is there, after
    // fifteen both. The repetition adds no further number.
    for (const char* line : {R"(push PlayerHub.UpdateWallet {"wallet":10})", "lag 1",
                             R"(push PlayerHub.UpdateWallet {"wallet":20})", "repeat 5"})
        Command::Run(*server, line);
    Frames(5);
    EXPECT_THAT(coins, ElementsAre(10));
    Frames(10);
    EXPECT_THAT(coins, ElementsAre(10, 20));
}

/// It won't be told again.
TEST_F(HubTests, OfTheEndOfAMatchWhateverMakesSenseCounts) {
    ConnectBoth();
    std::vector<MatchEndInfo> ends;
    const engine::Subscription end =
        hubs.gameplayHub.OnMatchEnded([&](const MatchEndInfo& info) { ends.push_back(info); });
    // The winner is kept although the fields around it have the wrong types. An array in place of
    // the object still counts as an end, with the winner left at 0.
    Command::Run(*server, R"(push GameplayHub.Ended {"coins":"many","winner_id":7,"end_reason":{},"win_type":"?"})");
    Command::Run(*server, "push GameplayHub.Ended []");
    Frames(3);
    ASSERT_EQ(ends.size(), 2);
    EXPECT_EQ(ends[0].WinnerId, 7);
    EXPECT_EQ(ends[1].WinnerId, 0);
}

TEST_F(HubTests, ACutInTheMiddleOfACallLosesNothing) {
    ConnectBoth();
    std::vector<std::int64_t> coins;
    const engine::Subscription wallet =
        hubs.playerHub.On<WalletData>("UpdateWallet", [&](const WalletData& data) { coins.push_back(data.Coins); });
    // The answer would take ten frames and the cut comes after five, so the server has the call
    // but the game hasn't its answer.
    Command::Run(*server, "delay MatchingHub.Echo 1");
    Echo(HubName::Matching, 7);
    Frames(5);
    Command::Run(*server, "cut 30");
    for (const char* amount : {"10", "20"})
        Command::Run(*server, std::string(R"(push PlayerHub.UpdateWallet {"wallet":)") + amount + "}");
    // Of the 30 seconds, 29 have passed, so both connections are still down and the two amounts
    // pushed meanwhile haven't arrived. Sixty more frames take the clock past the cut and leave
    // time to connect again.
    Frames(290);
    EXPECT_THAT(heard, testing::UnorderedElementsAre("PlayerApiDisconnected", "GameplayDisconnected"));
    // A call made directly on a hub is turned down while there is no connection. The echo made as
    // an entity waits and gets its answer later.
    EXPECT_FALSE(hubs.playerHub.CallServer({.method = "Ping"}));
    Frames(60);
    EXPECT_THAT(heard, testing::UnorderedElementsAre("PlayerApiDisconnected", "GameplayDisconnected",
                                                     "PlayerApiConnected", "GameplayConnected", "7"));
    EXPECT_THAT(coins, ElementsAre(10, 20));
    EXPECT_EQ(server->received().size(), 2) << "the call came again";
    EXPECT_EQ(echoes, 1) << "but nothing was done twice";
}

TEST_F(HubTests, AnUnansweredCallIsSentAgainAfterFiveSecondsAndAnsweredOnce) {
    ConnectBoth();
    // An answer that takes seven seconds is later than the five after which a call is repeated.
    // One call has come in after 50 frames and two after 150, yet the work is done once and a
    // single 7 is heard.
    Command::Run(*server, "delay MatchingHub.Echo 7 2");
    Echo(HubName::Matching, 7);
    Frames(50);
    EXPECT_EQ(server->received().size(), 1);
    Frames(100);
    EXPECT_EQ(server->received().size(), 2);
    EXPECT_EQ(echoes, 1);
    EXPECT_THAT(heard, ElementsAre("7"));
}

TEST_F(HubTests, ALongCallMayTellHowFarItIs) {
    ConnectBoth();
    // The server sends this body in place of the usual answer. The inner "1" has to fit the first
    // call on this connection for its progress to be heard.
    server->troubles.Add({.path = "MatchingHub.Echo", .body = R"({"I":"P|1","P":{"I":"1","D":50}})"});
    const auto keep = [this](const boost::json::value& value) { heard.push_back(boost::json::serialize(value)); };
    // One function takes both result and progress, so the lone "50" also shows that progress isn't
    // taken for the end of the call.
    hubs.matchingHub.CallServer({.method = "Echo", .onResult = keep, .onProgress = keep});
    Frames(2);
    EXPECT_THAT(heard, ElementsAre("50"));
}

TEST_F(HubTests, ACallThatIsRefusedThreeTimesEndsAndThePlayerIsTold) {
    ConnectBoth();
    const auto bubbles = [this] { return contexts.popup().GetGroup(PopupMatcher::InfoMessage()).count(); };
    // Two refusals leave room for a third attempt, which succeeds. All three fit into thirty
    // frames, so a refused call is repeated sooner than an unanswered one, and the player is told
    // nothing.
    Command::Run(*server, "fail MatchingHub.Echo 2");
    Echo(HubName::Matching, 7);
    Frames(30);
    EXPECT_THAT(heard, ElementsAre("7"));
    EXPECT_EQ(bubbles(), 0);

    Command::Run(*server, "fail MatchingHub.Echo 3");
    Echo(HubName::Matching, 8);
    Frames(100);
    // Three attempts for the 7 and three for the 8 make six. After its third refusal the 8 is
    // given up, which brings the first message.
    EXPECT_EQ(server->received().size(), 6);
    // The time is text that can't be read as a number. The 3 fits the third call of this test, as
    // a call keeps its number when it is sent again: six sendings have used up only two numbers.
    server->troubles.Add({.path = "MatchingHub.Echo", .body = R"({"I":3,"R":{"timestamp_ms":"soon"}})"});
    Echo(HubName::Matching, 9);
    Frames(100);
    EXPECT_EQ(server->received().size(), 7) << "the same answer would come again";
    // No call may stay behind, whether it was answered, given up or unreadable.
    EXPECT_EQ(contexts.backend().count(), 0);
    EXPECT_EQ(bubbles(), 2);
}

TEST_F(HubTests, WhatWasMeantForOneMatchNeverReachesTheNext) {
    ConnectBoth();
    // The answer is held back for a minute, so the first EndMatch is still open when its
    // connection is closed.
    Command::Run(*server, "delay GameplayHub.EndMatch 60");
    MakeSimpleCall(contexts.backend(), gameplayhub::Method::EndMatch);
    Frames(1);
    hubs.GameplayDisconnect();
    EXPECT_EQ(hubs.GameplayConnectionState(), ConnectionState::Closed);
    // Made while the connection is closed, this call is dropped instead of being kept for the next
    // one.
    MakeSimpleCall(contexts.backend(), gameplayhub::Method::EndMatch);
    Frames(60);
    hubs.GameplayConnect([] {}, server->http.url() + "/signalr/");
    // The call is made before the new connection is up and waits for it. The sixty frames after it
    // exceed the five seconds of a repetition, so a leftover EndMatch would have shown up as well.
    Echo(HubName::Gameplay, 8);
    Frames(60);
    EXPECT_THAT(Received(), ElementsAre("GameplayHub.EndMatch{}", R"(GameplayHub.Echo{"time":8})"));
}

TEST_F(HubTests, NonsenseIsPassedOver) {
    ConnectBoth();
    std::vector<std::size_t> lengths;
    const engine::Subscription messages =
        hubs.chatHub.OnMessageReceived([&](const ChatMessageTO& chat) { lengths.push_back(chat.Message.size()); });
    // A garbled answer is worth no more than none, and the 7 is still heard. Sixty frames leave
    // room for the repetition after five seconds.
    Command::Run(*server, "garble MatchingHub.Echo");
    Echo(HubName::Matching, 7);
    // An array, an unknown type, an unknown method, a malformed id and a missing one: none may
    // reach a listener or break the connection. A lost connection would show in the heard list
    // beside the 7.
    for (const char* call :
         {"ChatHub.MessageReceived []", "ChatHub.MessageReceived {\"type\":\"Song\"}", "ChatHub.Dance {}",
          "MatchingHub.MatchingFound {\"matching_id\":\"7\"}", "MatchingHub.MatchingFound {}"})
        Command::Run(*server, std::string("push ") + call);
    // So much comes in many pieces.
    Command::Run(*server,
                 R"(push ChatHub.MessageReceived {"type":"Message","message":")" + std::string(300'000, 'x') + "\"}");
    Frames(60);
    EXPECT_THAT(lengths, ElementsAre(300'000));
    EXPECT_THAT(heard, ElementsAre("7"));
}

TEST_F(HubTests, AServerNeedNotSayHowLongItWaits) {
    // The old handler is copied into the new one before the assignment, so the wrapper calls the
    // server's own handler and not itself.
    server->http.onRequest = [handle = server->http.onRequest](const engine::HttpRequest& request,
                                                               const engine::Server::Answer& answer) {
        handle(request, [answer](engine::HttpAnswer given) {
            // Only the first letter of the field's name is overwritten. The JSON stays valid and
            // the field is simply missing under its name, so the client has to do without it and
            // still notice the cut.
            if (const auto at = given.body.find("DisconnectTimeout"); at != std::string::npos) given.body[at] = '-';
            answer(std::move(given));
        });
    };
    ConnectBoth();
    Command::Run(*server, "cut 10");
    Frames(150);
    EXPECT_THAT(heard, testing::IsSupersetOf({"PlayerApiDisconnected", "PlayerApiConnected"}));
}

TEST_F(HubTests, TheServerMayAskForTheLog) {
    const auto lines = std::make_shared<Lines>();
    Logger::Targets() = {lines};
    ConnectBoth();
    Command::Run(*server, "push GameplayHub.SendLogs {}");
    Frames(2);
    // The targets are shared by the process and are cleared before the check. The text can still
    // be read, because the test holds the lines too.
    Logger::Targets().clear();
    EXPECT_THAT(lines->text, HasSubstr("SendLogs received"));
}

TEST_F(HubTests, AServerThatStartedAnewIsMetAnew) {
    ConnectBoth();
    const int port = server->http.port();
    // The old server has to go first. Assigning the new one directly would construct it while the
    // old one still held the port, and the hubs know only that port.
    server.reset();
    server = std::make_unique<PracticeServer>(PracticeServer::Settings{.port = port, .dataFolder = folder.path()});
    // The network holds a plain pointer, which would otherwise still point to the destroyed
    // server.
    network.server = &server->http;
    Echo(HubName::Matching, 7);
    Frames(100);
    EXPECT_THAT(heard, testing::IsSupersetOf({"PlayerApiDisconnected", "PlayerApiConnected", "7"}));
}

TEST_F(HubTests, TheWayBackAndItsEnd) {
    systems.Add(SignalRInfoFeature, contexts);
    systems.Add(HoldConnectionFeature, contexts);
    systems.Initialize();
    const auto isOpen = [this](PopupAlias alias) { return IsShowingNowOrPending(contexts.popup(), alias); };
    // Setting the configuration is enough to connect, as the test itself opens nothing. The second
    // round checks that a new configuration leaves two pings and doesn't add more.
    for (int configuration = 0; configuration < 2; ++configuration) {
        contexts.gameInfo().ReplaceConfig(std::make_shared<ConfigSignature>());
        Frames(20);
        EXPECT_TRUE(contexts.gameInfo().isSrApiConnect());
        EXPECT_FALSE(isOpen(PlatformPopup::Reconnection));
        EXPECT_FALSE(isOpen(PlatformPopup::ConnectionLost));
        EXPECT_EQ(contexts.gameFlow().GetGroup(GameFlowMatcher::ConnectionPingUpdate()).count(), 2);
    }
    const auto serverTime = [this] { return contexts.gameFlow().apiServerTime().LastTimeStamp; };
    // Both sides run on one clock, so the time learnt from the server may differ only by what the
    // way takes, here less than a second.
    EXPECT_NEAR(static_cast<double>(serverTime()), static_cast<double>(stage.clock().unixMilliseconds()), 1000);

    Command::Run(*server, "cut 10");
    // Five seconds into a cut of ten the popup is there. A hundred frames later the connection is
    // back and the popup has gone by itself.
    Frames(50);
    EXPECT_TRUE(isOpen(PlatformPopup::Reconnection));
    Frames(100);
    EXPECT_FALSE(isOpen(PlatformPopup::Reconnection));

    // No server is expected on this local port, so connecting fails each time.
    const std::string nobody = "http://127.0.0.1:1";
    hubs.GameplayConnect([] {}, nobody);
    Frames(400);
    EXPECT_FALSE(isOpen(PlatformPopup::ConnectionLost)) << "nobody needs it";
    // The same failure over forty seconds is reported only now that a match is active.
    contexts.matching().ReplaceMatchingFlow(MatchingState::Active);
    hubs.GameplayConnect([] {}, nobody);
    Frames(400);
    EXPECT_TRUE(isOpen(PlatformPopup::ConnectionLost)) << "a match has lost its server";
    KillAllPopups(contexts.popup());

    hubs.GameplayDisconnect();
    contexts.matching().RemoveMatchingFlow();
    Command::Run(*server, "cut 1000");
    // After 59 seconds the game still says that it is reconnecting, and after 64 that the
    // connection is lost. The change falls about a minute into the cut.
    Frames(590);
    EXPECT_TRUE(isOpen(PlatformPopup::Reconnection));
    EXPECT_FALSE(isOpen(PlatformPopup::ConnectionLost));
    Frames(50);
    EXPECT_FALSE(isOpen(PlatformPopup::Reconnection));
    EXPECT_TRUE(isOpen(PlatformPopup::ConnectionLost));
    Frames(1000);
    // A cut of zero ends the one of a thousand seconds. The game must still be trying although it
    // has reported the loss, since nothing here asks it to connect again.
    Command::Run(*server, "cut 0");
    Frames(50);
    EXPECT_FALSE(isOpen(PlatformPopup::ConnectionLost)) << "however long it was away";
    EXPECT_TRUE(contexts.gameInfo().isSrApiConnect());
}

TEST_F(HubTests, AMatchMayBeEncrypted) {
    const Certificate certificate;
    engine::Server encrypted({.certificate = certificate.path, .key = certificate.key});
    // The encrypted server only passes requests and sockets on to the hubs of the practice server,
    // so session and echo are the same as without encryption.
    encrypted.onRequest = [this](const auto& request, const auto& answer) { server->hubs.Handle(request, answer); };
    encrypted.onSocket = [this](const auto& request, auto socket) { server->hubs.Accept(request, std::move(socket)); };
    network.server = &encrypted;
    // The client is given the very certificate that the server shows, so that it accepts the
    // connection.
    network.settings.certificates = certificate.path;
    hubs.GameplayConnect([] {}, encrypted.url());
    Echo(HubName::Gameplay, 7);
    Frames(20);
    server->hubs.Cut(*server->players.WithSession(SessionGuid()));
    // Two frames after the cut the next call is made, and it is answered only once the connection
    // is back: "8" comes last.
    Frames(2);
    Echo(HubName::Gameplay, 8);
    Frames(20);
    EXPECT_THAT(
        heard, ElementsAre("GameplayInit", "GameplayConnected", "7", "GameplayDisconnected", "GameplayConnected", "8"));
}

TEST_F(HubTests, AStrangerIsRefusedAtOnce) {
    // No player has this guid. The connection ends as closed within three frames, without a state
    // of waiting or reconnecting in between.
    SessionGuid("7c9e6679-7425-40de-944b-e07fc1f90ae7");
    hubs.ApiConnect();
    Frames(3);
    EXPECT_THAT(heard, ElementsAre("PlayerApiInit", "PlayerApiClosed"));
}

TEST_F(HubTests, WhatTheServerTellsIsThereForOneFrame) {
    for (FeatureRules* feature : {SignalRInfoFeature, WalletFeature, RiskFocusFeature, MinigameProgressFeature})
        systems.Add(feature, contexts);
    systems.Initialize();
    ConnectBoth();
    // The player has the id 1000, which is how the cases below turn "1000" into "Player". The dice
    // come from "1", which fits nobody, and so give "None".
    contexts.gameInfo().CreateEntity().AddPlayerInfo(1000, "", GameplayPlayerType::Player, "", nullptr, nullptr, false);
    const struct {
        const char *call, *component;
    } cases[] = {
        {R"(GameplayHub.Started {"match_id":77,"checker_color":"white","is_free":true,"board_state":{"bar_player":2}})",
         R"("OnMatchStart": {"MatchId":77,"BarPlayer":2,"OffPlayer":0,"BarOpponent":0,"OffOpponent":0,"Points":[],"Color":"White","IsFree":true})"},
        {R"(GameplayHub.TurnStarted {"user_id":"1000","timestamp_ms":1800000000000,"timeout_ms":1800000015000})",
         R"("OnTurnStart": {"Timestamp":1800000000000,"UserId":1000,"Timeout":1800000015000})"},
        {R"(GameplayHub.RolledDice {"dices":[6,6],"userId":"1"})", R"("DiceRolled": {"Player":"None","Dices":[6,6]})"},
        {R"(GameplayHub.OpponentMove {"moves":[{"from":24,"to":"off"}]})", R"("OnOpponentMove": {"Moves":[)"},
        {R"(GameplayHub.CanDouble {"can_double":true,"prompt":false})",
         R"("GameplayCanDouble": {"IsDoubleAllowed":true,"IsDoublePrompt":false})"},
        {R"(GameplayHub.DoubleResponse {"state":2,"double_owner":"1000","cur_bet":5000000000,"double_step":1})",
         R"("OnDoubleinfoResponse": {"Step":1,"CurrBet":5000000000,"Owner":"Player"})"},
        {R"(GameplayHub.Ended {"winner_id":1000,"coins":500,"win_type":"Gammon","end_reason":28})",
         R"("WinType":"Gammon","EndReason":"DeclineDoubleOffer"})"},
        {R"(GameplayHub.UsedVirtualItem {"itemId":5,"userId":"1000"})",
         R"("UseSended": {"ItemId":5,"PlayerType":"Player"})"},
        {R"(MatchingHub.MatchingFound {"matching_id":"0f8fad5b-d9cb-469f-a165-70867728950e","server_url":"vale:443"})",
         R"("GameServerUrl":"https://vale:443")"},
        {R"(PlayerHub.UpdateWallet {"user_id":"1000","wallet":5000000000})",
         R"("SrWalletUpdate": {"Uid":1000,"Coins":5000000000})"},
        {R"(PlayerHub.UpdateRiskData {"risk":0.25,"last_bet":7})", R"("BetInfo": {"AverageBet":0,"LastBet":7})"},
        {R"(PlayerHub.UpdateMinigamesProgress [{"minigame_name":"Chess"},{"minigame_name":"LuckyHeist","items_progress":3}])",
         R"("MinigameProgressUpdate": {"Alias":"LuckyHeist","Items":3})"},
    };
    const int endsBefore = contexts.backend().GetGroup(BackendMatcher::MatchEnded()).count();
    for (const auto& [call, component] : cases) {
        Command::Run(*server, std::string("push ") + call);
        // One frame is all that a component gets before it is looked for. The dump is taken after
        // the cleanup of that frame, so removal has to wait for a later one.
        Frames(1);
        EXPECT_THAT(DumpContexts(contexts.allContexts()), HasSubstr(component)) << call;
    }
    Frames(2);
    EXPECT_EQ(contexts.backend().GetGroup(BackendMatcher::OnTurnStart()).count(), 0);
    EXPECT_EQ(contexts.backend().GetGroup(BackendMatcher::MatchEnded()).count(), endsBefore + 1)
        << "until somebody has shown it";
}

}  // namespace game::practice
