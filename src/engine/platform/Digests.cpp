/*
 * Makes MD5 digests with OpenSSL and bare deflate streams with zlib, each in one go over the whole
 * input.
 */
#include <openssl/evp.h>
#include <zlib.h>

#include <stdexcept>

#include "engine/platform/Codecs.h"

namespace engine {

std::string Md5(std::string_view bytes) {
    unsigned char digest[EVP_MAX_MD_SIZE];
    unsigned size = 0;
    if (!EVP_Digest(bytes.data(), bytes.size(), digest, &size, EVP_md5(), nullptr))
        throw std::runtime_error("MD5 isn't available.");
    std::string text;
    for (unsigned i = 0; i < size; i++)
        text += {"0123456789abcdef"[digest[i] >> 4], "0123456789abcdef"[digest[i] & 15]};
    return text;
}

std::string Deflate(std::string_view bytes) {
    z_stream stream{};
    // Negative window bits leave out zlib's header and checksum.
    if (deflateInit2(&stream, Z_DEFAULT_COMPRESSION, Z_DEFLATED, -MAX_WBITS, 8, Z_DEFAULT_STRATEGY) != Z_OK)
        throw std::bad_alloc();
    // deflateBound gives the most that the output can need, so one call with Z_FINISH is enough;
    // the text is cut to its true length afterwards.
    std::string result(deflateBound(&stream, bytes.size()), '\0');
    stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(bytes.data()));
    stream.avail_in = static_cast<uInt>(bytes.size());
    stream.next_out = reinterpret_cast<Bytef*>(result.data());
    stream.avail_out = static_cast<uInt>(result.size());
    deflate(&stream, Z_FINISH);
    result.resize(stream.total_out);
    deflateEnd(&stream);
    return result;
}

}  // namespace engine
