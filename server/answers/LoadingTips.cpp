/*
 * Serves the tips to read while the game loads, and the address of the preloader's picture.
 * Neither answer depends on the player, only on the server's url and, for the tips, on a switch.
 */
#include "backend/records/LoadingTips.h"
#include "backend/records/preloader/Config.h"
#include "backend/requests/GetCustomPreloaderConfigRequest.h"
#include "backend/requests/GetLoadingTipsRequest.h"
#include "server/Answer.h"
#include "server/PracticeServer.h"
#include "server/answers/Friends.h"
#include "server/answers/Switches.h"
#include "util/Format.h"

namespace game::practice {

static const Answer<GetLoadingTipsRequest> loadingTips([](Call& call, const GetLoadingTipsRequest&) {
    LoadingTips tips{{
        "Two checkers on a point keep it safe.",
        "Build six points in a row, and nobody gets past.",
        "A checker on the bar must enter before anything else moves.",
        "Far behind in the race? Hold a point in your opponent's home and wait.",
        "Double when you lead, but before it is too good to refuse.",
        "Bear off only when all your checkers are home.",
        "Doubles move four times: plan all of them before you touch the first.",
    }};
    // The eighth tip is added only while this switch is on, since it speaks of playing with a
    // friend by code. Format puts codeOfInnkeeper in place of {0}.
    if (IsOn(call.server, "playwithfriends"))
        tips.Tips.push_back(
            Format("Old Brock always has a board ready for a friend. His code is {0}.", codeOfInnkeeper));
    return tips;
});

static const Answer<GetCustomPreloaderConfigRequest> picture([](Call& call, const GetCustomPreloaderConfigRequest&) {
    return preloader::Config{call.server.http.url() + "/art/backgrounds/preloader.png", 24 * 3600};
});

}  // namespace game::practice
