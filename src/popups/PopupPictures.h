#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/assets/Assets.h"

namespace game {

class Contexts;
class PopupEntity;

/// Gets the pictures that a popup waits for, and tells its view when it has them; an empty address stands for none. If
/// one can't be had, the popup goes as if the player had closed it.
void LoadPictures(Contexts& contexts, PopupEntity& popup, const std::vector<std::string>& urls,
                  std::function<void(PopupEntity& popup, const std::vector<engine::SpritePtr>& pictures)> use);

}  // namespace game
