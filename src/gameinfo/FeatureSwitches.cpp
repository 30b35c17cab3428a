/*
 * Answers whether a part of the game is on, from the configuration and arrival data held in the
 * game info context. Each question starts from the context again, so an answer follows whatever
 * configuration is stored at that moment. A record that is absent reads as off: the pointers on
 * the way are tested before they are followed.
 */
#include "gameinfo/FeatureSwitches.h"

#include "backend/records/ConfigSignature.h"
#include "backend/records/Custom.h"
#include "backend/records/CustomInitInfo.h"
#include "backend/records/UserInfo.h"
#include "backend/records/VaultData.h"
#include "contexts/GameInfo.h"

namespace game {

// Lends the pointer that the context's component holds; use it at once rather than keep it across
// a new configuration.
const ConfigSignature* FindConfig(GameInfoContext& gameInfo) {
    return gameInfo.hasConfig() ? gameInfo.config().Config.get() : nullptr;
}

const Ftrs* FindFeatures(GameInfoContext& gameInfo) {
    const ConfigSignature* config = FindConfig(gameInfo);
    return config ? config->Ftrs.get() : nullptr;
}

bool IsTimedQuestsFeatureOn(GameInfoContext& gameInfo) {
    return FeatureSwitch(&Ftrs::QuestsDaily)(gameInfo) || FeatureSwitch(&Ftrs::QuestsWeekly)(gameInfo);
}

bool IsVaultFeatureOn(GameInfoContext& gameInfo) {
    const ConfigSignature* config = FindConfig(gameInfo);
    return config && config->VaultData && config->VaultData->Enabled;
}

bool HasValidWelcomeConfig(GameInfoContext& gameInfo) {
    const ConfigSignature* config = FindConfig(gameInfo);
    return config && config->UserInfo && config->UserInfo->Wb;
}

static bool IsDailySpinAvailable(GameInfoContext& gameInfo) {
    const auto wheels = gameInfo.GetGroup(GameInfoMatcher::SpinWheelConfig()).entities();
    // The size is tested first, because the first wheel is read only if there is one. Further
    // wheels don't count.
    return wheels.size() > 0 && wheels[0].spinWheelConfig().IsDailySpin;
}

bool IsWheelOpenedByServer(GameInfoContext& gameInfo) {
    if (!gameInfo.hasCustomInitInfo()) return false;
    const auto& info = gameInfo.customInitInfo().Info;
    return info && info->Custom && info->Custom->OpenWheel;
}

bool IsReadyToSpinTheWheel(GameInfoContext& gameInfo) {
    // A daily spin is enough alone. Without it, two switches that are on still give false until
    // the server has opened the wheel.
    return IsDailySpinAvailable(gameInfo) ||
           (IsSpinWheelFeatureOn(gameInfo) && IsSpinWheelWidgetFeatureOn(gameInfo) && IsWheelOpenedByServer(gameInfo));
}

}  // namespace game
