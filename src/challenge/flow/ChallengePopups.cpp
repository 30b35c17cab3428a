/*
 * Holds the road's popups for a step about to be lost, for giving up, for a completed challenge
 * and for its description. The views only fill in texts and play a sound; what the buttons do is
 * registered at the end. The offer to pay and the question whether to give up hand over to each
 * other until the player pays, declines or goes back to the lobby. Both decisions go to the
 * server, and the popups close when it has agreed or the step is no longer pending.
 */
#include "backend/requests/ChallengeKeepProgressDeclineRequest.h"
#include "backend/requests/ChallengeKeepProgressPayRequest.h"
#include "challenge/ChallengeState.h"
#include "contexts/Challenge.h"
#include "contexts/DI.h"
#include "contexts/GameFlow.h"
#include "contexts/Popup.h"
#include "economy/store/OutOfCoinsCaseEnum.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Text.h"
#include "gameflow/CanPay.h"
#include "popups/ChallengePopup.h"
#include "popups/Decide.h"
#include "popups/PopupRequests.h"
#include "popups/views/PopupView.h"
#include "resources/ISoundManager.h"
#include "resources/SoundsEnum.h"
#include "ui/input/HandleViewInputSystem.h"
#include "util/Numbers.h"
#include "views/ChallengeAreYouSurePopupView.h"
#include "views/ChallengeCompletedPopupView.h"
#include "views/ChallengeMoreInfoPopupView.h"
#include "views/ChallengeRebuyPopupView.h"

namespace game {
namespace {

class ChallengeRebuyPopupView final : public PopupView {
public:
    static const engine::ComponentClass type;
    PopupAlias GetPopupAlias() const override { return ChallengePopup::ChallengeRebuy; }

private:
    void PopupUpdated(const PopupRequestComponent& request, PopupEntity& popup) override {
        // Done for each request, before the base class gets it. Without a pending step the last
        // price stays in the text.
        if (const ChallengeEntity* lost = FindBenchmark(C().challenge(), BenchmarkStatus::PendingKeepProgress))
            _priceText->text(ToBalanceFormat(lost->benchmark().KeepProgressFee));
        PopupView::PopupUpdated(request, popup);
    }

    engine::Ref<engine::Text> _priceText;
};

// Has nothing to fill in. The class is there to tie the alias to its view.
class ChallengeAreYouSurePopupView final : public PopupView {
public:
    static const engine::ComponentClass type;
    PopupAlias GetPopupAlias() const override { return ChallengePopup::ChallengeAreYouSure; }
};

class ChallengeCompletedPopupView final : public PopupView {
public:
    static const engine::ComponentClass type;
    PopupAlias GetPopupAlias() const override { return ChallengePopup::ChallengeCompleted; }

private:
    void PopupUpdated(const PopupRequestComponent& request, PopupEntity& popup) override {
        // Requests that don't show the popup come through here as well, and mustn't play the sound
        // again.
        if (request.Show) C().dI().soundManager()->PlayOnce(SoundsEnum::ChallengeCompleted, SoundGroup::SoundEffect);
        PopupView::PopupUpdated(request, popup);
    }
};

/// Each challenge asks for something of its own.
class ChallengeMoreInfoPopupView final : public PopupView {
public:
    static const engine::ComponentClass type;
    PopupAlias GetPopupAlias() const override { return ChallengePopup::ChallengeMoreInfo; }

private:
    void ViewEnable() override {
        // Read each time the view is enabled, so a new challenge brings its own text. Without a
        // config the text stays as it is.
        if (C().challenge().hasChallengeConfig()) _description->text(C().challenge().challengeConfig().Description);
    }

    engine::Ref<engine::Text> _description;
};

const engine::ComponentClass ChallengeRebuyPopupView::type = engine::Describe<ChallengeRebuyPopupView>(
    "ChallengeRebuyPopupView", {{"price", &ChallengeRebuyPopupView::_priceText}}, {}, &PopupView::type);
const engine::ComponentClass ChallengeAreYouSurePopupView::type =
    engine::Describe<ChallengeAreYouSurePopupView>("ChallengeAreYouSurePopupView", {}, {}, &PopupView::type);
const engine::ComponentClass ChallengeCompletedPopupView::type =
    engine::Describe<ChallengeCompletedPopupView>("ChallengeCompletedPopupView", {}, {}, &PopupView::type);
const engine::ComponentClass ChallengeMoreInfoPopupView::type = engine::Describe<ChallengeMoreInfoPopupView>(
    "ChallengeMoreInfoPopupView", {{"description", &ChallengeMoreInfoPopupView::_description}}, {}, &PopupView::type);

void Stay(Contexts& contexts) {
    const auto close = [&contexts] { ClosePopup(contexts.popup(), ChallengePopup::ChallengeRebuy); };
    // Looked up again at the tap, as the step may have been decided or the time have run out while
    // the popup was open. Then it just closes and nothing is paid.
    const ChallengeEntity* lost = FindBenchmark(contexts.challenge(), BenchmarkStatus::PendingKeepProgress);
    if (!lost || contexts.challenge().isChallengeTimeIsOver()) return close();
    // If CanPay says no, no request goes out and the offer isn't closed here. If the request
    // fails, the challenge is asked for anew; should the step no longer be pending then,
    // CloseChallengeRebuyPopupSystem closes the popup.
    if (CanPay(contexts, lost->benchmark().KeepProgressFee, OutOfCoinsCaseEnum::ChallengeRebuy))
        Decide(
            contexts, ChallengeKeepProgressPayRequest(), [close](const auto&) { close(); },
            [&contexts] { contexts.challenge().isPerformChallengeRequest(true); });
}

void GiveUp(Contexts& contexts) {
    // Runs only once the server has accepted. Until then the question stays open and the player
    // stays on the road.
    const auto leave = [&](const auto&) {
        CloseByButton(contexts.popup(), ChallengePopup::ChallengeAreYouSure);
        contexts.gameFlow().ReplaceGameState(GameState::Lobby);
    };
    // After a failure nothing is closed here either: the fresh challenge shows whether the step is
    // still pending.
    Decide(contexts, ChallengeKeepProgressDeclineRequest(), leave,
           [&] { contexts.challenge().isPerformChallengeRequest(true); });
}

/// There is always one of the two, so that nothing else comes between them.
void PassOn(Contexts& contexts, PopupAlias from, PopupAlias to) {
    // Opened before the other is closed. The other way round, the road's sequence, which waits for
    // popups to be gone, could find none and go on to its next step.
    OpenPopup(contexts.popup(), to);
    CloseByButton(contexts.popup(), from);
}

const ViewInput rebuy(ViewsLookup::ChallengeRebuyPopupViewName, [](Contexts& contexts, HandleViewInputSystem& on) {
    on.OnClick(ViewsLookup::ChallengeRebuyPopupView::RebuyButton, [&] { Stay(contexts); });
    // Closing isn't declining yet: it leads to the question, and only GiveUp there tells the
    // server.
    on.OnClick(ViewsLookup::ChallengeRebuyPopupView::CloseButton,
               [&] { PassOn(contexts, ChallengePopup::ChallengeRebuy, ChallengePopup::ChallengeAreYouSure); });
    // It will be asked again on the way back to the road.
    on.OnClick(ViewsLookup::ChallengeRebuyPopupView::BackButton, [&] {
        // Nothing is sent, so the step stays pending. Entering the road again clears the flag that
        // limits the offer to once a visit.
        contexts.gameFlow().ReplaceGameState(GameState::Lobby);
        CloseByButton(contexts.popup(), ChallengePopup::ChallengeRebuy);
    });
});

const ViewInput areYouSure(ViewsLookup::ChallengeAreYouSurePopupViewName, [](Contexts& contexts,
                                                                             HandleViewInputSystem& on) {
    // Leads back to the offer with its price; paying still takes a tap there.
    on.OnClick(ViewsLookup::ChallengeAreYouSurePopupView::KeepButton,
               [&] { PassOn(contexts, ChallengePopup::ChallengeAreYouSure, ChallengePopup::ChallengeRebuy); });
    on.OnClick(ViewsLookup::ChallengeAreYouSurePopupView::GiveUpButton, [&] { GiveUp(contexts); });
});

const ViewInput completed(ViewsLookup::ChallengeCompletedPopupViewName,
                          [](Contexts& contexts, HandleViewInputSystem& on) {
                              // Closing is all it takes: the road's sequence goes on to its next
                              // step, which opens ChallengeCollect if the prizes are still
                              // waiting.
                              on.OnClick(ViewsLookup::ChallengeCompletedPopupView::ShowMeButton,
                                         [&] { ClosePopup(contexts.popup(), ChallengePopup::ChallengeCompleted); });
                          });

const ViewInput moreInfo(ViewsLookup::ChallengeMoreInfoPopupViewName,
                         [](Contexts& contexts, HandleViewInputSystem& on) {
                             on.OnClick(ViewsLookup::ChallengeMoreInfoPopupView::CloseButton,
                                        [&] { ClosePopup(contexts.popup(), ChallengePopup::ChallengeMoreInfo); });
                         });

}  // namespace
}  // namespace game
