#include "popups/flow/PopupLoadingFeature.h"

#include "app/AbstractListenerSystem.h"
#include "contexts/Contexts.h"
#include "contexts/GameFlow.h"
#include "contexts/Popup.h"
#include "engine/Log.h"
#include "popups/Consts.h"
#include "popups/PopupRequests.h"
#include "ui/IAbstractListener.h"
#include "util/Format.h"

namespace game {

bool IsPopupLoaded(EventHandlersContext& eventHandlers, PopupAlias alias) {
    const auto listeners = eventHandlers.GetGroup(EventHandlersMatcher::PopupEventListener()).entities();
    return std::ranges::any_of(
        listeners, [&](const EventHandlersEntity& view) { return view.popupEventListener().Alias == alias; });
}

void PreloadPopup(Contexts& contexts, PopupAlias alias) {
    if (!IsPopupLoaded(contexts.eventHandlers(), alias)) contexts.popup().CreateEntity().AddLoadPopupRequest(alias);
}

namespace {

/// The hints of the first match load behind the board.
bool IsWaitedFor(const PopupEntity& popup) { return popup.hasPopupRequest() && !IsFtue(popup.popupRequest().Alias); }

class RemovePopupLoadingRequestSystem final : public ecs::ReactiveSystem<EventHandlersEntity> {
public:
    explicit RemovePopupLoadingRequestSystem(Contexts& contexts)
        : ReactiveSystem(contexts.eventHandlers(), {EventHandlersMatcher::PopupEventListener()}),
          _loading(contexts.popup().GetGroup(PopupMatcher::LoadPopupRequest())) {}

private:
    bool Filter(EventHandlersEntity& view) override { return view.hasPopupEventListener(); }

    void Execute(const Entities& views) override {
        for (const EventHandlersEntity& view : views)
            for (PopupEntity& popup : _loading.entities())
                if (popup.loadPopupRequest().TargetPopup == view.popupEventListener().Alias) Release(popup);
    }

    static void Release(PopupEntity& popup) {
        const PopupAlias alias = popup.hasPopupRequest() ? popup.popupRequest().Alias : PopupAlias::Any;
        engine::LogInfo(Format("RemovePopupLoadingRequestSystem.Execute: {0}", alias));
        if (popup.hasPopupRequest())
            popup.RemoveLoadPopupRequest();
        else
            popup.isReadyToDestroy(true);
    }

    ecs::GroupOf<PopupEntity> _loading;
};

class AddPopupLoadRequestSystem final : public ecs::ReactiveSystem<PopupEntity> {
public:
    explicit AddPopupLoadRequestSystem(Contexts& contexts)
        : ReactiveSystem(contexts.popup(), {PopupMatcher::PopupRequest()}), _eventHandlers(contexts.eventHandlers()) {}

private:
    /// One that is closed needs no view: its loading may just have failed.
    bool Filter(PopupEntity& popup) override {
        return popup.hasPopupRequest() && popup.popupRequest().Show && !popup.hasLoadPopupRequest() &&
               !IsPopupLoaded(_eventHandlers, popup.popupRequest().Alias);
    }

    void Execute(const Entities& popups) override {
        for (PopupEntity& popup : popups) popup.AddLoadPopupRequest(popup.popupRequest().Alias);
    }

    EventHandlersContext& _eventHandlers;
};

class ShowWaitingPopupAtPopupLoadingSystem final : public ecs::ReactiveSystem<PopupEntity> {
public:
    explicit ShowWaitingPopupAtPopupLoadingSystem(Contexts& contexts)
        : ReactiveSystem(contexts.popup(), {PopupMatcher::LoadPopupRequest()}), _popups(contexts.popup()) {}

private:
    bool Filter(PopupEntity& popup) override { return IsWaitedFor(popup); }
    void Execute(const Entities&) override { ShowWaiting(_popups, true, *this); }

    PopupContext& _popups;
};

class HideWaitingPopupAtPopupLoadingSystem final : public ecs::ReactiveSystem<PopupEntity> {
public:
    explicit HideWaitingPopupAtPopupLoadingSystem(Contexts& contexts)
        : ReactiveSystem(contexts.popup(), {ecs::Removed(PopupMatcher::LoadPopupRequest())}),
          _popups(contexts.popup()),
          _loading(_popups.GetGroup(PopupMatcher::LoadPopupRequest())) {}

private:
    bool Filter(PopupEntity& popup) override { return IsWaitedFor(popup); }

    void Execute(const Entities&) override {
        if (std::ranges::none_of(_loading.entities(), IsWaitedFor)) ShowWaiting(_popups, false, *this);
    }

    PopupContext& _popups;
    ecs::GroupOf<PopupEntity> _loading;
};

class NotifyLoadPopuprequestListenerSystem final : public AbstractListenerSystem<PopupEntity> {
public:
    explicit NotifyLoadPopuprequestListenerSystem(Contexts& contexts)
        : AbstractListenerSystem(contexts.popup(), PopupMatcher::LoadPopupRequest(), contexts.eventHandlers(),
                                 EventHandlersMatcher::LoadPopupRequestListener(), Tell) {}

private:
    static void Tell(EventHandlersEntity& listener, PopupEntity& popup) {
        if (popup.hasLoadPopupRequest())
            listener.loadPopupRequestListener().Listener->Updated(popup.loadPopupRequest());
    }
};

class NotifyUnloadPopuprequestListenerSystem final : public AbstractListenerSystem<PopupEntity> {
public:
    explicit NotifyUnloadPopuprequestListenerSystem(Contexts& contexts)
        : AbstractListenerSystem(contexts.popup(), PopupMatcher::UnloadPopupRequest(), contexts.eventHandlers(),
                                 EventHandlersMatcher::UnloadPopupRequestListener(), Tell) {}

private:
    static void Tell(EventHandlersEntity& listener, PopupEntity& popup) {
        if (popup.hasUnloadPopupRequest())
            listener.unloadPopupRequestListener().Listener->Updated(popup.unloadPopupRequest());
    }
};

/// New players need the hints soon after their welcome.
class LoadWelcomePopupStartLoadFtueSystem final : public ecs::ReactiveSystem<PopupEntity> {
public:
    explicit LoadWelcomePopupStartLoadFtueSystem(Contexts& contexts)
        : ReactiveSystem(contexts.popup(), {PopupMatcher::PopupRequest()}), _contexts(contexts) {}

private:
    bool Filter(PopupEntity& popup) override {
        return popup.hasPopupRequest() && popup.popupRequest().Show &&
               popup.popupRequest().Alias == PopupAlias::Welcome;
    }

    void Execute(const Entities&) override {
        for (const PopupAlias hint : {PopupAlias::FtueClickToRoll, PopupAlias::FtueSecondMove,
                                      PopupAlias::FtueOpponentsTurn, PopupAlias::FtueFirstMove})
            PreloadPopup(_contexts, hint);
    }

    Contexts& _contexts;
};

/// Once, with the first match.
class LazyLoadGameplayPopups final : public ecs::ReactiveSystem<GameFlowEntity> {
public:
    explicit LazyLoadGameplayPopups(Contexts& contexts)
        : ReactiveSystem(contexts.gameFlow(), {GameFlowMatcher::GameState()}), _contexts(contexts) {}

private:
    bool Filter(GameFlowEntity& entity) override {
        return entity.hasGameState() && entity.gameState().State == GameState::Gameplay;
    }

    void Execute(const Entities&) override {
        for (const PopupAlias alias : {PopupAlias::LevelUp, PopupAlias::DiceSelect, PopupAlias::Resign,
                                       PopupAlias::EndGameYouWon, PopupAlias::YouLost, PopupAlias::DoubleOrNothingDice})
            PreloadPopup(_contexts, alias);
        Deactivate();
    }

    Contexts& _contexts;
};

class UnloadUselessPopupsSystem final : public ecs::ReactiveSystem<PopupEntity> {
public:
    explicit UnloadUselessPopupsSystem(Contexts& contexts)
        : ReactiveSystem(contexts.popup(), {PopupMatcher::PopupRequest()}), _popups(contexts.popup()) {}

private:
    bool Filter(PopupEntity& popup) override {
        return popup.hasPopupRequest() && !popup.popupRequest().Show &&
               std::ranges::find(Consts::Popups::PopupsToUnload, popup.popupRequest().Alias) !=
                   std::end(Consts::Popups::PopupsToUnload);
    }

    void Execute(const Entities& popups) override {
        for (const PopupEntity& popup : popups)
            _popups.CreateEntity().AddUnloadPopupRequest(popup.popupRequest().Alias);
    }

    PopupContext& _popups;
};

}  // namespace

PopupLoadingFeature::PopupLoadingFeature(Contexts& contexts) {
    Add<RemovePopupLoadingRequestSystem>(contexts);
    Add<AddPopupLoadRequestSystem>(contexts);
    Add<ShowWaitingPopupAtPopupLoadingSystem>(contexts);
    Add<HideWaitingPopupAtPopupLoadingSystem>(contexts);
    Add<NotifyLoadPopuprequestListenerSystem>(contexts);
    Add<NotifyUnloadPopuprequestListenerSystem>(contexts);
    Add<LoadWelcomePopupStartLoadFtueSystem>(contexts);
    Add<LazyLoadGameplayPopups>(contexts);
    Add<UnloadUselessPopupsSystem>(contexts);
}

}  // namespace game
