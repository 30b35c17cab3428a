/*
 * Checks that listeners registered by the components of a view go with that view.
 * InjectEventHandlers makes their entities for a whole tree, and either RemoveEventHandlers or the
 * tree's destruction takes them away.
 */
#include "ui/events/EventHandlers.h"

#include "contexts/Contexts.h"
#include "contexts/EventHandlers.h"
#include "engine/Views.h"
#include "ui/IAbstractListener.h"
#include "ui/IEventInjectable.h"

namespace game {

class ListeningView final : public engine::Component,
                            public IEventInjectable,
                            public IAbstractListener<GameStateComponent> {
public:
    static const engine::ComponentClass type;

    void Inject(EventHandlersContext& eventHandlers) override {
        // The entity gets a pointer to this component, so it must not outlast it. Each call adds
        // one entity, which is what the test counts.
        eventHandlers.CreateEntity().AddGameStateListeners(this);
    }
    void Updated(const GameStateComponent&) override {}
};

const engine::ComponentClass ListeningView::type = engine::Describe<ListeningView>("ListeningView");

TEST_F(Views, ListenersEndWithTheObjectThatRegisteredThem) {
    EventHandlersContext& eventHandlers = Contexts::sharedInstance().eventHandlers();
    eventHandlers.Reset();
    engine::SceneObject& popup = Load("<View><ListeningView/><Object active='false'><ListeningView/></Object></View>");
    engine::SceneObject& other = Load("<View active='false'><ListeningView/></View>");
    InjectEventHandlers(popup);
    InjectEventHandlers(other);
    // Two from popup and one from other: inactive objects register as well.
    EXPECT_EQ(eventHandlers.count(), 3u);

    RemoveEventHandlers(popup);
    EXPECT_EQ(eventHandlers.count(), 1u);
    InjectEventHandlers(popup);
    EXPECT_EQ(eventHandlers.count(), 3u);
    // No RemoveEventHandlers here: destruction alone must bring the count from 3 to 2.
    other.Destroy();
    Frame();
    EXPECT_EQ(eventHandlers.count(), 2u);
    popup.Destroy();
    Frame();
    EXPECT_EQ(eventHandlers.count(), 0u);
}

}  // namespace game
