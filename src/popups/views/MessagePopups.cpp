#include "app/ViewsLookup.h"
#include "contexts/Contexts.h"
#include "contexts/Popup.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "lobby/FirstBoard.h"
#include "popups/PopupRequests.h"
#include "popups/views/PopupView.h"
#include "ui/input/HandleViewInputSystem.h"
#include "util/Logger.h"

namespace game {
namespace {

using TextRef = engine::Ref<engine::Text>;

/// Without texts on its entity it keeps those that it has.
class TextsPopupView : public PopupView {
public:
    static const engine::ComponentClass type;

private:
    void PopupUpdated(const PopupRequestComponent& request, PopupEntity& popup) override {
        if (popup.hasTextsInPopup()) {
            _title->text(popup.textsInPopup().TitleText);
            _body->text(popup.textsInPopup().BodyText);
            _button->text(popup.textsInPopup().ButtonText);
        }
        PopupView::PopupUpdated(request, popup);
    }

    TextRef _title, _body, _button;
};

class InfoModalPopupView final : public TextsPopupView {
public:
    static const engine::ComponentClass type;
    PopupAlias GetPopupAlias() const override { return PopupAlias::InfoModalPopup; }
};

/// Whoever asks reacts to its button, here and with two.
class OneButtonPopupView final : public TextsPopupView {
public:
    static const engine::ComponentClass type;
    PopupAlias GetPopupAlias() const override { return PopupAlias::OneButtonPopup; }
};

class TwoButtonsPopupView final : public PopupView {
public:
    static const engine::ComponentClass type;
    PopupAlias GetPopupAlias() const override { return PopupAlias::TwoButtonsPopup; }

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

class WelcomePopupView final : public PopupView {
public:
    static const engine::ComponentClass type;
    PopupAlias GetPopupAlias() const override { return PopupAlias::Welcome; }

private:
    void PopupUpdated(const PopupRequestComponent& request, PopupEntity& popup) override {
        if (popup.hasWelcomBonusInfo()) _amount->text(ToText(popup.welcomBonusInfo().Amount, ""));
        PopupView::PopupUpdated(request, popup);
    }

    TextRef _amount;
};

/// For a moment, in front of the board.
class GenericPopupView final : public PopupView {
public:
    static const engine::ComponentClass type;
    PopupAlias GetPopupAlias() const override { return PopupAlias::Generic; }

private:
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
    PopupAlias GetPopupAlias() const override { return PopupAlias::Inform; }

private:
    void PopupUpdated(const PopupRequestComponent& request, PopupEntity& popup) override {
        _message->text(popup.hasInfoMessage() ? popup.infoMessage().Message : _defaultMessage);
        _content->SetActive(!popup.isLockScreenInfoMessage());
        PopupView::PopupUpdated(request, popup);
    }

    TextRef _message;
    std::string _defaultMessage;
    engine::Ref<engine::SceneObject> _content;
};

class PreloaderPopupView final : public PopupView {
public:
    static const engine::ComponentClass type;
    PopupAlias GetPopupAlias() const override { return PopupAlias::Preloader; }
};

}  // namespace

const engine::ComponentClass TextsPopupView::type = engine::Describe<TextsPopupView>(
    "TextsPopupView",
    {{"title", &TextsPopupView::_title}, {"body", &TextsPopupView::_body}, {"button", &TextsPopupView::_button}}, {},
    &PopupView::type);
const engine::ComponentClass InfoModalPopupView::type =
    engine::Describe<InfoModalPopupView>("InfoModalPopupView", {}, {}, &TextsPopupView::type);
const engine::ComponentClass OneButtonPopupView::type =
    engine::Describe<OneButtonPopupView>("OneButtonPopupView", {}, {}, &TextsPopupView::type);
const engine::ComponentClass TwoButtonsPopupView::type =
    engine::Describe<TwoButtonsPopupView>("TwoButtonsPopupView",
                                          {{"header", &TwoButtonsPopupView::_header},
                                           {"content", &TwoButtonsPopupView::_content},
                                           {"left-button", &TwoButtonsPopupView::_leftButton},
                                           {"right-button", &TwoButtonsPopupView::_rightButton}},
                                          {}, &PopupView::type);
const engine::ComponentClass WelcomePopupView::type = engine::Describe<WelcomePopupView>(
    "WelcomePopupView", {{"amount", &WelcomePopupView::_amount}}, {}, &PopupView::type);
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

static const ViewInput infoModalInput(ViewsLookup::InfoModalPopupViewName,
                                      [](Contexts& contexts, HandleViewInputSystem& on) {
                                          on.OnClick(ViewsLookup::InfoModalPopupView::OkButton,
                                                     [&] { ClosePopup(contexts.popup(), PopupAlias::InfoModalPopup); });
                                      });

static const ViewInput welcomeInput(ViewsLookup::WelcomePopupViewName,
                                    [](Contexts& contexts, HandleViewInputSystem& on) {
                                        on.OnClick(ViewsLookup::WelcomePopupView::GetWelcomeBonus, [&] {
                                            if (ClosePopup(contexts.popup(), PopupAlias::Welcome))
                                                StartFirstBoard(contexts);
                                        });
                                    });

}  // namespace game
