/*
 * Shows the four popups of a rating and handles their buttons. The views draw from the popup
 * entity and the config, while the ViewInput handlers change the entity or open and close popups.
 * On submit, Send holds the wallet and asks the server; the answer leads to the store popup, the
 * feedback popup or back to the stars. The wallet is released on failure, or after the last popup
 * of the chain has closed.
 */
#include "app/BuildSettings.h"
#include "backend/Ask.h"
#include "backend/records/ConfigSignature.h"
#include "backend/records/Promotion.h"
#include "backend/records/RateUs.h"
#include "backend/requests/RateAppRequest.h"
#include "contexts/Contexts.h"
#include "contexts/Input.h"
#include "contexts/Popup.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Stage.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "gameinfo/FeatureSwitches.h"
#include "gameinfo/WalletHolds.h"
#include "platform/ContactUs.h"
#include "popups/Bubbles.h"
#include "popups/PlatformPopup.h"
#include "popups/PopupRequests.h"
#include "popups/views/PopupView.h"
#include "ui/input/HandleViewInputSystem.h"
#include "ui/particles/ParticlesSpawner.h"
#include "util/Format.h"
#include "util/Numbers.h"
#include "views/RateUsCollectPopupView.h"
#include "views/RateUsFeedbackPopupView.h"
#include "views/RateUsRatePopupView.h"
#include "views/RateUsSubmitPopupView.h"

/// First the stars; then, by how many there are, the store or a letter; then the thanks.
namespace game {

// Gives a copy, with default values while there is no config or no promotion in it, so callers
// needn't check for either.
static Promotion PromotionOf(GameInfoContext& gameInfo) {
    const ConfigSignature* config = FindConfig(gameInfo);
    return config && config->Promotion ? *config->Promotion : Promotion();
}

static RateUs TermsOf(GameInfoContext& gameInfo) {
    const std::shared_ptr<RateUs> terms = PromotionOf(gameInfo).RateUs;
    return terms ? *terms : RateUs();
}

namespace {

using TextRef = engine::Ref<engine::Text>;

// Draws the stars chosen so far. The count lives on the popup entity, not in the view, so the
// handlers can change it and mark the popup as updated.
class RateUsSubmitPopupView final : public PopupView {
public:
    static const engine::ComponentClass type;
    PopupAlias GetPopupAlias() const override { return PlatformPopup::RateUsSubmitPopup; }

private:
    void PopupUpdated(const PopupRequestComponent& request, PopupEntity& popup) override {
        const int count = popup.hasRateUsStarsCount() ? popup.rateUsStarsCount().Count : 0;
        // With a count of 3, images 0, 1 and 2 are full and 3 and 4 open. No count yet gives 0, so
        // none is full.
        for (int i = 0; i < static_cast<int>(_stars.size()); ++i) _stars[i]->sprite(i < count ? _active : _inactive);
        _choose->SetActive(popup.isRateUsZeroStarsAlert());
        _thanks->SetActive(IsRateUsRewardFeatureOn(C().gameInfo()));
        _bonus->text(ToBalanceFormat(TermsOf(C().gameInfo()).BonusAmount));
        PopupView::PopupUpdated(request, popup);
    }

    std::vector<engine::Ref<engine::Image>> _stars;
    engine::SpritePtr _active, _inactive;
    engine::Ref<engine::SceneObject> _choose, _thanks;
    TextRef _bonus;
};

class RateUsRatePopupView final : public PopupView {
public:
    static const engine::ComponentClass type;
    PopupAlias GetPopupAlias() const override { return PlatformPopup::RateUsRatePopup; }

private:
    void ViewEnable() override {
        // Off mobile the text stays untouched, as there is no store to name.
        if (BuildSettings::IsMobilePlatform())
            _text->text(
                Format("Please help Pipvale by rating us at {0}",
                       BuildSettings::CurrentPlatform() == BuildPlatform::iOS ? "the App Store" : "Google Play"));
    }

    TextRef _text;
};

// Has nothing to fill in; its buttons are handled by feedbackInput.
class RateUsFeedbackPopupView final : public PopupView {
public:
    static const engine::ComponentClass type;
    PopupAlias GetPopupAlias() const override { return PlatformPopup::RateUsFeedbackPopup; }
};

// Shows the bonus and plays the coins before it closes. Closing it ends the chain, which releases
// the wallet that Send held.
class RateUsCollectPopupView final : public PopupView {
public:
    static const engine::ComponentClass type;
    PopupAlias GetPopupAlias() const override { return PlatformPopup::RateUsCollectPopup; }

private:
    void ViewAwake() override {
        _pressed = _button->clicked([this](engine::Unit) { Collect(); });
    }
    void ViewEnable() override {
        _bonus->text(ToBalanceFormat(TermsOf(C().gameInfo()).BonusAmount));
        // Collect switches the button off, so a view that is shown again has to switch it on.
        _button->interactable(true);
    }

    /// The popup stays until the coins have arrived.
    void Collect() {
        constexpr double flight = 1.8;
        // Off before the coins start, so a second press can't spawn them again or put off the
        // closing.
        _button->interactable(false);
        _coins->Spawn();
        _closing = engine::Stage::current().After(flight, [this] { ClosePopup(C().popup(), GetPopupAlias(), *this); });
    }

    TextRef _bonus;
    engine::Ref<engine::Button> _button;
    engine::Ref<ParticlesSpawner> _coins;
    engine::Subscription _pressed, _closing;
};

}  // namespace

const engine::ComponentClass RateUsSubmitPopupView::type =
    engine::Describe<RateUsSubmitPopupView>("RateUsSubmitPopupView",
                                            {{"stars", &RateUsSubmitPopupView::_stars},
                                             {"full", &RateUsSubmitPopupView::_active},
                                             {"open", &RateUsSubmitPopupView::_inactive},
                                             {"choose", &RateUsSubmitPopupView::_choose},
                                             {"thanks", &RateUsSubmitPopupView::_thanks},
                                             {"bonus", &RateUsSubmitPopupView::_bonus}},
                                            {}, &PopupView::type);
const engine::ComponentClass RateUsRatePopupView::type = engine::Describe<RateUsRatePopupView>(
    "RateUsRatePopupView", {{"text", &RateUsRatePopupView::_text}}, {}, &PopupView::type);
const engine::ComponentClass RateUsFeedbackPopupView::type =
    engine::Describe<RateUsFeedbackPopupView>("RateUsFeedbackPopupView", {}, {}, &PopupView::type);
const engine::ComponentClass RateUsCollectPopupView::type =
    engine::Describe<RateUsCollectPopupView>("RateUsCollectPopupView",
                                             {{"bonus", &RateUsCollectPopupView::_bonus},
                                              {"button", &RateUsCollectPopupView::_button},
                                              {"coins", &RateUsCollectPopupView::_coins}},
                                             {}, &PopupView::type);

/// Whoever wasn't heard still has their stars before them, and may send them again.
static void Send(Contexts& contexts, RateAppRequest rating) {
    PopupContext& popups = contexts.popup();
    // Copied now, because rating is moved away below and the answer may come after this function
    // has returned.
    const int stars = rating.Stars;
    // The coins are seen when the player collects them.
    HoldWallet(contexts.gameInfo(), WalletHolder::RateUs);
    ShowWaiting(popups, true, {}, "", PopupLayer::Higher);
    const auto onAnswer = [&, stars](bool isHeard) {
        ShowWaiting(popups, false);
        if (!isHeard) {
            // The submit popup stays open and keeps its stars, so just the wallet and the waiting
            // sign have to be undone.
            ReleaseWallet(contexts.gameInfo(), WalletHolder::RateUs);
            return ShowFailureBubble(popups);
        }
        // The threshold itself counts as good: with a StoreMinRate of 4, four stars lead to the
        // store popup and three to the feedback popup.
        const bool isGood = stars >= TermsOf(contexts.gameInfo()).StoreMinRate;
        ClosePopup(popups, PlatformPopup::RateUsSubmitPopup);
        // Opened in the same go as the first is closed, so that the chain isn't taken for finished
        // and the wallet stays held.
        OpenPopup(popups, isGood ? PlatformPopup::RateUsRatePopup : PlatformPopup::RateUsFeedbackPopup);
    };
    AskAndWait(contexts, std::move(rating), onAnswer, SecondsToWait);
}

static const ViewInput submitInput(ViewsLookup::RateUsSubmitPopupViewName, [](Contexts& contexts,
                                                                              HandleViewInputSystem& on) {
    using namespace ViewsLookup::RateUsSubmitPopupView;
    PopupContext& popups = contexts.popup();
    int count = 0;
    // The counter goes up once per star, and each handler keeps its own copy: Star1 sets 1, Star5
    // sets 5.
    for (const int star : {Star1, Star2, Star3, Star4, Star5})
        on.OnClick(star, [&popups, count = ++count] {
            PopupEntity* popup = GetPopupEntity(popups, PlatformPopup::RateUsSubmitPopup);
            if (!popup) return;
            popup->ReplaceRateUsStarsCount(count);
            popup->isRateUsZeroStarsAlert(false);
            popup->isPopupUpdated(true);
        });
    on.OnClick(SubmitButton, [&] {
        PopupEntity* popup = GetPopupEntity(popups, PlatformPopup::RateUsSubmitPopup);
        if (!popup) return;
        // No count means that no star was touched; the alert then asks for one and nothing is
        // sent. The event was put on the popup by AskForStars.
        if (popup->hasRateUsStarsCount())
            return Send(contexts,
                        {.Stars = popup->rateUsStarsCount().Count, .Event = popup->rateUsEvent().RateUsEvent});
        popup->isRateUsZeroStarsAlert(true);
        popup->isPopupUpdated(true);
    });
    // Sends nothing. The reasons are already used up, so the question comes back only with a new
    // one.
    on.OnClick(CloseButton, [&] { ClosePopup(popups, PlatformPopup::RateUsSubmitPopup); });
});

static const ViewInput rateInput(ViewsLookup::RateUsRatePopupViewName, [](Contexts& contexts,
                                                                          HandleViewInputSystem& on) {
    using namespace ViewsLookup::RateUsRatePopupView;
    // RateButton has two handlers, one for the store's page and one for closing. Closing by either
    // button leads on to the coins, if the reward is on.
    on.OnClick(RateButton,
               [&] { contexts.input().CreateEntity().AddApplicationOpenUrl(PromotionOf(contexts.gameInfo()).Url); });
    for (const int element : {RateButton, CloseButton})
        on.OnClick(element, [&] { ClosePopup(contexts.popup(), PlatformPopup::RateUsRatePopup); });
});

static const ViewInput feedbackInput(ViewsLookup::RateUsFeedbackPopupViewName, [](Contexts& contexts,
                                                                                  HandleViewInputSystem& on) {
    using namespace ViewsLookup::RateUsFeedbackPopupView;
    // As with the store, the player may close without writing and still goes on to the coins.
    on.OnClick(ContactButton, [&] { ContactUs(contexts); });
    for (const int element : {ContactButton, CloseButton})
        on.OnClick(element, [&] { ClosePopup(contexts.popup(), PlatformPopup::RateUsFeedbackPopup); });
});

static const ViewInput collectInput(ViewsLookup::RateUsCollectPopupViewName,
                                    [](Contexts& contexts, HandleViewInputSystem& on) {
                                        // Closes at once, without the flight of the coins; the
                                        // wallet is released all the same.
                                        on.OnClick(ViewsLookup::RateUsCollectPopupView::CloseButton, [&] {
                                            ClosePopup(contexts.popup(), PlatformPopup::RateUsCollectPopup);
                                        });
                                    });

}  // namespace game
