/*
 * Holds the views of plain message popups and of the welcome, and the clicks on two of them. Each
 * view names its alias, by which loading finds the popup that waits for it, and most copy texts
 * from components on the popup's entity into their fields when PopupUpdated runs. The descriptions
 * further down tie those fields to names and each class to its base. The input objects at the end
 * close their popups by alias; the welcome then goes on to the first board.
 */
#include "contexts/Contexts.h"
#include "contexts/Popup.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Stage.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "lobby/FirstBoard.h"
#include "popups/GamePopup.h"
#include "popups/LobbyPopup.h"
#include "popups/PopupRequests.h"
#include "popups/views/PopupView.h"
#include "ui/input/HandleViewInputSystem.h"
#include "ui/particles/ParticlesSpawner.h"
#include "util/CounterComponent.h"
#include "util/Logger.h"
#include "views/InfoModalPopupView.h"
#include "views/WelcomePopupView.h"

namespace game {
namespace {

using TextRef = engine::Ref<engine::Text>;

/// Without texts on its entity it keeps those that it has.
class TextsPopupView : public PopupView {
public:
    static const engine::ComponentClass type;

private:
    // The texts are set before the base class handles the update, so they are in place by then. An
    // update without TextsInPopup, for instance at closing, leaves the last ones standing.
    void PopupUpdated(const PopupRequestComponent& request, PopupEntity& popup) override {
        if (popup.hasTextsInPopup()) {
            _title->text(popup.textsInPopup().TitleText);
            _body->text(popup.textsInPopup().BodyText);
            _button->text(popup.textsInPopup().ButtonText);
        }
        PopupView::PopupUpdated(request, popup);
    }

    // Not set in code here: the description of TextsPopupView ties them to the names title, body
    // and button, and the derived views share them.
    TextRef _title, _body, _button;
};

// Adds only its alias to the shared texts; its OK button is handled at the end of the file.
class InfoModalPopupView final : public TextsPopupView {
public:
    static const engine::ComponentClass type;
    PopupAlias GetPopupAlias() const override { return GamePopup::InfoModalPopup; }
};

/// Whoever asks reacts to its button, here and with two.
class OneButtonPopupView final : public TextsPopupView {
public:
    static const engine::ComponentClass type;
    PopupAlias GetPopupAlias() const override { return GamePopup::OneButtonPopup; }
};

// Takes its texts from a component of its own, so it derives straight from PopupView. As with
// TextsPopupView, an update without that component keeps what is written.
class TwoButtonsPopupView final : public PopupView {
public:
    static const engine::ComponentClass type;
    PopupAlias GetPopupAlias() const override { return GamePopup::TwoButtonsPopup; }

private:
    void PopupUpdated(const PopupRequestComponent& request, PopupEntity& popup) override {
        if (popup.hasTwoButtonsPopup()) {
            const TwoButtonsPopupComponent& question = popup.twoButtonsPopup();
            _header->text(question.HeaderText);
            _content->text(question.ContentText);
            _leftButton->text(question.LeftButtonText);
            _rightButton->text(question.RightButtonText);
        }
        PopupView::PopupUpdated(request, popup);
    }

    TextRef _header, _content, _leftButton, _rightButton;
};

/// The first coins fly into an empty purse.
class WelcomePopupView final : public PopupView {
public:
    static const engine::ComponentClass type;
    PopupAlias GetPopupAlias() const override { return LobbyPopup::Welcome; }

private:
    // Here the base class goes first, and the coins start after it. An update with Show false, or
    // without the bonus on the entity, starts none.
    void PopupUpdated(const PopupRequestComponent& request, PopupEntity& popup) override {
        PopupView::PopupUpdated(request, popup);
        if (request.Show && popup.hasWelcomBonusInfo()) Give(popup.welcomBonusInfo().Amount);
    }
    // The timers call back into this view, so those still pending are dropped when it is disabled.
    void ViewDisable() override { _flight.End(); }

    // Both delays count from this call. With a reading of 1 and a flight of .9 the coins spawn at
    // 1, and the purse starts to count at 1.9, when they arrive; until then it stands at 0.
    void Give(std::int64_t amount) {
        constexpr double reading = 1, flying = .9;
        _amount->text(ToText(amount, ""));
        _purse->SetNewValue(0);
        // A repeated update starts the show again. Without this the timers of the former run would
        // go on, and the coins would spawn twice.
        _flight.End();
        _flight += engine::Stage::current().After(reading, [this] { _coins->Spawn(); });
        _flight += engine::Stage::current().After(reading + flying, [this, amount] { _purse->CountTo(amount, 1); });
    }

    TextRef _amount;
    engine::Ref<CounterComponent> _purse;
    engine::Ref<ParticlesSpawner> _coins;
    engine::Subscriptions _flight;
};

/// For a moment, in front of the board.
class GenericPopupView final : public PopupView {
public:
    static const engine::ComponentClass type;
    PopupAlias GetPopupAlias() const override { return GamePopup::Generic; }

private:
    // The icon's object is switched off when there is no picture and on again when there is one,
    // so a message without a picture doesn't show that of the message before.
    void PopupUpdated(const PopupRequestComponent& request, PopupEntity& popup) override {
        if (popup.hasGenericPopup()) {
            _text->text(popup.genericPopup().Text);
            _icon->sprite(popup.genericPopup().PreImage);
            _icon->object().SetActive(popup.genericPopup().PreImage != nullptr);
        }
        PopupView::PopupUpdated(request, popup);
    }

    TextRef _text;
    engine::Ref<engine::Image> _icon;
};

/// It can also just hold the screen, without a word.
class InformPopupView final : public PopupView {
public:
    static const engine::ComponentClass type;
    PopupAlias GetPopupAlias() const override { return GamePopup::Inform; }

private:
    // Unlike the views above, this one writes its text at each update: without an InfoMessage it
    // returns to the default, so an old message can't stay. A locked screen hides only the
    // content, not the popup itself.
    void PopupUpdated(const PopupRequestComponent& request, PopupEntity& popup) override {
        _message->text(popup.hasInfoMessage() ? popup.infoMessage().Message : _defaultMessage);
        _content->SetActive(!popup.isLockScreenInfoMessage());
        PopupView::PopupUpdated(request, popup);
    }

    TextRef _message;
    // Comes from the description's default-message field, and is never changed in this class.
    std::string _defaultMessage;
    engine::Ref<engine::SceneObject> _content;
};

// Has nothing to fill in; the alias is what ties it to its requests.
class PreloaderPopupView final : public PopupView {
public:
    static const engine::ComponentClass type;
    PopupAlias GetPopupAlias() const override { return GamePopup::Preloader; }
};

}  // namespace

// Statics of one file are initialised in the order of their definitions, so this must stay above
// the two descriptions that name it as their base.
const engine::ComponentClass TextsPopupView::type = engine::Describe<TextsPopupView>(
    "TextsPopupView",
    {{"title", &TextsPopupView::_title}, {"body", &TextsPopupView::_body}, {"button", &TextsPopupView::_button}}, {},
    &PopupView::type);
const engine::ComponentClass InfoModalPopupView::type =
    engine::Describe<InfoModalPopupView>("InfoModalPopupView", {}, {}, &TextsPopupView::type);
const engine::ComponentClass OneButtonPopupView::type =
    engine::Describe<OneButtonPopupView>("OneButtonPopupView", {}, {}, &TextsPopupView::type);
// The names are plain strings, which the compiler can't check against whatever refers to them; a
// renamed member needs a change only on the right side of its pair.
const engine::ComponentClass TwoButtonsPopupView::type =
    engine::Describe<TwoButtonsPopupView>("TwoButtonsPopupView",
                                          {{"header", &TwoButtonsPopupView::_header},
                                           {"content", &TwoButtonsPopupView::_content},
                                           {"left-button", &TwoButtonsPopupView::_leftButton},
                                           {"right-button", &TwoButtonsPopupView::_rightButton}},
                                          {}, &PopupView::type);
const engine::ComponentClass WelcomePopupView::type =
    engine::Describe<WelcomePopupView>("WelcomePopupView",
                                       {{"amount", &WelcomePopupView::_amount},
                                        {"purse", &WelcomePopupView::_purse},
                                        {"coins", &WelcomePopupView::_coins}},
                                       {}, &PopupView::type);
const engine::ComponentClass GenericPopupView::type = engine::Describe<GenericPopupView>(
    "GenericPopupView", {{"text", &GenericPopupView::_text}, {"icon", &GenericPopupView::_icon}}, {}, &PopupView::type);
const engine::ComponentClass InformPopupView::type =
    engine::Describe<InformPopupView>("InformPopupView",
                                      {{"message", &InformPopupView::_message},
                                       {"default-message", &InformPopupView::_defaultMessage},
                                       {"content", &InformPopupView::_content}},
                                      {}, &PopupView::type);
const engine::ComponentClass PreloaderPopupView::type =
    engine::Describe<PreloaderPopupView>("PreloaderPopupView", {}, {}, &PopupView::type);

// Its constructor runs during static initialisation, before any popup shows; the function that it
// is given ties the click to the closing.
static const ViewInput infoModalInput(ViewsLookup::InfoModalPopupViewName,
                                      [](Contexts& contexts, HandleViewInputSystem& on) {
                                          on.OnClick(ViewsLookup::InfoModalPopupView::OkButton,
                                                     [&] { ClosePopup(contexts.popup(), GamePopup::InfoModalPopup); });
                                      });

// StartFirstBoard depends on the result of ClosePopup, so a click for which that returns false
// starts no board.
static const ViewInput welcomeInput(ViewsLookup::WelcomePopupViewName,
                                    [](Contexts& contexts, HandleViewInputSystem& on) {
                                        on.OnClick(ViewsLookup::WelcomePopupView::GetWelcomeBonus, [&] {
                                            if (ClosePopup(contexts.popup(), LobbyPopup::Welcome))
                                                StartFirstBoard(contexts);
                                        });
                                    });

}  // namespace game
