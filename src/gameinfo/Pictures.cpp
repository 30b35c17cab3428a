#include "gameinfo/Pictures.h"

#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/GameInfo.h"
#include "contexts/PlayerData.h"
#include "engine/rx/Observable.h"
#include "gameinfo/PlayerInfos.h"
#include "gameinfo/Profiles.h"
#include "resources/IResourceLoader.h"
#include "util/Enum.h"
#include "util/Logger.h"

namespace game {

static constexpr int RetryCount = 3;
static constexpr TimeSpan DelayRetry = TimeSpan::FromSeconds(1);

static const Logger logger("Pictures");

engine::Subscription LoadPicture(Contexts& contexts, GameplayPlayerType side,
                                 engine::SpritePtr PlayerInfoComponent::*picture, const std::string& url) {
    if (url.empty()) return {};
    const bool isAvatar = picture == &PlayerInfoComponent::Avatar, isPlayer = side == GameplayPlayerType::Player;
    const auto onLoaded = [=, &contexts](const engine::SpritePtr& sprite) {
        GameInfoEntity* entity = isPlayer ? PlayerEntity(contexts.gameInfo()) : OpponentEntity(contexts.gameInfo());
        if (!entity) return;
        PlayerInfoComponent info = entity->playerInfo();
        info.*picture = sprite;
        entity->Put(info);
        if (isPlayer && isAvatar) PlayerProfile(contexts.playerData()).ReplaceAvatar(sprite);
    };
    const auto onRetry = [url](std::exception_ptr) { logger.Warning("Retry load texture at url: '{0}'", url); };
    const auto onFailure = [=](std::exception_ptr) {
        logger.Error("[Engine report] Fail to load the {0} of: {1}!", isAvatar ? "avatar" : "flag", side);
    };
    auto& loader = *contexts.dI().spriteLoader();
    return loader.LoadFromUrl(url, onRetry, RetryCount, DelayRetry, {})(onLoaded, onFailure);
}

}  // namespace game
