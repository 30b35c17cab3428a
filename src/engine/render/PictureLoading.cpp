#include "engine/render/PictureLoading.h"

#include <malloc.h>

#include <future>

namespace engine {

/// Whoever reads a picture needs much memory for a moment: it goes back at once, whichever thread had it.
[[maybe_unused]] static const bool givesMemoryBack = mallopt(M_ARENA_MAX, 1) && mallopt(M_MMAP_THRESHOLD, 64 * 1024);

const int PictureLoading::WorthwhileSize = 100'000;

struct PictureLoading::Work {
    std::future<Picture> picture;
};

PictureLoading::PictureLoading(const PictureFile& file)
    : _work(new Work{std::async(std::launch::async, &PictureFile::Read, file)}) {}

PictureLoading::~PictureLoading() = default;

bool PictureLoading::isReady() const { return true; }

Picture PictureLoading::Take() { return _work->picture.get(); }

}  // namespace engine
