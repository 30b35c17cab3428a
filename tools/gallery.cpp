// Takes a picture of views, one over the other. Controls in an object called "hover", "pressed",
// "disabled", "focus", "typing" or "on" are shown that way.

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <string>
#include <vector>

#include "engine/FrameLoop.h"
#include "engine/animation/Animator.h"
#include "engine/render/Picture.h"
#include "engine/render/Sprite.h"
#include "engine/scene/View.h"
#include "engine/scene/ViewNode.h"
#include "engine/text/TextLayout.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/TextField.h"

using namespace engine;

// Builds one screen from the named views, puts their controls into chosen states and saves the
// result as a picture. main loads every view under one canvas before ShowStates walks the tree,
// because the walk reaches only objects that already exist. A state goes to the controls found
// through the object bearing its name, and the walk then continues into its children, so a state
// name nested inside another adds to the outer one. The frames run afterwards let the changes
// reach the screenshot.
static void ShowStates(SceneObject& object) {
    const auto each = [&](auto action) {
        for (Selectable* control : object.GetComponentsInChildren<Selectable>()) action(*control);
    };
    if (object.name() == "hover") each([](auto& control) { control.OnEvent(EventKind::PointerEnter, {}); });
    if (object.name() == "pressed") each([](auto& control) { control.OnEvent(EventKind::PointerDown, {}); });
    if (object.name() == "disabled") each([](auto& control) { control.interactable(false); });
    if (object.name() == "focus") each([](auto& control) { EventSystem::current().Select(&control.object()); });
    if (object.name() == "typing") {
        for (TextField* field : object.GetComponentsInChildren<TextField>()) {
            field->Activate();
            field->OnKey(Key::End, false);
        }
    }
    if (object.name() == "on")
        for (Animator* animator : object.GetComponentsInChildren<Animator>()) animator->SetTrigger("ForceOn");
    for (SceneObject* child : object.children()) ShowStates(*child);
}

int main(int argc, char** argv) {
    // A width without a height (argc 3) is refused, so argc > 3 below means both were given.
    if (argc < 2 || argc == 3) {
        std::fputs("usage: gallery OUT.png [WIDTH HEIGHT [VIEW...]]\n", stderr);
        return 2;
    }
    // The final 0 keeps a driver already set in the environment.
    setenv("SDL_VIDEODRIVER", "offscreen", 0);
    const std::string assets = std::filesystem::path(argv[0]).parent_path() / "assets";
    ReadAssetTextsFrom(AssetTextsOfFolder(assets));
    Sprite::AddFolder(assets + "/art");
    UseFonts(assets + "/fonts");
    // With "out.png 800 600 A B", argc is 6 and views start at argv[4], giving A and B; with only
    // "out.png" the range is empty and the default applies.
    std::vector<std::string> views(argv + std::min(argc, 4), argv + argc);
    if (views.empty()) views = {"gallery/Kit"};

    FrameLoop loop({.title = "gallery",
                    .width = argc > 3 ? std::atoi(argv[2]) : 1920,
                    .height = argc > 3 ? std::atoi(argv[3]) : 1080,
                    .step = .05});
    SceneObject& screen = SceneObject::Create("screen");
    screen.AddComponent<Canvas>();
    try {
        // Later names go over earlier ones. A ViewError from any of them ends the run with 1
        // before a picture is written.
        for (const std::string& name : views) {
            SceneObject& view = LoadView(name, &screen);
            if (Animator* animator = view.GetComponent<Animator>()) animator->SetBool("Show", true);
        }
    } catch (const ViewError& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
    loop.Step({{.kind = WindowEvent::Kind::KeyDown, .key = Key::Tab}});  // whoever uses keys sees the focus
    ShowStates(screen);
    // Animators need steps to act on "Show" and "ForceOn"; 20 steps of .05 advance them by 1.0 in
    // total.
    for (int frame = 0; frame < 20; ++frame) loop.Step();
    WritePicture(loop.Screenshot(), argv[1]);
}
