#pragma once

#include <memory>

#include "engine/render/Picture.h"

namespace engine {

/// A picture that is decoded beside the game.
class PictureLoading {
public:
    /// Smaller ones, in pixels, are decoded when they are needed.
    static const int WorthwhileSize;

    /// The file must stay.
    explicit PictureLoading(const PictureFile& file);
    ~PictureLoading();

    /// Whether Take gives it now: at once, or after a short wait.
    bool isReady() const;
    /// Whether Take gives it without any wait.
    bool isDone() const;
    /// Throws PictureError when the file is damaged.
    Picture Take();

private:
    struct Work;

    std::unique_ptr<Work> _work;
};

}  // namespace engine
