/*
 * Watches the game for events worth telling and sends them as a name with a list of numbers, first
 * to the page around the game and otherwise through the Facebook service. All of them go through
 * Post, which drops them while sharing is off. A won match takes two steps: the result is stored
 * as a planned share, and the closing of the win popup sends it. The on/off setting is read from
 * the player's preferences at the start and written back whenever it changes.
 */
#include "app/EngineServices.h"
#include "app/Features.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/Gameplay.h"
#include "contexts/Plugins.h"
#include "contexts/Popup.h"
#include "contexts/Social.h"
#include "gameinfo/LevelInfos.h"
#include "gameinfo/PlayerInfos.h"
#include "match/MatchLevel.h"
#include "platform/plugins/IdentityServices.h"
#include "popups/LobbyPopup.h"
#include "popups/MatchPopup.h"
#include "popups/MinigamesPopup.h"
#include "util/PlayerPrefsEnum.h"

namespace game {

// Checks the setting at the moment of sending, so callers needn't ask, and a share planned earlier
// still follows the latest choice.
static void Post(Contexts& contexts, const Share& share) {
    SocialContext& social = contexts.social();
    if (!social.hasShareEnabled() || !social.shareEnabled().Value) return;
    std::string details;
    // Joins the numbers with a comma and a space: {12, 3} becomes "12, 3", and an empty list stays
    // an empty text.
    for (const int detail : share.Details) details += (details.empty() ? "" : ", ") + std::to_string(detail);
    // The service is the fallback: it is used just when the external call reports false, so that
    // one event isn't told twice.
    if (!contexts.dI().application()->ExternalCall(share.Event, details))
        contexts.plugins().facebookService()->Post(share);
}

/// Only numbered boards are known there.
static std::optional<int> NumberOf(const std::string& board) {
    // atoi gives 0 for text that doesn't begin with a number, so "abc" and "0" both yield nothing,
    // while "12" yields 12.
    const int number = std::atoi(board.c_str());
    return number > 0 ? std::optional(number) : std::nullopt;
}

/// It is told when the player has seen the result.
static void PlanWin(Contexts& contexts) {
    GameplayContext& gameplay = contexts.gameplay();
    const GameInfoEntity* player = PlayerEntity(contexts.gameInfo());
    const LevelInfoComponent* level = LevelInfo(gameplay);
    // A result won by somebody else plans nothing, nor does one that comes while the player or the
    // level is unknown.
    if (!player || !level || gameplay.matchResult().WinnerId != player->playerInfo().Id) return;
    // Replacing keeps at most one planned share: a later win takes the place of one that wasn't
    // sent.
    if (const std::optional<int> board = NumberOf(GetRealLevelIndex(*level)))
        contexts.social().ReplacePlannedShare(
            Share{"page.feeds.postUserWon", {*board, static_cast<int>(gameplay.matchResult().WinType)}});
}

static void PostWin(Contexts& contexts) {
    SocialContext& social = contexts.social();
    if (!social.hasPlannedShare()) return;
    Post(contexts, social.plannedShare().Share);
    // Removed even if Post dropped it because sharing is off; otherwise an old win could go out
    // when a later win popup closes.
    social.RemovePlannedShare();
}

static void PostBigWin(Contexts& contexts) {
    static const std::map<MiniGamesEnum, const char*> events = {
        {MiniGamesEnum::BlackJack, "page.facebook.events.publishBJBlackjack"},
        {MiniGamesEnum::HighOrLow, "page.facebook.events.publishHolBigWin"},
        {MiniGamesEnum::MiniRoulette, "page.facebook.events.publishRouletteStraight"},
        {MiniGamesEnum::Slots, "page.facebook.events.publishBigWin"}};
    if (!contexts.gameFlow().hasSwitchMiniGame()) return;
    const auto event = events.find(contexts.gameFlow().switchMiniGame().MiniGame);
    // A minigame that isn't in the table has no event of its own and is passed over.
    if (event != events.end()) Post(contexts, {event->second});
}

static void PostBoard(Contexts& contexts, const PopupEntity& popup) {
    if (!popup.hasBoardUnlocked() || popup.boardUnlocked().IsFirstLevel) return;
    if (const std::optional<int> board = NumberOf(popup.boardUnlocked().Index))
        Post(contexts, {"page.feeds.unlockLocation", {*board}});
}

/// Tells the player's friends of what went well, if the player likes.
void ShareFeature(ecs::Feature& shares, Contexts& contexts) {
    SocialContext& social = contexts.social();

    shares.AtStart("InitializeShareSystem", [&] {
        // Just a stored 1 turns sharing on; other numbers count as off.
        social.ReplaceShareEnabled(contexts.dI().playerPrefs()->GetInt(PlayerPrefsEnum::ShareEnabled) == 1);
    });
    shares.On("LevelUpShareSystem", contexts.gameFlow(), {GameFlowMatcher::ShowLevelUp()},
              [&](const GameFlowEntity& levelUp) {
                  const int level = levelUp.showLevelUp().Level;
                  // Every fifth level is told: 10 % 5 is 0 and goes out, 12 % 5 is 2 and doesn't.
                  if (level % 5 == 0) Post(contexts, {"page.feeds.levelUp", {level}});
              });
    shares.On("MatchResultShareSystem", contexts.gameplay(), {GameplayMatcher::MatchResult()},
              [&](const GameplayEntity&) { PlanWin(contexts); });
    shares.On("SharePopupCloseSystem", contexts.popup(), {PopupMatcher::PopupRequest()}, [&](const PopupEntity& popup) {
        const auto [alias, isShown] = popup.popupRequest();
        // The same component announces both showing and closing; the shares below belong to the
        // closing.
        if (isShown) return;
        if (alias == MatchPopup::EndGameYouWon) PostWin(contexts);
        if (alias == LobbyPopup::LevelUnlocked) PostBoard(contexts, popup);
        if (alias == MinigamesPopup::BigWin) PostBigWin(contexts);
    });
    shares.On("ShareSpinWheelCollectSystem", contexts.popup(), {PopupMatcher::SpinWheelCollectInProgress()},
              [&] { Post(contexts, {"page.facebook.events.publishDailyBonusCollect"}); });
    // The bool is stored as 1 or 0, which is what the comparison with 1 at the start relies on.
    shares.On("ShareSaveShareEnabledSystem", social, {SocialMatcher::ShareEnabled()},
              [&] { contexts.dI().playerPrefs()->SetInt(PlayerPrefsEnum::ShareEnabled, social.shareEnabled().Value); });
}

}  // namespace game
