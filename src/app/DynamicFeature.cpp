/*
 * Collects features that announce themselves while the program starts, and later builds them in a
 * fixed order. Each DynamicFeature object only files its name and its creating function in a
 * shared map; no system exists until AddAll calls these functions with the contexts. AddAll has to
 * run after static initialization, as it needs both the complete map and the list of names below.
 */
#include "app/DynamicFeature.h"

#include <algorithm>
#include <map>
#include <vector>

#include "ecs/Systems.h"

namespace game {

/// The order in which they run; others follow by name.
static const std::vector<std::string> order = {
    "ViewsMainFeature",
    "AdjustToGameboardFeature",
    "BlackJackViewFeature",
    "CheckerProgressScalerFeature",
    "CheckerProgressViewFeature",
    "CheckersWidgetViewFeature",
    "DoubleOrNothingDicePopupViewFeature",
    "DoubleOrNothingOfferPopupViewFeature",
    "DoubleOrNothingResultPopupViewFeature",
    "EmojiButtonViewFeature",
    "EmojiPopupViewFeature",
    "FtueClickToPlayFirstMovePopupViewFeature",
    "FtueClickToPlaySecondMovePopupViewFeature",
    "FullscreenButtonViewFeature",
    "HighOrLowViewFeature",
    "InputSoundViewFeature",
    "LobbyBackgroundViewFeature",
    "LobbyLevelIconListViewItemFeature",
    "LobbyLevelIconListViewFeature",
    "LobbySpecialBoardsBackgroundViewFeature",
    "MiniGamesPopupFeature",
    "MiniRouletteViewFeature",
    "MusicViewFeature",
    "OpponentEmojiBubbleViewFeature",
    "QuestNotificationViewFeature",
    "RouletteResultPopupViewFeature",
    "SessionExpiredPopupViewFeature",
    "SlotsPaytableViewFeature",
    "SlotsViewFeature",
    "SoundSettingViewFeature",
    "SpecialBoardsButtonsViewFeature",
    "SpecialSalePanelViewFeature",
    "SupersizedQuestsTimerViewFeature",
    "TopBarPanelViewFeature",
    "UserEmojiBubbleViewFeature",
    "VaultWidgetViewFeature",
    "InputFeature",
    "YouWonPopupViewFeature",
    "GameplayScreenForegroundViewFeature",
    "BetCoinsViewFeature",
    "LobbyBottomNavigationViewFeature",
    "DiceHighlightsViewFeature",
    "InGameFullscreenMenuViewFeature",
    "InGameMenuViewFeature",
    "RollButtonViewFeature",
    "BlackJackScreenViewFeature",
    "OpponentLeftPopupViewFeature",
    "QuestProgressPopupViewFeature",
    "RateUsCollectPopupViewFeature",
    "VaultPopupViewFeature",
    "VaultProgressPopupViewFeature",
    "QuestBarViewFeature",
    "QuestLockedViewFeature",
    "QuestPanelViewFeature",
    "QuestsPopupViewFeature",
    "BetPanelViewFeature",
    "HighlightsViewFeature",
    "PanelsHolderViewFeature",
    "SelectedCellsViewFeature",
    "TotalBetPanelViewFeature",
    "WheelViewFeature",
    "WinCellViewFeature",
    "BenefitItemViewFeature",
    "CheckerBenefitsViewFeature",
    "CheckerItemViewFeature",
    "CheckersPopupViewFeature",
    "CheckerStatusViewFeature",
    "MinigamesUnlockPopupViewFeature",
};

// A static inside a function is made at its first use. Announcements come from static objects in
// other .cpp files, whose order of construction isn't defined, so a plain global map might not
// exist yet when the first one arrives.
static std::map<std::string, DynamicFeature::Create>& Features() {
    static std::map<std::string, DynamicFeature::Create> features;
    return features;
}

DynamicFeature::DynamicFeature(std::string name, Create create) {
    // With a duplicate name, emplace keeps the feature that came first and drops the later one.
    Features().emplace(std::move(name), std::move(create));
}

void DynamicFeature::AddAll(ecs::Feature& root, Contexts& contexts) {
    // A listed name that nobody has announced is skipped.
    for (const std::string& name : order)
        if (const auto feature = Features().find(name); feature != Features().end())
            root.Add(feature->second(contexts));
    // The map is sorted by name, so the rest follow alphabetically: an unlisted "AFeature" would
    // be added before "BFeature", but after all the listed ones.
    for (const auto& [name, create] : Features())
        if (std::find(order.begin(), order.end(), name) == order.end()) root.Add(create(contexts));
}

}  // namespace game
