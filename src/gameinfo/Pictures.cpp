/*
 * Loads avatars and flags and puts them into the PlayerInfo of the side they belong to. A picture
 * comes either from an address, with retries, or as base64 text from the page around the game;
 * both ways end in Show. If the text from the page can't be read, the player's avatar is loaded
 * from the address in the configuration instead.
 */
#include "gameinfo/Pictures.h"

#include "backend/records/ConfigSignature.h"
#include "backend/records/UserInfo.h"
#include "backend/records/UserTemplate.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/GameInfo.h"
#include "contexts/PlayerData.h"
#include "engine/platform/Codecs.h"
#include "engine/render/Picture.h"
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

// Looks the side up at the moment the picture arrives, since the load may outlast the entity. The
// member pointer lets the same code serve avatar and flag.
static void Show(Contexts& contexts, GameplayPlayerType side, engine::SpritePtr PlayerInfoComponent::*picture,
                 const engine::SpritePtr& sprite) {
    const bool isPlayer = side == GameplayPlayerType::Player;
    GameInfoEntity* entity = isPlayer ? PlayerEntity(contexts.gameInfo()) : OpponentEntity(contexts.gameInfo());
    if (!entity) return;
    // Put takes a whole component, so the current one is copied and a single field changed; the
    // name, the ids and the other picture stay as they are.
    PlayerInfoComponent info = entity->playerInfo();
    info.*picture = sprite;
    entity->Put(info);
    // The player's avatar is held in the profile too. PlayerProfile throws without a profile, so
    // the profile has to be created before an avatar of the player is loaded.
    if (isPlayer && picture == &PlayerInfoComponent::Avatar) PlayerProfile(contexts.playerData()).ReplaceAvatar(sprite);
}

// The picture goes to whoever has the seat when it arrives. A caller that may change the occupant
// must therefore hold the subscription and replace it; one that doesn't care calls Forget.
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

/// Null without one that can be shown.
static engine::SpritePtr ReadPicture(const std::string& data) {
    // Logs the reason and gives back null, so each failing path can end in a single return.
    const auto complain = [](const char* reason) {
        logger.Error("Can't process profile image - {0}", reason);
        return engine::SpritePtr();
    };
    // The page can send the word "error" in place of a picture, so it is caught before decoding.
    if (data.empty() || data == "error") return complain("error");
    const auto file = engine::FromBase64(data);
    if (!file || file->empty()) return complain("empty byte array after decode from base64");
    // Data that is no picture makes ToSprite throw. Turning that into null lets ShowPicture fall
    // back to the address.
    try {
        return ToSprite("page/avatar", *file);
    } catch (const engine::PictureError&) {
        return complain("sprite is NULL");
    }
}

// Accepts a picture only if its profile id equals the FbId of the seated player, so a late answer
// for another account is not shown.
void ShowPicture(Contexts& contexts, const ProfileImageData& image) {
    const GameInfoEntity* player = PlayerEntity(contexts.gameInfo());
    if (image.ProfileId.empty()) return logger.Error("Can't set profile image - profile id is NULL or empty");
    if (!player || player->playerInfo().FbId != image.ProfileId)
        return logger.Error("Can't set profile image- no player info");
    if (const engine::SpritePtr picture = ReadPicture(image.Data))
        return Show(contexts, GameplayPlayerType::Player, &PlayerInfoComponent::Avatar, picture);
    // The player is seated from the configuration, so once the checks above have passed there is
    // one to read the address from.
    const UserTemplate& user = *contexts.gameInfo().config().Config->UserInfo->Template;
    LoadPicture(contexts, GameplayPlayerType::Player, &PlayerInfoComponent::Avatar, user.AvatarUrl).Forget();
}

}  // namespace game
