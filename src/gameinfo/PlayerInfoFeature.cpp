#include "gameinfo/PlayerInfoFeature.h"

#include <random>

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
#include "gameinfo/Ask.h"
#include "gameinfo/ConfigSystem.h"
#include "gameinfo/Pictures.h"
#include "gameinfo/PlayerInfos.h"
#include "gameinfo/Profiles.h"
#include "gameinfo/WalletHolds.h"
#include "resources/IResourceLoader.h"
#include "util/Logger.h"
#include "util/OpponentDefaults.h"

namespace game {
namespace {

/// Seats both sides, and fills the player's profile.
class PlayerInfoSystem final : public ConfigSystem {
public:
    using ConfigSystem::ConfigSystem;

private:
    void OnConfig(const ConfigSignature& config) override {
        if (!config.ExtraArgs || !config.UserInfo || !config.UserInfo->Template) return;
        const UserInfo& user = *config.UserInfo;
        const UserTemplate& player = *user.Template;
        GameInfoContext& gameInfo = _contexts.gameInfo();

        if (!OpponentEntity(gameInfo))
            gameInfo.CreateEntity().AddPlayerInfo(OpponentDefaults::DefaultId, OpponentDefaults::DefaultFbId,
                                                  GameplayPlayerType::Opponent, OpponentDefaults::DefaultName, nullptr,
                                                  nullptr, false);
        GameInfoEntity* known = PlayerEntity(gameInfo);
        GameInfoEntity& side = known ? *known : gameInfo.CreateEntity();
        side.ReplacePlayerInfo(config.ExtraArgs->UserId, user.FbId, GameplayPlayerType::Player, player.Name, nullptr,
                               nullptr, player.IsNew);
        if (const auto& checkers = user.CheckersProgress)
            side.ReplaceCheckersProgress(checkers->CheckersTotal, checkers->CheckersAmount, checkers->CheckersLevel);
        gameInfo.ReplaceNumberOfVictories(0);
        FillProfile(config.ExtraArgs->UserId, player, config.XpInfo ? *config.XpInfo : XpInfo());
        gameInfo.isCoinsUpdate(true);

        UpdateAchievements(user.LdPrizes);
        _avatar = LoadPicture(_contexts, GameplayPlayerType::Player, &PlayerInfoComponent::Avatar, player.AvatarUrl);
        _flag =
            LoadPicture(_contexts, GameplayPlayerType::Player, &PlayerInfoComponent::CounrtyBage, player.CountryFlag);
    }

    void FillProfile(std::int64_t id, const UserTemplate& player, const XpInfo& xp) {
        PlayerDataContext& context = _contexts.playerData();
        if (IsPlayerProfileExist(context) && PlayerProfile(context).id().Value != id) PlayerProfile(context).Destroy();
        if (!IsPlayerProfileExist(context)) CreatePlayerProfileEntity(context, id).AddWallet(0);
        PlayerDataEntity& profile = PlayerProfile(context);
        const auto [wins, losses] = ReadStats(player.Stats);
        profile.ReplaceName(player.Name);
        profile.ReplacePlayerSince(player.PlayingSince);
        profile.ReplaceLevel(player.XpLevel);
        profile.ReplaceRankInGame(player.GameRating);
        profile.ReplaceWins(wins);
        profile.ReplaceLosses(losses);
        profile.ReplaceXP(xp.Xp);
        profile.ReplaceNextLevelXpAmount(xp.NextLevelXp);
    }

    /// The opponent seems to have won about as much as the player.
    void UpdateAchievements(std::vector<LdPrize> prizes) {
        ShowAchievements({}, {});
        std::ranges::stable_sort(prizes, {}, &LdPrize::Priority);
        std::vector<engine::Observable<engine::SpritePtr>> icons;
        for (const LdPrize& prize : prizes)
            icons.push_back(_contexts.dI().spriteLoader()->LoadFromUrl(prize.SmallImage, {}));
        _icons = engine::rx::Zip(icons)([this, prizes](const std::vector<engine::SpritePtr>& loaded) {
            std::vector<Achievement> player, opponent;
            for (std::size_t i = 0; i < prizes.size(); ++i) {
                const LdPrize& prize = prizes[i];
                player.push_back({prize.Count, prize.Id, loaded[i], prize.Title});
                opponent.push_back({AboutAsMany(prize.Count), prize.Id, loaded[i], prize.Title});
            }
            ShowAchievements(player, opponent);
        });
    }

    void ShowAchievements(const std::vector<Achievement>& player, const std::vector<Achievement>& opponent) {
        PlayerEntity(_contexts.gameInfo())->ReplacePlayerAchievemntsInfo(player);
        OpponentEntity(_contexts.gameInfo())->ReplacePlayerAchievemntsInfo(opponent);
    }

    int AboutAsMany(int count) { return static_cast<int>(std::uniform_real_distribution(.5, 1.5)(_random) * count); }

    std::minstd_rand _random;
    engine::Subscription _avatar, _flag, _icons;
};

/// A player is new until a first match has ended.
class MarkPlayerInfoAsNotNewSystem final : public ecs::ReactiveSystem<GameplayEntity> {
public:
    explicit MarkPlayerInfoAsNotNewSystem(Contexts& contexts)
        : ReactiveSystem(contexts.gameplay(), {GameplayMatcher::Match()}), _gameInfo(contexts.gameInfo()) {}

private:
    bool Filter(GameplayEntity& entity) override {
        return entity.hasMatch() && entity.match().Status != MatchStatus::Started;
    }

    void Execute(const Entities&) override {
        GameInfoEntity* player = PlayerEntity(_gameInfo);
        if (!player || !player->playerInfo().IsNew) return;
        PlayerInfoComponent info = player->playerInfo();
        info.IsNew = false;
        player->Put(info);
    }

    GameInfoContext& _gameInfo;
};

/// Asks how strong and how rich the opponent is; the answer comes to all who listen for ranks.
class OpponentInfoRequestSystem final : public ecs::ReactiveSystem<PlayerDataEntity> {
public:
    explicit OpponentInfoRequestSystem(Contexts& contexts)
        : ReactiveSystem(contexts.playerData(),
                         {PlayerDataMatcher::MakeOpponentRankUpdate(), PlayerDataMatcher::MakeOpponentWalletUpdate()}),
          _contexts(contexts) {}

private:
    bool Filter(PlayerDataEntity&) override { return _contexts.gameplay().hasMatching(); }

    void Execute(const Entities&) override {
        _contexts.playerData().isMakeOpponentRankUpdate(false);
        _contexts.playerData().isMakeOpponentWalletUpdate(false);
        _contexts.dI().signalRManager()->playerHub.GetOpponentData(_contexts.gameplay().matching().Id);
    }

    Contexts& _contexts;
};

class OpponentInfoUpdateSystem final : public ecs::System, public ecs::InitializePhase {
public:
    explicit OpponentInfoUpdateSystem(Contexts& contexts) : _contexts(contexts) {}

    void Initialize() override {
        _subscription = _contexts.dI().signalRManager()->playerHub.OnRankUpdate(
            [this](const PlayerRankData& data) { OnRankUpdateHandle(data); });
    }

private:
    static constexpr int MaxRank = 2500;

    void OnRankUpdateHandle(const PlayerRankData& data) {
        static const Logger logger(typeid(OpponentInfoUpdateSystem));
        ecs::Entity* profile = FindProfile(_contexts, data.UserId);
        if (!profile) return logger.Debug("OnRankUpdateHandle User with id {0} doesn't get found!", data.UserId);
        profile->Put(entitybased::RankInGameComponent{data.UserId == BotId ? NextBotRank(*profile) : data.Rank});
        UpdateWallet(_contexts, *profile, data.CoinsInWallet);
    }

    /// As if it had played against others.
    int NextBotRank(const ecs::Entity& bot) {
        const int change = std::uniform_int_distribution(-100, 99)(_random);
        const auto* rank = bot.Find<entitybased::RankInGameComponent>();
        return std::clamp((rank ? rank->Value : 0) + change, 0, MaxRank);
    }

    Contexts& _contexts;
    std::minstd_rand _random;
    engine::Subscription _subscription;
};

class PlayerDetailsUpdateSystem final : public ecs::ReactiveSystem<GameInfoEntity> {
public:
    explicit PlayerDetailsUpdateSystem(Contexts& contexts)
        : ReactiveSystem(contexts.gameInfo(), {GameInfoMatcher::UpdatePlayerDetails()}), _contexts(contexts) {}

private:
    bool Filter(GameInfoEntity& entity) override { return entity.hasUpdatePlayerDetails(); }

    void Execute(const Entities& entities) override {
        for (GameInfoEntity& entity : entities) {
            Ask(_contexts, GetUserDetailsRequest{.UserId = entity.updatePlayerDetails().PlayerId},
                [&contexts = _contexts](const UserDetails& details) { OnPlayerDetailsReceived(details, contexts); });
            entity.Destroy();
        }
    }

    static void OnPlayerDetailsReceived(const UserDetails& details, Contexts& contexts) {
        static const Logger logger(typeid(PlayerDetailsUpdateSystem));
        ecs::Entity* profile = FindProfile(contexts, details.Id);
        if (!profile) return logger.Warning("Player Details Update player with id {0} not found!", details.Id);
        const auto [wins, losses] = ReadStats(details.Stats);
        profile->Put(entitybased::RankInGameComponent{details.RankInGame});
        profile->Put(entitybased::WinsComponent{wins});
        profile->Put(entitybased::LossesComponent{losses});
    }

    Contexts& _contexts;
};

}  // namespace

PlayerInfoFeature::PlayerInfoFeature(Contexts& contexts) {
    Add<PlayerInfoSystem>(contexts);
    Add<OpponentInfoRequestSystem>(contexts);
    Add<OpponentInfoUpdateSystem>(contexts);
    Add<MarkPlayerInfoAsNotNewSystem>(contexts);
}

PlayerDetailsFeature::PlayerDetailsFeature(Contexts& contexts) { Add<PlayerDetailsUpdateSystem>(contexts); }

}  // namespace game
