// A full screen: 600 pictures and 80 labels.
#include <benchmark/benchmark.h>

#include <chrono>
#include <filesystem>

#include "engine/FrameLoop.h"
#include "engine/render/Renderer.h"
#include "engine/render/Sprite.h"
#include "engine/text/TextLayout.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Screen.h"
#include "engine/ui/Text.h"

using namespace engine;

namespace {

// The scene that the benchmarks share: a grid of 80 panels, each with six pictures and a label,
// followed by 40 single pictures. The pointers in labels and moving refer to objects of the scene
// and are valid only as long as it keeps them.
struct FullScreen {
    FrameLoop loop{{.title = "bench", .step = 1 / 60.}};
    std::vector<Text*> labels;
    std::vector<Transform*> moving;

    FullScreen() {
        // For a program /x/build/bench this gives /x/assets, whatever the working directory is.
        const std::string assets = std::filesystem::canonical("/proc/self/exe").parent_path().parent_path() / "assets";
        Sprite::AddFolder(assets + "/art");
        UseFonts(assets + "/fonts");
        SceneObject& canvas = SceneObject::Create("Canvas");
        canvas.AddComponent<Canvas>();
        GridLayout& grid = canvas.AddComponent<GridLayout>();
        grid.cell = {184, 126};
        grid.spacing = {8, 8};
        for (int i = 0; i < 80; ++i) {
            SceneObject& panel = SceneObject::Create("Panel", &canvas);
            panel.AddComponent<Image>().sprite(Sprite::Find("frames/panel"));
            HorizontalLayout& row = panel.AddComponent<HorizontalLayout>();
            row.spacing = 4;
            row.padding = {12, 12, 12, 40};
            const char* pictures[] = {"icons/gear", "icons/star",   "icons/home",
                                      "icons/lock", "frames/badge", "frames/knob"};
            for (const char* picture : pictures) {
                SceneObject& image = SceneObject::Create("Image", &panel);
                image.transform().sizeDelta({24, 24});
                image.AddComponent<Image>().sprite(Sprite::Find(picture));
                moving.push_back(&image.transform());
            }
            SceneObject& label = SceneObject::Create("Label", &panel);
            // The row leaves the label out, so its own anchors and offsets hold: as wide as the
            // panel less 8 on either side, and 40 - 4 = 36 high.
            label.AddComponent<LayoutElement>().isIgnored = true;
            label.transform().anchors({0, 0}, {1, 0});
            label.transform().offsets({8, 4}, {-8, 40});
            labels.push_back(&label.AddComponent<Text>());
            labels.back()->text("Label " + std::to_string(i));
        }
        // With the 80 panels and their 480 icons, these make the 600 pictures.
        for (int i = 0; i < 40; ++i) {
            SceneObject& image = SceneObject::Create("Image", &canvas);
            image.AddComponent<Image>().sprite(Sprite::Find("icons/star"));
        }
        // What only the first frames have to do happens here, before a benchmark's loop begins.
        Animate();
        loop.Step();
        loop.Step();
    }

    // Turns the pictures inside the panels to a new angle, so that no frame finds them as the last
    // one left them. The 40 single pictures stay still.
    void Animate() {
        angle += 3;
        for (Transform* place : moving) place->localAngles({0, 0, angle});
    }

    float angle = 0;
};

// The screen is built at the first call and kept to the end of the program. Whichever benchmark
// runs first builds it, and the later ones go on with its angle and texts.
FullScreen& Shared() {
    static FullScreen screen;
    return screen;
}

}  // namespace

/// All of a frame but the driver's part, at most 4 ms.
static void LayOutAnimateAndDraw(benchmark::State& state) {
    // This call comes first, because it may still have to build the loop and the scene that the
    // lines below rely on.
    FullScreen& screen = Shared();
    Renderer& renderer = *Renderer::current();
    for (auto _ : state) {
        screen.Animate();
        LayoutRule::ArrangeAll();
        const Screen& size = Screen::current();
        renderer.Begin(size.width, size.height, {});
        Painter painter(renderer, size.world(), size.width, size.height);
        Canvas::DrawAll(painter, {});
    }
    // Stands behind the loop, so that its cost isn't measured.
    renderer.End();
    state.counters["draw calls"] = renderer.drawCalls();
}
BENCHMARK(LayOutAnimateAndDraw)->Unit(benchmark::kMillisecond);

/// With the software renderer at 1280 x 720, at most 16 ms.
static void WholeFrame(benchmark::State& state) {
    FullScreen& screen = Shared();
    for (auto _ : state) {
        screen.Animate();
        screen.loop.Step();
    }
}
// Counts by the wall clock, so that waiting and work on other threads are part of the frame too.
BENCHMARK(WholeFrame)->Unit(benchmark::kMillisecond)->UseRealTime();

/// At most 0.5 ms. The driver's work on the frame before is waited for outside the measure.
static void ChangeOneLabel(benchmark::State& state) {
    FullScreen& screen = Shared();
    Renderer& renderer = *Renderer::current();
    const Screen& size = Screen::current();
    Text& label = *screen.labels[0];
    int number = 0;
    for (auto _ : state) {
        // The result isn't needed: a read can return only when the drawing before it is done.
        renderer.Read(1, 1);
        const auto start = std::chrono::steady_clock::now();
        // A new number each round, so that the label never gets the text it already has.
        label.text(std::to_string(++number));
        renderer.Begin(size.width, size.height, {});
        Painter painter(renderer, size.world(), size.width, size.height);
        painter.Enter(label.object(), {});
        label.Draw(painter);
        renderer.End();
        // Here End is part of the measured time, while the read above is not.
        state.SetIterationTime(std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count());
    }
}
BENCHMARK(ChangeOneLabel)->Unit(benchmark::kMillisecond)->UseManualTime();
