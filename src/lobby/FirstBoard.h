#pragma once

namespace game {

class Contexts;

/// Leads a newcomer straight to a match, without the board's card.
void StartFirstBoard(Contexts& contexts);

}  // namespace game
