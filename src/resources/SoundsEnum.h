/*
 * Gives code constants for the names of sound clips, so that a misspelt one fails to compile
 * instead of staying silent. The text is what counts at run time: it has to equal the clip's name
 * exactly.
 */
#pragma once

/// Names of sound clips.
namespace game::SoundsEnum {

inline constexpr char RollSoundId[] = "slots_roll_sfx";
inline constexpr char BigWinSoundId[] = "slots_big_win";
inline constexpr char WinSoundId[] = "slots_win";
// The constants and their texts don't always match in wording, as here, so search for both when
// renaming a clip.
inline constexpr char UseVirtualItem[] = "virtual_item_buy";
inline constexpr char DrumRollEnding[] = "drum_roll_ending";
inline constexpr char DiceRollSoundId[] = "bg_dice_roll_1";
inline constexpr char PlayerNoMoves[] = "bg_player_no_moves";
inline constexpr char OpponentBlocked[] = "bg_opponent_blocked";
inline constexpr char DoubleDice[] = "bg_double_dice";
inline constexpr char VaultFullInLobby[] = "vault_full_in_lobby";
inline constexpr char VaultFillUpCoinsCantEnterVault[] = "vault_fill_up_coins_cant_enter_vault";
inline constexpr char VaultFillUp[] = "vault_fill_up";
inline constexpr char ChallengeProgression[] = "challenge_progression";
inline constexpr char ChallengeCompleted[] = "challenge_completed";
inline constexpr char CollectItem[] = "collect_item";
// Popup is part of the constant's name only; the text leaves it out, as with the other popup
// sounds below.
inline constexpr char OutOfCoinsPopup[] = "bg_out_of_coins";
inline constexpr char LevelUpPopup[] = "bg_level_up";
inline constexpr char LevelUnlockedPopup[] = "bg_level_unlocked";
inline constexpr char WinNormalPopup[] = "bg_win";
inline constexpr char WinGammonPopup[] = "bg_win_gammon";
inline constexpr char WinBackgammonPopup[] = "bg_win_backgammon";
inline constexpr char ChatMessageReceived[] = "chat_message_received";
inline constexpr char ChatMessageSent[] = "chat_message_sent";

}  // namespace game::SoundsEnum
