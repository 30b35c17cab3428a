/*
 * Acts on clicks that come as MouseEvent entities. A LevelIcon whose sender is a string puts a
 * StartLevel into the game flow and then sends an analytics event about the board. A DoneButton
 * puts the last action of the match in place once more. Hovering is ignored.
 */
#include "ui/input/HandleInputSystem.h"

#include "analytics/BIAttributes.h"
#include "analytics/BIEventNameEnum.h"
#include "analytics/BIEventTypeEnum.h"
#include "contexts/BI.h"
#include "contexts/BreakTheBoard.h"
#include "contexts/Contexts.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/Gameplay.h"
#include "gameinfo/LevelInfos.h"
#include "match/Turns.h"
#include "ui/MouseEventData.h"
#include "util/Logger.h"

namespace game {

HandleInputSystem::HandleInputSystem(Contexts& contexts)
    : ReactiveSystem(contexts.input(), {InputMatcher::MouseEvent()}), _contexts(contexts) {}

void HandleInputSystem::Execute(const Entities& entities) {
    for (const InputEntity& entity : entities) {
        if (!entity.hasMouseEvent() || entity.mouseEvent().EventType != MouseEventType::Click) continue;
        const MouseEventData& data = *entity.mouseEvent().EventData;
        // This form of any_cast gives null instead of throwing when the sender is something else,
        // and a LevelIcon click is then passed over.
        const auto* index = std::any_cast<std::string>(&data.Sender);
        // A copy, so that the index lives on even if the entity's data go away while the click is
        // handled.
        if (data.UIElement == UIElement::LevelIcon && index) OnLevelItemClick(std::string(*index));
        if (data.UIElement == UIElement::DoneButton) OnDoneButtonPressed();
    }
}

void HandleInputSystem::OnLevelItemClick(const std::string& index) {
    static const Logger logger(typeid(HandleInputSystem));
    GameFlowContext& gameFlow = _contexts.gameFlow();
    logger.Debug("LobbyLevelIconListView.OnItemSelected {0} {1}", gameFlow.hasStartLevel(), index);
    // A level is already starting, so this tap chooses no other. It only takes down
    // OpenLocationInputBlocker, whose removal ends the pregame block in InputBlockFeature.
    if (gameFlow.hasStartLevel()) return gameFlow.isOpenLocationInputBlocker(false);

    const GameInfoEntity* level = GetLevelInfo(_contexts.gameInfo(), index);
    // An unknown index neither starts a level nor sends an event.
    if (!level) return logger.Error("OnLevelItemClick: no such level {0}", index);
    gameFlow.ReplaceStartLevel(index, true, "", false, level->levelInfo().IsAchievements, 0, 0);
    SendBoardEvent(level->levelInfo());
}

/// Everything that follows from a step runs again.
void HandleInputSystem::OnDoneButtonPressed() {
    static const Logger logger(typeid(HandleInputSystem));
    GameplayEntity* step = GetLastActionEntity(_contexts.gameplay());
    if (!step) return logger.Warning("Done button pressed, but gameplay context do not contains 'Last Action' entity");
    // The action stays the same; it is put anew so that those who watch the component take it for
    // a change. The copy is complete before Put touches the old one.
    step->Put(ActionComponent(step->action()));
}

// The first match wins: a BlackJack level against the clock is "against_the_clock", not
// "casino_BJ".
static std::string LocationTypeOf(const LevelInfoComponent& level) {
    if (level.AgainstTheClock) return "against_the_clock";
    if (level.IsAchievements) return "achievements";
    return level.Type == LocationTypeEnum::BlackJack ? "casino_BJ" : "location";
}

void HandleInputSystem::SendBoardEvent(const LevelInfoComponent& level) {
    BreakTheBoardContext& board = _contexts.breakTheBoard();
    BIAttributes attributes;
    // The level of the current board is told by its type alone. If the board's id is "12", level
    // "12" goes out without a location_id, while level "13" goes out with one.
    if (board.hasBoardId() && board.boardId().Value == level.Index) {
        attributes.Add("location_type", "break_the_board");
    } else {
        attributes.Add("location_id", level.Index);
        attributes.Add("location_type", LocationTypeOf(level));
    }
    BIEntity& event = _contexts.bI().CreateEntity();
    event.AddBIEvent(BIEventNameEnum::BoardIcon);
    event.AddBIEventType(BIEventTypeEnum::ClickNew);
    event.AddBIEventAttributes(std::make_shared<BIAttributes>(std::move(attributes)));
}

}  // namespace game
