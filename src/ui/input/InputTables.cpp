/*
 * Fixed answers about elements: how many frames of input to block after a tap, looked up by name,
 * and which events to report, looked up by view and element number. Anything not listed gets a
 * default, no block and clicks alone, so a new element needs an entry here just when it differs.
 */
#include "ui/input/InputTables.h"

#include <algorithm>
#include <utility>

#include "app/ViewsLookup.h"
#include "ui/InputEventType.h"

namespace game {

// clang-format off
static constexpr std::pair<std::string_view, int> blockers[] = {
    {"BlackjackGameButton", 6}, {"HLGameButton", 6}, {"RoulletGameButton", 6}, {"SlotsGameButton", 6},
    {"QuestsButton", 4}, {"ItemsStoreButton", 4}, {"FreeCoinsButton", 4}, {"BuyCoins", 4},
    {"SettingsButton", 4}, {"FbLogInToggle", 60}, {"AppleSignInLogInToggle", 60}, {"GgsLogInToggle", 60},
    {"LogInFacebook", 60}, {"SignInWithApple", 60}, {"PlayAsGuest", 60}
};
// clang-format on

int FramesToBlockAfter(std::string_view element) {
    // Compares the whole name, with case; the first match counts.
    const auto blocker = std::ranges::find(blockers, element, [](const auto& blocker) { return blocker.first; });
    return blocker == std::end(blockers) ? 0 : blocker->second;
}

template <class... TKinds>
static constexpr int Mask(TKinds... kinds) {
    // Kinds numbered 0 and 2 give 1 | 4 = 5. A kind's number must stay below 31 to fit an int.
    return (0 | ... | (1 << static_cast<int>(kinds)));
}

int EventsMaskOf(int view, int element) {
    using enum InputEventType;
    // View and element must both match: the same element number in another view falls through to
    // clicks.
    const std::pair place(view, element);
    if (place == std::pair(ViewsLookup::PointViewName, ViewsLookup::PointView::Point))
        return Mask(PointerEnter, PointerExit, PointerClick, Drag, Drop, InitializePotentialDrag, BeginDrag, EndDrag);
    if (place == std::pair(ViewsLookup::BlackJackScreenViewName, ViewsLookup::BlackJackScreenView::BetSlider))
        return Mask(Drag);
    if (place == std::pair(ViewsLookup::FullscreenButtonViewName, ViewsLookup::FullscreenButtonView::FullscreenButton))
        return Mask(PointerDown);
    return Mask(PointerClick);
}

}  // namespace game
