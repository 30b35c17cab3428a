#include "ui/bubbles/BubbleFeature.h"

#include "app/AbstractListenerSystem.h"
#include "contexts/Contexts.h"
#include "contexts/Popup.h"
#include "ui/IAbstractShowBubbleListener.h"

namespace game {
namespace {

class ShowBubbleEventSystem final : public AbstractListenerSystem<PopupEntity> {
public:
    explicit ShowBubbleEventSystem(Contexts& contexts)
        : AbstractListenerSystem(
              contexts.popup(), PopupMatcher::ShowBubble(), contexts.eventHandlers(),
              EventHandlersMatcher::ShowBubbleEventListener(), [](EventHandlersEntity& listener, PopupEntity& request) {
                  listener.showBubbleEventListener().Listener->Updated(request.showBubble(), request);
              }) {}
};

class BubbleCleanUpSystem final : public ecs::ReactiveSystem<PopupEntity> {
public:
    explicit BubbleCleanUpSystem(Contexts& contexts)
        : ReactiveSystem(contexts.popup(), {PopupMatcher::ShowBubble(), PopupMatcher::CloseBubble()}) {}

private:
    bool Filter(PopupEntity& request) override { return request.hasShowBubble() || request.hasCloseBubble(); }
    void Execute(const Entities& requests) override {
        for (PopupEntity& request : requests) request.isReadyToDestroy(true);
    }
};

}  // namespace

BubbleFeature::BubbleFeature(Contexts& contexts) {
    Add<ShowBubbleEventSystem>(contexts);
    Add<BubbleCleanUpSystem>(contexts);
}

}  // namespace game
