/*
 * Handles clicks on level icons and on the done button, which arrive as MouseEvent entities. A
 * level icon leads through ChooseBoard to a StartLevel component in the game flow and then to an
 * analytics event. The done button puts the last action on its entity once more. Other event types
 * and elements are passed over.
 */
#include "analytics/LocationType.h"
#include "analytics/ReportEvent.h"
#include "contexts/Contexts.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/Gameplay.h"
#include "contexts/Input.h"
#include "ecs/Systems.h"
#include "gameinfo/LevelInfos.h"
#include "match/Turns.h"
#include "ui/MouseEventData.h"
#include "util/Logger.h"

namespace game {

static void SendBoardEvent(Contexts& contexts, const LevelInfoComponent& board) {
    const std::string type = LocationType(contexts, board.Index, &board);
    BIAttributes attributes;
    // For break_the_board the event goes out with the type alone, without an id.
    if (type != "break_the_board") attributes.Add("location_id", board.Index);
    attributes.Add("location_type", type);
    ReportEvent(contexts.bI(), "board", "click", "", std::move(attributes));
}

static void ChooseBoard(Contexts& contexts, const std::string& index) {
    GameFlowContext& gameFlow = contexts.gameFlow();
    Log().Debug("Board {0}, another one starts: {1}", index, gameFlow.hasStartLevel());
    // While one start is pending, a second choice is dropped, not queued, and the location's input
    // blocker is lifted. This keeps a double click from replacing the first board.
    if (gameFlow.hasStartLevel()) return gameFlow.isOpenLocationInputBlocker(false);

    const GameInfoEntity* board = GetLevelInfo(contexts.gameInfo(), index);
    // An unknown index ends here, before anything is started or reported.
    if (!board) return Log().Error("There is no board {0}", index);
    gameFlow.Put(StartLevelComponent{
        .LevelKey = index, .NeedBoardDescriptionPopup = true, .IsAchievements = board->levelInfo().IsAchievements});
    SendBoardEvent(contexts, board->levelInfo());
}

/// Everything that follows from a step runs again.
static void EndMove(GameplayContext& gameplay) {
    GameplayEntity* step = GetLastActionEntity(gameplay);
    if (!step) return Log().Warning("Done button pressed, but gameplay context do not contains 'Last Action' entity");
    // Puts back a copy with the same content: the change itself, not a new value, is what sets off
    // the systems that follow actions.
    step->Put(ActionComponent(step->action()));
}

/// What follows from the few controls that no view owns: the choice of a board in the lobby, and the end of a move.
void MouseEventFeature(ecs::Feature& mouse, Contexts& contexts) {
    mouse.On("HandleInputSystem", contexts.input(), {InputMatcher::MouseEvent()}, [&](const InputEntity& entity) {
        if (entity.mouseEvent().EventType != MouseEventType::Click) return;
        const MouseEventData& data = *entity.mouseEvent().EventData;
        // The pointer form of any_cast gives null, and does not throw, when Sender holds something
        // other than a string; such a click on a level icon is ignored.
        const auto* index = std::any_cast<std::string>(&data.Sender);
        if (data.UIElement == UIElement::LevelIcon && index) ChooseBoard(contexts, std::string(*index));
        if (data.UIElement == UIElement::DoneButton) EndMove(contexts.gameplay());
    });
}

}  // namespace game
