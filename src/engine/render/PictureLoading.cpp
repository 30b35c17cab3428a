/*
 * Reads and decodes a picture on a thread of its own and hands it over through a future.
 */
#include "engine/render/PictureLoading.h"

#include <future>

namespace engine {

const int PictureLoading::WorthwhileSize = 100'000;

struct PictureLoading::Work {
    std::future<Picture> picture;
};

PictureLoading::PictureLoading(const PictureFile& file)
    : _work(new Work{std::async(std::launch::async, [&file] { return file.Read(); })}) {}

// Waits for a running thread, as futures from std::async do.
PictureLoading::~PictureLoading() = default;

bool PictureLoading::isReady() const { return true; }

bool PictureLoading::isDone() const {
    return _work->picture.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
}

// Rethrows what Read threw. Call it once: get leaves the future empty.
Picture PictureLoading::Take() { return _work->picture.get(); }

}  // namespace engine
