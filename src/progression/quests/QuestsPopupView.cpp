/*
 * Runs the quests popup with its three panels: the board, the shutters of the locked quests and
 * the greeting after unlocking. QuestsPopupView picks one from the config and the
 * isQuestUnlockedEvent flag. The buttons don't touch the panels; they change the game flow, buy or
 * close the popup, and the data groups bring the change back to the views. When the flag rises in
 * front of the shutters, these open, the greeting follows, and its button clears the flag, which
 * leads on to the board.
 */
#include "app/DataGroup.h"
#include "backend/records/ConfigSignature.h"
#include "backend/records/QuestsPopupConfig.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/Social.h"
#include "economy/purchases/LocalizedPrice.h"
#include "economy/purchases/PurchaseRequest.h"
#include "engine/animation/Animator.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Routine.h"
#include "engine/scene/Stage.h"
#include "engine/ui/Text.h"
#include "gameinfo/FeatureSwitches.h"
#include "popups/PopupRequests.h"
#include "popups/ProgressionPopup.h"
#include "popups/views/PopupView.h"
#include "progression/quests/ClassicQuests.h"
#include "progression/quests/QuestBarView.h"
#include "ui/input/HandleViewInputSystem.h"
#include "util/Format.h"
#include "util/Logger.h"
#include "views/QuestLockedView.h"
#include "views/QuestPanelView.h"
#include "views/QuestUnlockedView.h"
#include "views/QuestsPopupView.h"

namespace game {
namespace {

/// The notes on the board, or how it works.
class QuestPanelView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

    /// The player has touched the board itself.
    void HideConfirmations() { KeepQuests(C()); }

private:
    void ViewEnable() override { _blocker->SetActive(false); }
    void ViewDisable() override {
        // Without this the timer could still fire for a panel that is gone from view.
        _blocking.End();
        KeepQuests(C());
        for (engine::SceneObject* note : _notes->children()) note->Destroy();
    }

    void UpdatedQuests() {
        _preloader->SetActive(SortedQuests(C().gameInfo()).empty());
        StartRoutine(PinNew());
    }
    engine::Routine PinNew() {
        co_await engine::Until([this] { return !QuestBarView::IsAnyLeaving(*_notes); });
        // Read after the wait, so the list is current. Several of these routines can be under way
        // after quick updates; IsPinned keeps a quest from getting two notes.
        for (GameInfoEntity* quest : SortedQuests(C().gameInfo()))
            if (!QuestBarView::IsPinned(*_notes, *quest))
                QuestBarView::Pin(*_template, *_notes, *quest).collected = [this] { Block(); };
    }
    /// While a note leaves, the others move.
    void Block() {
        _blocker->SetActive(true);
        // Input comes back after 2.2 seconds; the subscription is kept so that ViewDisable can end
        // it.
        _blocking = engine::Stage::current().After(2.2, [this] { _blocker->SetActive(false); });
    }
    // The explanation and the notes take turns: while the flag component is there, the info is on,
    // and notes and more are off.
    void UpdatedInfo() {
        _info->SetActive(bool{Info});
        _notes->SetActive(!Info);
        _more->SetActive(!Info);
    }

    DataGroup<GameInfoEntity, QuestInfoComponent> Quests{*this, &QuestPanelView::UpdatedQuests, AddedOrRemoved};
    DataGroup<GameFlowEntity, QuestInfoIsShown> Info{*this, &QuestPanelView::UpdatedInfo, AddedOrRemoved};

    engine::Ref<engine::SceneObject> _template, _notes, _blocker, _preloader, _info, _more;
    engine::Subscription _blocking;
};

const engine::ComponentClass QuestPanelView::type = engine::Describe<QuestPanelView>(
    "QuestPanelView",
    {{"template", &QuestPanelView::_template},
     {"notes", &QuestPanelView::_notes},
     {"blocker", &QuestPanelView::_blocker},
     {"preloader", &QuestPanelView::_preloader},
     {"info", &QuestPanelView::_info},
     {"more", &QuestPanelView::_more}},
    {{"HideConfirmations", &QuestPanelView::HideConfirmations}}, &ReactiveViewBase::type);

/// The shutters in front of the board: from which level on they are open, and what that costs before.
class QuestLockedView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

private:
    void UpdatedOffer() {
        const auto& offer = Config->Config->QuestsPopupConfig;
        // A config without an offer leaves the texts as they are. With a LevelUnlock of 5 the text
        // reads "Reach level 5 to unlock the quests feature!".
        if (!offer) return;
        _description->text(Format("Reach level {0} to unlock the quests feature!", offer->LevelUnlock));
        _price->text(LocalizedPrice(C().social(), offer->Price));
    }

    DataGroup<GameInfoEntity, ConfigComponent> Config{*this, &QuestLockedView::UpdatedOffer};

    engine::Ref<engine::Text> _description, _price;
};

const engine::ComponentClass QuestLockedView::type = engine::Describe<QuestLockedView>(
    "QuestLockedView", {{"description", &QuestLockedView::_description}, {"price", &QuestLockedView::_price}}, {},
    &ReactiveViewBase::type);

/// Greets the player when the quests have just been unlocked.
class QuestUnlockedView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;
};

// It needs no fields or handlers of its own; unlockedInput below takes the press on its button.
const engine::ComponentClass QuestUnlockedView::type =
    engine::Describe<QuestUnlockedView>("QuestUnlockedView", {}, {}, &ReactiveViewBase::type);

class QuestsPopupView final : public PopupView {
public:
    static const engine::ComponentClass type;

    PopupAlias GetPopupAlias() const override { return ProgressionPopup::QuestsPopup; }

    /// The shutters have opened.
    void ShowUnlocked() { Show(*_unlocked); }

private:
    // Forgets the panel of the last showing, so that a popup opened after the unlocking goes
    // straight to the greeting and doesn't play the shutters.
    void ViewEnable() override { _shown = nullptr; }

    void Update() {
        // Four cases. Flag up with the locked panel in view: the shutters start to open, and the
        // panel stays until ShowUnlocked is called. Flag up otherwise: the greeting. Flag down:
        // the board if the quests are unlocked, else the locked panel. Repeated calls while the
        // shutters open set the same bool again.
        const bool isNew = C().gameFlow().isQuestUnlockedEvent();
        if (isNew && _shown == _locked)
            _locked->GetComponent<engine::Animator>()->SetBool("bought", true);
        else
            Show(isNew ? *_unlocked : AreQuestsUnlocked(C().gameInfo()) ? *_quests : *_locked);
    }

    void Show(engine::SceneObject& panel) {
        // Update compares with this to tell whether the shutters were in front.
        _shown = &panel;
        for (const auto& each : {_quests, _locked, _unlocked}) each->SetActive(each.get() == &panel);
    }

    DataGroup<GameInfoEntity, QuestsConfigComponent> QuestsConfig{*this, &QuestsPopupView::Update, AddedOrRemoved};
    DataGroup<GameFlowEntity, QuestUnlockedEventComponent> Unlocked{*this, &QuestsPopupView::Update, AddedOrRemoved};

    engine::Ref<engine::SceneObject> _quests, _locked, _unlocked, _shown;
};

const engine::ComponentClass QuestsPopupView::type =
    engine::Describe<QuestsPopupView>("QuestsPopupView",
                                      {{"quests", &QuestsPopupView::_quests},
                                       {"locked", &QuestsPopupView::_locked},
                                       {"unlocked", &QuestsPopupView::_unlocked}},
                                      {{"ShowUnlocked", &QuestsPopupView::ShowUnlocked}}, &PopupView::type);

/// The player has seen that the quests are open.
void EndUnlocking(Contexts& contexts, bool areSeen) {
    // A popup closed at any other time must not update the quests.
    if (!contexts.gameFlow().isQuestUnlockedEvent()) return;
    contexts.gameFlow().isQuestUnlockedEvent(false);
    // areSeen is true from the greeting's button and false from the close button.
    UpdateQuests(contexts, areSeen);
}

void BuyQuests(Contexts& contexts) {
    const ConfigSignature* config = FindConfig(contexts.gameInfo());
    // Both can be missing, and the request is built from the offer, so without it nothing is
    // bought.
    if (!config || !config->QuestsPopupConfig)
        return Log().Error("HandleQuestLockedViewInputSystem.OnBuyButtonPointerClick no popup config");
    // A second press during a running purchase does nothing.
    if (!IsPurchasing(contexts)) Buy(contexts, QuestsUnlockRequest(contexts, *config->QuestsPopupConfig), true);
}

const ViewInput popupInput(ViewsLookup::QuestsPopupViewName, [](Contexts& contexts, HandleViewInputSystem& on) {
    on.OnClick(ViewsLookup::QuestsPopupView::CloseButton, [&] {
        ClosePopup(contexts.popup(), ProgressionPopup::QuestsPopup);
        EndUnlocking(contexts, false);
    });
});
const ViewInput panelInput(ViewsLookup::QuestPanelViewName, [](Contexts& contexts, HandleViewInputSystem& on) {
    using namespace ViewsLookup::QuestPanelView;
    // Setting the flag is enough: QuestPanelView follows it through Info.
    on.OnClick(InfoButton, [&] { contexts.gameFlow().isQuestInfoIsShown(true); });
    on.OnClick(BackToQuestsButton, [&] { contexts.gameFlow().isQuestInfoIsShown(false); });
});
const ViewInput lockedInput(ViewsLookup::QuestLockedViewName, [](Contexts& contexts, HandleViewInputSystem& on) {
    on.OnClick(ViewsLookup::QuestLockedView::BuyButton, [&] { BuyQuests(contexts); });
});
const ViewInput unlockedInput(ViewsLookup::QuestUnlockedViewName, [](Contexts& contexts, HandleViewInputSystem& on) {
    on.OnClick(ViewsLookup::QuestUnlockedView::ShowButton, [&] { EndUnlocking(contexts, true); });
});

}  // namespace
}  // namespace game
