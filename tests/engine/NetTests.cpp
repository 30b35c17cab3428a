/*
 * Plays the engine's HTTP calls, web sockets and local server against each other over loopback. A
 * call or socket reports through callbacks, which the tests expect only while a network runs a
 * frame, so a test makes something, runs a few frames and then looks at what was gathered. The
 * fixture's network carries its server along, so one Frame moves both ends. Where an end has to
 * misbehave, a plain POSIX socket takes its place.
 */
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include "Certificate.h"
#include "Stepped.h"
#include "TemporaryFolder.h"
#include "engine/net/Network.h"
#include "engine/net/Server.h"
#include "engine/platform/Files.h"

using namespace engine;
using testing::ElementsAre;
using testing::IsEmpty;
using State = HttpAnswer::State;

namespace {

/// A client and a server on one stepped clock.
class NetTests : public Stepped {
protected:
    NetTests() { network.server = &server; }

    // Hides the frame of Stepped, so that the frames run here carry the network too, before the
    // stage takes its step.
    void Frame() {
        network.RunFrame();
        Stepped::Frame();
    }
    void Frames(int count) {
        while (count-- > 0) Frame();
    }

    // The callback copies each answer into the fixture and holds its address, so a call must end
    // before the fixture does. Locals of a test body do.
    HttpCall::Answered Keep() {
        return [this](const HttpAnswer& answer) { answers.push_back(answer); };
    }

    Network network{stage.clock()};
    Server server{{}};
    std::vector<HttpAnswer> answers;
};

/// Speaks to a server as no client of ours would.
class RawClient {
public:
    explicit RawClient(int port) {
        sockaddr_in address{};
        address.sin_family = AF_INET;
        address.sin_port = htons(static_cast<std::uint16_t>(port));
        address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        connect(_socket, reinterpret_cast<sockaddr*>(&address), sizeof address);
    }
    ~RawClient() { close(_socket); }

    void Send(const std::string& bytes) { send(_socket, bytes.data(), bytes.size(), 0); }

private:
    int _socket = socket(AF_INET, SOCK_STREAM, 0);
};

/// Connections to it come about, but nobody says anything unless told to.
class SilentPort {
public:
    // Port 0, left by the zeroed address, lets the kernel pick a free one, which getsockname can
    // tell only after bind. Listening is enough for the kernel to complete handshakes, so clients
    // are connected although nobody has accepted them.
    SilentPort() {
        sockaddr_in address{};
        address.sin_family = AF_INET;
        address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        socklen_t size = sizeof address;
        bind(_socket, reinterpret_cast<sockaddr*>(&address), size);
        listen(_socket, 8);
        getsockname(_socket, reinterpret_cast<sockaddr*>(&address), &size);
        number = std::to_string(ntohs(address.sin_port));
    }
    ~SilentPort() {
        close(_connection);
        close(_socket);
    }

    void Send(const std::string& bytes) {
        // accept blocks until a client has connected, so a test must run frames for its call
        // before the first Send.
        if (_connection < 0) _connection = accept(_socket, nullptr, nullptr);
        send(_connection, bytes.data(), bytes.size(), 0);
    }

    std::string number;

private:
    int _socket = socket(AF_INET, SOCK_STREAM, 0), _connection = -1;
};

// Repeatable binary data, zero bytes included. Multiplying by 7 alone would repeat every 256
// bytes; i / 251 shifts the pattern, so byte 0 is 0 while byte 256 is 1792 + 1, cut to 1. A lost
// or swapped block thus shows up.
std::string Bytes(std::size_t count) {
    std::string bytes(count, '\0');
    for (std::size_t i = 0; i < count; ++i) bytes[i] = static_cast<char>(i * 7 + i / 251);
    return bytes;
}

}  // namespace

TEST_F(NetTests, ARequestIsAnsweredInTheNextFrame) {
    HttpRequest received;
    server.onRequest = [&](const HttpRequest& request, const Server::Answer& answer) {
        received = request;
        answer({.status = 404,
                .headers = {{"Set-Cookie", "a"}, {"X-Game", "vale"}, {"set-cookie", "b"}},
                .body = request.body});
    };
    const std::string body = Bytes(300'000);
    const HttpCall call(
        {server.url() + "/api/wallet?api_token=1&x=%7B&y", "POST", {{"Content-Type", "application/json"}}, body},
        Keep());
    EXPECT_THAT(answers, IsEmpty()) << "told inside the call";
    Frame();
    ASSERT_EQ(answers.size(), 1);
    // The server hands on the address decoded: %7B was sent and { arrives.
    EXPECT_EQ(received.method + received.url, "POST/api/wallet?api_token=1&x={&y");
    EXPECT_THAT(received.headers,
                testing::Contains(std::pair<std::string, std::string>("content-type", "application/json")));
    EXPECT_EQ(answers[0].state, State::Finished);
    EXPECT_EQ(answers[0].status, 404);
    EXPECT_EQ(answers[0].message, "Not Found");
    EXPECT_FALSE(answers[0].isSuccess());
    // Names are matched whatever their case, and repeated headers keep their order.
    EXPECT_THAT(answers[0].HeaderValues("SET-COOKIE"), ElementsAre("a", "b"));
    EXPECT_TRUE(answers[0].body == body);
}

TEST_F(NetTests, EveryWayARequestCanEnd) {
    server.onRequest = [](const HttpRequest&, const Server::Answer&) {};
    const SilentPort silent;
    struct Case {
        std::string url;
        State state;
        int frames;
    };
    // In order: a server that takes the request and never answers, a TLS handshake that gets no
    // reply, a port where nobody is expected to listen, and an unknown scheme. Limits of 2 and 1
    // seconds over 20 and 10 frames fit a frame of a tenth of a second. A case must be silent for
    // one frame less than its count, as 19 of 20, and told by one frame more.
    for (const Case& expected : {Case{server.url(), State::TimedOut, 20},
                                 Case{"https://127.0.0.1:" + silent.number, State::ConnectionTimedOut, 10},
                                 Case{"http://127.0.0.1:1", State::Error, 1}, Case{"nonsense://x", State::Error, 1}}) {
        answers.clear();
        const HttpCall call({.url = expected.url, .timeout = 2, .connectTimeout = 1}, Keep());
        Frames(expected.frames - 1);
        EXPECT_THAT(answers, IsEmpty()) << expected.url;
        Frames(2);
        ASSERT_EQ(answers.size(), 1) << expected.url;
        EXPECT_EQ(answers[0].state, expected.state) << expected.url << answers[0].error;
        EXPECT_EQ(answers[0].status, 0);
        EXPECT_NE(answers[0].error, "");
    }
}

TEST_F(NetTests, OnASlowLineALongAnswerTakesItsTime) {
    SilentPort slow;
    const HttpCall call({.url = "http://127.0.0.1:" + slow.number, .timeout = 2}, Keep());
    Frames(3);
    slow.Send("HTTP/1.1 200 OK\r\nContent-Length: 4\r\n\r\n");
    for (const char* part : {"v", "a", "l", "e"}) {
        Frames(15);
        EXPECT_THAT(answers, IsEmpty());
        slow.Send(part);
    }
    Frames(2);
    ASSERT_EQ(answers.size(), 1);
    EXPECT_EQ(answers[0].body, "vale") << answers[0].error;
}

TEST_F(NetTests, AnAbortedRequestSaysSoAndADroppedOneNothing) {
    int received = 0;
    server.onRequest = [&](const HttpRequest&, const Server::Answer&) { ++received; };
    HttpCall aborted({server.url()}, Keep());
    auto dropped = std::make_unique<HttpCall>(HttpRequest{server.url()}, Keep());
    Frame();
    EXPECT_EQ(received, 2);
    // Abort still reports, but only in a later frame; destroying a call takes its callback away
    // for good.
    aborted.Abort();
    dropped.reset();
    EXPECT_THAT(answers, IsEmpty()) << "told inside the call";
    Frames(2);
    ASSERT_EQ(answers.size(), 1);
    EXPECT_EQ(answers[0].state, State::Aborted);
}

// The callback replaces the very call that is running it, so the network has to survive the loss
// of that call. Five answers in five frames also mean that a call made inside a callback is
// answered in the next one.
TEST_F(NetTests, AnAnswerMayDropItsCallAndStartAnother) {
    server.onRequest = [](const HttpRequest&, const Server::Answer& answer) { answer({}); };
    std::unique_ptr<HttpCall> call;
    int count = 0;
    std::function<void()> ask = [&] {
        call = std::make_unique<HttpCall>(HttpRequest{server.url()}, [&](const HttpAnswer& answer) {
            EXPECT_EQ(answer.status, 200);
            if (++count < 5) ask();
        });
    };
    ask();
    Frames(5);
    EXPECT_EQ(count, 5);
}

TEST_F(NetTests, FilesComeWithTheirProgressAndOnlyFromTheirFolder) {
    const TemporaryFolder folder;
    const std::string file = Bytes(5'000'000);
    WriteFile(folder / "open/board.zip", file);
    WriteFile(folder / "secret", "x");
    server.AddFolder("/bundles", folder / "open");

    float received = 0;
    const HttpCall call({server.url() + "/bundles/board.zip?rnd=7"}, Keep(), [&](float now) {
        // Progress has to rise with every report, so neither a repeat nor a leading 0 passes.
        EXPECT_GT(now, received);
        received = now;
    });
    // Decoded, this is /bundles/../secret, the file beside the shared folder. It must look the
    // same as one that doesn't exist.
    const HttpCall outside({server.url() + "/bundles/%2e%2e/secret"}, Keep());
    const HttpCall missing({server.url() + "/bundles/none"}, Keep());
    Frames(2);
    EXPECT_EQ(received, 1);
    ASSERT_EQ(answers.size(), 3);
    std::ranges::sort(answers, {}, &HttpAnswer::status);
    EXPECT_TRUE(answers[0].body == file);
    EXPECT_EQ(answers[1].status, 404);
    EXPECT_EQ(answers[2].status, 404);
}

TEST_F(NetTests, AnswersComeWhileARealFrameIsWaitedOut) {
    const Clock clock;
    Network real(clock);
    real.server = &server;
    const HttpCall call({server.url()}, Keep());
    const auto nextFrame = std::chrono::steady_clock::now() + std::chrono::milliseconds(50);
    // Waiting moves the bytes between both ends but holds back the callbacks.
    real.WaitUntil(nextFrame);
    EXPECT_GE(std::chrono::steady_clock::now(), nextFrame);
    EXPECT_THAT(answers, IsEmpty()) << "told outside of the frame";
    // Without its server the last frame can't fetch a new answer, so one told now must have
    // arrived during the wait.
    real.server = nullptr;
    real.RunFrame();
    EXPECT_EQ(answers.size(), 1) << "it should be here by now";
}

TEST_F(NetTests, TwoWebSocketsTalkAtOnce) {
    std::map<std::string, std::unique_ptr<WebSocket>> serverSide;
    server.onSocket = [&](const HttpRequest& request, std::unique_ptr<WebSocket> socket) {
        // The map owns the socket through a pointer, so this reference stays good when the map
        // grows. The address is copied into the callback because the request may be gone by then.
        WebSocket& talker = *(serverSide[request.url] = std::move(socket));
        talker.onText = [&talker, url = request.url](const std::string& text) { talker.Send(url + text); };
    };
    const std::string address = "ws" + server.url().substr(4);
    WebSocket api(address + "/api?guid=1"), match(address + "/match");
    std::vector<std::string> heard;
    for (WebSocket* socket : {&api, &match}) {
        socket->onOpened = [&heard] { heard.push_back("open"); };
        socket->onText = [&heard](const std::string& text) { heard.push_back(text); };
    }
    const std::string large = std::string(200'000, 'x');
    // Sent before the connection is open: it has to be kept and go out once it is.
    api.Send(" early");
    EXPECT_THAT(heard, IsEmpty());
    Frames(3);
    EXPECT_THAT(heard, ElementsAre("open", "open", "/api?guid=1 early"));

    heard.clear();
    match.Send(large);
    match.Send(" second");
    api.Send(" third");
    Frame();
    // Two connections owe each other no order, so none is checked. The 200,000 characters must
    // come as one text.
    EXPECT_THAT(heard, testing::UnorderedElementsAre("/match" + large, "/match second", "/api?guid=1 third"));
}

TEST_F(NetTests, WebSocketsTellWhenTheyAreCut) {
    std::unique_ptr<WebSocket> serverSide;
    int serverClosed = 0;
    server.onSocket = [&](const HttpRequest&, std::unique_ptr<WebSocket> socket) {
        serverSide = std::move(socket);
        serverSide->onClosed = [&](const std::string&) { ++serverClosed; };
    };
    const std::string address = "ws" + server.url().substr(4);
    std::vector<std::string> heard;
    const auto connect = [&] {
        auto socket = std::make_unique<WebSocket>(address);
        socket->onOpened = [&heard] { heard.push_back("open"); };
        socket->onClosed = [&heard](const std::string& reason) { heard.push_back(reason.empty() ? "" : "closed"); };
        Frames(3);
        return socket;
    };

    auto socket = connect();
    // Cuts the open socket at both ends and turns new ones away until it is set back.
    server.isReachable(false);
    Frame();
    EXPECT_THAT(heard, ElementsAre("open", "closed"));
    EXPECT_EQ(serverClosed, 1);

    socket = connect();
    EXPECT_THAT(heard, ElementsAre("open", "closed", "closed")) << "nobody listens";

    heard.clear();
    server.isReachable(true);
    socket = connect();
    serverSide->Close();
    Frame();
    EXPECT_THAT(heard, ElementsAre("open", "closed"));

    heard.clear();
    socket = connect();
    // No frame runs between Send and reset, so the text is still waiting when its socket is
    // destroyed, and has to arrive all the same.
    socket->Send("last words");
    std::string lastWords;
    serverSide->onText = [&](const std::string& text) { lastWords = text; };
    socket.reset();
    Frames(2);
    EXPECT_EQ(lastWords, "last words");
    // Three of the four connections were opened, and each tells its server end once: when it is
    // cut, on its own Close and when the client goes.
    EXPECT_EQ(serverClosed, 3);
    EXPECT_THAT(heard, ElementsAre("open")) << "told after it was destroyed";
}

TEST_F(NetTests, WhoDoesntWaitForAnAnswerHoldsUpNobody) {
    server.onRequest = [](const HttpRequest&, const Server::Answer& answer) { answer({}); };
    for (const std::string request :
         {"POST / HTTP/1.1\r\nHost: x\r\nContent-Length: 2\r\n\r\n{}", "GET / HTTP/1.1\r\nHost: x\r\n\r\n"}) {
        RawClient client(server.port());
        // The raw client sends two requests in one piece, reads neither answer and hangs up after
        // the round. The proper call beside it must be answered regardless.
        client.Send(request + request);
        const HttpCall call({server.url()}, Keep());
        Frames(2);
        EXPECT_EQ(answers.back().status, 200);
    }
}

TEST_F(NetTests, WhatIsTooLongIsCutOff) {
    // Both limits are 1000 and lie on the allowed side: 1000 bytes pass and 1001 don't.
    Server strict({.largestRequest = 1000});
    network.server = &strict;
    network.settings.largestAnswer = 1000;
    int received = 0;
    strict.onRequest = [&](const HttpRequest& request, const Server::Answer& answer) {
        ++received;
        answer({.body = request.url == "/long" ? Bytes(1001) : request.body});
    };
    const HttpCall fits({strict.url(), "POST", {}, Bytes(1000)}, Keep());
    const HttpCall longAnswer({strict.url() + "/long"}, Keep());
    Frames(2);
    EXPECT_EQ(received, 2);
    const HttpCall longRequest({strict.url(), "POST", {}, Bytes(1001)}, Keep());
    Frames(2);
    EXPECT_EQ(received, 2);
    ASSERT_EQ(answers.size(), 3);
    std::ranges::sort(answers, {}, &HttpAnswer::status);
    EXPECT_EQ(answers[0].state, State::Error);
    EXPECT_EQ(answers[1].state, State::Error);
    EXPECT_EQ(answers[2].body.size(), 1000);

    std::unique_ptr<WebSocket> serverSide;
    strict.onSocket = [&](const HttpRequest&, std::unique_ptr<WebSocket> socket) { serverSide = std::move(socket); };
    for (const bool isFromServer : {false, true}) {
        WebSocket socket("ws" + strict.url().substr(4));
        std::vector<std::string> heard;
        socket.onClosed = [&](const std::string&) { heard.push_back("closed"); };
        Frames(3);
        for (WebSocket* end : {&socket, serverSide.get()})
            end->onText = [&](const std::string& text) { heard.push_back(std::to_string(text.size())); };
        // The text of 1000 arrives, the one of 1001 closes the connection, and the client is told
        // so whichever end sent it.
        for (const std::size_t length : {1000, 1001}) (isFromServer ? *serverSide : socket).Send(Bytes(length));
        Frames(3);
        EXPECT_THAT(heard, ElementsAre("1000", "closed"));
    }
}

TEST_F(NetTests, AServerAnswersThisMachineAlone) {
    const Certificate certificate;
    const Server encrypted({.certificate = certificate.path, .key = certificate.key});
    for (const Server* each : {static_cast<const Server*>(&server), &encrypted}) {
        // Only who listens on every address is heard on this one too.
        const HttpCall call({"http://127.0.0.2:" + std::to_string(each->port()), "CONNECT"}, Keep());
        Frames(2);
        EXPECT_EQ(answers.back().state, State::Error);
    }
}

TEST_F(NetTests, EncryptedConnectionsNeedATrustedCertificate) {
    const Certificate certificate;
    Server encrypted({.certificate = certificate.path, .key = certificate.key});
    std::unique_ptr<WebSocket> serverSide;
    encrypted.onSocket = [&](const HttpRequest&, std::unique_ptr<WebSocket> socket) { serverSide = std::move(socket); };

    for (const bool isTrusted : {false, true}) {
        Network client(stage.clock());
        client.server = &encrypted;
        if (isTrusted) client.settings.certificates = certificate.path;
        std::vector<std::string> heard;
        const HttpCall call({encrypted.url()},
                            [&](const HttpAnswer& answer) { heard.push_back(std::to_string(answer.status)); });
        WebSocket socket("wss" + encrypted.url().substr(5));
        socket.onOpened = [&] { heard.push_back("open"); };
        socket.onClosed = [&](const std::string&) { heard.push_back("closed"); };
        for (int i = 0; i < 4; ++i) client.RunFrame();
        // No onRequest is set on this server, so 404 is the answer that shows the exchange went
        // through. Without trust there is no status, hence 0, and the socket closes without having
        // opened.
        EXPECT_THAT(heard, isTrusted ? ElementsAre("404", "open") : ElementsAre("0", "closed"));
    }
}
