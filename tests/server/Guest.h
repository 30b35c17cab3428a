/*
 * Runs a practice server inside the test and speaks to it over HTTP as a signed-in guest. Ask
 * writes a request as JSON, Post sends it and steps network and stage until the answer is there,
 * and refusal and events keep what that answer told besides. Start must come before SignIn, and
 * SignIn before whatever needs a session or userId.
 */
#pragma once

#include "TemporaryFolder.h"
#include "backend/records/EventsUpdate.h"
#include "backend/records/EventsUpdateSignature.h"
#include "backend/records/Login.h"
#include "backend/records/StatusSignature.h"
#include "backend/records/WalletData.h"
#include "backend/requests/GetUserWalletRequest.h"
#include "backend/requests/GuestLoginRequest.h"
#include "backend/requests/RequestDefaults.h"
#include "engine/Stepped.h"
#include "engine/net/Network.h"
#include "server/Command.h"
#include "server/PracticeServer.h"

namespace game::practice {

/// A guest who asks the server by its address, as the client does.
class Guest : public Stepped {
protected:
    Guest() {
        Start();
        SignIn("device-1");
    }
    ~Guest() override { SessionGuid(""); }

    // Called again, it restarts the server on the same port and data folder, so that clients find
    // it again and players are kept.
    void Start() {
        // Read before the old server goes; 0 lets the system choose a free port the first time.
        const int port = server ? server->http.port() : 0;
        // The old server must have let go of the port before the new one takes it.
        server.reset();
        server = std::make_unique<PracticeServer>(PracticeServer::Settings{.port = port, .dataFolder = _folder.path()});
        network.server = &server->http;
    }

    // Another device makes another player the current one: userId and later requests are then
    // theirs.
    void SignIn(const std::string& device) {
        GuestLoginRequest request;
        request.DeviceId = device;
        const Login login = Ask(request);
        SessionGuid(login.Guid);
        userId = login.UserId;
    }

    template <class TRequest>
    typename TRequest::Answer Ask(const TRequest& request) {
        const std::string text = Post(TRequest::target, WriteRequestBody(request));
        if constexpr (!std::is_void_v<typename TRequest::Answer>) return ReadJson<typename TRequest::Answer>(text);
    }

    std::string PlayersFile() const { return _folder / "players.json"; }
    std::int64_t Coins() { return Ask(GetUserWalletRequest()).Coins; }
    void Run(const std::string& command) { Command::Run(*server, command); }

    /// Of the last answer: 0 when it was no refusal, and what else it told.
    int refusal = 0;
    EventsUpdate events;

    std::int64_t userId = 0;
    engine::Network network{stage.clock()};
    std::unique_ptr<PracticeServer> server;

private:
    std::string Post(const RequestTarget& target, const std::string& body) {
        std::string path = target.path, text;
        // Cuts the path at its placeholder. Without one, find gives npos and the smaller size
        // keeps the path whole.
        path.resize(std::min(path.find('{'), path.size()));
        if (path.ends_with("api_token=")) path += SessionGuid();
        bool isAnswered = false;
        const engine::HttpCall call({server->http.url() + "/api" + path, "POST", {}, body},
                                    [&](const engine::HttpAnswer& answer) {
                                        isAnswered = true;
                                        // Refusals come with 200 too; they are told in the body.
                                        EXPECT_EQ(answer.status, 200) << path << ' ' << body;
                                        text = answer.body;
                                    });
        // The callback writes to locals of this method, so it can't return before the answer.
        while (!isAnswered) {
            network.RunFrame();
            Frame();
        }
        // Such an answer leaves refusal and events as the one before set them.
        if (text.empty() || text[0] != '{') return text;
        const auto status = ReadJson<StatusSignature>(text);
        refusal = status.Status == "error" ? status.Code : 0;
        const auto update = ReadJson<EventsUpdateSignature>(text).Events;
        events = update ? *update : EventsUpdate();
        return text;
    }

    TemporaryFolder _folder;
};

}  // namespace game::practice
