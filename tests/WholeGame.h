#pragma once

#include <gmock/gmock.h>

#include "TemporaryFolder.h"
#include "contexts/Contexts.h"
#include "contexts/GameFlow.h"
#include "contexts/Input.h"
#include "popups/PlatformPopup.h"
#include "popups/PopupRequests.h"
#include "server/PracticeServer.h"
#include "start/Client.h"
#include "views/ConsentPopupView.h"
#include "views/SignInView.h"

namespace game {

/// The whole game without a window, and the practice server beside it.
class WholeGame : public testing::Test {
protected:
    void SetUp() override { Start(); }

    /// Also after the last run: device and server keep what they know.
    void Start() {
        server.reset();
        client.reset();
        client = std::make_unique<Client>(Client::Settings{
            .buildFolder = ".", .dataFolder = _device.path(), .loop = {.title = "", .hasWindow = false, .step = step}});
        StartServer();
        client->Start(server->http.url());
    }

    void StopServer() {
        client->network.server = nullptr;
        server.reset();
    }
    void StartServer() {
        server = std::make_unique<practice::PracticeServer>(
            practice::PracticeServer::Settings{.port = _port, .dataFolder = _serverFolder.path()});
        _port = server->http.port();
        // Popups in front of the lobby, a card that only some days have, and coins that come by luck.
        for (const char* feature : {"welcome", "notifications", "announcements", "coupons", "sales", "tutorials",
                                    "breaktheboard", "checkers", "locationjackpot"})
            server->switches[feature] = false;
        for (const std::string& name : switchedOn) server->switches[name] = true;
        client->network.server = &server->http;
    }

    /// Whether it comes true within a minute.
    template <class TCondition>
    bool Reach(TCondition condition) {
        for (double time = 0; time < 60; time += step) {
            client->loop.Step();
            if (condition()) return true;
        }
        return false;
    }

    /// As a guest who has never been here.
    void SignIn() {
        ASSERT_TRUE(Reach([&] { return gameFlow.isShowSignIn(); }));
        Tap(ViewsLookup::SignInViewName, ViewsLookup::SignInView::PlayAsGuest);
        ASSERT_TRUE(Reach([&] { return IsShowingNow(contexts.popup(), PlatformPopup::ConsentPopup); }));
        Tap(ViewsLookup::ConsentPopupViewName, ViewsLookup::ConsentPopupView::Accept);
    }

    void Tap(int view, int element, const std::string& viewId = "") {
        contexts.input().CreateEntity().AddInputEvent(view, viewId, element, InputEventType::PointerClick, nullptr);
    }

    /// How often the client has asked for it since the server's start.
    int Requests(const std::string& path) {
        return static_cast<int>(std::ranges::count(server->received(), path, &practice::PracticeServer::Request::path));
    }

    /// Seconds a frame.
    double step = 1. / 30;
    std::vector<std::string> switchedOn;
    Contexts& contexts = Contexts::sharedInstance();
    GameFlowContext& gameFlow = contexts.gameFlow();
    std::unique_ptr<Client> client;
    std::unique_ptr<practice::PracticeServer> server;

private:
    TemporaryFolder _device, _serverFolder;
    /// Any free one for the first start, and the same for the next.
    int _port = 0;
};

}  // namespace game
