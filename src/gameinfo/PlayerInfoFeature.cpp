/*
 * Seats both players when a configuration arrives, fills the player's profile, and starts the
 * loads of achievements, avatar and flag. The steps build on each other: seats and profile have to
 * exist before achievements or pictures are stored. Afterwards rank updates from the player hub
 * and answers to detail requests are matched to a profile by user id, and ignored if neither side
 * has that id. The random generator and the subscriptions are held by the features, since the
 * handlers use them after the set-up functions have returned.
 */
#include <random>

#include "app/EngineServices.h"
#include "app/Features.h"
#include "backend/Ask.h"
#include "backend/hubs/SignalrManager.h"
#include "backend/records/CheckersProgress.h"
#include "backend/records/ConfigSignature.h"
#include "backend/records/ExtraArgs.h"
#include "backend/records/RecordValues.h"
#include "backend/records/UserInfo.h"
#include "backend/records/UserTemplate.h"
#include "backend/records/XpInfo.h"
#include "backend/requests/GetUserDetailsRequest.h"
#include "contexts/Gameplay.h"
#include "contexts/PlayerData.h"
#include "ecs/Json.h"
#include "gameinfo/OnConfig.h"
#include "gameinfo/OpponentDefaults.h"
#include "gameinfo/Pictures.h"
#include "gameinfo/PlayerInfos.h"
#include "gameinfo/Profiles.h"
#include "gameinfo/WalletHolds.h"
#include "resources/IResourceLoader.h"
#include "util/Logger.h"

namespace game {

/// Seats both sides.
static void Seat(const ConfigSignature& config, GameInfoContext& gameInfo) {
    const UserInfo& user = *config.UserInfo;
    if (!OpponentEntity(gameInfo))
        gameInfo.CreateEntity().Put(PlayerInfoComponent{.Id = OpponentDefaults::DefaultId,
                                                        .FbId = OpponentDefaults::DefaultFbId,
                                                        .Type = GameplayPlayerType::Opponent,
                                                        .Name = OpponentDefaults::DefaultName});
    // A later configuration reuses the player's entity, so there is never a second one created
    // here. The component itself is new, and its pictures are empty until they are loaded again.
    GameInfoEntity* known = PlayerEntity(gameInfo);
    GameInfoEntity& side = known ? *known : gameInfo.CreateEntity();
    side.Put(PlayerInfoComponent{.Id = config.ExtraArgs->UserId,
                                 .FbId = user.FbId,
                                 .Type = GameplayPlayerType::Player,
                                 .Name = user.Template->Name,
                                 .IsNew = user.Template->IsNew});
    // Without progress in the configuration, the entity keeps what it had.
    if (const auto& checkers = user.CheckersProgress)
        side.ReplaceCheckersProgress(checkers->CheckersTotal, checkers->CheckersAmount, checkers->CheckersLevel);
}

// A profile with the same id is updated in place and keeps its wallet; one with another id belongs
// to someone else and is destroyed.
static void FillProfile(std::int64_t id, const UserTemplate& player, const XpInfo& xp, PlayerDataContext& context) {
    if (IsPlayerProfileExist(context) && PlayerProfile(context).id().Value != id) PlayerProfile(context).Destroy();
    // CreatePlayerProfileEntity throws if a profile exists, so the old one must be gone by now.
    // The wallet starts at 0 and is not filled from the configuration here.
    if (!IsPlayerProfileExist(context)) CreatePlayerProfileEntity(context, id).AddWallet(0);
    PlayerDataEntity& profile = PlayerProfile(context);
    const auto [wins, losses] = ReadStats(player.Stats);
    // Replace rather than Add from here on, because the profile may be new or may hold these
    // values already.
    profile.ReplaceName(player.Name);
    profile.ReplacePlayerSince(player.PlayingSince);
    profile.ReplaceLevel(player.XpLevel);
    profile.ReplaceRankInGame(player.GameRating);
    profile.ReplaceWins(wins);
    profile.ReplaceLosses(losses);
    profile.ReplaceXP(xp.Xp);
    profile.ReplaceNextLevelXpAmount(xp.NextLevelXp);
}

// Uses both seats without a check, so Seat must have run before.
static void ShowAchievements(GameInfoContext& gameInfo, const std::vector<Achievement>& player,
                             const std::vector<Achievement>& opponent) {
    PlayerEntity(gameInfo)->ReplacePlayerAchievemntsInfo(player);
    OpponentEntity(gameInfo)->ReplacePlayerAchievemntsInfo(opponent);
}

/// The opponent seems to have won about as much as the player.
static engine::Subscription LoadAchievements(std::vector<LdPrize> prizes, Contexts& contexts,
                                             std::minstd_rand& random) {
    // Lowest priority value first; prizes with equal priority keep the order they came in. Sorting
    // has to precede the requests below, because icons and prizes are matched by index.
    std::ranges::stable_sort(prizes, {}, &LdPrize::Priority);
    std::vector<engine::Observable<engine::SpritePtr>> icons;
    for (const LdPrize& prize : prizes)
        icons.push_back(contexts.dI().spriteLoader()->LoadFromUrl(prize.SmallImage, {}));
    // Zip hands over the icons together, in the order of the requests, so loaded[i] belongs to
    // prizes[i]. The sorted prizes are copied into the handler, as this function has returned by
    // the time it runs.
    return engine::rx::Zip(icons)([&contexts, &random, prizes](const std::vector<engine::SpritePtr>& loaded) {
        std::vector<Achievement> player, opponent;
        for (std::size_t i = 0; i < prizes.size(); ++i) {
            const LdPrize& prize = prizes[i];
            // The factor lies between 0.5 and 1.5 and the product is cut to a whole number. A
            // count of 10 gives the opponent 5 to 14, and a count of 1 gives 0 or 1.
            const int aboutAsMany = static_cast<int>(std::uniform_real_distribution(.5, 1.5)(random) * prize.Count);
            player.push_back({prize.Count, prize.Id, loaded[i], prize.Title});
            opponent.push_back({aboutAsMany, prize.Id, loaded[i], prize.Title});
        }
        ShowAchievements(contexts.gameInfo(), player, opponent);
    });
}

/// The page around the game may know who plays, and then it sends a picture.
static bool HasPicturesOnPage(Contexts& contexts, const std::string& fbId) {
    // With an empty id the page is not asked at all. If the call succeeds, the caller skips the
    // load from the address, so that it does not compete with the page's picture.
    return !fbId.empty() &&
           contexts.dI().application()->ExternalCall("page.facebook.getProfilePictureToBase64", ecs::ToJson(fbId));
}

static void MarkAsNotNew(GameInfoContext& gameInfo) {
    GameInfoEntity* player = PlayerEntity(gameInfo);
    // Stops if the mark is already gone, so the component is not stored again without a change.
    if (!player || !player->playerInfo().IsNew) return;
    PlayerInfoComponent info = player->playerInfo();
    info.IsNew = false;
    player->Put(info);
}

/// The server's own player seems to play against others too.
static int NextBotRank(const ecs::Entity& bot, std::minstd_rand& random) {
    static constexpr int MaxRank = 2500;
    // Both ends are included, so a step goes from -100 to 99. From 2450 a step of 80 would give
    // 2530 and is held at 2500; from 30 a step of -100 ends at 0. A bot without a rank starts from
    // 0.
    const int change = std::uniform_int_distribution(-100, 99)(random);
    const auto* rank = bot.Find<entitybased::RankInGameComponent>();
    return std::clamp((rank ? rank->Value : 0) + change, 0, MaxRank);
}

// Serves both sides, since FindProfile searches the player and then the opponent. For the bot the
// rank in the message is ignored and a new one drawn; the coins are taken from the message for
// everyone.
static void OnRankUpdate(const PlayerRankData& data, Contexts& contexts, std::minstd_rand& random) {
    static const Logger logger("game::OpponentInfoUpdateSystem");
    ecs::Entity* profile = FindProfile(contexts, data.UserId);
    if (!profile) return logger.Debug("OnRankUpdateHandle User with id {0} doesn't get found!", data.UserId);
    profile->Put(entitybased::RankInGameComponent{data.UserId == BotId ? NextBotRank(*profile, random) : data.Rank});
    UpdateWallet(contexts, *profile, data.CoinsInWallet);
}

/// Seats the player and a stand-in for the opponent, and keeps the ranks of both up to date.
void PlayerInfoFeature(ecs::Feature& players, Contexts& contexts) {
    GameInfoContext& gameInfo = contexts.gameInfo();
    PlayerDataContext& player = contexts.playerData();
    auto& random = players.Keep<std::minstd_rand>();
    // Each new configuration replaces these subscriptions, which gives up loads still running for
    // the one before.
    struct Pictures {
        engine::Subscription avatar, flag, achievements;
    };
    auto& pictures = players.Keep<Pictures>();
    auto& ranks = players.Keep<engine::Subscription>();

    OnConfig(players, "PlayerInfoSystem", contexts, [&](const ConfigSignature& config) {
        const UserTemplate& user = *config.UserInfo->Template;
        Seat(config, gameInfo);
        gameInfo.ReplaceNumberOfVictories(0);
        // Missing experience data counts as a default XpInfo, so FillProfile can do without a null
        // check.
        FillProfile(config.ExtraArgs->UserId, user, config.XpInfo ? *config.XpInfo : XpInfo(), player);
        gameInfo.isCoinsUpdate(true);

        const auto side = GameplayPlayerType::Player;
        // Clears the achievements of an earlier configuration at once; the new ones appear when
        // all their icons are there.
        ShowAchievements(gameInfo, {}, {});
        pictures.achievements = LoadAchievements(config.UserInfo->LdPrizes, contexts, random);
        if (!HasPicturesOnPage(contexts, config.UserInfo->FbId))
            pictures.avatar = LoadPicture(contexts, side, &PlayerInfoComponent::Avatar, user.AvatarUrl);
        pictures.flag = LoadPicture(contexts, side, &PlayerInfoComponent::CounrtyBage, user.CountryFlag);
    });
    // Asks how strong and how rich the opponent is; the answer comes to all who listen for ranks.
    players.On("OpponentInfoRequestSystem", player,
               {PlayerDataMatcher::MakeOpponentRankUpdate(), PlayerDataMatcher::MakeOpponentWalletUpdate()}, [&] {
                   // Outside of matching there is no match id to ask with. The flags then stay
                   // raised.
                   if (!contexts.gameplay().hasMatching()) return;
                   // Both flags are lowered for one question, since OnRankUpdate handles rank and
                   // coins from the same message. They are lowered before asking, so a flag raised
                   // later counts as a new request.
                   player.isMakeOpponentRankUpdate(false);
                   player.isMakeOpponentWalletUpdate(false);
                   contexts.dI().signalRManager()->playerHub.GetOpponentData(contexts.gameplay().matching().Id);
               });
    // The subscription is kept for as long as the feature, as it has to serve every update and not
    // just one answer.
    players.AtStart("OpponentInfoUpdateSystem", [&] {
        ranks = contexts.dI().signalRManager()->playerHub.OnRankUpdate(
            [&](const PlayerRankData& data) { OnRankUpdate(data, contexts, random); });
    });
    // A player is new until a first match has ended.
    players.On("MarkPlayerInfoAsNotNewSystem", contexts.gameplay(), {GameplayMatcher::Match()}, [&] {
        if (contexts.gameplay().match().Status != MatchStatus::Started) MarkAsNotNew(gameInfo);
    });
}

// The components are put through the common entity type, so one function serves the profiles of
// player and opponent. By the time the answer arrives the opponent may have left; then it is only
// logged.
static void OnPlayerDetailsReceived(const UserDetails& details, Contexts& contexts) {
    static const Logger logger("game::PlayerDetailsUpdateSystem");
    ecs::Entity* profile = FindProfile(contexts, details.Id);
    if (!profile) return logger.Warning("Player Details Update player with id {0} not found!", details.Id);
    const auto [wins, losses] = ReadStats(details.Stats);
    profile->Put(entitybased::RankInGameComponent{details.RankInGame});
    profile->Put(entitybased::WinsComponent{wins});
    profile->Put(entitybased::LossesComponent{losses});
}

/// Asks for the rank, wins and losses of a player after a match. What else the match has brought comes with the answer.
void PlayerDetailsFeature(ecs::Feature& details, Contexts& contexts) {
    // A collection, because questions about both players can be open at once; a single
    // subscription would drop the first when the second is asked.
    auto& questions = details.Keep<engine::Subscriptions>();
    details.On("PlayerDetailsUpdateSystem", contexts.gameInfo(), {GameInfoMatcher::UpdatePlayerDetails()},
               [&](GameInfoEntity& entity) {
                   questions +=
                       AskPatiently(contexts, GetUserDetailsRequest{.UserId = entity.updatePlayerDetails().PlayerId},
                                    [&](const UserDetails& answer) { OnPlayerDetailsReceived(answer, contexts); });
                   // Destroyed last, because the request above still reads the player id from it.
                   // Each request is thus asked once.
                   entity.Destroy();
               });
}

}  // namespace game
