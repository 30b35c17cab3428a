// The game in its window.

#include <cstdio>
#include <filesystem>
#include <map>
#include <string>

#include "engine/platform/Files.h"
#include "platform/links/Links.h"
#include "start/Client.h"

using namespace game;

struct Options {
    std::string host;
    Client::Settings client;
};

static bool Read(int argc, char** argv, Options& options) {
    static const std::map<std::string, BuildPlatform> platforms = {
        {"android", BuildPlatform::Android}, {"ios", BuildPlatform::iOS}, {"web", BuildPlatform::WebGL}};
    for (int i = 1; i < argc; ++i) {
        const std::string name = argv[i];
        if (name == "--for-testers") {
            options.client.isForTesters = true;
            continue;
        }
        if (++i == argc) return false;
        const std::string value = argv[i];
        if (name == "--host")
            options.host = value;
        else if (name == "--data")
            options.client.dataFolder = options.client.cacheFolder = value;
        else if (name == "--link")
            ReceiveLink(value);
        else if (name == "--platform" && platforms.contains(value))
            options.client.platform = platforms.at(value);
        else
            return false;
    }
    return true;
}

int main(int argc, char** argv) {
    Options options;
    options.client = {.buildFolder = std::filesystem::canonical("/proc/self/exe").parent_path(),
                      .dataFolder = engine::DataFolder("pipvale"),
                      .cacheFolder = engine::CacheFolder("pipvale"),
                      .loop = {.title = "Pipvale"},
                      .hasSound = true};
    if (!Read(argc, argv, options)) {
        std::fputs(
            "usage: pipvale [--host URL] [--platform android|ios|web] [--data FOLDER] [--link URL] [--for-testers]\n",
            stderr);
        return 2;
    }
    try {
        Client client(options.client);
        client.Start(options.host);
        client.loop.Run();
    } catch (const std::exception& exception) {
        std::fprintf(stderr, "Pipvale can't start: %s\n", exception.what());
        return 1;
    }
}
