#pragma once

/// The player's switches for music and sound effects. Whoever plays sounds follows them.
namespace game {

class GameFlowContext;

void SwitchMusic(GameFlowContext& gameFlow);
void SwitchSoundEffects(GameFlowContext& gameFlow);

}  // namespace game
