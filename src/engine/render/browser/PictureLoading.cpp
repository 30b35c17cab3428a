/*
 * Lets the browser decode pictures, each known to it by a number. The constructor starts the work,
 * isReady is polled, Take copies the pixels out once it is ready, and the destructor makes the
 * browser forget them.
 */
#include "engine/render/PictureLoading.h"

#include "engine/render/browser/Canvas.h"

extern "C" {
void LoadPicture(int number, const char* file, int size);
bool IsPictureLoaded(int number);
int PictureWidth(int number);
int PictureHeight(int number);
void CopyPicture(int number, std::uint32_t* pixels);
void ForgetPicture(int number);
}

namespace engine {

// With 0, Texture sends every picture that has pixels this way, which it must, as
// PictureFile::Read only throws here.
const int PictureLoading::WorthwhileSize = 0;

struct PictureLoading::Work {
    int number;
};

PictureLoading::PictureLoading(const PictureFile& file) {
    static int last = 0;
    _work.reset(new Work{++last});
    if (file.path.empty())
        LoadPicture(last, file.content.data(), static_cast<int>(file.content.size()));
    else
        LoadPicture(last, file.path.c_str(), 0);
}

PictureLoading::~PictureLoading() { ForgetPicture(_work->number); }

bool PictureLoading::isReady() const { return IsPictureLoaded(_work->number); }

bool PictureLoading::isDone() const { return isReady(); }

Picture PictureLoading::Take() {
    Picture picture(PictureWidth(_work->number), PictureHeight(_work->number));
    // No pixels means that decoding failed; Texture::picture catches this.
    if (picture.pixels.empty()) throw PictureError("it can't be decoded");
    CopyPicture(_work->number, picture.pixels.data());
    FromCanvas(picture);
    return picture;
}

}  // namespace engine
