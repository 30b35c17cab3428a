#include <openssl/evp.h>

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

}  // namespace engine
