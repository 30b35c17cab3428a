#include "engine/platform/Codecs.h"

#include <openssl/evp.h>
#include <zlib.h>

#include <cctype>
#include <charconv>
#include <stdexcept>

namespace engine {

static std::string ToHex(unsigned char byte, const char* digits) { return {digits[byte >> 4], digits[byte & 15]}; }

std::string Md5(std::string_view bytes) {
    unsigned char digest[EVP_MAX_MD_SIZE];
    unsigned size = 0;
    if (!EVP_Digest(bytes.data(), bytes.size(), digest, &size, EVP_md5(), nullptr))
        throw std::runtime_error("MD5 isn't available.");
    std::string text;
    for (unsigned i = 0; i < size; i++) text += ToHex(digest[i], "0123456789abcdef");
    return text;
}

std::string ToBase64(std::string_view bytes) {
    std::string text((bytes.size() + 2) / 3 * 4 + 1, '\0');
    text.resize(EVP_EncodeBlock(reinterpret_cast<unsigned char*>(text.data()),
                                reinterpret_cast<const unsigned char*>(bytes.data()), static_cast<int>(bytes.size())));
    return text;
}

std::optional<std::string> FromBase64(std::string_view text) {
    if (text.size() % 4 != 0) return std::nullopt;
    for (int padding = 0; padding < 2 && text.ends_with('='); padding++) text.remove_suffix(1);
    std::string bytes;
    unsigned bits = 0;
    int count = 0;
    for (const char character : text) {
        constexpr std::string_view digits = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
        const std::size_t digit = digits.find(character);
        if (digit == digits.npos) return std::nullopt;
        bits = bits << 6 | static_cast<unsigned>(digit);
        count += 6;
        if (count < 8) continue;
        count -= 8;
        bytes += static_cast<char>(bits >> count);
    }
    return bytes;
}

std::string Deflate(std::string_view bytes) {
    z_stream stream{};
    if (deflateInit2(&stream, Z_DEFAULT_COMPRESSION, Z_DEFLATED, -MAX_WBITS, 8, Z_DEFAULT_STRATEGY) != Z_OK)
        throw std::bad_alloc();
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

std::string UrlEncode(std::string_view text) {
    std::string encoded;
    for (const char character : text) {
        const auto byte = static_cast<unsigned char>(character);
        if ((byte < 0x80 && std::isalnum(byte)) || std::string_view("-_.~").find(character) != std::string_view::npos)
            encoded += character;
        else
            encoded += character == ' ' ? "+" : "%" + ToHex(byte, "0123456789ABCDEF");
    }
    return encoded;
}

std::string UrlDecode(std::string_view text) {
    std::string decoded;
    for (std::size_t at = 0; at < text.size(); at++) {
        unsigned char byte = 0;
        const char* digits = text.data() + at + 1;
        if (text[at] == '%' && at + 2 < text.size() &&
            std::from_chars(digits, digits + 2, byte, 16).ptr == digits + 2) {
            decoded += static_cast<char>(byte);
            at += 2;
        } else {
            decoded += text[at] == '+' ? ' ' : text[at];
        }
    }
    return decoded;
}

std::optional<std::string> QueryValue(std::string_view url, std::string_view name) {
    url = url.substr(0, url.find('#'));
    while (url.find_first_of("?&") != url.npos) {
        url.remove_prefix(url.find_first_of("?&") + 1);
        const std::string_view field = url.substr(0, url.find('&'));
        const std::size_t end = std::min(field.find('='), field.size());
        if (field.substr(0, end) == name) return UrlDecode(field.substr(std::min(end + 1, field.size())));
    }
    return std::nullopt;
}

}  // namespace engine
