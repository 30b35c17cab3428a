/*
 * Unpacks numbers from the server's packed texts and answers small questions about its records.
 * Missing or unfit numbers give defaults and no exceptions.
 */
#include "backend/records/RecordValues.h"

#include <charconv>

#include "backend/records/HandData.h"
#include "backend/records/ResponseSignature.h"
#include "backend/records/VaultData.h"

namespace game {

/// The number that the text begins with, and what follows it.
template <class T>
static std::string_view ReadNumber(std::string_view text, T& number) {
    // Without a number at the start, `number` keeps what the caller put there and the whole text
    // is returned. One that is too large also leaves it, but its digits are skipped.
    const char* end = std::from_chars(text.data(), text.data() + text.size(), number).ptr;
    return text.substr(static_cast<std::size_t>(end - text.data()));
}

std::int64_t ReadTokens(std::string_view tokens) {
    for (auto colon = tokens.find(':'); colon != tokens.npos; colon = tokens.find(':', colon + 1)) {
        // Starts at -1 so that "::" isn't taken for a 0: there the rest begins with a colon
        // although no number was read. In "a:b:7:" the b is passed over and 7 is found.
        std::int64_t number = -1;
        if (ReadNumber(tokens.substr(colon + 1), number).starts_with(':') && number >= 0) return number;
    }
    return 0;
}

GameCounts ReadStats(std::string_view stats) {
    GameCounts counts;
    const std::string_view rest = ReadNumber(stats, counts.Wins);
    // Without wins the losses still count: ",5" gives 0 and 5.
    if (rest.starts_with(',')) ReadNumber(rest.substr(1), counts.Loses);
    return counts;
}

// The last match wins, which relies on the messages being in order of time. The pointer leads into
// the answer and is valid only as long as its list is unchanged.
const XPMessage* FindXpMessage(const ResponseSignature& answer, std::string_view type) {
    const XPMessage* newest = nullptr;
    for (const XPMessage& message : answer.Messages)
        if (message.Category == "XPMessage" && message.Type == type) newest = &message;
    return newest;
}

const std::string& ItemId(const VaultData& vault, BuildPlatform platform) {
    return platform == BuildPlatform::WebGL ? vault.WebItemId : vault.MobileItemId;
}

// Names what doesn't count, so any other result, also one added later, is a win or a tie.
bool HasWinOrTie(const HandData& hand) {
    return hand.Result != Result::None && hand.Result != Result::Lose && hand.Result != Result::Bust;
}

}  // namespace game
