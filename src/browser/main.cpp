// The game in a page of the browser, which runs its frames.

#include <emscripten/emscripten.h>

#include <cstdio>
#include <string>
#include <vector>

#include "engine/animation/Tween.h"
#include "engine/render/Sprite.h"
#include "engine/render/Texture.h"
#include "start/Client.h"

static game::Client* client = nullptr;

/// For the browser's own frames, and between them when something can't wait.
extern "C" EMSCRIPTEN_KEEPALIVE void PlayFrame(bool isSeen) {
    if (!client) return;
    client->loop.drawsFrames = isSeen;
    client->loop.Step();
    if (!isSeen) client->SavePreferences();
    if (client->loop.stage().clock().frame() == 1) EM_ASM({ Module.onFirstFrame(); });
}

/// What newcomers see first, before the game itself asks for it, with the sheet that follows their first tap. Also the
/// die that rolls on the screen while the server can't be reached, when nothing more can be loaded.
static void LoadFirstPictures() {
    std::vector<std::string> names{"backgrounds/splash", "backgrounds/wordmark"};
    for (const char* frame : {"button-primary-rest", "button-secondary-rest", "dim", "popup", "ribbon"})
        names.push_back(std::string("frames/") + frame);
    for (int side = 1; side <= 6; ++side) names.push_back("dice/ivory-tumble-" + std::to_string(side));
    for (const std::string& name : names)
        if (const auto sprite = engine::Sprite::Find(name)) sprite->texture->Prepare();
}

/// For whoever has asked the browser for less motion.
extern "C" EMSCRIPTEN_KEEPALIVE void ReduceMotion(bool isReduced) { engine::isMotionReduced(isReduced); }

/// The page calls it once the first files are there. False without a window to draw in.
extern "C" EMSCRIPTEN_KEEPALIVE bool StartGame(const char* host, bool isForTesters) {
    try {
        client = new game::Client({.buildFolder = ".",
                                   .dataFolder = "/player",
                                   .cacheFolder = "/cache",
                                   .platform = game::BuildPlatform::WebGL,
                                   .loop = {.title = "Pipvale"},
                                   .hasSound = true,
                                   .isForTesters = isForTesters});
        LoadFirstPictures();
        client->Start(host);
    } catch (const std::exception& exception) {
        std::fprintf(stderr, "Pipvale can't start: %s\n", exception.what());
        return false;
    }
    emscripten_set_main_loop([] { PlayFrame(true); }, 0, false);
    return true;
}

/// When the page is closed; no frame comes after it.
extern "C" EMSCRIPTEN_KEEPALIVE void EndGame() {
    if (!client) return;
    client->loop.stage().Quit();
    client->SavePreferences();
    client = nullptr;
}

int main() {}
