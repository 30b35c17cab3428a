// The game in a page of the browser, which runs its frames.

#include <emscripten/emscripten.h>

#include <cstdio>

#include "app/Client.h"

static game::Client* client = nullptr;

/// For the browser's own frames, and between them when something can't wait.
extern "C" EMSCRIPTEN_KEEPALIVE void PlayFrame(bool isSeen) {
    if (!client) return;
    client->loop.drawsFrames = isSeen;
    client->loop.Step();
    if (!isSeen) client->SavePreferences();
    if (client->loop.stage().clock().frame() == 1) EM_ASM({ Module.onFirstFrame(); });
}

/// The page calls it once the first files and those of the player are there.
extern "C" EMSCRIPTEN_KEEPALIVE void StartGame(const char* host) {
    try {
        client = new game::Client({.buildFolder = ".",
                                   .dataFolder = "/player",
                                   .cacheFolder = "/cache",
                                   .platform = game::BuildPlatform::WebGL,
                                   .loop = {.title = "Pipvale"},
                                   .hasSound = true});
        client->Start(host);
    } catch (const std::exception& exception) {
        std::fprintf(stderr, "Pipvale can't start: %s\n", exception.what());
        return;
    }
    emscripten_set_main_loop([] { PlayFrame(true); }, 0, false);
}

int main() {}
