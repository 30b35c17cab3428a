// The game in a page of the browser, which runs its frames.

#include <emscripten/emscripten.h>

#include <cstdio>

#include "app/Client.h"

static game::Client* client = nullptr;

/// The page calls it once the first files and those of the player are there.
extern "C" EMSCRIPTEN_KEEPALIVE void StartGame(const char* host, bool isForTesters) {
    try {
        client = new game::Client({.buildFolder = ".",
                                   .dataFolder = "/player",
                                   .cacheFolder = "/cache",
                                   .platform = game::BuildPlatform::WebGL,
                                   .loop = {.title = "Pipvale"},
                                   .hasSound = true,
                                   .isForTesters = isForTesters});
        client->Start(host);
    } catch (const std::exception& exception) {
        std::fprintf(stderr, "Pipvale can't start: %s\n", exception.what());
        return;
    }
    const auto frame = [] {
        client->loop.Step();
        if (client->loop.stage().clock().frame() == 1) EM_ASM({ Module.onFirstFrame(); });
    };
    emscripten_set_main_loop(frame, 0, false);
}

/// When the page is closed; no frame comes after it.
extern "C" EMSCRIPTEN_KEEPALIVE void EndGame() {
    if (client) client->loop.stage().Quit();
}

int main() {}
