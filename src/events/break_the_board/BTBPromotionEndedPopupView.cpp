/*
 * Hands out the prizes of a finished promotion one at a time. The list lies on the popup entity,
 * and its first entry is both the one shown and the one collected, so the two can't drift apart.
 * When the animation has brought a prize in, a flag on the promotion turns the button on; a click
 * takes the flag away and asks the server. The answer removes the first entry, the view lets the
 * prize leave, and at the end of that animation the next one is shown, or the popup closes.
 */
#include "app/DataGroup.h"
#include "backend/http/IRequestManager.h"
#include "backend/records/BenchmarkPrize.h"
#include "backend/records/BtbCollectResponseData.h"
#include "backend/records/breaktheboard/BenchmarkPrizeSection.h"
#include "backend/requests/CollectBreakTheBoardPrizeRequest.h"
#include "contexts/BreakTheBoard.h"
#include "contexts/DI.h"
#include "contexts/GameInfo.h"
#include "contexts/Popup.h"
#include "contexts/Sound.h"
#include "engine/animation/Animator.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Selectable.h"
#include "engine/ui/Text.h"
#include "gameinfo/WalletHolds.h"
#include "popups/Bubbles.h"
#include "popups/EventsPopup.h"
#include "popups/PopupRequests.h"
#include "popups/views/PopupView.h"
#include "ui/input/HandleViewInputSystem.h"
#include "ui/particles/ParticlesSpawner.h"
#include "ui/widgets/UrlImage.h"
#include "util/Format.h"
#include "views/BTBPromotionEndedPopupView.h"

namespace game {
namespace {

/// The prizes of the broken board, one after the other. The next one comes when the last one has gone.
class BTBPromotionEndedPopupView final : public PopupView {
public:
    static const engine::ComponentClass type;

    DataGroup<PopupEntity, EndPromotionPrizeComponent> Prizes{*this, &BTBPromotionEndedPopupView::UpdatedPrizes};
    // The flag has no value, it is just there or not, so the group must hear of its removal as
    // well as of its arrival.
    DataGroup<BreakTheBoardEntity, EndPromotionCanCollectPrizeComponent> CanCollect{
        *this, &BTBPromotionEndedPopupView::UpdatedCanCollect, AddedOrRemoved};

    PopupAlias GetPopupAlias() const override { return EventsPopup::BtbPromotionEnd; }

    // Public because the animator's behaviour below calls it once a collected prize has left.
    void ShowNextPrize();

private:
    // Makes the next opening count as a first one, which writes the headers again.
    void ViewDisable() override { _shown.reset(); }
    void UpdatedPrizes();
    void UpdatedCanCollect() { _button->interactable(static_cast<bool>(CanCollect)); }
    void ShowEnd();
    void DesignItem(const breaktheboard::BenchmarkPrizeSection& stage);

    engine::Ref<engine::Text> _neonHeader, _innerHeader, _description, _stage, _itemInfo, _counterText;
    engine::Ref<engine::SceneObject> _counter, _coinRain;
    engine::Ref<UrlImage> _rewardImage;
    engine::Ref<engine::Animator> _prizeAnimator;
    engine::Ref<engine::Selectable> _button;
    engine::Ref<ParticlesSpawner> _coins;
    /// The one on the tray.
    std::optional<breaktheboard::BenchmarkPrizeSection> _shown;
};

void BTBPromotionEndedPopupView::UpdatedPrizes() {
    // With nothing on the tray the list has just arrived, otherwise its first prize has just been
    // taken off. The headers are written only in the first case, while the list is still whole.
    if (!_shown) {
        ShowEnd();
        return ShowNextPrize();
    }
    // Only coins that were paid hold it.
    if (IsWalletHeld(C().gameInfo())) _coins->Spawn();
    // Only starts the way out. The next prize waits until the animator leaves its collecting
    // state.
    _prizeAnimator->SetBool("Show", false);
}

void BTBPromotionEndedPopupView::ShowNextPrize() {
    if (!Prizes || Prizes->Prizes.empty()) {
        ClosePopup(C().popup(), GetPopupAlias(), *this);
        return;
    }
    DesignItem(Prizes->Prizes.front());
}

void BTBPromotionEndedPopupView::ShowEnd() {
    // The highest order among the prizes stands for the number of completed stages. Prizes for
    // stages 2 and 3 out of 5 give "You completed 3 stages out of 5", and the board counts as
    // broken only at 5.
    const int completed = std::ranges::max(Prizes->Prizes, {}, &breaktheboard::BenchmarkPrizeSection::Order).Order;
    const int total = Prizes->TotalStagesCount;
    const bool isBroken = completed == total;
    _coinRain->SetActive(isBroken);
    _neonHeader->text(isBroken ? "-Well done-" : "-Good job-");
    _innerHeader->text(isBroken ? "You broke the board" : "Break the board is over");
    _description->text(Format("You completed {0} {0:stage|stages} out of {1}", completed, total));
}

void BTBPromotionEndedPopupView::DesignItem(const breaktheboard::BenchmarkPrizeSection& stage) {
    // A copy, since the list is replaced while this prize is still on its way out. From now on
    // UpdatedPrizes takes a change for a removal.
    _shown = stage;
    const BenchmarkPrize& prize = *stage.Prize;
    const bool areCoins = prize.PrizeType == EventBenchmarkPrizeItemType::Coins;
    _stage->text(Format("Stage {0}/{1}", stage.Order, Prizes->TotalStagesCount));
    _itemInfo->text(prize.PrizeTitle);
    // Of coins there is one picture for all.
    _rewardImage->Show(areCoins ? "" : prize.PrizeUrl);
    _counter->SetActive(!areCoins);
    _counterText->text(Format("X{0}", prize.PrizeAmount));
    // Starts the way in. The button doesn't work until the animator has reached the shown state.
    _prizeAnimator->SetBool("Show", true);
}

class BtbPromotionEndItemShownStateMachineBehaviour final : public engine::StateBehaviour {
public:
    void Enter(engine::Animator&, const engine::AnimatorState&) override {
        // The behaviour belongs to the animator and gets no contexts, hence the shared instance.
        // Setting the flag here and not in DesignItem keeps a prize from being collected before it
        // can be seen.
        Contexts::sharedInstance().breakTheBoard().isEndPromotionCanCollectPrize(true);
    }
};

class BtbPromotionEndCollectStateMachineBehaviour final : public engine::StateBehaviour {
public:
    void Exit(engine::Animator& animator, const engine::AnimatorState&) override {
        // The animator must sit on the view's object or below it, as the view is looked for
        // upwards from there.
        animator.object().GetComponentInParent<BTBPromotionEndedPopupView>()->ShowNextPrize();
    }
};

const engine::ComponentClass behaviours[] = {
    engine::Describe<BtbPromotionEndItemShownStateMachineBehaviour>("BtbPromotionEndItemShownStateMachineBehaviour"),
    engine::Describe<BtbPromotionEndCollectStateMachineBehaviour>("BtbPromotionEndCollectStateMachineBehaviour"),
};

const engine::ComponentClass BTBPromotionEndedPopupView::type =
    engine::Describe<BTBPromotionEndedPopupView>("BTBPromotionEndedPopupView",
                                                 {{"neon-header", &BTBPromotionEndedPopupView::_neonHeader},
                                                  {"inner-header", &BTBPromotionEndedPopupView::_innerHeader},
                                                  {"description", &BTBPromotionEndedPopupView::_description},
                                                  {"stage", &BTBPromotionEndedPopupView::_stage},
                                                  {"item", &BTBPromotionEndedPopupView::_itemInfo},
                                                  {"counter", &BTBPromotionEndedPopupView::_counter},
                                                  {"count", &BTBPromotionEndedPopupView::_counterText},
                                                  {"coin-rain", &BTBPromotionEndedPopupView::_coinRain},
                                                  {"picture", &BTBPromotionEndedPopupView::_rewardImage},
                                                  {"prize", &BTBPromotionEndedPopupView::_prizeAnimator},
                                                  {"button", &BTBPromotionEndedPopupView::_button},
                                                  {"coins", &BTBPromotionEndedPopupView::_coins}},
                                                 {}, &PopupView::type);

/// The view puts it away.
void RemovePrize(PopupContext& popups) {
    // The popup may have been closed while the request was on its way. Then there is no list left
    // to shorten.
    PopupEntity* popup = GetPopupEntity(popups, EventsPopup::BtbPromotionEnd);
    if (!popup) return;
    // The change is made on a copy and put back as a whole, because it is the Put that lets the
    // view's group notice it.
    EndPromotionPrizeComponent left = popup->endPromotionPrize();
    left.Prizes.erase(left.Prizes.begin());
    popup->Put(left);
}

/// Without an answer the prize is offered again. What the server refuses can't be had, but the others can.
void Collect(Contexts& contexts) {
    BreakTheBoardContext& promotion = contexts.breakTheBoard();
    const PopupEntity* popup = GetPopupEntity(contexts.popup(), EventsPopup::BtbPromotionEnd);
    // The flag is tested and then removed before anything is sent, so a second click during the
    // request does nothing.
    if (!popup || !promotion.isEndPromotionCanCollectPrize()) return;
    promotion.isEndPromotionCanCollectPrize(false);
    const breaktheboard::BenchmarkPrizeSection& stage = popup->endPromotionPrize().Prizes.front();
    // Held before the request leaves, so that the hold is in place when the answer shortens the
    // list. After a success it isn't released here, and UpdatedPrizes takes it as the sign to let
    // coins fly.
    if (stage.Prize->PrizeType == EventBenchmarkPrizeItemType::Coins)
        HoldWallet(contexts.gameInfo(), WalletHolder::CollectReward);
    const auto onAnswer = [&](const Request<CollectBreakTheBoardPrizeRequest>& answered) {
        if (!answered.isRefused() && answered.Response.IsSuccess) {
            contexts.sound().CreateEntity().AddPlaySound(GameSoundKey::GeneralCollect);
        } else {
            // Must come before RemovePrize: with the wallet still held, the view would let coins
            // fly for a prize that wasn't paid.
            ReleaseWallet(contexts.gameInfo(), WalletHolder::CollectReward);
            ShowInfoBubble(contexts.popup(), "This prize can't be had any more");
        }
        // Done for a refused prize too, or it would stay in front and block those behind it.
        RemovePrize(contexts.popup());
    };
    const auto onFailure = [&](std::exception_ptr failure) {
        ReleaseWallet(contexts.gameInfo(), WalletHolder::CollectReward);
        // Nothing else leads past a server that keeps silent. The next start offers what it hasn't paid.
        if (engine::WhatOf(failure) == engine::TimeoutError().what()) {
            ClosePopup(contexts.popup(), EventsPopup::BtbPromotionEnd);
            return ShowInfoBubble(contexts.popup(), "No answer yet. Please look again in a minute.");
        }
        ShowFailureBubble(contexts.popup());
        // Turns the button on again. The list is unchanged, so another click asks for the same
        // prize.
        promotion.isEndPromotionCanCollectPrize(true);
    };
    // The stage is a reference into the popup's list, which may be gone by the time of an answer.
    // It is therefore read only here and before, never in the two handlers.
    contexts.dI()
        .requestManager()
        ->Send(CollectBreakTheBoardPrizeRequest{.BenchmarkId = stage.Id})
        .Timeout(SecondsToWait)(onAnswer, onFailure)
        .Forget();
}

const ViewInput input(ViewsLookup::BTBPromotionEndedPopupViewName, [](Contexts& contexts, HandleViewInputSystem& on) {
    on.OnClick(ViewsLookup::BTBPromotionEndedPopupView::CollectBtn, [&] { Collect(contexts); });
});

}  // namespace
}  // namespace game
