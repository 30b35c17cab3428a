#include <algorithm>
#include <optional>

#include "app/Features.h"
#include "backend/hubs/OnMessage.h"
#include "backend/records/Checker.h"
#include "backend/records/CheckersProgress.h"
#include "backend/records/ConfigSignature.h"
#include "contexts/Checker.h"
#include "contexts/Contexts.h"
#include "contexts/GameInfo.h"
#include "gameinfo/FeatureSwitches.h"
#include "gameinfo/PlayerInfos.h"
#include "popups/AfterPopups.h"
#include "popups/Bubbles.h"
#include "popups/EventsPopup.h"
#include "popups/GamePopup.h"
#include "popups/PopupRequests.h"
#include "util/Format.h"
#include "util/Numbers.h"

namespace game {

/// The one that the player has reached. None while the server hasn't said.
static std::optional<int> CurrentChecker(Contexts& contexts) {
    const GameInfoEntity* player = PlayerEntity(contexts.gameInfo());
    if (!player || !player->hasCheckersProgress()) return {};
    return static_cast<int>(player->checkersProgress().CheckersLevel);
}

/// Its name, and the coins that came with it.
static void TellReached(Contexts& contexts, int id) {
    const std::vector<Checker>& checkers = contexts.gameInfo().config().Config->Checkers;
    const auto checker = std::ranges::find(checkers, id, &Checker::Id);
    if (checker == checkers.end()) return;
    std::string news = Format("{0} checkers", checker->Name);
    for (const CheckerBenefit& benefit : checker->Benefits)
        if (benefit.Type == CheckerBenefitType::OneTimeReward)
            news += Format("\n<sprite=0> <b>+{0}</b>", ToBalanceFormat(static_cast<std::int64_t>(benefit.Amount)));
    ShowInfoBubble(contexts.popup(), news);
}

/// Told in the lobby, when nothing else is to be said there.
static void CheckerReachedFeature(ecs::Feature& reached, Contexts& contexts) {
    auto& known = reached.Keep<std::optional<int>>();
    auto& isNew = reached.Keep<bool>();

    reached.On("CheckerReachedSystem", contexts.gameInfo(), {GameInfoMatcher::CheckersProgress()}, [&] {
        const std::optional<int> current = CurrentChecker(contexts);
        isNew |= IsCheckerFeatureOn(contexts.gameInfo()) && known && current > known;
        known = current;
    });
    InQuietLobby(
        reached, "TellCheckerReachedSystem", contexts,
        [&] { return isNew && !IsShowingNowOrPending(contexts.popup(), GamePopup::Any); },
        [&] {
            isNew = false;
            TellReached(contexts, *known);
        });
}

/// Checkers that the player collects, each with a look and benefits of its own. The game only shows them, beginning
/// with the one that the player has reached.
void CheckerFeature(ecs::Feature& checkers, Contexts& contexts) {
    const auto selectCurrent = [&] {
        if (const auto current = CurrentChecker(contexts)) contexts.checker().ReplaceSelectedChecker(*current);
    };
    OnMessage<CheckersProgress>(checkers, contexts, "UpdateCheckerProgress", [&](const CheckersProgress& progress) {
        if (GameInfoEntity* player = PlayerEntity(contexts.gameInfo()))
            player->ReplaceCheckersProgress(progress.CheckersTotal, progress.CheckersAmount, progress.CheckersLevel);
    });
    checkers.On("InitSelectedCheckerSystem", contexts.gameInfo(), {GameInfoMatcher::CheckersProgress()}, selectCurrent);
    OnPopupOpened(checkers, "CheckerPopupOpenedSystem", contexts, {EventsPopup::CheckersPopup}, selectCurrent);
    checkers.Add(CheckerReachedFeature, contexts);
}

}  // namespace game
