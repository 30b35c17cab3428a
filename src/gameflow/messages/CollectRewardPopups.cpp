/*
 * Shows the collectable rewards in their popups and passes the clicks on. The shared base view
 * follows two groups of game flow entities: the reward marked as shown, which fills the popup and
 * unlocks the button, and the coins trigger, which hides the prize, locks the button and starts
 * the coins. Derived views only decide how a reward looks. A click goes to CollectShownReward,
 * which creates that trigger, so the views change through the game flow and not directly from the
 * click. A plain popup for the doubling cube is described here too.
 */
#include "app/DataGroup.h"
#include "contexts/GameFlow.h"
#include "contexts/Popup.h"
#include "contexts/Sound.h"
#include "engine/animation/Animator.h"
#include "engine/render/Sprite.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Selectable.h"
#include "engine/ui/Text.h"
#include "gameflow/messages/CollectMessages.h"
#include "popups/LobbyPopup.h"
#include "popups/views/PopupView.h"
#include "ui/input/HandleViewInputSystem.h"
#include "ui/particles/ParticlesSpawner.h"
#include "ui/widgets/UrlImage.h"
#include "util/Format.h"
#include "util/Numbers.h"
#include "views/AdsCollectRewardPopupView.h"
#include "views/CollectRewardPopupView.h"

namespace game {
namespace {

/// Rewards to collect, one after another. Each goes by itself: its end asks for the next.
class RewardPopupView : public PopupView {
public:
    // Describes the part that both reward popups share; their own descriptions name it as the
    // parent.
    static const engine::ComponentClass type;

    // Needs both components on one entity, so rewards that still wait in the queue don't reach the
    // popup.
    DataGroup<GameFlowEntity, CurrentlyShownRewardComponent, CollectRewardComponent> Reward{
        *this, &RewardPopupView::UpdatedReward};
    DataGroup<GameFlowEntity, CollectPopupCoinsTriggerComponent> Collected{*this, &RewardPopupView::UpdatedCollected};

private:
    void PopupUpdated(const PopupRequestComponent& request, PopupEntity& popup) override {
        // Coins still in flight are cancelled when the popup is asked to hide, before the base
        // view handles the request.
        if (!request.Show) _coins->Cancel();
        PopupView::PopupUpdated(request, popup);
    }

    // Also undoes what UpdatedCollected did for the reward before: when two rewards in a row use
    // the same popup, it stays open, and the prize and the button have to come back.
    void UpdatedReward() {
        ShowReward(Reward.Get<CollectRewardComponent>());
        _prize->SetBool("Show", true);
        _button->interactable(true);
    }

    // Answers the trigger that CollectShownReward creates. The sound plays for every kind of
    // reward, the coins fly only if the trigger says that the reward is coins. The button stays
    // locked until the next reward is shown.
    void UpdatedCollected() {
        _prize->SetBool("Show", false);
        _button->interactable(false);
        C().sound().CreateEntity().AddPlaySound(GameSoundKey::GeneralCollect);
        if (Collected->CoinsCollect) _coins->Spawn();
    }

    virtual void ShowReward(const CollectRewardComponent& reward) = 0;

    engine::Ref<engine::Animator> _prize;
    engine::Ref<engine::Selectable> _button;
    engine::Ref<ParticlesSpawner> _coins;
};

class CollectRewardPopupView final : public RewardPopupView {
public:
    static const engine::ComponentClass type;
    PopupAlias GetPopupAlias() const override { return LobbyPopup::CollectRewardPopup; }

private:
    // Coins and other items share the layout. For coins the amount stands in the item's text and
    // the badges are hidden; for others the text is the title alone and the badges are on, with
    // either the counter, such as "X3", or the endless sign if the item is permanent.
    void ShowReward(const CollectRewardComponent& reward) override {
        const bool areCoins = reward.RewardType == ItemType::Coins;
        _title->text(reward.MessageTitle);
        _description->text(reward.Description);
        _item->text(areCoins ? Format("{0} {1}", ToBalanceFormat(reward.Amount), reward.Title) : reward.Title);
        // Of coins there is one picture for all.
        _picture->standIn(engine::Sprite::Find(areCoins ? "coins/5" : "gifts/present"));
        _picture->Show(areCoins ? "" : reward.ImageUrl);
        _badges->SetActive(!areCoins);
        _count->text(Format("X{0}", reward.Amount));
        _counter->SetActive(!reward.IsPermanent);
        _endless->SetActive(reward.IsPermanent);
        _progress->text(ProgressOf(reward.MessageId));
    }

    // Gives the place within the message, such as "item 2/3". The number already includes the
    // reward on show, because ShowNextReward raises it before marking the reward. A message with a
    // single item, or one without a progress entity, gives an empty text, which also clears what
    // the previous reward left there.
    std::string ProgressOf(const std::string& message) {
        for (const GameFlowEntity& entity :
             C().gameFlow().GetGroup(GameFlowMatcher::CollectMessageProgress()).entities()) {
            const auto& [id, count, collected] = entity.collectMessageProgress();
            if (id == message && count > 1) return Format("item {0}/{1}", collected, count);
        }
        return {};
    }

    engine::Ref<engine::Text> _title, _description, _item, _count, _progress;
    engine::Ref<UrlImage> _picture;
    engine::Ref<engine::SceneObject> _badges, _counter, _endless;
};

/// For a video that the player has watched.
class AdsCollectRewardPopupView final : public RewardPopupView {
public:
    static const engine::ComponentClass type;
    PopupAlias GetPopupAlias() const override { return LobbyPopup::AdsCollectRewardPopup; }

private:
    // The amount alone is enough here; the title, picture and progress of the reward aren't shown.
    void ShowReward(const CollectRewardComponent& reward) override { _amount->text(ToBalanceFormat(reward.Amount)); }

    engine::Ref<engine::Text> _amount;
};

// Adds nothing but its alias: all behaviour comes from PopupView, and its description binds no
// fields.
class DcubeUnlockPopupView final : public PopupView {
public:
    static const engine::ComponentClass type;
    PopupAlias GetPopupAlias() const override { return LobbyPopup::DoublingCubeUnlockPopup; }
};

}  // namespace

const engine::ComponentClass RewardPopupView::type = engine::Describe<RewardPopupView>(
    "RewardPopupView",
    {{"prize", &RewardPopupView::_prize}, {"button", &RewardPopupView::_button}, {"coins", &RewardPopupView::_coins}},
    {}, &PopupView::type);
const engine::ComponentClass CollectRewardPopupView::type =
    engine::Describe<CollectRewardPopupView>("CollectRewardPopupView",
                                             {{"title", &CollectRewardPopupView::_title},
                                              {"description", &CollectRewardPopupView::_description},
                                              {"item", &CollectRewardPopupView::_item},
                                              {"count", &CollectRewardPopupView::_count},
                                              {"progress", &CollectRewardPopupView::_progress},
                                              {"picture", &CollectRewardPopupView::_picture},
                                              {"badges", &CollectRewardPopupView::_badges},
                                              {"counter", &CollectRewardPopupView::_counter},
                                              {"endless", &CollectRewardPopupView::_endless}},
                                             {}, &RewardPopupView::type);
const engine::ComponentClass AdsCollectRewardPopupView::type = engine::Describe<AdsCollectRewardPopupView>(
    "AdsCollectRewardPopupView", {{"amount", &AdsCollectRewardPopupView::_amount}}, {}, &RewardPopupView::type);
const engine::ComponentClass DcubeUnlockPopupView::type =
    engine::Describe<DcubeUnlockPopupView>("DcubeUnlockPopupView", {}, {}, &PopupView::type);

// Connects the button when the views' input is set up. The handler doesn't say which reward is
// meant, as CollectShownReward finds the one on show by itself; that is why both popups can share
// it.
static const ViewInput input(ViewsLookup::CollectRewardPopupViewName, [](Contexts& contexts,
                                                                         HandleViewInputSystem& on) {
    on.OnClick(ViewsLookup::CollectRewardPopupView::CollectBtn, [&] { CollectShownReward(contexts); });
});

static const ViewInput adsInput(ViewsLookup::AdsCollectRewardPopupViewName, [](Contexts& contexts,
                                                                               HandleViewInputSystem& on) {
    on.OnClick(ViewsLookup::AdsCollectRewardPopupView::CollectBtn, [&] { CollectShownReward(contexts); });
});

}  // namespace game
