/*
 * Turns what the server tells about an opponent into a profile in the opponent context, and finds
 * icons for the items of both sides. Player data in the game info context updates the opponent's
 * seat, rebuilds the profile and starts the picture loads. A request for statistics is used up
 * when it is sent, and its answer replaces the profile's figures and items. New items without a
 * sprite then wake the icon systems, which look up the address among the virtual items and write
 * the sprite back. The profile must exist before statistics or a score can be stored, and it goes
 * when matching ends.
 */
#include "app/Features.h"
#include "backend/records/PlayerData.h"
#include "backend/records/RecordValues.h"
#include "backend/records/UserStats.h"
#include "contexts/Backend.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/GameInfo.h"
#include "contexts/Gameplay.h"
#include "contexts/OpponentData.h"
#include "contexts/PlayerData.h"
#include "engine/platform/Codecs.h"
#include "gameinfo/Pictures.h"
#include "gameinfo/PlayerInfos.h"
#include "gameinfo/Profiles.h"
#include "gameinfo/Statistics.h"
#include "resources/Downloads.h"
#include "resources/IResourceLoader.h"
#include "util/Logger.h"

namespace game {

// Clears the profile and the items that hang on it, while the function of the same name for the
// game info context only blanks the seat. DestroyOpponentProfile throws without a profile, so the
// check comes first and makes a second call harmless.
static void ForgetOpponent(OpponentDataContext& opponent) {
    if (!IsOpponentProfileExist(opponent)) return;
    DestroyOpponentProfile(opponent);
    // Items are entities of their own, so destroying the profile does not remove them. Left
    // behind, they would appear as those of the next opponent.
    const auto items =
        OpponentDataMatcher::AnyOf({OpponentDataMatcher::FavouriteItem(), OpponentDataMatcher::LastAchievedItem()});
    for (OpponentDataEntity& item : opponent.GetGroup(items).entities()) item.Destroy();
}

// Starts from nothing each time, even for the same opponent, because CreateOpponentProfileEntity
// throws while a profile exists. Win ratio, streak and biggest win are not set here; they come
// later through ShowStats.
static void CreateProfile(const PlayerData& data, OpponentDataContext& opponent) {
    ForgetOpponent(opponent);
    OpponentDataEntity& profile = CreateOpponentProfileEntity(opponent, data.Id);
    profile.AddName(data.Template.Name);
    profile.AddLevel(data.Template.Level);
    profile.AddPlayerSince(data.Template.PlaySince);
    profile.AddRankInGame(data.Template.RankInGame);
    profile.AddWallet(ReadTokens(data.Template.Tokens));
}

namespace {

/// Those of the opponent before are no longer waited for.
struct Pictures {
    // Assigning a new subscription lets go of the load before it, so a slow picture of the last
    // opponent can't land on the seat of the next one.
    engine::Subscription avatar, flag;

    // LoadPicture returns an empty subscription for an empty address, so an opponent without a
    // picture still displaces the load of the one before.
    void Load(const PlayerTemplate& opponent, Contexts& contexts) {
        // An address in plain form contains "://". If that is missing, the address is taken as
        // percent-encoded, where the same characters read "%3A%2F%2F", and is decoded first. A
        // plain address must not be decoded, as that would change any escapes that belong to it.
        const bool isEncoded = opponent.AvatarUrl.find("://") == std::string::npos;
        avatar = LoadPicture(contexts, GameplayPlayerType::Opponent, &PlayerInfoComponent::Avatar,
                             isEncoded ? engine::UrlDecode(opponent.AvatarUrl) : opponent.AvatarUrl);
        flag = LoadPicture(contexts, GameplayPlayerType::Opponent, &PlayerInfoComponent::CounrtyBage,
                           opponent.CountryFlag);
    }
};

}  // namespace

// Needs the opponent's seat, which PlayerInfoSystem creates from the configuration. Without it
// nothing is stored and no profile is made.
static void Meet(const PlayerData& data, Contexts& contexts, Pictures& pictures) {
    Log().Info("OpponentDataUpdateSystem info: {0}", data.Id);
    GameInfoEntity* side = OpponentEntity(contexts.gameInfo());
    if (!side) return Log().Error("OpponentDataUpdateSystem: opponent info with id: {0} not found!", data.Id);
    // The component is built anew, and only FbId is carried over from the old one. The pictures
    // are not named, so those of the former opponent go. This has to come before the loads start,
    // or it would wipe a picture that had already arrived.
    side->Put(PlayerInfoComponent{.Id = data.Id,
                                  .FbId = side->playerInfo().FbId,
                                  .Type = GameplayPlayerType::Opponent,
                                  .Name = data.Template.Name});
    CreateProfile(data, contexts.opponentData());
    pictures.Load(data.Template, contexts);
}

// The answer can arrive after the opponent has left or another has come, so it counts only if the
// profile still has the id that was asked for. The existence check must stay first, because
// OpponentProfile throws without a profile.
static void ShowStats(const UserStats& stats, std::int64_t userId, Contexts& contexts) {
    OpponentDataContext& opponent = contexts.opponentData();
    if (!IsOpponentProfileExist(opponent) || OpponentProfile(opponent).id().Value != userId) return;
    OpponentDataEntity& profile = OpponentProfile(opponent);
    profile.ReplaceLevel(static_cast<int>(stats.Level));
    profile.ReplaceWinRatio(stats.WinRatio);
    profile.ReplaceHighestWinStreak(static_cast<int>(stats.HighestWinStreak));
    profile.ReplaceBiggestWin(stats.BiggestWin);
    // The new items may come without sprites; the systems set up by LoadIcons then fetch them.
    ReplaceItems<FavouriteItem>(contexts, opponent, OpponentDataMatcher::FavouriteItem(), stats.FavouriteItems);
    ReplaceItems<LastAchievedItem>(contexts, opponent, OpponentDataMatcher::LastAchievedItem(),
                                   stats.LastAchievedItems);
}

// One name for each item type, used both to register the system and to mark its log lines. The
// systems for player and opponent therefore share it.
template <class TItem>
static constexpr const char* IconSystem =
    std::is_same_v<TItem, FavouriteItem> ? "UpdateFavouriteItemSpriteSystem" : "UpdateLastAchievedItemSpriteSystem";

// Loads one icon and puts it into the item, if the item is still there by then. The subscription
// is not kept, so nothing here cancels the load when the item goes.
template <class TItem>
static void LoadIcon(const VirtualItemComponent& item, ecs::Entity& entity, Contexts& contexts) {
    static constexpr int RetryCount = 3;
    static constexpr TimeSpan RetryTimeInterval = TimeSpan::FromSeconds(2);
    // Name and address are copied, since the handler may run long after the reference to the
    // virtual item has ended.
    const auto onFailure = [name = item.Name, url = item.IconUrl](std::exception_ptr failure) {
        Log().Error("{0}: Can't load VI icon {1} with url:{2}! Message: {3}", IconSystem<TItem>, name, url,
                    engine::WhatOf(failure));
    };
    // ReplaceItems or ForgetOpponent may have destroyed the entity during the load, so it is held
    // weakly and looked up again here.
    const auto onLoaded = [weak = ecs::WeakEntity(entity)](const engine::SpritePtr& icon) {
        ecs::Entity* loaded = weak.get();
        if (!loaded || !icon) return;
        // The item is read afresh and only its sprite is changed, so whatever else was stored in
        // it during the load is kept.
        TItem filled = *loaded->Find<TItem>();
        filled.Sprite = icon;
        loaded->Put(filled);
    };
    auto& loader = *contexts.dI().spriteLoader();
    // The same handler is passed for retries and for the final failure, so both are logged in the
    // same words.
    loader.LoadFromUrl(item.IconUrl, onFailure, RetryCount, RetryTimeInterval, {})(onLoaded, onFailure).Forget();
}

/// Loads the icons that items of a side came without.
template <class TItem, class TEntity>
static void LoadIcons(ecs::Feature& feature, Contexts& contexts, ecs::ContextOf<TEntity>& side,
                      const ecs::MatcherOf<TEntity>& items) {
    feature.On(IconSystem<TItem>, side, {items}, [&contexts](TEntity& entity) {
        // The reference is good only while the entity keeps this component, which is why LoadIcon
        // gets the entity and not the item.
        const TItem& shown = *entity.template Find<TItem>();
        // This also ends the round: storing a sprite changes the item, and if that wakes the
        // system again, it stops here.
        if (shown.Sprite) return;
        // The item knows just its id; name and address stand in the virtual item with the same id.
        // Without a match the item stays without an icon.
        for (const GameInfoEntity& item : contexts.gameInfo().GetGroup(GameInfoMatcher::VirtualItem()).entities())
            if (item.virtualItem().Id == shown.Id) return LoadIcon<TItem>(item.virtualItem(), entity, contexts);
    });
}

/// Gets to know the opponent when a match was found, and forgets them when it is left.
void OpponentDataFeature(ecs::Feature& profile, Contexts& contexts) {
    OpponentDataContext& opponent = contexts.opponentData();
    PlayerDataContext& player = contexts.playerData();
    // Kept by the feature, because the handlers use it long after this function has returned.
    auto& pictures = profile.Keep<Pictures>();

    profile.On("OpponentDataUpdateSystem", contexts.gameInfo(), {GameInfoMatcher::PlayerData()},
               [&](const GameInfoEntity& entity) {
                   // The entity can be there with no player in it, and then there is nobody to
                   // meet.
                   if (const auto data = entity.playerData().Player) Meet(*data, contexts, pictures);
               });
    profile.On("UpdateOpponentStatsSystem", opponent, {OpponentDataMatcher::UpdateStats()},
               [&](OpponentDataEntity& entity) {
                   // The id is copied out because the entity is destroyed before the question is
                   // sent, and the answer needs the id once more. A request with id 0 is left in
                   // place and asks nothing.
                   const std::int64_t userId = entity.updateStats().UserId;
                   if (!userId) return;
                   entity.Destroy();
                   AskForStats(contexts, userId,
                               [&contexts, userId](const UserStats& stats) { ShowStats(stats, userId, contexts); });
               });
    LoadIcons<FavouriteItem>(profile, contexts, opponent, OpponentDataMatcher::FavouriteItem());
    LoadIcons<FavouriteItem>(profile, contexts, player, PlayerDataMatcher::FavouriteItem());
    LoadIcons<LastAchievedItem>(profile, contexts, opponent, OpponentDataMatcher::LastAchievedItem());
    LoadIcons<LastAchievedItem>(profile, contexts, player, PlayerDataMatcher::LastAchievedItem());
    profile.On("UpdateOpponentScoreSystem", contexts.backend(), {BackendMatcher::MatchEnded()},
               [&](const BackendEntity& entity) {
                   // The result of a match can come when the profile is already gone, and
                   // OpponentProfile would throw then.
                   if (IsOpponentProfileExist(opponent))
                       OpponentProfile(opponent).ReplaceScore(entity.matchEnded().OpponentScore);
               });
    profile.On("DestroyOpponentProfileSystem", contexts.gameplay(), {Removed(GameplayMatcher::Matching())}, [&] {
        // The next match may have begun already.
        if (!contexts.gameplay().hasMatching()) ForgetOpponent(opponent);
    });
}

}  // namespace game
