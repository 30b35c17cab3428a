/*
 * Decodes an OGG or MP3 file held in memory into pairs of left and right floats, through
 * vorbisfile and mpg123. SoundDecoder::Open chooses the class by the first four bytes, and both
 * classes let their library read through callbacks on a Bytes cursor, which refers to the caller's
 * string without copying it. The constructors open and measure the file, or throw. After that each
 * Read goes on where the last one stopped, and Rewind goes back to the start. Counts are pairs
 * throughout, not single floats.
 */
#include "engine/audio/SoundDecoder.h"

#define OV_EXCLUDE_STATIC_CALLBACKS
#include <mpg123.h>
#include <vorbis/vorbisfile.h>

#include <algorithm>
#include <cstdio>
#include <cstring>
#include <map>
#include <stdexcept>

namespace engine {
namespace {

/// A file in memory, for libraries that want to read one.
struct Bytes {
    const std::string& file;
    // Stays between 0 and the size of the file, both included; the subtraction in Read relies on
    // it.
    std::size_t place = 0;

    std::size_t Read(void* target, std::size_t count) {
        count = std::min(count, file.size() - place);
        std::memcpy(target, file.data() + place, count);
        place += count;
        return count;
    }
    // Works like lseek: gives the new place, or -1 and leaves the old one. In a file of 100 bytes,
    // -10 from the end gives 90, and 1 from the end gives -1.
    off_t Seek(off_t offset, int origin) {
        const auto start = static_cast<off_t>(origin == SEEK_SET ? 0 : origin == SEEK_CUR ? place : file.size());
        if (start + offset < 0 || start + offset > static_cast<off_t>(file.size())) return -1;
        place = static_cast<std::size_t>(start + offset);
        return static_cast<off_t>(place);
    }
};

/// Whether a codebook, "BCV" and two bytes for its dimensions at any bit of the packet, has none.
bool HasFlatCodebook(const ogg_packet& packet) {
    // The last six bytes, the newest at the top. Vorbis fills bytes from their lowest bit, so the
    // 40 bits looked for, three letters and 16 zero bits, can begin at any of eight shifts.
    std::uint64_t bits = 0;
    for (long i = 0; i < packet.bytes; ++i) {
        bits = bits >> 8 | std::uint64_t{packet.packet[i]} << 40;
        for (int shift = 0; shift < 8; ++shift)
            if ((bits >> shift & 0xFF'FFFF'FFFF) == 0x56'4342) return true;
    }
    return false;
}

/// The library divides by the dimensions of the codebooks, whatever they are.
bool IsDangerous(const std::string& file) {
    // Goes through the whole file with libogg alone, so that the setup headers are seen before
    // vorbisfile parses them.
    ogg_sync_state pages{};
    std::map<int, ogg_stream_state> streams;
    bool isDangerous = false;
    std::string_view rest = file;
    ogg_page page;
    for (;;) {
        // 0 asks for more bytes, and a negative number means that some were skipped to find the
        // next page. Only a request for more when nothing is left ends the loop.
        const int found = ogg_sync_pageout(&pages, &page);
        if (found == 0 && rest.empty()) break;
        if (found == 0) {
            const std::string_view part = rest.substr(0, 1 << 16);
            rest.remove_prefix(part.size());
            const auto size = static_cast<long>(part.size());
            std::memcpy(ogg_sync_buffer(&pages, size), part.data(), part.size());
            ogg_sync_wrote(&pages, size);
        }
        if (found <= 0) continue;
        const int number = ogg_page_serialno(&page);
        // One file can hold several streams, interleaved or one after another; each needs its own
        // state to put its packets together.
        const auto [stream, isNew] = streams.try_emplace(number);
        if (isNew) ogg_stream_init(&stream->second, number);
        if (ogg_page_bos(&page)) ogg_stream_reset(&stream->second);
        ogg_stream_pagein(&stream->second, &page);
        ogg_packet packet;
        // A gap in the stream gives -1, which must not end the loop; only 0 means that this page
        // has no more packets. Type 5 is the setup header, the one with the codebooks.
        while (const int read = ogg_stream_packetout(&stream->second, &packet))
            if (read > 0 && packet.bytes > 7 && !std::memcmp(packet.packet, "\5vorbis", 7))
                isDangerous = isDangerous || HasFlatCodebook(packet);
    }
    for (auto& [number, stream] : streams) ogg_stream_clear(&stream);
    ogg_sync_clear(&pages);
    return isDangerous;
}

class OggDecoder : public SoundDecoder {
public:
    explicit OggDecoder(const std::string& file) : _bytes{file} {
        // Reading counts items, as fread does, hence the division by their size. There is nothing
        // to close, as the string belongs to the caller.
        const ov_callbacks callbacks{[](void* target, std::size_t size, std::size_t count, void* bytes) {
                                         return static_cast<Bytes*>(bytes)->Read(target, size * count) / size;
                                     },
                                     [](void* bytes, ogg_int64_t offset, int origin) {
                                         return static_cast<Bytes*>(bytes)->Seek(offset, origin) < 0 ? -1 : 0;
                                     },
                                     nullptr,
                                     [](void* bytes) { return static_cast<long>(static_cast<Bytes*>(bytes)->place); }};
        // The check has to come first, because opening already reads the codebooks.
        if (IsDangerous(file) || ov_open_callbacks(&_bytes, &_file, nullptr, 0, callbacks) < 0)
            throw std::runtime_error("the OGG file is damaged");
        rate = static_cast<int>(ov_info(&_file, -1)->rate);
        length = ov_time_total(&_file, -1);
    }
    ~OggDecoder() override { ov_clear(&_file); }

    int Read(float* samples, int count) override {
        float** channels = nullptr;
        int part = 0;
        const long read = _isDamaged ? 0 : ov_read_float(&_file, &channels, count, &part);
        // One failure makes every later Read return 0, which looks like the end of the sound, and
        // Rewind doesn't bring it back.
        _isDamaged = _isDamaged || read < 0;
        if (read <= 0) return 0;
        // The library keeps each channel in an array of its own. A mono sound goes to both sides:
        // a, b becomes a, a, b, b.
        const float *left = channels[0], *right = channels[ov_info(&_file, -1)->channels > 1 ? 1 : 0];
        for (long i = 0; i < read; ++i) {
            *samples++ = left[i];
            *samples++ = right[i];
        }
        return static_cast<int>(read);
    }

    void Rewind() override {
        if (!_isDamaged) _isDamaged = ov_pcm_seek(&_file, 0) != 0;
    }

private:
    Bytes _bytes;
    OggVorbis_File _file{};
    /// The library fails once, and crashes when it is asked again.
    bool _isDamaged = false;
};

class Mp3Decoder : public SoundDecoder {
public:
    // The handle has an owner from the start, so it is freed even when the constructor throws.
    explicit Mp3Decoder(const std::string& file) : _bytes{file}, _handle(mpg123_new(nullptr, nullptr), mpg123_delete) {
        mpg123_handle* handle = _handle.get();
        // Whatever the file contains, pairs of floats come out, and Read counts on that.
        mpg123_param(handle, MPG123_ADD_FLAGS, MPG123_QUIET | MPG123_FORCE_STEREO | MPG123_FORCE_FLOAT, 0);
        mpg123_replace_reader_handle(
            handle,
            [](void* bytes, void* target, std::size_t count) {
                return static_cast<ssize_t>(static_cast<Bytes*>(bytes)->Read(target, count));
            },
            [](void* bytes, off_t offset, int origin) { return static_cast<Bytes*>(bytes)->Seek(offset, origin); },
            nullptr);
        long frequency = 0;
        int channels = 0, encoding = 0;
        // The scan reads all frames, so that the length is exact and not an estimate; it must come
        // before the length is asked for.
        if (mpg123_open_handle(handle, &_bytes) != MPG123_OK || mpg123_scan(handle) != MPG123_OK ||
            mpg123_getformat(handle, &frequency, &channels, &encoding) != MPG123_OK || mpg123_length(handle) <= 0)
            throw std::runtime_error("it is neither OGG nor MP3, or damaged");
        rate = static_cast<int>(frequency);
        length = static_cast<double>(mpg123_length(handle)) / rate;
    }

    int Read(float* samples, int count) override {
        // mpg123 counts bytes: 1024 pairs are 8192 bytes, and what was read is divided by 8 again.
        constexpr std::size_t size = 2 * sizeof(float);
        std::size_t read = 0;
        mpg123_read(_handle.get(), samples, static_cast<std::size_t>(count) * size, &read);
        return static_cast<int>(read / size);
    }

    void Rewind() override { mpg123_seek(_handle.get(), 0, SEEK_SET); }

private:
    Bytes _bytes;
    std::unique_ptr<mpg123_handle, decltype(&mpg123_delete)> _handle;
};

}  // namespace

// Everything without the mark of an OGG page goes to mpg123, so foreign and empty files are turned
// down there.
std::unique_ptr<SoundDecoder> SoundDecoder::Open(const std::string& file) {
    if (file.starts_with("OggS")) return std::make_unique<OggDecoder>(file);
    return std::make_unique<Mp3Decoder>(file);
}

}  // namespace engine
