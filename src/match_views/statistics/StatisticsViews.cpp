/*
 * Shows the figures of either side in the match widgets, and the player's own in a larger profile
 * popup as well. A template over the entity type holds what both sides share: each figure has a
 * data group that calls its handler, and a figure that isn't there is shown as a dash. The
 * player's widget derives from it and adds coins, games and last results; the profile popup
 * derives from that and adds the avatar. The field descriptions are chained through their base
 * types just like the classes.
 */
#include "app/DataGroup.h"
#include "contexts/OpponentData.h"
#include "contexts/PlayerData.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "popups/MatchPopup.h"
#include "popups/views/PopupView.h"
#include "util/Format.h"
#include "util/Numbers.h"

namespace game {
namespace {

/// As long as the server hasn't told the figure.
constexpr const char* unknown = "–";

/// Room for a thing of the player's.
class ProfileStatsItemWidgetView final : public engine::Component {
public:
    static const engine::ComponentClass type;

    /// Null: there is none, or its picture hasn't come.
    void SetVi(const engine::SpritePtr& sprite) {
        // Exactly one of the two objects is active. The image keeps its old sprite while hidden,
        // which does no harm because a new one is set whenever it shows again.
        _item->object().SetActive(sprite != nullptr);
        _empty->SetActive(!sprite);
        if (sprite) _item->sprite(sprite);
    }

private:
    engine::Ref<engine::Image> _item;
    engine::Ref<engine::SceneObject> _empty;
};

const engine::ComponentClass ProfileStatsItemWidgetView::type = engine::Describe<ProfileStatsItemWidgetView>(
    "ProfileStatsItemWidgetView",
    {{"item", &ProfileStatsItemWidgetView::_item}, {"empty", &ProfileStatsItemWidgetView::_empty}});

/// What is known of one side's skill and luck. The figures follow the server's answer while it shows.
template <class TEntity>
class StatisticsView : public PopupView {
public:
    static const engine::ComponentClass type;

private:
    // This handler and those below run on removal too, when the group is empty, so they test the
    // group before they read its value.
    void UpdatedSince() { _since->text(Since ? Since->Value : unknown); }
    void UpdatedLevel() {
        // The level text is an optional field of the description, so a layout may do without it;
        // the others are used without a test.
        if (_level) _level->text(Level ? std::to_string(Level->Value) : unknown);
    }
    void UpdatedWinRatio() { _winRatio->text(Ratio ? std::to_string(Ratio->Value) + "%" : unknown); }
    // The same number goes in twice, first as the figure and then to choose between the two words.
    void UpdatedStreak() { _streak->text(Streak ? Format("{0} {0:WIN|WINS}", Streak->Value) : unknown); }
    void UpdatedBiggestWin() { _biggestWin->text(Win ? ToBalanceFormat(Win->Value) : unknown); }
    void UpdatedFavourites() { ShowItems<FavouriteItem>(*_favourites); }
    void UpdatedLastWon() { ShowItems<LastAchievedItem>(*_lastWon); }

    template <class TItem>
    void ShowItems(const engine::SceneObject& shelf) {
        // Collects the items afresh on each call. They are copied, so sorting leaves the entities
        // alone.
        std::vector<TItem> items;
        for (const TEntity& entity : ContextOf<TEntity>(C()).entities())
            if (const TItem* item = entity.template Find<TItem>()) items.push_back(*item);
        // Order only ranks the items; it isn't a cell number. Items with orders 0, 2 and 5 fill
        // the first three cells without a gap. Items of equal order may come in either sequence.
        std::ranges::sort(items, {}, &TItem::Order);
        const auto cells = shelf.GetComponentsInChildren<ProfileStatsItemWidgetView>(true);
        // Cells beyond the last item get null and show themselves empty; items beyond the last
        // cell aren't shown. With three items and four cells the fourth is empty.
        for (std::size_t i = 0; i < cells.size(); ++i) cells[i]->SetVi(i < items.size() ? items[i].Sprite : nullptr);
    }

    template <class TComponent>
    using Group = DataGroup<TEntity, TComponent>;
    Group<entitybased::PlayerSinceComponent> Since{*this, &StatisticsView::UpdatedSince, AddedOrRemoved};
    Group<entitybased::LevelComponent> Level{*this, &StatisticsView::UpdatedLevel, AddedOrRemoved};
    Group<WinRatio> Ratio{*this, &StatisticsView::UpdatedWinRatio, AddedOrRemoved};
    Group<HighestWinStreak> Streak{*this, &StatisticsView::UpdatedStreak, AddedOrRemoved};
    Group<BiggestWin> Win{*this, &StatisticsView::UpdatedBiggestWin, AddedOrRemoved};
    // Many entities may carry such an item. This group and the next serve only as a signal:
    // ShowItems reads the entities itself instead of the group's value.
    Group<FavouriteItem> Favourites{*this, &StatisticsView::UpdatedFavourites, AddedOrRemoved};
    Group<LastAchievedItem> LastWon{*this, &StatisticsView::UpdatedLastWon, AddedOrRemoved};

    engine::Ref<engine::Text> _since, _level, _winRatio, _streak, _biggestWin;
    engine::Ref<engine::SceneObject> _favourites, _lastWon;
};

// Each entity type has its own description, and the names must differ so that the two can be told
// apart.
template <class TEntity>
const engine::ComponentClass StatisticsView<TEntity>::type = engine::Describe<StatisticsView>(
    std::is_same_v<TEntity, PlayerDataEntity> ? "PlayerStatisticsView" : "OpponentStatisticsView",
    {{"since", &StatisticsView::_since},
     {"level", &StatisticsView::_level, engine::Optional},
     {"win-ratio", &StatisticsView::_winRatio},
     {"streak", &StatisticsView::_streak},
     {"biggest-win", &StatisticsView::_biggestWin},
     {"favourites", &StatisticsView::_favourites},
     {"last-won", &StatisticsView::_lastWon}},
    {}, &PopupView::type);

class OpponentStatsWidgetView final : public StatisticsView<OpponentDataEntity> {
public:
    static const engine::ComponentClass type;
    PopupAlias GetPopupAlias() const override { return MatchPopup::OpponentStatsWidget; }
};

/// The player is told more: coins, and how the last games went.
class PlayerStatsWidgetView : public StatisticsView<PlayerDataEntity> {
public:
    static const engine::ComponentClass type;
    PopupAlias GetPopupAlias() const override { return MatchPopup::PlayerStatsWidget; }

private:
    // Reads the wallet without a test, unlike UpdatedGames; its group is therefore declared
    // without AddedOrRemoved. Whoever registers it for removals must add the test.
    void UpdatedWallet() { _coins->text(ToBalanceFormat(Wallet->Coins)); }
    void UpdatedGames() { _gamesPlayed->text(Games ? ToBalanceFormat(Games->Count) : unknown); }
    void UpdatedLastGames() {
        // Slots that an earlier run has hidden must be in this list too, or the positions would no
        // longer agree with Order.
        const auto slots = _lastGames->GetComponentsInChildren<engine::Image>(true);
        // First all slots go dark, then those with a result light up again. After two games the
        // remaining slots stay hidden, and a result that was removed leaves no trace.
        for (engine::Image* slot : slots) slot->object().SetActive(false);
        for (const PlayerDataEntity& entity :
             C().playerData().GetGroup(PlayerDataMatcher::ResultOfTheLastGame()).entities()) {
            const ResultOfTheLastGame& game = entity.resultOfTheLastGame();
            // Here Order is the slot number itself, counted from zero. With five slots, order 4
            // takes the last one and order 5 is passed over instead of reaching beyond the list.
            if (game.Order >= static_cast<int>(slots.size())) continue;
            slots[game.Order]->sprite(game.IsWon ? _won : _lost);
            slots[game.Order]->object().SetActive(true);
        }
    }

    DataGroup<PlayerDataEntity, WalletComponent> Wallet{*this, &PlayerStatsWidgetView::UpdatedWallet};
    DataGroup<PlayerDataEntity, GamesPlayed> Games{*this, &PlayerStatsWidgetView::UpdatedGames, AddedOrRemoved};
    DataGroup<PlayerDataEntity, ResultOfTheLastGame> LastGames{*this, &PlayerStatsWidgetView::UpdatedLastGames,
                                                               AddedOrRemoved};

    engine::Ref<engine::Text> _coins, _gamesPlayed;
    engine::Ref<engine::SceneObject> _lastGames;
    engine::SpritePtr _won, _lost;
};

/// The same in the lobby, as large as it deserves.
class PlayerProfilePopupView final : public PlayerStatsWidgetView {
public:
    static const engine::ComponentClass type;
    PopupAlias GetPopupAlias() const override { return MatchPopup::PlayerProfile; }

private:
    void UpdatedAvatar() { _avatar->sprite(Avatar->Sprite); }

    // The avatar's handler reads the group without a test as well, so this group isn't registered
    // for removals either.
    DataGroup<PlayerDataEntity, AvatarComponent> Avatar{*this, &PlayerProfilePopupView::UpdatedAvatar};
    engine::Ref<engine::Image> _avatar;
};

const engine::ComponentClass OpponentStatsWidgetView::type = engine::Describe<OpponentStatsWidgetView>(
    "OpponentStatsWidgetView", {}, {}, &StatisticsView<OpponentDataEntity>::type);
// The pictures for won and lost are fields too, so UpdatedLastGames has them at hand and needn't
// find them by name.
const engine::ComponentClass PlayerStatsWidgetView::type =
    engine::Describe<PlayerStatsWidgetView>("PlayerStatsWidgetView",
                                            {{"coins", &PlayerStatsWidgetView::_coins},
                                             {"games-played", &PlayerStatsWidgetView::_gamesPlayed},
                                             {"last-games", &PlayerStatsWidgetView::_lastGames},
                                             {"won", &PlayerStatsWidgetView::_won},
                                             {"lost", &PlayerStatsWidgetView::_lost}},
                                            {}, &StatisticsView<PlayerDataEntity>::type);
const engine::ComponentClass PlayerProfilePopupView::type = engine::Describe<PlayerProfilePopupView>(
    "PlayerProfilePopupView", {{"avatar", &PlayerProfilePopupView::_avatar}}, {}, &PlayerStatsWidgetView::type);

}  // namespace
}  // namespace game
