/*
 * Works in a circle: a wish in ControlFullscreen goes to the screen service, and a rule in each
 * frame reads the service back into the game flow. What is recorded there is therefore the real
 * mode and not the wish, also when the window has changed without being asked.
 */
#include "app/EngineServices.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/GameFlow.h"
#include "ecs/Systems.h"
#include "gameflow/GameStates.h"

namespace game {

/// Fills the screen with the game when somebody wants it, and tells everybody when the window does.
void FullscreenFeature(ecs::Feature& fullscreen, Contexts& contexts) {
    fullscreen.EachFrame("FullscreenEngineListenerSystem",
                         [&] { RecordScreenMode(contexts.gameFlow(), contexts.dI().screen()->fullScreen()); });
    fullscreen.On("ControlFullscreenSystem", contexts.gameFlow(), {GameFlowMatcher::ControlFullscreen()},
                  [&](const GameFlowEntity& control) {
                      const bool isWanted = control.controlFullscreen().Enable;
                      IScreenService& screen = *contexts.dI().screen();
                      // The wish may already be fulfilled, and then the service is left alone.
                      if (screen.fullScreen() != isWanted) screen.fullScreen(isWanted);
                  });
    fullscreen.On("FullscreenJsCallSystem", contexts.gameFlow(), {GameFlowMatcher::FullscreenModeEnabled()},
                  [&](const GameFlowEntity&) {
                      contexts.dI().application()->ExternalCall("page.backgammon.ui.fullScreenForChrome");
                  });
}

}  // namespace game
