// Takes a picture of a view: GALLERY OUT.png [WIDTH HEIGHT [VIEW]]. Controls in an object called "hover", "pressed",
// "disabled", "focus" or "on" are shown that way.

#include <cstdio>
#include <cstdlib>
#include <filesystem>

#include "engine/FrameLoop.h"
#include "engine/animation/Animator.h"
#include "engine/render/Picture.h"
#include "engine/render/Sprite.h"
#include "engine/scene/View.h"
#include "engine/scene/ViewNode.h"
#include "engine/text/TextLayout.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Selectable.h"

using namespace engine;

static void ShowStates(SceneObject& object) {
    const auto each = [&](auto action) {
        for (Selectable* control : object.GetComponentsInChildren<Selectable>()) action(*control);
    };
    if (object.name() == "hover") each([](auto& control) { control.OnEvent(EventKind::PointerEnter, {}); });
    if (object.name() == "pressed") each([](auto& control) { control.OnEvent(EventKind::PointerDown, {}); });
    if (object.name() == "disabled") each([](auto& control) { control.interactable(false); });
    if (object.name() == "focus") each([](auto& control) { EventSystem::current().Select(&control.object()); });
    if (object.name() == "on")
        for (Animator* animator : object.GetComponentsInChildren<Animator>()) animator->SetTrigger("ForceOn");
    for (SceneObject* child : object.children()) ShowStates(*child);
}

int main(int argc, char** argv) {
    if (argc < 2) {
        std::fputs("usage: gallery OUT.png [WIDTH HEIGHT [VIEW]]\n", stderr);
        return 2;
    }
    setenv("SDL_VIDEODRIVER", "offscreen", 0);
    const std::string assets = std::filesystem::path(argv[0]).parent_path() / "assets";
    ReadAssetTextsFrom(AssetTextsOfFolder(assets));
    Sprite::AddFolder(assets + "/art");
    UseFonts(assets + "/fonts");

    FrameLoop loop({.title = "gallery",
                    .width = argc > 3 ? std::atoi(argv[2]) : 1920,
                    .height = argc > 3 ? std::atoi(argv[3]) : 1080,
                    .step = .05});
    try {
        SceneObject& view = LoadView(argc > 4 ? argv[4] : "Gallery");
        loop.Step({{.kind = WindowEvent::Kind::KeyDown, .key = Key::Tab}});  // focus shows for those who use keys
        for (Animator* animator : view.GetComponents<Animator>()) animator->SetBool("Show", true);
        ShowStates(view);
    } catch (const ViewError& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
    for (int frame = 0; frame < 20; ++frame) loop.Step();
    WritePicture(loop.Screenshot(), argv[1]);
}
