/*
 * Looks up how long a tap on a named element blocks input, in a small fixed table searched from
 * the front.
 */
#include "ui/InputTables.h"

#include <algorithm>
#include <utility>

namespace game {

static constexpr std::pair<std::string_view, int> blockers[] = {
    {"BlackjackGameButton", 6}, {"HLGameButton", 6},    {"RoulletGameButton", 6},       {"SlotsGameButton", 6},
    {"QuestsButton", 4},        {"ItemsStoreButton", 4}, {"FreeCoinsButton", 4},        {"BuyCoins", 4},
    {"SettingsButton", 4},      {"FbLogInToggle", 60},   {"AppleSignInLogInToggle", 60}, {"GgsLogInToggle", 60},
    {"LogInFacebook", 60},      {"SignInWithApple", 60}, {"PlayAsGuest", 60},
};

int FramesToBlockAfter(std::string_view element) {
    // Names must match exactly, including case. "QuestsButton" gives 4; a name that is not in the
    // table gives 0.
    const auto blocker = std::ranges::find(blockers, element, [](const auto& blocker) { return blocker.first; });
    return blocker == std::end(blockers) ? 0 : blocker->second;
}

}  // namespace game
