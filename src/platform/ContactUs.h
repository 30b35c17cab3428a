#pragma once

namespace game {

class Contexts;

/// Opens a letter to the people behind the game.
void ContactUs(Contexts& contexts);

}  // namespace game
