// The practice server as a program of its own.

#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <filesystem>

#include "engine/platform/Files.h"
#include "engine/scene/Stage.h"
#include "server/PracticeServer.h"

using game::practice::PracticeServer;

static volatile std::sig_atomic_t isRunning = 1;

static bool Read(int argc, char** argv, PracticeServer::Settings& settings) {
    for (int i = 1; i < argc; i += 2) {
        if (i + 1 == argc) return false;
        if (!std::strcmp(argv[i], "--port"))
            settings.port = std::atoi(argv[i + 1]);
        else if (!std::strcmp(argv[i], "--data"))
            settings.dataFolder = argv[i + 1];
        else if (!std::strcmp(argv[i], "--page"))
            settings.pageFolder = argv[i + 1];
        else
            return false;
    }
    return true;
}

int main(int argc, char** argv) {
    PracticeServer::Settings settings{.dataFolder = engine::DataFolder("pipvale-server"),
                                      .buildFolder = std::filesystem::canonical("/proc/self/exe").parent_path()};
    if (!Read(argc, argv, settings)) {
        std::fputs("usage: pipvale-server [--port NUMBER] [--data FOLDER] [--page FOLDER]\n", stderr);
        return 2;
    }
    for (const int signal : {SIGINT, SIGTERM}) std::signal(signal, [](int) { isRunning = 0; });
    engine::Stage stage;
    try {
        PracticeServer server(settings);
        std::printf("%s\n", server.http.url().c_str());
        std::fflush(stdout);
        while (isRunning) {
            stage.BeginFrame();
            server.http.Run();
            server.http.Wait(.01);
        }
    } catch (const std::exception& exception) {
        std::fprintf(stderr, "%s\n", exception.what());
        return 1;
    }
}
