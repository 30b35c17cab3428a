#include "gameflow/aftermatch/EndGamePopupSrInputFeature.h"

#include "contexts/Backend.h"
#include "contexts/Contexts.h"
#include "contexts/Gameplay.h"
#include "contexts/Popup.h"
#include "popups/PopupRequests.h"

namespace game {
namespace {

constexpr PopupAlias results[] = {PopupAlias::YouLost, PopupAlias::EndGameYouWon};

/// Whether there was one to change.
bool ChangeResult(PopupContext& popups, bool MatchResultPopupComponent::*news) {
    for (const PopupAlias alias : results) {
        PopupEntity* popup = GetPopupEntity(popups, alias);
        if (!popup) continue;
        MatchResultPopupComponent result =
            popup->hasMatchResultPopup() ? popup->matchResultPopup() : MatchResultPopupComponent();
        result.*news = true;
        popup->Put(result);
        if (popup->isPopupShowing()) popup->isPopupUpdated(true);
        return true;
    }
    return false;
}

class EndGamePopupPlayAgainOfferSrInputSystem final : public ecs::ReactiveSystem<BackendEntity> {
public:
    explicit EndGamePopupPlayAgainOfferSrInputSystem(Contexts& contexts)
        : ReactiveSystem(contexts.backend(), {BackendMatcher::PlayAgainReceived()}), _contexts(contexts) {}

private:
    bool Filter(BackendEntity& event) override { return event.isPlayAgainReceived(); }
    void Execute(const Entities&) override {
        if (!ChangeResult(_contexts.popup(), &MatchResultPopupComponent::IsPlayAgainOffer))
            _contexts.gameplay().isOpponentPlayAgainOffer(true);
    }

    Contexts& _contexts;
};

class EndGamePopupOpponentLeftSrInputSystem final : public ecs::ReactiveSystem<BackendEntity> {
public:
    explicit EndGamePopupOpponentLeftSrInputSystem(Contexts& contexts)
        : ReactiveSystem(contexts.backend(), {BackendMatcher::OnOpponentLeft()}), _contexts(contexts) {}

private:
    bool Filter(BackendEntity& event) override { return event.isOnOpponentLeft(); }
    void Execute(const Entities&) override {
        if (!ChangeResult(_contexts.popup(), &MatchResultPopupComponent::IsOppoenentLeft))
            _contexts.gameplay().isOpponentLeft(true);
    }

    Contexts& _contexts;
};

/// Both want to play again, and the match has begun.
class EndGamePopupMatchStartedSrInputSystem final : public ecs::ReactiveSystem<BackendEntity> {
public:
    explicit EndGamePopupMatchStartedSrInputSystem(Contexts& contexts)
        : ReactiveSystem(contexts.backend(), {BackendMatcher::OnMatchStart()}), _popups(contexts.popup()) {}

private:
    bool Filter(BackendEntity& event) override { return event.hasOnMatchStart(); }
    void Execute(const Entities&) override {
        for (const PopupAlias alias : results)
            if (IsShowingNowOrPending(_popups, alias)) ClosePopup(_popups, alias, *this);
    }

    PopupContext& _popups;
};

}  // namespace

EndGamePopupSrInputFeature::EndGamePopupSrInputFeature(Contexts& contexts) {
    Add<EndGamePopupPlayAgainOfferSrInputSystem>(contexts);
    Add<EndGamePopupOpponentLeftSrInputSystem>(contexts);
    Add<EndGamePopupMatchStartedSrInputSystem>(contexts);
}

}  // namespace game
