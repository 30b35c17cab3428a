#include "gameinfo/OpponentDataFeature.h"

#include "backend/records/PlayerData.h"
#include "backend/records/RecordValues.h"
#include "backend/requests/GetUserStatsRequest.h"
#include "contexts/Backend.h"
#include "contexts/GameInfo.h"
#include "contexts/Gameplay.h"
#include "contexts/OpponentData.h"
#include "contexts/PlayerData.h"
#include "engine/platform/Codecs.h"
#include "gameinfo/Ask.h"
#include "gameinfo/Pictures.h"
#include "gameinfo/PlayerInfos.h"
#include "gameinfo/Profiles.h"
#include "gameinfo/Statistics.h"
#include "resources/IResourceLoader.h"
#include "util/Logger.h"

namespace game {
namespace {

void ForgetOpponent(OpponentDataContext& opponent) {
    if (!IsOpponentProfileExist(opponent)) return;
    DestroyOpponentProfile(opponent);
    const auto items =
        OpponentDataMatcher::AnyOf({OpponentDataMatcher::FavouriteItem(), OpponentDataMatcher::LastAchievedItem()});
    for (OpponentDataEntity& item : opponent.GetGroup(items).entities()) item.Destroy();
}

class OpponentDataUpdateSystem final : public ecs::ReactiveSystem<GameInfoEntity> {
public:
    explicit OpponentDataUpdateSystem(Contexts& contexts)
        : ReactiveSystem(contexts.gameInfo(), {GameInfoMatcher::PlayerData()}), _contexts(contexts) {}

private:
    bool Filter(GameInfoEntity& entity) override { return entity.hasPlayerData() && entity.playerData().Player; }

    void Execute(const Entities& entities) override {
        static const Logger logger(typeid(OpponentDataUpdateSystem));
        const PlayerData& data = *entities[0].playerData().Player;
        logger.Info("OpponentDataUpdateSystem info: {0}", data.Id);
        GameInfoEntity* side = OpponentEntity(_contexts.gameInfo());
        if (!side) return logger.Error("OpponentDataUpdateSystem: opponent info with id: {0} not found!", data.Id);
        side->ReplacePlayerInfo(data.Id, side->playerInfo().FbId, GameplayPlayerType::Opponent, data.Template.Name,
                                nullptr, nullptr, false);
        CreateProfile(data);
        LoadPictures(data.Template);
    }

    void CreateProfile(const PlayerData& data) {
        OpponentDataContext& opponent = _contexts.opponentData();
        ForgetOpponent(opponent);
        OpponentDataEntity& profile = CreateOpponentProfileEntity(opponent, data.Id);
        profile.AddName(data.Template.Name);
        profile.AddLevel(data.Template.Level);
        profile.AddPlayerSince(data.Template.PlaySince);
        profile.AddRankInGame(data.Template.RankInGame);
        profile.AddWallet(ReadTokens(data.Template.Tokens));
    }

    /// Those of the opponent before are no longer waited for.
    void LoadPictures(const PlayerTemplate& opponent) {
        const bool isEncoded = opponent.AvatarUrl.find("://") == std::string::npos;
        _avatar = LoadPicture(_contexts, GameplayPlayerType::Opponent, &PlayerInfoComponent::Avatar,
                              isEncoded ? engine::UrlDecode(opponent.AvatarUrl) : opponent.AvatarUrl);
        _flag = LoadPicture(_contexts, GameplayPlayerType::Opponent, &PlayerInfoComponent::CounrtyBage,
                            opponent.CountryFlag);
    }

    Contexts& _contexts;
    engine::Subscription _avatar, _flag;
};

class UpdateOpponentStatsSystem final : public ecs::ReactiveSystem<OpponentDataEntity> {
public:
    explicit UpdateOpponentStatsSystem(Contexts& contexts)
        : ReactiveSystem(contexts.opponentData(), {OpponentDataMatcher::UpdateStats()}), _contexts(contexts) {}

private:
    bool Filter(OpponentDataEntity& entity) override { return entity.hasUpdateStats() && entity.updateStats().UserId; }

    void Execute(const Entities& entities) override {
        for (OpponentDataEntity& entity : entities) {
            const std::int64_t userId = entity.updateStats().UserId;
            Ask(_contexts, GetUserStatsRequest{.UserId = userId},
                [userId, &contexts = _contexts](const UserStats& stats) { Apply(stats, userId, contexts); });
            entity.Destroy();
        }
    }

    static void Apply(const UserStats& stats, std::int64_t userId, Contexts& contexts) {
        OpponentDataContext& opponent = contexts.opponentData();
        if (!IsOpponentProfileExist(opponent) || OpponentProfile(opponent).id().Value != userId) return;
        OpponentDataEntity& profile = OpponentProfile(opponent);
        profile.ReplaceLevel(static_cast<int>(stats.Level));
        profile.ReplaceWinRatio(stats.WinRatio);
        profile.ReplaceHighestWinStreak(static_cast<int>(stats.HighestWinStreak));
        profile.ReplaceBiggestWin(stats.BiggestWin);
        ReplaceItems<FavouriteItem>(contexts, opponent, OpponentDataMatcher::FavouriteItem(), stats.FavouriteItems);
        ReplaceItems<LastAchievedItem>(contexts, opponent, OpponentDataMatcher::LastAchievedItem(),
                                       stats.LastAchievedItems);
    }

    Contexts& _contexts;
};

/// Loads the icons that items of either side came without.
template <class TItem>
class UpdateItemSpriteSystem final : public ecs::ReactiveSystemBase {
public:
    UpdateItemSpriteSystem(Contexts& contexts, const ecs::MatcherOf<OpponentDataEntity>& ofOpponent,
                           const ecs::MatcherOf<PlayerDataEntity>& ofPlayer)
        : ReactiveSystemBase({{&contexts.opponentData().Context::GetGroup(ofOpponent), ecs::GroupEvent::Added},
                              {&contexts.playerData().Context::GetGroup(ofPlayer), ecs::GroupEvent::Added}}),
          _contexts(contexts) {}

private:
    static constexpr int RetryCount = 3;
    static constexpr TimeSpan RetryTimeInterval = TimeSpan::FromSeconds(2);

    bool FilterEntity(ecs::Entity& entity) override {
        const TItem* item = entity.Find<TItem>();
        return item && !item->Sprite;
    }

    void ExecuteEntities(const std::vector<ecs::Entity*>& entities) override {
        const auto items = _contexts.gameInfo().GetGroup(GameInfoMatcher::VirtualItem()).entities();
        for (ecs::Entity* entity : entities)
            for (const GameInfoEntity& item : items)
                if (item.virtualItem().Id == entity->Find<TItem>()->Id) Load(item.virtualItem(), *entity);
    }

    void Load(const VirtualItemComponent& item, ecs::Entity& entity) {
        const auto onFailure = [name = item.Name, url = item.IconUrl](std::exception_ptr) {
            static const Logger logger(typeid(UpdateItemSpriteSystem));
            logger.Error("Can't load VI icon {0} with url:{1}!", name, url);
        };
        const auto onLoaded = [weak = ecs::WeakEntity(entity)](const engine::SpritePtr& icon) {
            ecs::Entity* loaded = weak.get();
            if (!loaded || !icon) return;
            TItem filled = *loaded->Find<TItem>();
            filled.Sprite = icon;
            loaded->Put(filled);
        };
        auto& loader = *_contexts.dI().spriteLoader();
        loader.LoadFromUrl(item.IconUrl, onFailure, RetryCount, RetryTimeInterval, {})(onLoaded, onFailure).Forget();
    }

    Contexts& _contexts;
};

class UpdateOpponentScoreSystem final : public ecs::ReactiveSystem<BackendEntity> {
public:
    explicit UpdateOpponentScoreSystem(Contexts& contexts)
        : ReactiveSystem(contexts.backend(), {BackendMatcher::MatchEnded()}), _opponent(contexts.opponentData()) {}

private:
    bool Filter(BackendEntity& entity) override { return entity.hasMatchEnded() && IsOpponentProfileExist(_opponent); }

    void Execute(const Entities& entities) override {
        for (const BackendEntity& entity : entities)
            OpponentProfile(_opponent).ReplaceScore(entity.matchEnded().OpponentScore);
    }

    OpponentDataContext& _opponent;
};

class DestroyOpponentProfileSystem final : public ecs::ReactiveSystem<GameplayEntity> {
public:
    explicit DestroyOpponentProfileSystem(Contexts& contexts)
        : ReactiveSystem(contexts.gameplay(), {Removed(GameplayMatcher::Matching())}), _contexts(contexts) {}

private:
    /// The next match may have begun already.
    bool Filter(GameplayEntity&) override { return !_contexts.gameplay().hasMatching(); }

    void Execute(const Entities&) override { ForgetOpponent(_contexts.opponentData()); }

    Contexts& _contexts;
};

}  // namespace

OpponentDataFeature::OpponentDataFeature(Contexts& contexts) {
    Add<OpponentDataUpdateSystem>(contexts);
    Add<UpdateOpponentStatsSystem>(contexts);
    Add<UpdateItemSpriteSystem<FavouriteItem>>(contexts, OpponentDataMatcher::FavouriteItem(),
                                               PlayerDataMatcher::FavouriteItem());
    Add<UpdateItemSpriteSystem<LastAchievedItem>>(contexts, OpponentDataMatcher::LastAchievedItem(),
                                                  PlayerDataMatcher::LastAchievedItem());
    Add<UpdateOpponentScoreSystem>(contexts);
    Add<DestroyOpponentProfileSystem>(contexts);
}

}  // namespace game
