#pragma once

#include <string>

#include "contexts/shared/PlayerInfo.h"
#include "engine/rx/Subscription.h"

namespace game {

class Contexts;
struct ProfileImageData;

/// Fetches a side's avatar or flag from its full address, in three attempts, and shows it in its PlayerInfo.
engine::Subscription LoadPicture(Contexts& contexts, GameplayPlayerType side,
                                 engine::SpritePtr PlayerInfoComponent::*picture, const std::string& url);

/// The player's own, as the page around the game knows it.
void ShowPicture(Contexts& contexts, const ProfileImageData& image);

}  // namespace game
