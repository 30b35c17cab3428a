/*
 * Decides which board the lobby marks and which side of the row it shows. Requests come as
 * components of the game info context; a handler removes the request, chooses a board and writes
 * LobbyBoard, and another handler derives the side from that. Three switched features bring the
 * rules for choosing: by the purse, by the player's risk or by the board that the server names.
 * Their reckoning gives way to a favourite, which is marked when a match from the lobby begins.
 * Choosing needs the player's profile, so the handlers check for it first.
 */
#include "app/Features.h"
#include "app/ToggleableFeature.h"
#include "backend/Ask.h"
#include "backend/LocationTypeEnum.h"
#include "backend/records/FocusData.h"
#include "backend/requests/GetLocationFocusRequest.h"
#include "contexts/GameFlow.h"
#include "contexts/Matching.h"
#include "contexts/PlayerData.h"
#include "contexts/Popup.h"
#include "gameflow/GameStates.h"
#include "gameinfo/FeatureSwitches.h"
#include "gameinfo/LevelInfos.h"
#include "gameinfo/OnConfig.h"
#include "gameinfo/PlayerInfos.h"
#include "gameinfo/Profiles.h"
#include "popups/MultiplayerPopup.h"
#include "popups/PopupRequests.h"
#include "util/Logger.h"

namespace game {

using Boards = std::vector<GameInfoEntity*>;

// These three serve as projections for the range algorithms below, which work on pointers to
// boards.
static int OrderOf(const GameInfoEntity* board) { return board->levelInfo().Order; }
static std::int64_t BetOf(const GameInfoEntity* board) { return board->levelInfo().Bet; }
static const std::string& KeyOf(const GameInfoEntity* board) { return board->levelInfo().Index; }

/// Neither for cards nor for a friend or a challenge.
static bool IsPlayable(const LevelInfoComponent& board) {
    return board.Type != LocationTypeEnum::BlackJack && !board.Invite && !board.IsChallenge;
}

// PlayerProfile throws without a profile, so this has to hold before IsOpen or Candidates is
// called. It also serves as the condition of several rules below.
static bool HasProfile(Contexts& contexts) { return IsPlayerProfileExist(contexts.playerData()); }

static bool IsOpen(Contexts& contexts, const GameInfoEntity& board) {
    return IsLevelUnlocked(board, PlayerProfile(contexts.playerData()).level().Value) && IsPlayable(board.levelInfo());
}

/// In the lobby's order.
template <class TCondition>
static Boards FindBoards(Contexts& contexts, TCondition condition) {
    // The pointers lead to the context's own entities and are meant for a single choice, not for
    // keeping.
    Boards found;
    for (GameInfoEntity& board : contexts.gameInfo().GetGroup(GameInfoMatcher::LevelInfo()).entities())
        if (condition(board)) found.push_back(&board);
    // Boards with the same Order stay as the group has them, so that equal ones don't change
    // places at random.
    std::ranges::stable_sort(found, {}, OrderOf);
    return found;
}

static Boards Candidates(Contexts& contexts, bool specialBoardsOnly) {
    const int playerLevel = PlayerProfile(contexts.playerData()).level().Value;
    return FindBoards(contexts, [&](const GameInfoEntity& board) {
        const LevelInfoComponent& info = board.levelInfo();
        // The kind has to match exactly: with specialBoardsOnly false the special boards are left
        // out, not added to the others.
        return info.IsSpecial == specialBoardsOnly && IsPlayable(info) && info.MinXPLevel <= playerLevel;
    });
}

// Looks only at the boards it is given: a favourite that is still locked, or of the other kind,
// isn't among the candidates and so doesn't count.
static const GameInfoEntity* FindFavorite(const Boards& boards) {
    const auto found = std::ranges::find_if(boards, [](auto* board) { return board->isFavoriteBoard(); });
    return found == boards.end() ? nullptr : *found;
}

/// The dearest board that the player can pay.
static const GameInfoEntity* DearestPayable(Contexts& contexts, const Boards& candidates) {
    // With 500 coins and bets of 100, 500, 500 and 1000 this takes the third: >= lets the later of
    // two equal bets win. If the player can't pay for any, it is the first candidate, so the list
    // must not be empty.
    const GameInfoEntity* dearest = nullptr;
    for (const GameInfoEntity* board : candidates)
        if (BetOf(board) <= Coins(contexts.playerData()) && (!dearest || BetOf(board) >= BetOf(dearest)))
            dearest = board;
    return dearest ? dearest : candidates.front();
}

/// The cheapest board that reaches what the player should risk, else the dearest.
static const GameInfoEntity* WorthTheRisk(Contexts& contexts, const Boards& candidates) {
    if (!contexts.playerData().hasRiskInfo()) return candidates.front();
    const RiskInfoComponent& risk = contexts.playerData().riskInfo();
    Log().Debug("risk: {0} focusBet: {1}", risk.Value, risk.FocusBet);
    // The binary search below needs ascending bets, and the lobby's order doesn't promise them; so
    // a copy is sorted.
    Boards byBet = candidates;
    std::ranges::stable_sort(byBet, {}, BetOf);
    // With bets of 100, 500 and 1000, a FocusBet of 300 gives 500, and one of 2000 runs past the
    // end and gives 1000. The purse plays no part here.
    const auto found = std::ranges::lower_bound(byBet, risk.FocusBet, {}, BetOf);
    return found == byBet.end() ? byBet.back() : *found;
}

/// The favourite, or among special boards the first, needs no reckoning.
template <auto Choose>
static std::string FavoriteOr(Contexts& contexts, bool specialBoardsOnly) {
    const Boards candidates = Candidates(contexts, specialBoardsOnly);
    if (const GameInfoEntity* favorite = FindFavorite(candidates)) return KeyOf(favorite);
    // Has to come before the choice, because front() and both reckonings need at least one
    // candidate.
    if (candidates.empty()) return {};
    return KeyOf(specialBoardsOnly ? candidates.front() : Choose(contexts, candidates));
}

// Until a side has been set, the regular one counts as shown.
static LobbyBoardsType ShownSide(GameInfoContext& gameInfo) {
    return gameInfo.hasSwitchLobbyType() ? gameInfo.switchLobbyType().Type : LobbyBoardsType::RegularBoards;
}

/// The server's board, or the first that costs as much, or else the last. Whoever leaves the special boards isn't led
/// back to one.
static std::string FavoriteOrFloating(Contexts& contexts, bool specialBoardsOnly) {
    GameInfoContext& gameInfo = contexts.gameInfo();
    // Without a board from the server a default component takes its place, so that the steps below
    // need no case of their own.
    const auto floating = gameInfo.hasFloatingBoard() ? gameInfo.floatingBoard() : FloatingBoardComponent();
    const Boards candidates = Candidates(contexts, specialBoardsOnly);
    // The player's favourite goes before the server's board.
    if (const GameInfoEntity* favorite = FindFavorite(candidates)) return KeyOf(favorite);
    const GameInfoEntity* named = GetLevelInfo(gameInfo, floating.Key);
    // True when regular boards are asked for while the special side is still showing and the
    // server's board is a special one. That board is then passed over and a regular one is sought
    // by its bet.
    const bool isLeft = named && named->levelInfo().IsSpecial && !specialBoardsOnly &&
                        ShownSide(gameInfo) == LobbyBoardsType::SpecialBoards;
    if (named && !isLeft) return floating.Key;
    if (candidates.empty()) return {};
    // Searches in the lobby's order, not by bet: for a Bet of 300 and boards of 100, 1000 and 500
    // it finds the 1000.
    const auto found = std::ranges::find_if(candidates, [&](auto* board) { return BetOf(board) >= floating.Bet; });
    return KeyOf(found == candidates.end() ? candidates.back() : *found);
}

/// Answers a request to choose a board: the first of these rules that holds. An empty answer means that there is none.
static void OnRecalculateHighlight(ecs::Feature& focus, std::string name, Contexts& contexts, bool (*holds)(Contexts&),
                                   std::string (*choose)(Contexts&, bool specialBoardsOnly)) {
    focus.On(std::move(name), contexts.gameInfo(), {GameInfoMatcher::RecalculateHighlight()},
             [&contexts, holds, choose](const GameInfoEntity& entity) {
                 // The request is left in place, so that a rule registered later can still answer
                 // it.
                 if (!holds(contexts)) return;
                 // A copy, because the component is removed before its values are used.
                 const RecalculateHighlightComponent request = entity.recalculateHighlight();
                 GameInfoContext& gameInfo = contexts.gameInfo();
                 gameInfo.RemoveRecalculateHighlight();
                 // The request is used up by now even if this fails: without a configuration or a
                 // profile no board is chosen, and somebody has to ask again.
                 if (gameInfo.hasConfig() && HasProfile(contexts))
                     gameInfo.ReplaceLobbyBoard(LobbyBoardsType::RegularBoards,
                                                choose(contexts, request.SpecialBoardsOnly),
                                                request.IsSmoothTransition);
             });
}

/// Null when it can't be played now.
static const GameInfoEntity* FindLastPlayed(Contexts& contexts) {
    // The caller must have made sure that there is a last played level, and a profile for IsOpen.
    const GameInfoEntity* board = GetLevelInfo(contexts.gameInfo(), contexts.gameFlow().lastPlayedLevel().Index);
    return board && IsOpen(contexts, *board) ? board : nullptr;
}

/// Or one like it: of the same kind, the first that costs as much, else the last that is open.
static const GameInfoEntity* FindLikeLastPlayed(Contexts& contexts) {
    if (const GameInfoEntity* board = FindLastPlayed(contexts)) return board;
    // The component carries the bet and the kind itself, so a similar board can be found even if
    // the old one is no longer in the configuration.
    const LastPlayedLevelComponent& last = contexts.gameFlow().lastPlayedLevel();
    const Boards alike = FindBoards(contexts, [&](const GameInfoEntity& board) {
        return board.levelInfo().IsSpecial == last.IsSpecial && IsOpen(contexts, board);
    });
    if (alike.empty()) return nullptr;
    // With a last bet of 500, open boards of 100 and 1000 give the 1000, while 100 and 200 give
    // the 200.
    const auto found = std::ranges::find_if(alike, [&](auto* board) { return BetOf(board) >= last.Bet; });
    return found == alike.end() ? alike.back() : *found;
}

/// Back to the board of the last match, where that is possible.
static void OnHighlightLastPlayedLevel(ecs::Feature& focus, std::string name, Contexts& contexts,
                                       const GameInfoEntity* (*find)(Contexts&)) {
    focus.On(std::move(name), contexts.gameInfo(), {GameInfoMatcher::HighlightLastPlayedLevel()},
             [&contexts, find](const GameInfoEntity& request) {
                 // Without a last match the request isn't touched, neither answered nor removed.
                 if (!contexts.gameFlow().hasLastPlayedLevel()) return;
                 // Read before the removal below, after which the component must not be used.
                 const bool isSmooth = request.highlightLastPlayedLevel().IsSmoothTransition;
                 GameInfoContext& gameInfo = contexts.gameInfo();
                 gameInfo.RemoveHighlightLastPlayedLevel();
                 // Checked before find is called, since the search reads the level from the
                 // profile.
                 const bool isKnown = PlayerEntity(gameInfo) && HasProfile(contexts);
                 if (!isKnown) Log().Warning("The player isn't known yet");
                 // If the player isn't known or no board is found, the question goes on as a
                 // RecalculateHighlight, and the rule of the active feature chooses instead.
                 if (const GameInfoEntity* board = isKnown ? find(contexts) : nullptr)
                     gameInfo.ReplaceLobbyBoard(LobbyBoardsType::RegularBoards, KeyOf(board), isSmooth);
                 else
                     gameInfo.ReplaceRecalculateHighlight(false, false);
             });
}

/// The challenge has boards of its own. Whoever has played there finds the lobby as it was.
static bool HasPlayedInLobby(Contexts& contexts) {
    if (!contexts.gameFlow().hasLastPlayedLevel()) return false;
    const GameInfoEntity* board = GetLevelInfo(contexts.gameInfo(), contexts.gameFlow().lastPlayedLevel().Index);
    // A board that is no longer known counts as one of the lobby; FindLikeLastPlayed can still
    // seek one like it.
    return !board || !board->levelInfo().IsChallenge;
}

static void HighlightLastPlayedLevelOnLobbyEnter(ecs::Feature& focus, Contexts& contexts) {
    // Runs on changes of the game state, but acts only if the new state is the lobby. The mark
    // then jumps there without a smooth transition.
    focus.On("HighlightLastPlayedLevelOnLobbyEnterSystem", contexts.gameFlow(), {GameFlowMatcher::GameState()}, [&] {
        if (IsIn(contexts.gameFlow(), GameState::Lobby) && HasPlayedInLobby(contexts))
            contexts.gameInfo().ReplaceHighlightLastPlayedLevel(false);
    });
}

/// The row moves only if another board is marked now, and stays on the side that the player looks at.
static void FollowWallet(Contexts& contexts) {
    GameInfoContext& gameInfo = contexts.gameInfo();
    if (!gameInfo.hasConfig() || !HasProfile(contexts)) return;
    const LobbyBoardsType side = ShownSide(gameInfo);
    // The special side is searched only if it has a favourite, which FavoriteOr then returns.
    // Otherwise the board comes from the regular ones, while the side passed on stays the one
    // shown.
    const bool isSpecial = side == LobbyBoardsType::SpecialBoards && FindFavorite(Candidates(contexts, true));
    const std::string board = FavoriteOr<DearestPayable>(contexts, isSpecial);
    // Coins change often, and mostly the same board comes out. Writing it again would trigger the
    // handlers of LobbyBoard for nothing.
    if (!gameInfo.hasLobbyBoard() || gameInfo.lobbyBoard().HighlightBoardId != board)
        gameInfo.ReplaceLobbyBoard(side, board, true);
}

static void MaxAvailableBoardFocusIsOnFeature(ecs::Feature& focus, Contexts& contexts) {
    OnRecalculateHighlight(focus, "RecalculateHighlightUsingWalletDataSystem", contexts, HasProfile,
                           FavoriteOr<DearestPayable>);
    // The row stands still around a board that opens.
    focus.On("UpdateHighlightWhenWalletUpdatedSystem", contexts.playerData(), {PlayerDataMatcher::Wallet()}, [&] {
        if (!contexts.gameFlow().hasStartLevel() && !IsBoardChosen(contexts.popup())) FollowWallet(contexts);
    });
}

FeatureRules RiskFocusFeature;

static void MaxAvailableBoardFocusIsOffFeature(ecs::Feature& focus, Contexts& contexts) {
    focus.Add(RiskFocusFeature, contexts);
    OnRecalculateHighlight(focus, "RecalculateHighlightUsingRiskInfoDataSystem", contexts, HasProfile,
                           FavoriteOr<WorthTheRisk>);
    // FindLastPlayed accepts just the same board. If that can't be played now, the request falls
    // back to the rule by risk above.
    OnHighlightLastPlayedLevel(focus, "RecalculateLastPlayedLevelSystem", contexts, FindLastPlayed);
    HighlightLastPlayedLevelOnLobbyEnter(focus, contexts);
    // Runs when the Matching popup opens, and acts only in the lobby while a matching flow exists.
    // Unlike on entering the lobby, the transition is smooth.
    OnPopupOpened(focus, "UpdateHighlightLastPlayedOnMatchingPopupClosedSystem", contexts, {MultiplayerPopup::Matching},
                  [&] {
                      if (IsIn(contexts.gameFlow(), GameState::Lobby) && contexts.matching().hasMatchingFlow())
                          contexts.gameInfo().ReplaceHighlightLastPlayedLevel(true);
                  });
}

static void FloatingBoardsFocusIsOnFeature(ecs::Feature& focus, Contexts& contexts) {
    // Each configuration asks the server anew. An answer that names an unknown board is ignored,
    // and the earlier one stays. The bet is stored with the key, so that FavoriteOrFloating can
    // find a board of similar cost if a later configuration lacks this one.
    OnConfig(focus, "InitiateFloatingBoardByByServerDataSystem", contexts, [&](const ConfigSignature&) {
        Ask(contexts, GetLocationFocusRequest(), [&gameInfo = contexts.gameInfo()](const FocusData& data) {
            if (const GameInfoEntity* board = GetLevelInfo(gameInfo, data.Key))
                gameInfo.ReplaceFloatingBoard(data.Key, BetOf(board));
        });
    });
    // The server's board, while the messages after the launch show.
    OnRecalculateHighlight(
        focus, "CheckBoardFocusDuringAppLaunchSystem", contexts,
        [](Contexts& contexts) {
            return contexts.gameInfo().hasFloatingBoard() && contexts.gameFlow().isAppLaunchInProgress();
        },
        [](Contexts& contexts, bool) { return contexts.gameInfo().floatingBoard().Key; });
    // Has to be registered after the launch rule: HasProfile can hold during the launch as well,
    // and this rule would then take the request first and prefer a favourite.
    OnRecalculateHighlight(focus, "RecalculateHighlightWithBoardFocusSystem", contexts, HasProfile, FavoriteOrFloating);
    HighlightLastPlayedLevelOnLobbyEnter(focus, contexts);
    // Tries a board like the last one before it falls back to the rule above, where the feature by
    // risk accepts only the same board.
    OnHighlightLastPlayedLevel(focus, "RecalculateLastPlayedLevelExtendedSystem", contexts, FindLikeLastPlayed);
}

/// Switched by each configuration.
static void AddSwitched(ecs::Feature& focus, Contexts& contexts, const char* name, bool isActiveByDefault,
                        bool (*isOn)(GameInfoContext&), FeatureRules* rules) {
    GameInfoContext& gameInfo = contexts.gameInfo();
    // The rules are registered once, right here, whatever the switches say; isOn only decides
    // whether the feature that holds them is active.
    rules(focus.Add<ToggleableFeature>(name, isActiveByDefault, gameInfo, GameInfoMatcher::Config(),
                                       [&gameInfo, isOn](GameInfoEntity&) { return isOn(gameInfo); }),
          contexts);
}

// Writes only a real change, so that whoever listens to the side isn't woken by the same value.
static void SwitchLobbyType(GameInfoContext& gameInfo, LobbyBoardsType type) {
    if (!gameInfo.hasSwitchLobbyType() || gameInfo.switchLobbyType().Type != type)
        gameInfo.ReplaceSwitchLobbyType(type);
}

/// Which board the lobby puts before the player, and which side of the row that is.
void BoardFocusFeature(ecs::Feature& focus, Contexts& contexts) {
    GameInfoContext& gameInfo = contexts.gameInfo();

    focus.On("UpdateLobbyStateOnLobbyBoardChangeSystem", gameInfo, {GameInfoMatcher::LobbyBoard()}, [&] {
        if (!gameInfo.hasLobbyBoard()) return;
        const LobbyBoardComponent& lobby = gameInfo.lobbyBoard();
        const GameInfoEntity* board = GetLevelInfo(gameInfo, lobby.HighlightBoardId);
        const bool isSpecialHighlighted = board && board->levelInfo().IsSpecial;
        // OnRecalculateHighlight writes RegularBoards even when it has chosen a special board.
        // Following the type then would turn the row away from the marked board, so in that case
        // the side stays as it is.
        if (lobby.Type == LobbyBoardsType::SpecialBoards || !isSpecialHighlighted)
            SwitchLobbyType(gameInfo, lobby.Type);
    });
    // The side that the player has scrolled to.
    focus.On("UpdateLobbyStateSystem", gameInfo, {GameInfoMatcher::RecalculateLobbyType()},
             [&](GameInfoEntity& entity) {
                 // With 5 default boards the indices 0 to 3 are regular, and from 4 on the special
                 // side begins. The index is read before the request is removed.
                 const bool isRegular = entity.recalculateLobbyType().PointIndex < GetDefaultBoardsAmount(gameInfo) - 1;
                 gameInfo.RemoveRecalculateLobbyType();
                 SwitchLobbyType(gameInfo, isRegular ? LobbyBoardsType::RegularBoards : LobbyBoardsType::SpecialBoards);
             });
    focus.On("UpdateHighlightOnAppLaunchStateChangeSystem", contexts.gameFlow(),
             {Removed(GameFlowMatcher::AppLaunchInProgress())}, [&] {
                 // A board chosen during the launch is kept; only if there is none yet does the
                 // end of the launch ask for one.
                 if (!contexts.gameFlow().isAppLaunchInProgress() && !gameInfo.hasLobbyBoard())
                     gameInfo.ReplaceRecalculateHighlight(false, false);
             });
    // The conditions of these three features divide the cases among them: floating boards go
    // before the other switch, and without them that switch decides. So exactly one holds for a
    // configuration, and a change to one condition has to be matched in the others, or two rules
    // would compete for the same request.
    AddSwitched(
        focus, contexts, "MaxAvailableBoardFocus Is ON Feature", false,
        [](GameInfoContext& gameInfo) {
            return IsMaxAvailableBoardFocusFeatureOn(gameInfo) && !IsFloatingBoardsFocusFeatureOn(gameInfo);
        },
        MaxAvailableBoardFocusIsOnFeature);
    AddSwitched(
        focus, contexts, "MaxAvailableBoardFocus Is OFF Feature", true,
        [](GameInfoContext& gameInfo) {
            return !IsMaxAvailableBoardFocusFeatureOn(gameInfo) && !IsFloatingBoardsFocusFeatureOn(gameInfo);
        },
        MaxAvailableBoardFocusIsOffFeature);
    AddSwitched(
        focus, contexts, "FloatingBoardsFocus Is On Feature", true,
        [](GameInfoContext& gameInfo) { return IsFloatingBoardsFocusFeatureOn(gameInfo); },
        FloatingBoardsFocusIsOnFeature);
    // One favourite among the regular boards, and one among the special ones. The board is known before its match
    // begins.
    focus.On("FavoriteBoardAssignSystem", contexts.gameFlow(),
             {GameFlowMatcher::LastPlayedLevel(), GameFlowMatcher::GameState()}, [&] {
                 GameFlowContext& gameFlow = contexts.gameFlow();
                 if (!IsIn(gameFlow, GameState::Gameplay) || !HasPlayedInLobby(contexts)) return;
                 const LastPlayedLevelComponent& last = gameFlow.lastPlayedLevel();
                 // Boards of the other kind keep their mark. Among those of the same kind the one
                 // just played gets it and the rest lose it; if it isn't among them, none keeps
                 // it.
                 for (GameInfoEntity& board : gameInfo.GetGroup(GameInfoMatcher::LevelInfo()).entities())
                     if (board.levelInfo().IsSpecial == last.IsSpecial)
                         board.isFavoriteBoard(KeyOf(&board) == last.Index);
             });
}

}  // namespace game
