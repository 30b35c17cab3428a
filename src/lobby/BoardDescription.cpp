#include "lobby/BoardDescription.h"

#include <cmath>

#include "contexts/Contexts.h"
#include "contexts/GameInfo.h"
#include "contexts/PlayerData.h"
#include "contexts/Popup.h"
#include "gameinfo/FeatureSwitches.h"
#include "match/Board.h"

namespace game {

void ShowBoard(BoardView& view, const PopupEntity& popup) {
    if (popup.hasBoardDescriptionPopupResources()) {
        const BoardDescriptionPopupResourcesComponent& pictures = popup.boardDescriptionPopupResources();
        view.SetSpriteResources({pictures.BoardSprite, pictures.WhiteCheckerSprite, pictures.BlackCheckerSprite,
                                 pictures.WhiteOutCheckerSprite, pictures.BlackOutCheckerSprite});
    }
    if (!popup.hasLevelInfoCustomSettings()) return view.Show({BoardState(StartBoard()).Points});
    const LevelInfoCustomSettingsComponent& custom = popup.levelInfoCustomSettings();
    view.Show({custom.Points, custom.OffWhitePoint, custom.OffBlackPoint, custom.BarWhitePoint, custom.BarBlackPoint});
}

/// Rounded up: at least one coin. With more digits than the percentage has, whole numbers would miss.
std::int64_t VaultGain(Contexts& contexts, const LevelInfoComponent& board, std::int64_t bet) {
    PlayerDataContext& player = contexts.playerData();
    if (!IsVaultOfCoinsFeatureOn(contexts.gameInfo()) || !player.hasVaultInfo()) return 0;
    const float percentage = player.vaultInfo().Percentage + board.ExtraVaultPercentage;
    return std::max<std::int64_t>(1, std::llround(std::ceil(percentage * static_cast<float>(bet) / 100)));
}

}  // namespace game
