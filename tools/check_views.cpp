// Builds every view and scene of assets/views with the widgets and animators that they use, names each mistake with its
// file and line, and takes them over for the game when there is none.

#include <cstdio>
#include <filesystem>
#include <set>
#include <sstream>

#include "engine/audio/SoundClip.h"
#include "engine/render/Sprite.h"
#include "engine/scene/Stage.h"
#include "engine/scene/View.h"
#include "engine/scene/ViewBuilder.h"

namespace fs = std::filesystem;
using namespace engine;

/// Widgets and animators need somebody who uses them: alone only their form is checked.
static void Check(const fs::path& path) {
    const std::string folder = *path.begin(), kind = *std::next(path.begin());
    if (folder == "animators" || kind == "widgets") {
        ReadNodes(path.generic_string());
    } else if (kind == "scenes") {
        ViewBuilder builder(Stage::current().activeScene());
        SceneObject& scene = builder.Build(ReadView(path.generic_string()), nullptr);
        builder.Finish();
        scene.DestroyNow();
    } else {
        LoadView(path.lexically_relative(folder).replace_extension().generic_string(), nullptr, false).DestroyNow();
    }
}

static std::set<std::string> FindMistakes(const fs::path& folder) {
    std::set<std::string> mistakes;
    for (const auto& entry : fs::recursive_directory_iterator(folder)) {
        const fs::path path = entry.path().lexically_relative(folder);
        if (path.extension() != ".xml" || (*path.begin() != "views" && *path.begin() != "animators")) continue;
        try {
            Check(path);
        } catch (const ViewError& error) {
            std::istringstream lines(error.what());
            for (std::string line; std::getline(lines, line);) mistakes.insert(line);
        }
    }
    return mistakes;
}

int main(int argc, char** argv) {
    if (argc != 3 || !fs::is_directory(argv[1])) {
        std::fputs("usage: check_views ASSETS PACKED_ASSETS\n", stderr);
        return 2;
    }
    const fs::path assets = argv[1], packed = argv[2];
    ReadAssetTextsFrom(AssetTextsOfFolder(assets));
    Sprite::AddFolder(packed / "art");
    SoundClip::AddFolder(packed / "sounds");
    Stage stage(Clock(1));
    const std::set<std::string> mistakes = FindMistakes(assets);
    for (const std::string& mistake : mistakes) std::fprintf(stderr, "%s/%s\n", assets.c_str(), mistake.c_str());
    if (!mistakes.empty()) return 1;

    fs::create_directories(packed);
    for (const char* part : {"views", "animators", "palette.xml"}) {
        fs::remove_all(packed / part);
        if (fs::exists(assets / part)) fs::copy(assets / part, packed / part, fs::copy_options::recursive);
    }
    return 0;
}
