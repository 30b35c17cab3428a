/*
 * Fetches the configuration during the preloader and puts it into the contexts. The work has two
 * stages: OnConfigReceive checks the answer and stores it, then the OnConfig rule hands the stored
 * configuration to Apply, which derives sound settings and a few flags from it. An answer that
 * fails or lacks essential records ends in the no-internet popup instead, and nothing of it is
 * stored.
 */
#include "app/Features.h"
#include "backend/Ask.h"
#include "backend/records/ConfigSignature.h"
#include "backend/records/ExtraArgs.h"
#include "backend/records/MiniGamesPopupConfig.h"
#include "backend/records/Settings.h"
#include "backend/records/UserInfo.h"
#include "backend/records/UserTemplate.h"
#include "backend/requests/GetConfigRequest.h"
#include "contexts/GameFlow.h"
#include "contexts/GameResources.h"
#include "gameflow/GameStates.h"
#include "gameinfo/FeatureSwitches.h"
#include "gameinfo/OnConfig.h"
#include "popups/EconomyPopup.h"
#include "popups/PopupRequests.h"
#include "popups/ProgressionPopup.h"
#include "util/Logger.h"

namespace game {

static void OnNothingReceived(Contexts& contexts) {
    // An expired session is not a lost connection, so the popup is held back then.
    if (!contexts.gameFlow().hasSessionExpired()) ShowNoInternetPopup(contexts.popup());
}

/// Without a board or a player there is nothing to play.
static bool IsWhole(const ConfigSignature& config) {
    // The order matters: each record is tested before a field in it is read.
    const bool hasPlayer = config.ExtraArgs && config.ExtraArgs->UserId && config.UserInfo && config.UserInfo->Template;
    return hasPlayer && !config.Levels.empty();
}

static void OnConfigReceive(const GetConfigRequest::Answer& answer, Contexts& contexts) {
    static const Logger logger("game::GameConfigSystem");
    const auto& config = answer.Config;
    logger.Debug("OnConfigReceive: {0}", config != nullptr);
    // Leaves before the first Replace, so an incomplete answer can't overwrite what the contexts
    // already hold.
    if (!config || !IsWhole(*config)) return OnNothingReceived(contexts);
    HideNoInternetPopup(contexts.popup());
    contexts.gameFlow().ReplacePreloadedPercent(1);
    contexts.gameInfo().ReplaceConfig(config);
    // An answer without this part leaves the earlier one in place.
    if (answer.CustomInitInfo) contexts.gameInfo().ReplaceCustomInitInfo(answer.CustomInitInfo);
    contexts.gameResources().ReplaceGameplayNecessariesPopups(
        {ProgressionPopup::QuestProgress, EconomyPopup::VaultProgress, ProgressionPopup::TimedQuestProgress});
}

static void Apply(const ConfigSignature& config, Contexts& contexts) {
    // Without a Settings record, the defaults of the type apply.
    const Settings settings = config.Settings ? *config.Settings : Settings();
    contexts.gameFlow().ReplaceSoundSettings(settings.MusicEnabled, settings.SoundsEnabled);
    contexts.gameFlow().ReplaceGameSettings(false);

    GameInfoContext& gameInfo = contexts.gameInfo();
    gameInfo.isMiniGamesUnlocked(config.MiniGamesPopup && config.MiniGamesPopup->Enabled);
    // These switches read the configuration from the context and not from the parameter, so it
    // must be stored there before Apply runs.
    const bool hasMiniGame = IsHolMinigameFeatureOn(gameInfo) || IsBlackjackMinigameFeatureOn(gameInfo) ||
                             IsSlotsMinigameFeatureOn(gameInfo) || IsRouletteMinigameFeatureOn(gameInfo);
    // With the general switch on but all four games off this is false, so there is no entry to an
    // empty choice.
    gameInfo.isMiniGamesFeatureEnabled(IsMinigamesFeatureOn(gameInfo) && hasMiniGame);
    // An empty list of levels gives false, even with the switch on.
    gameInfo.isSpecialBoardsEnabled(IsSpecialBoardsFeatureOn(gameInfo) &&
                                    std::ranges::any_of(config.Levels, &Level::IsSpecial));
}

/// Asks for the configuration when the player has signed in, and applies the first settings in it.
void GameConfigFeature(ecs::Feature& configuration, Contexts& contexts) {
    // Kept by the feature because the rule below refers to it long after this function has
    // returned.
    auto& answer = configuration.Keep<engine::Subscription>();
    configuration.On("GameConfigSystem", contexts.gameFlow(), {GameFlowMatcher::GameState()}, [&] {
        // Both must hold at the moment the game state changes; otherwise that change sends no
        // request.
        if (!IsIn(contexts.gameFlow(), GameState::Preloader) || !contexts.gameInfo().isInitialized()) return;
        answer = SendPatiently(contexts, GetConfigRequest(), [&](std::exception_ptr) { OnNothingReceived(contexts); })(
            [&](const Request<GetConfigRequest>& answered) { OnConfigReceive(answered.Response, contexts); });
    });
    OnConfig(configuration, "GameConfigReceiveSystem", contexts,
             [&](const ConfigSignature& config) { Apply(config, contexts); });
}

}  // namespace game
