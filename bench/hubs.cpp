/*
 * Measures how long a ping through the gameplay hub takes until its pong is counted, with client
 * and practice server in one process. The session guid given to the new player is the one the
 * client uses, which lets the connection through. Frames are run by hand, both while connecting
 * and while waiting for a pong.
 */
#include <benchmark/benchmark.h>

#include <filesystem>

#include "backend/hubs/SignalrManager.h"
#include "backend/requests/RequestDefaults.h"
#include "engine/net/Network.h"
#include "engine/scene/Stage.h"
#include "practice/Session.h"
#include "server/PracticeServer.h"

namespace game::practice {

/// At most one frame: what is asked in one is answered in the next.
static void HubRoundTrip(benchmark::State& state) {
    engine::Stage stage;
    engine::Network network(stage.clock());
    const std::string folder = std::filesystem::temp_directory_path() / "bench_hubs";
    PracticeServer server({.dataFolder = folder});
    network.server = &server.http;
    SessionGuid("0f8fad5b-d9cb-469f-a165-70867728950e");
    server.players.Create().Get<Session>().Guid = SessionGuid();

    SignalrManager hubs(server.http.url());
    int frames = 0, pongs = 0;
    const engine::Subscription subscription = hubs.gameplayHub.OnPong([&](const PongTO&) { ++pongs; });
    const auto runFrame = [&] {
        // The deadline is one frame at 60 a second.
        network.WaitUntil(std::chrono::steady_clock::now() + std::chrono::microseconds(16'667));
        network.RunFrame();
        stage.BeginFrame();
        ++frames;
    };
    // The callback sets the count back, so that earlier frames stay out of the average.
    hubs.GameplayConnect([&] { frames = 0; }, server.http.url());
    while (hubs.GameplayConnectionState() != ConnectionState::Connected) runFrame();

    for (auto _ : state) {
        hubs.gameplayHub.Ping(0);
        // Runs at least one frame, since pongs must change from the count taken just before.
        for (const int before = pongs; pongs == before;) runFrame();
    }
    state.counters["frames"] = benchmark::Counter(frames, benchmark::Counter::kAvgIterations);
    std::filesystem::remove_all(folder);
}
BENCHMARK(HubRoundTrip)->Unit(benchmark::kMillisecond)->Iterations(100);

}  // namespace game::practice
