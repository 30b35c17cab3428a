// The practice server as a program of its own.

#include <poll.h>
#include <unistd.h>

#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <map>
#include <string>

#include "engine/platform/Files.h"
#include "engine/scene/Stage.h"
#include "server/Command.h"
#include "server/PracticeServer.h"

using game::practice::PracticeServer;

// The signal handler writes it while the main loop runs; this is the type that a handler may set,
// and volatile makes the loop read it afresh.
static volatile std::sig_atomic_t isRunning = 1;

// Copies the options into the settings and leaves the rest at their defaults. False for an unknown
// option or one whose value is missing.
static bool Read(int argc, char** argv, PracticeServer::Settings& settings) {
    const std::map<std::string, std::string*> texts{{"--data", &settings.dataFolder},
                                                    {"--page", &settings.pageFolder},
                                                    {"--certificate", &settings.certificate},
                                                    {"--key", &settings.key}};
    for (int i = 1; i < argc; ++i) {
        const std::string option = argv[i];
        // Takes no value, so it is tested before the check that something follows, and may stand
        // last.
        if (option == "--open") {
            settings.isOpenToAll = true;
        } else if (i + 1 == argc) {
            return false;
        } else if (option == "--port") {
            settings.port = std::atoi(argv[++i]);
        } else if (texts.contains(option)) {
            *texts.at(option) = argv[++i];
        } else {
            return false;
        }
    }
    return true;
}

/// Whoever started the server may tell it what to do, a line a command: "help".
static void ReadCommands(PracticeServer& server) {
    // Keeps an unfinished line between calls: after "help\nco" the first command runs and "co"
    // waits for its rest.
    static std::string typed;
    static pollfd input{.fd = STDIN_FILENO, .events = POLLIN, .revents = 0};
    // With a timeout of 0 poll returns at once, so the main loop never waits for typing.
    if (poll(&input, 1, 0) <= 0) return;
    char bytes[4096];
    const ssize_t count = read(input.fd, bytes, sizeof bytes);
    // At the end of input poll would report the descriptor as ready on every pass; it ignores a
    // negative one.
    if (count <= 0) input.fd = -1;
    typed.append(bytes, static_cast<std::size_t>(std::max<ssize_t>(count, 0)));
    for (std::size_t end; (end = typed.find('\n')) != typed.npos; typed.erase(0, end + 1)) {
        // A command that fails prints its message, and the server and the remaining lines go on.
        try {
            game::practice::Command::Run(server, typed.substr(0, end));
        } catch (const std::exception& exception) {
            std::fprintf(stderr, "%s\n", exception.what());
        }
        std::fflush(stdout);
    }
}

int main(int argc, char** argv) {
    PracticeServer::Settings settings{.dataFolder = engine::DataFolder("pipvale-server"),
                                      .buildFolder = std::filesystem::canonical("/proc/self/exe").parent_path()};
    if (!Read(argc, argv, settings)) {
        std::fputs(
            "usage: pipvale-server [--port NUMBER] [--data FOLDER] [--page FOLDER]\n"
            "                      [--open] [--certificate FILE --key FILE]\n",
            stderr);
        return 2;
    }
    // The handler only clears the flag. The loop finishes its pass, and the server is then
    // destroyed in the usual way.
    for (const int signal : {SIGINT, SIGTERM}) std::signal(signal, [](int) { isRunning = 0; });
    // Declared before the server and so destroyed after it: the rooms take their timers and clock
    // from the current stage.
    engine::Stage stage;
    try {
        PracticeServer server(settings);
        std::printf("%s\n", server.http.url().c_str());
        // Output into a pipe is buffered, and whoever reads the address there would otherwise not
        // get it while the server runs.
        std::fflush(stdout);
        while (isRunning) {
            stage.BeginFrame();
            ReadCommands(server);
            server.http.Run();
            server.http.Wait(.01);
        }
    } catch (const std::exception& exception) {
        std::fprintf(stderr, "%s\n", exception.what());
        return 1;
    }
}
