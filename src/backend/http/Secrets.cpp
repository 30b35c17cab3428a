/*
 * Blanks out secret values in JSON without parsing it. WithoutSecrets copies an excerpt piece by
 * piece, and EndOfText finds where each quoted text ends. A flag carries the news of a secret key
 * over to the text behind it.
 */
#include "backend/http/Secrets.h"

#include <algorithm>

namespace game {

static constexpr std::size_t LongestExcerpt = 2000;

static constexpr std::string_view SecretKeys[] = {
    "accessToken", "access_token", "adjust_id", "advertisement_id", "api_token", "delete_account_url", "deviceId",
    "device_id",   "guid",         "hash",      "push_device_id",   "receipt",   "signature",          "token",
    "vendor_id",
};

std::string WithoutQuery(std::string_view url) { return std::string(url.substr(0, url.find('?'))); }

/// Where the text that begins here ends: behind its quotation mark.
static std::size_t EndOfText(std::string_view json, std::size_t start) {
    for (std::size_t i = start + 1; i < json.size(); ++i) {
        // A backslash takes the next character along, so that an escaped quotation mark doesn't
        // end the text.
        if (json[i] == '\\')
            ++i;
        else if (json[i] == '"')
            return i + 1;
    }
    // A text cut off by the excerpt's limit has no closing mark. It counts up to the end, so that
    // half a secret is masked too.
    return json.size();
}

std::string WithoutSecrets(std::string_view json) {
    const bool isCut = json.size() > LongestExcerpt;
    json = json.substr(0, LongestExcerpt);
    std::string result;
    bool isSecret = false;
    for (std::size_t i = 0; i < json.size();) {
        if (json[i] != '"') {
            // Only blanks and the colon stand between a key and its value.
            if (std::string_view(" :\t\r\n").find(json[i]) == std::string_view::npos) isSecret = false;
            result += json[i++];
            continue;
        }
        const std::size_t end = EndOfText(json, i);
        const std::string_view text = json.substr(i, end - i);
        result += isSecret ? "\"***\"" : text;
        // In {"token":"ab","id":"7"} the key sets the flag, the colon keeps it, "ab" becomes "***"
        // and clears it. A masked value is never taken for a key itself. Below three characters
        // there is no key between the marks, and for a lone mark size() - 2 would wrap round.
        isSecret = !isSecret && text.size() > 2 && std::ranges::count(SecretKeys, text.substr(1, text.size() - 2));
        i = end;
    }
    return result + (isCut ? "..." : "");
}

}  // namespace game
