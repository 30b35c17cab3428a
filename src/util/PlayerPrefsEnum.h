/*
 * Gives preference keys one spelling, so that code which writes an entry and code which reads it
 * agree. The text is what identifies an entry: with another text, values stored under the old one
 * are no longer found.
 */
#pragma once

/// Keys of preferences that several features share.
namespace game::PlayerPrefsEnum {

inline constexpr char ShareEnabled[] = "ShareEnabled";
// Here the text differs from the constant's name, as it does for some keys below, so neither can
// be derived from the other.
inline constexpr char NotificationsEnabled[] = "PushWooshNotificationsEnabled";
inline constexpr char NotifConsentWasShown[] = "NotificationConsentWasShown";
inline constexpr char ChallengeDiscoveredGiftsData[] = "ChallengeDiscoveredGiftsData";
inline constexpr char PayloadItemId[] = "PayloadItemId";
inline constexpr char CustomPreloaderUrl[] = "CustomPreloaderUrl";
inline constexpr char CustomPreloaderDays[] = "CustomPreloaderDays";
inline constexpr char CustomPreloaderFeatureOn[] = "CustomPreloaderFeatureOn";
inline constexpr char SpecialSaleNotificationData[] = "SpecialSaleNotificationData";
inline constexpr char AuthResponse[] = "AuthResponse";
inline constexpr char ChosenAccount[] = "ChosenAccount";
inline constexpr char GdprVersionKey[] = "GDPRversion";
inline constexpr char ToSVersionKey[] = "ToSversion";
inline constexpr char ActiveProfilesKey[] = "ActiveProfiles";
inline constexpr char GoogleGameServiceLoginStatus[] = "GoogleGameServicesLoginStatus";

}  // namespace game::PlayerPrefsEnum
