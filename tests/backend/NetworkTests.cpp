/*
 * Requests here travel over the engine's own network to a server in the same process, which keeps
 * each one unanswered until the test decides what to say. This makes pauses, repetitions and the
 * number of simultaneous requests countable in frames. The same setup shows how the connection
 * check judges a missing, a false and a real answer. The last test needs no server and only checks
 * when a pause ends the game.
 */
#include "Application.h"
#include "Requests.h"
#include "app/BuildSettings.h"
#include "app/Features.h"
#include "backend/http/NetworkChecker.h"
#include "backend/requests/GetXPRequest.h"
#include "backend/requests/SetMusicSettings.h"
#include "contexts/DeviceInfo.h"
#include "contexts/GameFlow.h"
#include "contexts/Input.h"
#include "contexts/Popup.h"
#include "engine/net/Network.h"
#include "engine/net/Server.h"

namespace game {

FeatureRules IdleFeature, InternetReachabilityFeature, NetworkDisconnectFeature;

using engine::HttpRequest;
using testing::Each;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::SizeIs;

/// The other end runs in the same process, on the same stepped clock: ten frames a second.
class ServerTests : public RequestTests {
protected:
    ServerTests() {
        network.server = &server;
        // Code that looks up the request manager in the contexts now finds the one that talks to
        // this server.
        contexts.dI().ReplaceRequestManagerHolder(&served);
        server.onRequest = [this](const HttpRequest& request, const engine::Server::Answer& answer) {
            // Address and body form one text, so a repeated request can be compared with the first
            // as a whole.
            received.push_back(request.url + request.body);
            waiting.push_back(answer);
        };
    }

    void Frames(int count) {
        while (count-- > 0) {
            network.RunFrame();
            Frame();
        }
    }
    void Answer(const engine::HttpAnswer& answer) {
        // The list is emptied before the answers are given, so each request is answered once and
        // those arriving later wait for the next call. The two frames after it carry the answers
        // to the game.
        for (const auto& give : std::exchange(waiting, {})) give(answer);
        Frames(2);
    }

    engine::Network network{stage.clock()};
    engine::Server server{{}};
    WebRequestCore serverCore{contexts};
    RequestManager served{contexts, serverCore, server.url()};
    std::vector<std::string> received;
    std::vector<engine::Server::Answer> waiting;
};

TEST_F(ServerTests, AFailedRequestIsSentAgainAsItWas) {
    std::vector<int> heard;
    // Success is noted as the amount and failure as the negative status, so a 503 becomes -503 and
    // one list shows both in order.
    const auto ask = [&] {
        return served.Send(GetXPRequest())([&](const auto& request) { heard.push_back(request.Response.XPAmount); },
                                           [&](std::exception_ptr failure) {
                                               try {
                                                   std::rethrow_exception(failure);
                                               } catch (const NetworkErrorException& error) {
                                                   heard.push_back(-error.StatusCode);
                                               }
                                           });
    };
    const engine::Subscription saved = ask();
    Frames(1);
    Answer({.status = 500});
    // With the two frames of the answer, nine have passed without a repetition, and after four
    // more it is there. The pause is therefore about a second.
    Frames(7);
    EXPECT_THAT(received, SizeIs(1)) << "without a pause";
    Frames(4);
    ASSERT_THAT(received, SizeIs(2));
    Answer({.body = R"({"xp":5})"});
    EXPECT_THAT(heard, ElementsAre(5));

    const engine::Subscription lost = ask();
    // Three attempts are all there are: with the two requests from before, the server has five,
    // and thirty further frames bring no sixth. The caller hears of the failure once, after the
    // last attempt.
    for (int attempt = 0; attempt < 3; ++attempt) {
        Frames(12);
        Answer({.status = 503, .message = "Closed"});
    }
    Frames(30);
    ASSERT_THAT(received, SizeIs(5));
    EXPECT_THAT(std::vector(received.begin() + 2, received.end()), Each(received[2]));
    EXPECT_THAT(heard, ElementsAre(5, -503));
    EXPECT_THAT(lines->text, HasSubstr("/api/getXp.\nStatus Code: 503\nMessage: "));
}

TEST_F(ServerTests, TheLoginPageOfAHotelIsNoAnswer) {
    bool isDone = false;
    const engine::Subscription saved = served.Send(SetMusicSettings())([&](const auto&) { isDone = true; });
    Frames(1);
    // The status says success, but the body isn't what the server would send, so the request
    // counts as failed and is repeated.
    Answer({.body = "<html>Welcome to our hotel</html>"});
    EXPECT_FALSE(isDone);
    Frames(11);
    // An answer with nothing in it is enough here, as the request only needs to know that it was
    // received.
    Answer({});
    EXPECT_TRUE(isDone);
}

TEST_F(ServerTests, AnUnknownSessionEnds) {
    served.Send(GetXPRequest());
    Frames(1);
    // One refusal is enough to end the session, with no further attempt first.
    Answer({.status = 401});
    EXPECT_EQ(contexts.gameFlow().sessionExpired().ExpirationType, SessionExpiredType::NotAutorized);
}

TEST_F(ServerTests, AsManyRequestsAtOnceAsTheNetworkBears) {
    TestApplication application;
    contexts.dI().ReplaceApplicationHolder(&application);
    ecs::Feature systems;
    InternetReachabilityFeature(systems, contexts);
    systems.Initialize();
    systems.Execute();
    for (int i = 0; i < 9; ++i) served.Send(SetMusicSettings());
    // Of nine requests three are let through, and each answer makes room for one more.
    Frames(2);
    EXPECT_THAT(received, SizeIs(3));
    waiting[1]({.body = "{}"});
    Frames(2);
    EXPECT_THAT(received, SizeIs(4));
    for (const NetworkReachability next :
         {NetworkReachability::ReachableViaCarrierDataNetwork, NetworkReachability::NotReachable}) {
        application.network = next;
        systems.Execute();
        systems.Execute();
        Frames(2);
        // Six received and one answered leaves five under way, against three before. The second
        // round only shows that the number doesn't rise further without a connection.
        EXPECT_THAT(received, SizeIs(6));
        EXPECT_EQ(contexts.deviceInfo().internetReachability().Value, next);
    }
}

TEST_F(ServerTests, ThePlayerHearsThatThereIsNoInternetWhileTheGameStarts) {
    ecs::Feature systems;
    NetworkDisconnectFeature(systems, contexts);
    NetworkChecker checker(contexts, {.url = server.url()});
    contexts.gameFlow().ReplaceGameState(GameState::Preloader);
    // The systems run once before looking, and each entry tells whether a request is to show or to
    // hide the popup.
    const auto popups = [&] {
        systems.Execute();
        std::vector<bool> shown;
        for (const PopupEntity& popup : contexts.popup().entities()) shown.push_back(popup.popupRequest().Show);
        return shown;
    };
    const auto status = [&] { return contexts.gameFlow().networkStatus().Status; };

    server.isReachable(false);
    checker.StartConnectionCheck();
    Frames(2);
    EXPECT_THAT(popups(), IsEmpty()) << "it may only blink";
    // The next check comes about five seconds after the first. Only when that fails too is the
    // player told, so a short interruption stays unnoticed.
    Frames(51);
    EXPECT_EQ(status(), InternetStatus::NoDnsConnection);
    EXPECT_THAT(popups(), ElementsAre(true));

    server.isReachable(true);
    Frames(51);
    // A page of somebody else's is told apart from no connection at all, but the popup already
    // there serves for both.
    Answer({.body = "<html>Welcome to our hotel</html>"});
    EXPECT_EQ(status(), InternetStatus::WalledGarden);
    EXPECT_THAT(popups(), ElementsAre(true)) << "it is there already";

    Frames(51);
    Answer({.body = "{}"});
    EXPECT_EQ(status(), InternetStatus::Connected);
    received.clear();
    // Once connected, the checker stops: ten seconds would have been enough for another check.
    Frames(100);
    EXPECT_THAT(received, IsEmpty());
    contexts.gameFlow().ReplaceGameState(GameState::Lobby);
    // There is still one request, which now asks to hide the popup.
    EXPECT_THAT(popups(), ElementsAre(false));
}

TEST_F(RequestTests, TheGameStartsAnewAfterALongSleepOnAndroid) {
    // On Android the limit lies between 118 and 119 seconds. Even 500 seconds don't end the game
    // on iOS, nor on Android while a purchase covers it.
    const struct {
        BuildPlatform platform;
        int seconds;
        bool isBuying, isOver;
    } cases[] = {{BuildPlatform::iOS, 500, false, false},
                 {BuildPlatform::Android, 119, false, true},
                 {BuildPlatform::Android, 118, false, false},
                 {BuildPlatform::Android, 500, true, false}};
    for (const auto& [platform, seconds, isBuying, isOver] : cases) {
        ecs::Feature systems;
        BuildSettings::CurrentPlatform(platform);
        systems.Add(IdleFeature, contexts);
        // The state is set again for each case, as one of them leaves the game in ExitGame.
        contexts.gameFlow().ReplaceGameState(GameState::Lobby);
        contexts.gameFlow().isApplicationHovered(isBuying);
        contexts.input().CreateEntity().AddApplicationPause(false, 1000, 1000 + seconds);
        systems.Execute();
        EXPECT_EQ(contexts.gameFlow().gameState().State == GameState::ExitGame, isOver) << seconds;
    }
}

}  // namespace game
