/*
 * Runs the emoji picker: a popup with one button for each emoji and a switch for the chat as a
 * whole. A button takes its emoji from the name of its scene object, and the same name comes back
 * with the click, so drawing and sending agree without a table. The switch only changes the enable
 * flag in the chat context; the popup watches that flag and redraws itself, wherever the change
 * came from.
 */
#include "app/DataGroup.h"
#include "contexts/Popup.h"
#include "engine/animation/Animator.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Canvas.h"
#include "multiplayer/chat/Chat.h"
#include "popups/Bubbles.h"
#include "popups/MultiplayerPopup.h"
#include "popups/PopupRequests.h"
#include "popups/views/PopupView.h"
#include "ui/animators/ToggleTrigger.h"
#include "ui/input/HandleViewInputSystem.h"
#include "ui/widgets/UrlImage.h"
#include "util/Enum.h"
#include "views/EmojiPopupButtonView.h"
#include "views/EmojiPopupView.h"

namespace game {
namespace {

/// The emoji that its object is named after.
class EmojiPopupButtonView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

private:
    void ViewEnable() override {
        // The click handler parses this id again, so it has to be set to the object's name. A name
        // that is no emoji makes value() throw here, when the button is enabled, and not first at
        // the click.
        ViewId = object().name();
        ShowEmoji(*_picture, ParseEnum<ChatEmojiType>(ViewId).value(), C());
    }

    engine::Ref<UrlImage> _picture;
};

class EmojiPopupView final : public PopupView {
public:
    static const engine::ComponentClass type;

    DataGroup<ChatEntity, ChatEnableComponent> Enabled{*this, &EmojiPopupView::UpdatedEnabled, AddedOrRemoved};

    PopupAlias GetPopupAlias() const override { return MultiplayerPopup::EmojiChat; }

private:
    void PopupUpdated(const PopupRequestComponent& request, PopupEntity& popup) override {
        PopupView::PopupUpdated(request, popup);
        // On opening, the toggle is set with the forced trigger, as its animator may still stand
        // where the last showing left it. Later changes of the flag use the unforced one.
        if (request.Show) ShowSwitch(true);
    }

    void UpdatedEnabled() { ShowSwitch(false); }

    void ShowSwitch(bool isForced) {
        const bool isOn = C().chat().isChatEnable();
        _toggle->SetTrigger(ToggleTrigger(isOn, isForced));
        _off->SetActive(!isOn);
        // With the chat off the emoji stay visible but can't be picked, while the toggle is
        // outside this rule and can still be used.
        _emoji->isInteractable = isOn;
    }

    engine::Ref<engine::Animator> _toggle;
    engine::Ref<engine::SceneObject> _off;
    engine::Ref<engine::CanvasGroup> _emoji;
};

}  // namespace

const engine::ComponentClass EmojiPopupButtonView::type = engine::Describe<EmojiPopupButtonView>(
    "EmojiPopupButtonView", {{"picture", &EmojiPopupButtonView::_picture}}, {}, &ReactiveViewBase::type);
const engine::ComponentClass EmojiPopupView::type = engine::Describe<EmojiPopupView>(
    "EmojiPopupView",
    {{"toggle", &EmojiPopupView::_toggle}, {"off", &EmojiPopupView::_off}, {"emoji", &EmojiPopupView::_emoji}}, {},
    &PopupView::type);

static void SwitchChat(Contexts& contexts) {
    // The new value is worked out once and used for both the flag and the bubble; reading the flag
    // again after the change would turn the message round.
    const bool isOn = !contexts.chat().isChatEnable();
    contexts.chat().isChatEnable(isOn);
    ShowInfoBubble(contexts.popup(), isOn ? "CHAT ENABLED" : "CHAT DISABLED");
}

static const ViewInput popupInput(ViewsLookup::EmojiPopupViewName, [](Contexts& contexts, HandleViewInputSystem& on) {
    using namespace ViewsLookup::EmojiPopupView;
    on.OnClick(BackgroundButton, [&] { ClosePopup(contexts.popup(), MultiplayerPopup::EmojiChat); });
    // The popup stays open after switching, so the player sees the emoji become usable or not.
    on.OnClick(ChatToggleButton, [&] { SwitchChat(contexts); });
});
/// Also in the chat between friends, which stays open.
static const ViewInput emojiInput(ViewsLookup::EmojiPopupButtonViewName, [](Contexts& contexts,
                                                                            HandleViewInputSystem& on) {
    on.OnClick(ViewsLookup::EmojiPopupButtonView::EmojiButton, [&](const InputEventComponent& event) {
        SendEmoji(contexts.chat(), ParseEnum<ChatEmojiType>(event.ViewId).value());
        // Closes the picker alone, after the emoji has been handed over.
        ClosePopup(contexts.popup(), MultiplayerPopup::EmojiChat);
    });
});

}  // namespace game
