#include "lobby/LobbyFeatures.h"

#include "app/AbstractListenerSystem.h"
#include "app/ViewsLookup.h"
#include "contexts/Contexts.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/Input.h"
#include "lobby/BoardFocusFeature.h"
#include "lobby/BoardUnlockFeature.h"
#include "ui/IAbstractGroupListener.h"

namespace game {
namespace {

class NotifyLobbyBoardsSystem final : public AbstractListenerSystem<GameInfoEntity> {
public:
    explicit NotifyLobbyBoardsSystem(Contexts& contexts)
        : AbstractListenerSystem(contexts.gameInfo(), AddedOrRemoved(_changes), contexts.eventHandlers(),
                                 EventHandlersMatcher::LobbyBoardsListener(),
                                 [boards = contexts.gameInfo().GetGroup(GameInfoMatcher::LevelInfo())](
                                     EventHandlersEntity& listener, GameInfoEntity&) {
                                     listener.lobbyBoardsListener().Listener->GroupUpdated(boards);
                                 }) {}

private:
    inline static const auto _changes =
        ecs::MatcherOf<GameInfoEntity>::AnyOf({GameInfoMatcher::LevelInfo(), GameInfoMatcher::LevelInfoLock()});
};

/// A tap beside the experience bar and the portrait, which turn its tooltip on and off, puts it away.
class HandleXpTooltipMissClickSystem final : public ecs::ReactiveSystem<InputEntity> {
public:
    explicit HandleXpTooltipMissClickSystem(Contexts& contexts)
        : ReactiveSystem(contexts.input(), {InputMatcher::MouseUp(), InputMatcher::InputEvent()}),
          _gameFlow(contexts.gameFlow()) {}

private:
    bool Filter(InputEntity& entity) override {
        if (!_gameFlow.hasLobbyXPTooltipShowed() || !_gameFlow.lobbyXPTooltipShowed().Visible) return false;
        if (entity.hasMouseUp()) return entity.mouseUp().TouchedView != ViewsLookup::TopBarPanelViewName;
        if (!entity.hasInputEvent() || entity.inputEvent().ViewAlias != ViewsLookup::TopBarPanelViewName) return false;
        const int element = entity.inputEvent().ElementAlias;
        return element != ViewsLookup::TopBarPanelView::XPBar && element != ViewsLookup::TopBarPanelView::AvatarButton;
    }
    void Execute(const Entities&) override { _gameFlow.ReplaceLobbyXPTooltipShowed(false); }

    GameFlowContext& _gameFlow;
};

}  // namespace

LobbyFeatures::LobbyFeatures(Contexts& contexts) {
    Add<NotifyLobbyBoardsSystem>(contexts);
    Add<BoardUnlockFeature>(contexts);
    Add<BoardFocusFeature>(contexts);
    Add<HandleXpTooltipMissClickSystem>(contexts);
}

}  // namespace game
