/*
 * Turns PNG and JPEG files into premultiplied pixels, and pixels back into PNG files.
 * DecodePicture chooses the decoder by the first bytes; each decoder reads the header, checks the
 * size, and only then makes the picture and fills it. Failures reported by the libraries are
 * thrown as PictureError with their own text, and the handles sit in unique_ptr so that a throw
 * frees them too.
 */
#include "engine/render/Picture.h"

#include <spng.h>
#include <turbojpeg.h>

#include <memory>

#include "engine/platform/Files.h"
#include "engine/render/PictureSize.h"

namespace engine {

static std::uint32_t Premultiplied(std::uint32_t r, std::uint32_t g, std::uint32_t b, std::uint32_t a) {
    // Adding 127 rounds to the nearest: 3 at alpha 128 is (384 + 127) / 255 = 2, where plain
    // division would give 1.
    const auto by = [a](std::uint32_t value) { return (value * a + 127) / 255; };
    return a << 24 | by(r) << 16 | by(g) << 8 | by(b);
}

static void CheckPng(int error) {
    if (error) throw PictureError(spng_strerror(error));
}

static Picture DecodePng(std::span<const std::byte> file) {
    const std::unique_ptr<spng_ctx, void (*)(spng_ctx*)> png(spng_ctx_new(0), spng_ctx_free);
    CheckPng(spng_set_png_buffer(png.get(), file.data(), file.size()));
    spng_ihdr header;
    CheckPng(spng_get_ihdr(png.get(), &header));
    // Must come before the picture is made: a damaged header could ask for gigabytes, or for sides
    // that don't fit an int.
    CheckSize(header.width, header.height);
    Picture picture(static_cast<int>(header.width), static_cast<int>(header.height));
    CheckPng(spng_decode_image(png.get(), picture.pixels.data(), picture.pixels.size() * 4, SPNG_FMT_RGBA8,
                               SPNG_DECODE_TRNS));
    for (std::uint32_t& pixel : picture.pixels) {
        // The library writes the bytes red, green, blue, alpha, so a little-endian processor finds
        // red in the lowest eight bits.
        const std::uint32_t r = pixel & 255, g = pixel >> 8 & 255, b = pixel >> 16 & 255, a = pixel >> 24;
        // Opaque pixels, the bulk of many pictures, skip the divisions; Premultiplied would give
        // them the same result.
        pixel = a == 255 ? a << 24 | r << 16 | g << 8 | b : Premultiplied(r, g, b, a);
    }
    return picture;
}

static Picture DecodeJpeg(std::span<const std::byte> file) {
    const std::unique_ptr<void, int (*)(tjhandle)> jpeg(tjInitDecompress(), tjDestroy);
    const auto* bytes = reinterpret_cast<const unsigned char*>(file.data());
    int width = 0, height = 0, sampling = 0, colours = 0;
    if (tjDecompressHeader3(jpeg.get(), bytes, file.size(), &width, &height, &sampling, &colours)) {
        throw PictureError(tjGetErrorStr2(jpeg.get()));
    }
    CheckSize(width, height);
    // Bytes in the order blue, green, red, alpha already read as 0xAARRGGBB on a little-endian
    // processor. JPEG has no transparency and the library sets alpha to 255, so nothing needs
    // multiplying.
    Picture picture(width, height);
    // Half a file is only worth a warning to the library.
    if (tjDecompress2(jpeg.get(), bytes, file.size(), reinterpret_cast<unsigned char*>(picture.pixels.data()), width, 0,
                      height, TJPF_BGRA, TJFLAG_STOPONWARNING)) {
        throw PictureError(tjGetErrorStr2(jpeg.get()));
    }
    return picture;
}

Picture DecodePicture(std::span<const std::byte> file) {
    // The size is compared first so that std::equal can't read past the end of a short or empty
    // file.
    const auto startsWith = [&](std::initializer_list<int> start) {
        return file.size() > start.size() &&
               std::equal(start.begin(), start.end(), file.begin(),
                          [](int a, std::byte b) { return a == std::to_integer<int>(b); });
    };
    if (startsWith({0x89, 'P', 'N', 'G'})) return DecodePng(file);
    if (startsWith({0xFF, 0xD8})) return DecodeJpeg(file);
    throw PictureError("it is neither PNG nor JPEG");
}

std::vector<std::byte> EncodePng(const Picture& picture) {
    std::vector<unsigned char> plain;
    plain.reserve(picture.pixels.size() * 4);
    for (const std::uint32_t pixel : picture.pixels) {
        const std::uint32_t alpha = pixel >> 24;
        for (const int shift : {16, 8, 0}) {
            const std::uint32_t value = pixel >> shift & 255;
            // Undoes the multiplication, rounding: 64 at alpha 128 becomes (16320 + 64) / 128 =
            // 128. A colour may exceed its alpha, as additive drawing leaves it, hence the limit
            // of 255. At alpha 0 the colour is written as black, which also avoids dividing by
            // zero.
            plain.push_back(static_cast<unsigned char>(alpha ? std::min(255u, (value * 255 + alpha / 2) / alpha) : 0));
        }
        plain.push_back(static_cast<unsigned char>(alpha));
    }
    const std::unique_ptr<spng_ctx, void (*)(spng_ctx*)> png(spng_ctx_new(SPNG_CTX_ENCODER), spng_ctx_free);
    spng_ihdr header{};
    header.width = picture.width;
    header.height = picture.height;
    header.bit_depth = 8;
    header.color_type = SPNG_COLOR_TYPE_TRUECOLOR_ALPHA;
    CheckPng(spng_set_option(png.get(), SPNG_ENCODE_TO_BUFFER, 1));
    CheckPng(spng_set_option(png.get(), SPNG_IMG_COMPRESSION_LEVEL, 3));
    CheckPng(spng_set_ihdr(png.get(), &header));
    // SPNG_FMT_PNG says that the bytes are laid out as the header describes, so they must match
    // its eight-bit RGBA. Finalizing writes the closing chunk.
    CheckPng(spng_encode_image(png.get(), plain.data(), plain.size(), SPNG_FMT_PNG, SPNG_ENCODE_FINALIZE));
    std::size_t size = 0;
    int error = 0;
    // The library hands over a malloc'ed buffer, which the caller has to free.
    const std::unique_ptr<void, void (*)(void*)> file(spng_get_png_buffer(png.get(), &size, &error), std::free);
    CheckPng(error);
    const auto* bytes = static_cast<const std::byte*>(file.get());
    return {bytes, bytes + size};
}

Picture PictureFile::Read() const {
    if (path.empty()) return DecodePicture(std::as_bytes(std::span(content)));
    const auto file = ReadFile(path);
    if (!file) throw PictureError("it can't be opened");
    return DecodePicture(std::as_bytes(std::span(*file)));
}

void WritePicture(const Picture& picture, const std::string& path) {
    const std::vector<std::byte> bytes = EncodePng(picture);
    WriteFile(path, {reinterpret_cast<const char*>(bytes.data()), bytes.size()});
}

}  // namespace engine
