#pragma once

#include <cstdlib>

#include "TemporaryFolder.h"
#include "engine/platform/Files.h"

/// Packs what lies in the folder's "assets" as the build does, by a bundles.py with this text.
inline void PackBundles(const TemporaryFolder& folder, const std::string& bundles, const std::string& output) {
    engine::WriteFile(folder / "bundles.py", bundles);
    const std::string command =
        "python3 ../tools/pack_bundles.py " + folder / "bundles.py" + ' ' + folder / "assets" + ' ' + folder / output;
    if (std::system(command.c_str()) != 0) throw std::runtime_error("The bundles can't be packed");
}
