#include "popups/flow/PopupFlowFeature.h"

#include <set>

#include "app/AbstractListenerSystem.h"
#include "app/EntityExtentions.h"
#include "app/TimerCompletedSystem.h"
#include "app/Timers.h"
#include "contexts/Cleanup.h"
#include "contexts/Contexts.h"
#include "contexts/GameInfo.h"
#include "contexts/GameResources.h"
#include "contexts/Input.h"
#include "contexts/Popup.h"
#include "contexts/Timers.h"
#include "engine/Log.h"
#include "popups/Consts.h"
#include "popups/PopupRequests.h"
#include "popups/flow/PopupLoadingFeature.h"
#include "ui/IAbstractCleanupPopupListener.h"
#include "ui/IAbstractPopupListener.h"
#include "util/Logger.h"

namespace game {
namespace {

bool IsRequest(const PopupEntity& popup, PopupAlias alias, bool show) {
    return popup.hasPopupRequest() && popup.popupRequest().Alias == alias && popup.popupRequest().Show == show;
}

PopupOrderInfo OrderOf(const PopupEntity& popup) { return Consts::Popups::GetOverridedPopupOrderInfo(popup); }

/// Tells those that listen to one of the aliases.
void Notify(EventHandlersContext& eventHandlers, PopupEntity& popup, std::initializer_list<PopupAlias> aliases) {
    const PopupRequestComponent request = popup.popupRequest();
    for (EventHandlersEntity& view : eventHandlers.GetGroup(EventHandlersMatcher::PopupEventListener()).entities())
        if (view.isAlive() && AreEquals(view.popupEventListener().Alias, aliases))
            view.popupEventListener().Listener->Updated(request, popup);
}

class PopupEventSystem final : public ecs::ReactiveSystem<PopupEntity> {
public:
    explicit PopupEventSystem(Contexts& contexts)
        : ReactiveSystem(contexts.popup(), {PopupMatcher::PopupShowing()}), _eventHandlers(contexts.eventHandlers()) {}

private:
    bool Filter(PopupEntity& popup) override { return popup.hasPopupRequest(); }

    void Execute(const Entities& popups) override {
        for (PopupEntity& popup : popups) Notify(_eventHandlers, popup, {PopupAlias::Any, popup.popupRequest().Alias});
    }

    EventHandlersContext& _eventHandlers;
};

/// Popups that aren't on the screen are closed at once; the others when their animation ends.
class PopupNotifyUiPlayAnimationSystem final : public ecs::ReactiveSystem<PopupEntity> {
public:
    explicit PopupNotifyUiPlayAnimationSystem(Contexts& contexts)
        : ReactiveSystem(contexts.popup(), {PopupMatcher::PopupRequest()}),
          _cleanup(contexts.cleanup()),
          _animations(contexts.input().GetGroup(InputMatcher::UiPopupPlayAnimation())) {}

private:
    bool Filter(PopupEntity& popup) override { return popup.hasPopupRequest() && !popup.popupRequest().Show; }

    void Execute(const Entities& popups) override {
        for (const PopupEntity& popup : popups) {
            const PopupOrderInfo order = OrderOf(popup);
            const auto isOfPopup = [&](const InputEntity& entity) {
                const UiPopupPlayAnimationComponent& animation = entity.uiPopupPlayAnimation();
                return animation.Alias == order.PopupAlias && animation.Layer == order.PopupLayer;
            };
            if (std::ranges::any_of(_animations.entities(), isOfPopup)) continue;
            CleanupEntity& notice = _cleanup.CreateEntity();
            notice.isCleanupMarker(true);
            notice.AddUiPopupPlayAnimation(order.PopupAlias, order.PopupLayer);
        }
    }

    CleanupContext& _cleanup;
    ecs::GroupOf<InputEntity> _animations;
};

/// Chooses what shows next wherever a layer is free.
class Queue {
public:
    explicit Queue(Contexts& contexts)
        : _eventHandlers(contexts.eventHandlers()),
          _requests(contexts.popup().GetGroup(PopupMatcher::PopupRequest())),
          _animations(contexts.input().GetGroup(InputMatcher::UiPopupPlayAnimation())) {}

    void ProcessPopups(const char* systemName) {
        static const Logger logger(typeid(Queue));
        logger.Debug("PopupRequests: {1};\nLayers blocked by animation: {2}", systemName, RequestsText(),
                     AnimationsText());
        std::set<PopupLayer> layers;
        for (const PopupEntity& request : _requests.entities()) {
            const PopupLayer layer = OrderOf(request).PopupLayer;
            if (!IsLoaded(request) || !layers.insert(layer).second || IsTaken(layer)) continue;
            PopupEntity& next = NextOf(layer);
            // Closed before its turn came: its end starts the next pass.
            if (!next.popupRequest().Show) return;
            const PopupAlias alias = next.popupRequest().Alias;
            if (IsOnScreen(alias)) continue;
            next.isPopupShowing(true);
            logger.Debug("System {0} Success Added popup '{1}' when Previous was closed or Animation was finished",
                         systemName, alias);
        }
    }

private:
    bool IsLoaded(const PopupEntity& request) const {
        return IsPopupLoaded(_eventHandlers, request.popupRequest().Alias);
    }

    bool IsTaken(PopupLayer layer) const {
        return std::ranges::any_of(
                   _animations.entities(),
                   [&](const InputEntity& entity) { return entity.uiPopupPlayAnimation().Layer == layer; }) ||
               std::ranges::any_of(_requests.entities(), [&](const PopupEntity& popup) {
                   return popup.isPopupShowing() && OrderOf(popup).PopupLayer == layer && IsLoaded(popup);
               });
    }

    /// On any layer.
    bool IsOnScreen(PopupAlias alias) const {
        return std::ranges::any_of(
                   _animations.entities(),
                   [&](const InputEntity& entity) { return entity.uiPopupPlayAnimation().Alias == alias; }) ||
               std::ranges::any_of(_requests.entities(), [&](const PopupEntity& popup) {
                   return popup.isPopupShowing() && popup.popupRequest().Alias == alias;
               });
    }

    /// There is one.
    PopupEntity& NextOf(PopupLayer layer) const {
        PopupEntity* next = nullptr;
        for (PopupEntity& popup : _requests.entities())
            if (OrderOf(popup).PopupLayer == layer && IsLoaded(popup) &&
                (!next || OrderOf(popup).Priority > OrderOf(*next).Priority))
                next = &popup;
        return *next;
    }

    std::string RequestsText() const {
        std::string text;
        for (const PopupEntity& popup : _requests.entities())
            text += Format("{0}'{1}:({2})'", text.empty() ? "" : ",", popup.popupRequest().Alias,
                           OrderOf(popup).PopupLayer);
        return text;
    }

    std::string AnimationsText() const {
        std::string text;
        for (const InputEntity& entity : _animations.entities())
            text += Format("{0}'({1}, {2})'", text.empty() ? "" : ",", entity.uiPopupPlayAnimation().Layer,
                           entity.uiPopupPlayAnimation().Alias);
        return text;
    }

    EventHandlersContext& _eventHandlers;
    ecs::GroupOf<PopupEntity> _requests;
    ecs::GroupOf<InputEntity> _animations;
};

class PopupAddWhenAnimEndsSystem final : public ecs::ReactiveSystem<InputEntity> {
public:
    explicit PopupAddWhenAnimEndsSystem(Contexts& contexts)
        : ReactiveSystem(contexts.input(), {ecs::Removed(InputMatcher::UiPopupPlayAnimation())}), _queue(contexts) {}

private:
    bool Filter(InputEntity&) override { return true; }
    void Execute(const Entities&) override { _queue.ProcessPopups("PopupAddWhenAnimEndsSystem"); }

    Queue _queue;
};

class PopupAddAtPopupRequestSystem final : public ecs::ReactiveSystem<PopupEntity> {
public:
    explicit PopupAddAtPopupRequestSystem(Contexts& contexts)
        : ReactiveSystem(contexts.popup(), {ecs::AddedOrRemoved(PopupMatcher::PopupRequest())}), _queue(contexts) {}

private:
    bool Filter(PopupEntity&) override { return true; }
    void Execute(const Entities&) override { _queue.ProcessPopups("PopupAddAtPopupRequestSystem"); }

    Queue _queue;
};

/// Brings back what a purchase has interrupted.
class ReopenPopupSystem final : public ecs::ReactiveSystem<PopupEntity> {
public:
    explicit ReopenPopupSystem(Contexts& contexts)
        : ReactiveSystem(contexts.popup(), {PopupMatcher::ReopenPopup()}), _contexts(contexts) {}

private:
    bool Filter(PopupEntity& entity) override { return entity.hasReopenPopup(); }

    void Execute(const Entities& entities) override {
        static const Logger logger(typeid(ReopenPopupSystem));
        for (PopupEntity& entity : entities) {
            const PopupAlias alias = entity.reopenPopup().PopupAlias;
            logger.Debug("ReopenPopupSystem.Execute: {0}", alias);
            GameInfoContext& gameInfo = _contexts.gameInfo();
            if (alias == PopupAlias::Store && !IsShowingNowOrPending(_contexts.popup(), PopupAlias::MinigamesUnlock) &&
                !IsShowingNowOrPending(_contexts.popup(), PopupAlias::QuestsPopup))
                gameInfo.CreateEntity().AddOpenCoinsStore(gameInfo.coinsStoreSource().Source);
            entity.isReadyToDestroy(true);
        }
    }

    Contexts& _contexts;
};

class GenericPopupTimerStartSystem final : public ecs::ReactiveSystem<PopupEntity> {
public:
    explicit GenericPopupTimerStartSystem(Contexts& contexts)
        : ReactiveSystem(contexts.popup(), {PopupMatcher::PopupShowing()}), _timers(contexts.timers()) {}

private:
    bool Filter(PopupEntity& popup) override { return IsRequest(popup, PopupAlias::Generic, true); }

    void Execute(const Entities&) override {
        StartTimer(_timers, TimerName::GenericPopup, Consts::Popups::GenericPopupShowDuration);
    }

    TimersContext& _timers;
};

class GenericPopupTimerCompletedSystem final : public TimerCompletedSystem {
public:
    explicit GenericPopupTimerCompletedSystem(Contexts& contexts)
        : TimerCompletedSystem(contexts, TimerName::GenericPopup) {}

private:
    void OnCompleted() override { ClosePopup(_contexts.popup(), PopupAlias::Generic, *this); }
};

/// A notice that went early must not take the next one with it.
class GenericPopupTimerStopSystem final : public ecs::ReactiveSystem<PopupEntity> {
public:
    explicit GenericPopupTimerStopSystem(Contexts& contexts)
        : ReactiveSystem(contexts.popup(), {PopupMatcher::PopupRequest()}), _timers(contexts.timers()) {}

private:
    bool Filter(PopupEntity& popup) override { return IsRequest(popup, PopupAlias::Generic, false); }

    void Execute(const Entities&) override {
        if (IsTimerRunning(_timers, TimerName::GenericPopup)) CancelTimer(_timers, TimerName::GenericPopup);
    }

    TimersContext& _timers;
};

class ProcessPopupUpdatingSystem final : public ecs::ReactiveSystem<PopupEntity> {
public:
    explicit ProcessPopupUpdatingSystem(Contexts& contexts)
        : ReactiveSystem(contexts.popup(), {PopupMatcher::PopupUpdated()}), _eventHandlers(contexts.eventHandlers()) {}

private:
    bool Filter(PopupEntity& popup) override { return popup.isPopupShowing() && popup.hasPopupRequest(); }

    void Execute(const Entities& popups) override {
        for (PopupEntity& popup : popups) {
            Notify(_eventHandlers, popup, {popup.popupRequest().Alias});
            Notify(_eventHandlers, popup, {PopupAlias::Any});
            popup.isPopupUpdated(false);
        }
    }

    EventHandlersContext& _eventHandlers;
};

class PopupLoadingAssetError final : public ecs::ReactiveSystem<GameResourcesEntity> {
public:
    explicit PopupLoadingAssetError(Contexts& contexts)
        : ReactiveSystem(contexts.gameResources(), {GameResourcesMatcher::LoadAssetError()}),
          _loading(contexts.popup().GetGroup(PopupMatcher::LoadPopupRequest())) {}

private:
    bool Filter(GameResourcesEntity& error) override {
        return error.hasLoadAssetError() && error.loadAssetError().AssetType == LoadableAssetType::AssetBundle;
    }

    void Execute(const Entities& errors) override {
        for (const GameResourcesEntity& error : errors) {
            const PopupAlias alias = ToEnum(error.loadAssetError().Name, PopupAlias::Any);
            for (PopupEntity& popup : _loading.entities())
                if (popup.loadPopupRequest().TargetPopup == alias) GiveUp(popup, alias);
        }
    }

    /// As if the player had closed it at once; one that was to be loaded early is as good as loaded. Nobody waits in
    /// vain.
    void GiveUp(PopupEntity& popup, PopupAlias alias) {
        if (!popup.hasPopupRequest()) return popup.isReadyToDestroy(true);
        popup.RemoveLoadPopupRequest();
        popup.isPopupClosedByCloseButtonClick(true);
        ReplacePopupRequest(popup, alias, false, *this);
    }

    ecs::GroupOf<PopupEntity> _loading;
};

/// A store that the player has closed doesn't come back after a purchase.
class RemovePrevPopupWhenStoreCloseSystem final : public ecs::ReactiveSystem<PopupEntity> {
public:
    explicit RemovePrevPopupWhenStoreCloseSystem(Contexts& contexts)
        : ReactiveSystem(contexts.popup(), {PopupMatcher::ReadyToDestroy()}), _popups(contexts.popup()) {}

private:
    bool Filter(PopupEntity& popup) override {
        return popup.isReadyToDestroy() && popup.hasPopupRequest() && popup.popupRequest().Alias == PopupAlias::Store &&
               popup.isPopupClosedByCloseButtonClick();
    }

    void Execute(const Entities&) override {
        if (_popups.hasPrevPopup()) _popups.ReplacePrevPopup(PopupAlias::Any);
    }

    PopupContext& _popups;
};

class PopupRemoveSystem final : public ecs::ReactiveSystem<PopupEntity> {
public:
    explicit PopupRemoveSystem(Contexts& contexts)
        : ReactiveSystem(contexts.popup(), {PopupMatcher::PopupRequest()}), _contexts(contexts) {}

private:
    bool Filter(PopupEntity& popup) override { return popup.hasPopupRequest() && !popup.popupRequest().Show; }

    void Execute(const Entities& popups) override {
        static const Logger logger(typeid(PopupRemoveSystem));
        for (PopupEntity& popup : popups) {
            const PopupAlias alias = popup.popupRequest().Alias;
            Notify(_contexts.eventHandlers(), popup, {PopupAlias::Any, alias});
            if (popup.hasLoadPopupRequest()) popup.RemoveLoadPopupRequest();
            if (alias != PopupAlias::Waiting) _contexts.popup().ReplacePrevPopup(alias);
            logger.Debug("PopupRemoveSystem.Execute: Popup {0} removed!", alias);
            popup.isReadyToDestroy(true);
        }
    }

    Contexts& _contexts;
};

class CleanupPopupEventSystem final : public AbstractListenerSystem<CleanupEntity> {
public:
    explicit CleanupPopupEventSystem(Contexts& contexts)
        : AbstractListenerSystem(contexts.cleanup(), CleanupMatcher::UiPopupPlayAnimation(), contexts.eventHandlers(),
                                 EventHandlersMatcher::ClosePopupEventListener(), Tell) {}

private:
    static void Tell(EventHandlersEntity& listener, CleanupEntity& notice) {
        listener.closePopupEventListener().Listener->Updated(notice.uiPopupPlayAnimation());
    }
};

class CleanupRemovedPopupsSystem final : public ecs::System, public ecs::CleanupPhase {
public:
    explicit CleanupRemovedPopupsSystem(Contexts& contexts)
        : _ready(contexts.popup().GetGroup(PopupMatcher::ReadyToDestroy())) {}

    void Cleanup() override {
        for (const ecs::WeakEntity& removed : _entitiesReadyToDestroy)
            if (removed.get()) Destroy(static_cast<PopupEntity&>(*removed.get()));
        _entitiesReadyToDestroy.clear();
        for (PopupEntity& popup : _ready.entities()) _entitiesReadyToDestroy.emplace_back(popup);
    }

private:
    static void Destroy(PopupEntity& popup) {
        const PopupAlias alias = popup.hasPopupRequest() ? popup.popupRequest().Alias : PopupAlias::Any;
        engine::LogInfo(Format("CleanupRemovedPopupsSystem.Cleanup: {0}", alias));
        DestroyAndNotifyCleanup(popup);
    }

    ecs::GroupOf<PopupEntity> _ready;
    std::vector<ecs::WeakEntity> _entitiesReadyToDestroy;
};

}  // namespace

PopupFlowFeature::PopupFlowFeature(Contexts& contexts) {
    Add<PopupEventSystem>(contexts);
    Add<PopupNotifyUiPlayAnimationSystem>(contexts);
    Add<PopupAddWhenAnimEndsSystem>(contexts);
    Add<PopupAddAtPopupRequestSystem>(contexts);
    Add<ReopenPopupSystem>(contexts);
    Add<GenericPopupTimerStartSystem>(contexts);
    Add<GenericPopupTimerCompletedSystem>(contexts);
    Add<GenericPopupTimerStopSystem>(contexts);
    Add<ProcessPopupUpdatingSystem>(contexts);
    Add<PopupLoadingAssetError>(contexts);
    Add<RemovePrevPopupWhenStoreCloseSystem>(contexts);
    Add<PopupRemoveSystem>(contexts);
    Add<CleanupPopupEventSystem>(contexts);
    Add<CleanupRemovedPopupsSystem>(contexts);
}

}  // namespace game
