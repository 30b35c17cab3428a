#pragma once

/// The request for the player's currency: address, version, path and token.
namespace game::FbUrls {

inline constexpr char FbRequestFormat[] = "{0}{1}/{2}{3}";
inline constexpr char FbGraphApiUrl[] = "";
inline constexpr char FbGraphApiVersion[] = "v2.8";
inline constexpr char GetLocalizeCurrency[] = "me?fields=currency&access_token=";

}  // namespace game::FbUrls
