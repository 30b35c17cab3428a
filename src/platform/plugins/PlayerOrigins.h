#pragma once

#include <functional>
#include <optional>
#include <vector>

/// What the server is told of where a player comes from.
namespace game {

class PluginsContext;
struct MtcInfo;
struct Profile;

/// The first of the sources that led the player here; none if none is known.
std::optional<MtcInfo> GetMarketingSource(PluginsContext& plugins);

/// The accounts of other services that the player has signed in with, with their tokens. Google's may take a while.
void GetProfilesData(PluginsContext& plugins, std::function<void(std::vector<Profile>)> callback);

}  // namespace game
