// From the start of the program to the first frame that players see.
#include <benchmark/benchmark.h>
#include <unistd.h>

#include <filesystem>
#include <string_view>

#include "TemporaryFolder.h"
#include "start/Client.h"

static const std::filesystem::path program = std::filesystem::canonical("/proc/self/exe");

/// What the measured program does.
[[noreturn]] static void ShowSplash(const char* folder) {
    game::Client client({.buildFolder = program.parent_path().parent_path(), .dataFolder = folder});
    client.Start("http://127.0.0.1:9");
    while (client.loop.stage().scenes().empty()) client.loop.Step();
    // Leaves without destructors or exit handlers, so that taking the client down isn't measured.
    _exit(0);
}

/// At most 300 ms.
static void ProcessStartToSplash(benchmark::State& state) {
    const TemporaryFolder folder;
    // The program starts itself again, and main then calls ShowSplash instead of the benchmarks.
    // The shell that std::system needs is part of the measured time.
    const std::string command = program.string() + " --splash " + folder.path() + " > /dev/null";
    for (auto _ : state)
        if (std::system(command.c_str()) != 0) return state.SkipWithError("The splash screen didn't come.");
}
BENCHMARK(ProcessStartToSplash)->Unit(benchmark::kMillisecond)->UseRealTime();

int main(int argc, char** argv) {
    // The last 0 keeps a value that the environment already has.
    setenv("SDL_VIDEODRIVER", "offscreen", 0);
    // glibc reads its tunables as a process starts, so this takes effect only in the processes
    // started from here.
    setenv("GLIBC_TUNABLES", "glibc.malloc.hugetlb=1", 0);  // as ./run does
    if (argc == 3 && std::string_view(argv[1]) == "--splash") ShowSplash(argv[2]);
    benchmark::Initialize(&argc, argv);
    benchmark::RunSpecifiedBenchmarks();
}
