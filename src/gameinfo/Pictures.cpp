#include "gameinfo/Pictures.h"

#include "backend/records/ConfigSignature.h"
#include "backend/records/UserInfo.h"
#include "backend/records/UserTemplate.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/GameInfo.h"
#include "contexts/PlayerData.h"
#include "engine/platform/Codecs.h"
#include "engine/rx/Observable.h"
#include "gameinfo/PlayerInfos.h"
#include "gameinfo/Profiles.h"
#include "platform/page/ProfileImageData.h"
#include "resources/Downloads.h"
#include "resources/IResourceLoader.h"
#include "util/Enum.h"
#include "util/Logger.h"

namespace game {

static constexpr int RetryCount = 3;
static constexpr TimeSpan DelayRetry = TimeSpan::FromSeconds(1);

static const Logger logger("Pictures");

static void Show(Contexts& contexts, GameplayPlayerType side, engine::SpritePtr PlayerInfoComponent::*picture,
                 const engine::SpritePtr& sprite) {
    const bool isPlayer = side == GameplayPlayerType::Player;
    GameInfoEntity* entity = isPlayer ? PlayerEntity(contexts.gameInfo()) : OpponentEntity(contexts.gameInfo());
    if (!entity) return;
    PlayerInfoComponent info = entity->playerInfo();
    info.*picture = sprite;
    entity->Put(info);
    if (isPlayer && picture == &PlayerInfoComponent::Avatar) PlayerProfile(contexts.playerData()).ReplaceAvatar(sprite);
}

engine::Subscription LoadPicture(Contexts& contexts, GameplayPlayerType side,
                                 engine::SpritePtr PlayerInfoComponent::*picture, const std::string& url) {
    if (url.empty()) return {};
    const bool isPlayer = side == GameplayPlayerType::Player, isAvatar = picture == &PlayerInfoComponent::Avatar;
    const auto onLoaded = [=, &contexts](const engine::SpritePtr& sprite) { Show(contexts, side, picture, sprite); };
    const auto onRetry = [url](std::exception_ptr) { logger.Warning("Retry load texture at url: '{0}'", url); };
    const auto onFailure = [=](std::exception_ptr) {
        logger.Error("[Engine report] Fail to load {0} {1}!", isPlayer ? "player" : "opponent",
                     isAvatar ? "avatar" : "flag");
    };
    auto& loader = *contexts.dI().spriteLoader();
    return loader.LoadFromUrl(url, onRetry, RetryCount, DelayRetry, {})(onLoaded, onFailure);
}

void ShowPicture(Contexts& contexts, const ProfileImageData& image) {
    const GameInfoEntity* player = PlayerEntity(contexts.gameInfo());
    if (!player || image.ProfileId.empty() || player->playerInfo().FbId != image.ProfileId) return;
    if (const auto file = engine::FromBase64(image.Data); file && !file->empty())
        return Show(contexts, GameplayPlayerType::Player, &PlayerInfoComponent::Avatar, ToSprite("page/avatar", *file));
    logger.Warning("The page has no picture of the player");
    const UserTemplate& user = *contexts.gameInfo().config().Config->UserInfo->Template;
    LoadPicture(contexts, GameplayPlayerType::Player, &PlayerInfoComponent::Avatar, user.AvatarUrl).Forget();
}

}  // namespace game
