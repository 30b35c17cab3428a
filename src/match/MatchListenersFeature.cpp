#include "match/MatchListenersFeature.h"

#include "app/AbstractListenerSystem.h"
#include "contexts/GameInfo.h"
#include "contexts/GameResources.h"
#include "match/Board.h"
#include "match/GameplayUtils.h"
#include "match/MatchSystem.h"
#include "ui/IAbstractListener.h"

namespace game {
namespace {

/// Hands the component to each listener that registered for it.
template <class TListener, class TComponent, class TSource>
std::unique_ptr<ecs::System> Notify(Contexts& contexts, ecs::ContextOf<TSource>& sources,
                                    const ecs::MatcherOf<TSource>& matcher,
                                    const ecs::MatcherOf<EventHandlersEntity>& listeners) {
    return std::make_unique<AbstractListenerSystem<TSource>>(
        sources, matcher, contexts.eventHandlers(), listeners, [](EventHandlersEntity& listener, TSource& source) {
            if (const auto* component = source.template Find<TComponent>())
                listener.Find<TListener>()->Listener->Updated(*component);
        });
}

class LoadLevelIconsSystem final : public MatchSystem<GameInfoEntity> {
public:
    explicit LoadLevelIconsSystem(Contexts& contexts)
        : MatchSystem(contexts, contexts.gameInfo(), {GameInfoMatcher::LevelInfo()}) {}

private:
    bool Filter(GameInfoEntity& board) override { return board.hasLevelInfo(); }

    void Execute(const Entities& boards) override {
        for (const GameInfoEntity& board : boards)
            _contexts.gameResources().CreateEntity().AddBoardLoader(board.levelInfo().Index, board.levelInfo().IconUrl,
                                                                    board.levelInfo().SpecialBageUrl);
    }
};

class PipCounterProcessSystem final : public MatchSystem<GameplayEntity> {
public:
    explicit PipCounterProcessSystem(Contexts& contexts)
        : MatchSystem(contexts,
                      {AddedOrRemoved(GameplayMatcher::Action()), AddedOrRemoved(GameplayMatcher::DiceDrop())}) {}

private:
    void Execute(const Entities&) override {
        const Board board = GetBoard(_gameplay);
        for (GameplayEntity& counter : _gameplay.GetGroup(GameplayMatcher::PipCounter()).entities()) {
            const GameplayPlayerType side = counter.pipCounter().GameplayPlayerType;
            counter.ReplacePipCounter(side, CountPips(board, side));
        }
    }
};

}  // namespace

MatchListenersFeature::MatchListenersFeature(Contexts& contexts) {
    GameplayContext& gameplay = contexts.gameplay();
    GameResourcesContext& resources = contexts.gameResources();
    using Listeners = EventHandlersMatcher;
    Add(Notify<MatchListenerComponent, MatchComponent>(contexts, gameplay, GameplayMatcher::Match(),
                                                       Listeners::MatchListener()));
    Add(Notify<DiceDropListenerComponent, DiceDropComponent>(contexts, gameplay, GameplayMatcher::DiceDrop(),
                                                             Listeners::DiceDropListener()));
    Add(Notify<BoardResourcesListenerComponent, BoardResourcesComponent>(
        contexts, resources, GameResourcesMatcher::BoardResources(), Listeners::BoardResourcesListener()));
    Add(Notify<LevelIconResourceListenerComponent, LevelIconResourceComponent>(
        contexts, resources, GameResourcesMatcher::LevelIconResource(), Listeners::LevelIconResourceListener()));
    Add(Notify<PipCounterListenerComponent, PipCounterComponent>(contexts, gameplay, GameplayMatcher::PipCounter(),
                                                                 Listeners::PipCounterListener()));
    Add(Notify<GameplayLevelInfoListenerComponent, LevelInfoComponent>(contexts, gameplay, GameplayMatcher::LevelInfo(),
                                                                       Listeners::GameplayLevelInfoListener()));
    Add(Notify<InGameMenuListenerComponent, GameMenuComponent>(contexts, gameplay, GameplayMatcher::GameMenu(),
                                                               Listeners::InGameMenuListener()));
}

BoardInfoFeature::BoardInfoFeature(Contexts& contexts) {
    Add<LoadLevelIconsSystem>(contexts);
    Add<PipCounterProcessSystem>(contexts);
}

}  // namespace game
