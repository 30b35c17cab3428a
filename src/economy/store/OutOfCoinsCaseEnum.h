/*
 * Text constants that name a situation in plain words, grouped by where play was about to start or
 * coins were about to be spent. The wording is the value itself: changing a letter, a quote mark
 * or a space changes what the receiver gets. As inline constants they are one array each, however
 * many sources include the header.
 */
#pragma once

/// What the player was doing when the coins ran out.
namespace game::OutOfCoinsCaseEnum {

inline constexpr char CasinoBJ[] = "Casino blackjack";
inline constexpr char MiniGamesBJ[] = "Minigames blackjack";
inline constexpr char MiniGamesHoL[] = "Minigames high or low";
inline constexpr char MiniGamesRoulette[] = "Minigames roulette";
inline constexpr char MiniGamesSlots[] = "Minigames slots";
inline constexpr char AchievementsPregame[] = "'Play' in 'Achievements pregame' popup.";
inline constexpr char BtBPregame[] = "'Play' in 'BtB pregame' popup.";
inline constexpr char RegularPregame[] = "'Play' in 'Regular pregame' popup.";
inline constexpr char PWFPregame[] = "'Play' or 'Join' in 'PWF pregame' popup .";
inline constexpr char StartLevelNoPregame[] = "Level start action with no pregame popup.";
inline constexpr char BuyVirtualItem[] = "'Buy' item in 'Virtual items store' scroll list.";
inline constexpr char ChallengeRebuy[] = "'Rebuy' in 'Challenge rebuy' popup.";
inline constexpr char ChallengePregame[] = "'Play' in 'Challenge pregame' popup.";
inline constexpr char IncreaseBet[] = "'Play' in 'Increase bet' popup.";

}  // namespace game::OutOfCoinsCaseEnum
