/*
 * Manages the bets and move times that friends can choose from, and carries the agreed terms over
 * to the board. Opening the popup asks the server for its config, and ShowOptions turns that into
 * one entity per option, with the default selected. Clicks on the arrows move the selected mark
 * through Step, and a change of that mark makes ShowArrows work out the buttons anew. A Term
 * describes what differs between bet and timer, so both run through the same functions. Once match
 * settings exist, the last system writes them into the invited board's level info.
 */
#include <algorithm>

#include "backend/Ask.h"
#include "backend/records/PvFConfig.h"
#include "backend/requests/GetPvFConfigRequest.h"
#include "contexts/GameInfo.h"
#include "contexts/Gameplay.h"
#include "contexts/PlayWithFriends.h"
#include "ecs/Systems.h"
#include "gameinfo/FeatureSwitches.h"
#include "multiplayer/friends/Friends.h"
#include "popups/MultiplayerPopup.h"
#include "popups/PopupRequests.h"
#include "ui/input/HandleViewInputSystem.h"
#include "util/Logger.h"
#include "views/PvFBoardDescriptionPopupView.h"

namespace game {

namespace {

/// One of the two things that friends agree on, as the popup steps through what the server offers of it.
struct Term {
    ecs::MatcherOf<PlayWithFriendsEntity> options;
    // Plain function pointers suffice because the lambdas assigned to them capture nothing.
    int (*id)(const PlayWithFriendsEntity& option);
    bool (*isSelected)(const PlayWithFriendsEntity& option);
    void (*select)(PlayWithFriendsEntity& option, bool isSelected);
    void (PlayWithFriendsContext::*showArrows)(bool areShown, bool canReduce, bool canIncrease);
    int increase, reduce;
};

}  // namespace

// The term is built on the first call and then kept, so the pointers held by the click handlers
// stay valid.
static const Term& Bet() {
    using namespace ViewsLookup::PvFBoardDescriptionPopupView;
    static const Term bet{PlayWithFriendsMatcher::BetSettings(),
                          [](const PlayWithFriendsEntity& option) { return option.betSettings().BetId; },
                          [](const PlayWithFriendsEntity& option) { return option.isSelectedBet(); },
                          [](PlayWithFriendsEntity& option, bool isSelected) { option.isSelectedBet(isSelected); },
                          &PlayWithFriendsContext::ReplacePopupBetSettingsUI,
                          IncreaseBetButton,
                          ReduceBetButton};
    return bet;
}

static const Term& Timer() {
    using namespace ViewsLookup::PvFBoardDescriptionPopupView;
    static const Term timer{PlayWithFriendsMatcher::TimerSettings(),
                            [](const PlayWithFriendsEntity& option) { return option.timerSettings().TimerId; },
                            [](const PlayWithFriendsEntity& option) { return option.isSelectedTimer(); },
                            [](PlayWithFriendsEntity& option, bool isSelected) { option.isSelectedTimer(isSelected); },
                            &PlayWithFriendsContext::ReplacePopupTimerSettingsUI,
                            IncreaseTurnTimeButton,
                            ReduceTurnTimeButton};
    return timer;
}

// Options are ordered by id and not by amount or duration, and this order decides what reduce and
// increase mean. The result is a separate list of pointers, so callers can destroy or alter
// entities without disturbing a walk over the group.
static std::vector<PlayWithFriendsEntity*> OptionsOf(const Term& term, PlayWithFriendsContext& friends) {
    std::vector<PlayWithFriendsEntity*> options;
    for (PlayWithFriendsEntity& option : friends.GetGroup(term.options).entities()) options.push_back(&option);
    std::ranges::sort(options, {}, [&](auto* option) { return term.id(*option); });
    return options;
}

// With three options and the first selected, this passes true, false, true: arrows shown, no way
// down, a way up. A single option hides the arrows, and with no options the component is left as
// it is.
static void ShowArrows(const Term& term, PlayWithFriendsContext& friends) {
    const auto options = OptionsOf(term, friends);
    if (!options.empty())
        (friends.*term.showArrows)(options.size() > 1, !term.isSelected(*options.front()),
                                   !term.isSelected(*options.back()));
}

/// Neither end leads to the other.
static void Step(const Term& term, PlayWithFriendsContext& friends, int step) {
    const auto options = OptionsOf(term, friends);
    const auto selected = std::ranges::find_if(options, [&](auto* option) { return term.isSelected(*option); });
    const auto next = selected - options.begin() + step;
    // Leaves before any mark is changed. With three options and the last selected, a step of 1
    // gives 3, which is past the end; with none selected, next means nothing and goes unused.
    if (selected == options.end() || next < 0 || next >= std::ssize(options)) return;
    // The old mark goes first, so there are never two selected options in between.
    term.select(**selected, false);
    term.select(*options[next], true);
}

static const ViewInput input(ViewsLookup::PvFBoardDescriptionPopupViewName, [](Contexts& contexts,
                                                                               HandleViewInputSystem& on) {
    for (const Term* term : {&Bet(), &Timer()}) {
        // The loop variable is captured by value because it is gone when the click comes; the Term
        // it points to is static.
        on.OnClick(term->increase, [&, term] { Step(*term, contexts.playWithFriends(), 1); });
        on.OnClick(term->reduce, [&, term] { Step(*term, contexts.playWithFriends(), -1); });
    }
});

static void ShowOptions(PlayWithFriendsContext& friends, const PvFConfig& config) {
    // Options of an earlier opening are removed first, or every new answer would add duplicates.
    for (const Term* term : {&Bet(), &Timer()})
        for (PlayWithFriendsEntity* option : OptionsOf(*term, friends)) option->Destroy();
    // An empty list is logged but does not stop the rest: the other term still gets its options,
    // and without bets ChosenBet returns the board's bet.
    if (config.Bets.empty()) Log().Error("[PvFInitSettingsSystem.GetPvFConfigRequest] bets are null");
    if (config.Timers.empty()) Log().Error("[PvFInitSettingsSystem.GetPvFConfigRequest] timers are null");
    for (const PlayWithFriendsBetSettings& bet : config.Bets) {
        PlayWithFriendsEntity& option = friends.CreateEntity();
        // Ids arrive as text and are turned into numbers, so "9" sorts before "10". Text that does
        // not start with a number becomes 0.
        option.AddBetSettings(std::atoi(bet.Id.c_str()), bet.MinBet, bet.MaxBet, bet.TipsPercent);
        // The default mark stays with this option, while the selected mark starts here and is
        // moved by Step.
        option.isDefaultBet(bet.IsDefault);
        option.isSelectedBet(bet.IsDefault);
    }
    for (const PlayWithFriendsTimerSettings& timer : config.Timers) {
        PlayWithFriendsEntity& option = friends.CreateEntity();
        option.AddTimerSettings(std::atoi(timer.Id.c_str()), timer.SecondsPerMove);
        option.isDefaultTimer(timer.IsDefault);
        option.isSelectedTimer(timer.IsDefault);
    }
}

// Gives the minimum bet of the selected option, or betOfBoard when none is selected, as before the
// server has answered. Should several be selected, the lowest id wins.
std::int64_t ChosenBet(PlayWithFriendsContext& friends, std::int64_t betOfBoard) {
    const auto options = OptionsOf(Bet(), friends);
    const auto selected = std::ranges::find_if(options, [](auto* option) { return option->isSelectedBet(); });
    return selected == options.end() ? betOfBoard : (*selected)->betSettings().MinBet;
}

/// What a match with a friend is played for, and how fast. The host chooses; both play by what the server has made of
/// it.
void PvFSettingsFeature(ecs::Feature& settings, Contexts& contexts) {
    PlayWithFriendsContext& friends = contexts.playWithFriends();
    GameInfoContext& gameInfo = contexts.gameInfo();

    // Without an answer the board's own terms hold.
    OnPopupOpened(settings, "PvFUpdateSettingsSystem", contexts, {MultiplayerPopup::PvFBoardDescriptionPopup}, [&] {
        // Both switches must be on; otherwise nothing is asked and existing options are left
        // untouched.
        if (IsPlayWithFriendsFeatureOn(gameInfo) && IsPWFBetsSecPerMoveFeatureOn(gameInfo))
            Ask(contexts, GetPvFConfigRequest(), [&](const PvFConfig& config) { ShowOptions(friends, config); });
    });
    // Reacts to the selected mark, which covers both the default set by ShowOptions and each move
    // made by Step.
    settings.On("PvFUpdateBetSettingsUISystem", friends, {PlayWithFriendsMatcher::SelectedBet()},
                [&] { ShowArrows(Bet(), friends); });
    settings.On("PvFUpdateTimeSettingsUISystem", friends, {PlayWithFriendsMatcher::SelectedTimer()},
                [&] { ShowArrows(Timer(), friends); });
    settings.On("PvFUpdateGameplayLocationInfoSystem", contexts.gameplay(), {GameplayMatcher::LevelInfo()},
                [&](GameplayEntity& board) {
                    LevelInfoComponent info = board.levelInfo();
                    // If the match settings are not there yet, the board stays unmarked, so a
                    // later change of its level info can try again.
                    if (!info.Invite || board.isPvFSettingsModified() || !friends.hasMatchSettings()) return;
                    const MatchSettingsComponent& agreed = friends.matchSettings();
                    info.Bet = agreed.MinBet;
                    info.MaxBet = agreed.MaxBet;
                    info.TimeForMove = TimeSpan::FromSeconds(agreed.SecPerMove);
                    // Putting the edited copy back changes the very component this system reacts
                    // to; the mark set next makes a further run return early.
                    board.Put(info);
                    board.isPvFSettingsModified(true);
                });
}

}  // namespace game
