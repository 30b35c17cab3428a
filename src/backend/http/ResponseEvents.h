#pragma once

namespace game {

class Contexts;
struct EventsUpdate;

/// Tells the game what happened to the player: any answer of the server may say so.
void ApplyEvents(const EventsUpdate& events, Contexts& contexts);

}  // namespace game
