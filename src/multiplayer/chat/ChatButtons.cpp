/*
 * Draws the two talk buttons of a match and turns a click on either into a request for its popup.
 * The views only read: each has DataGroups that call its Update when the watched components come
 * or go, and Update sets the whole button anew from the contexts. The buttons share one test,
 * IsTextChatOn, so the emoji button is hidden whenever the chat button is shown.
 */
#include "app/DataGroup.h"
#include "contexts/PlayWithFriends.h"
#include "contexts/Popup.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "gameinfo/FeatureSwitches.h"
#include "multiplayer/chat/Chat.h"
#include "popups/MultiplayerPopup.h"
#include "popups/PopupRequests.h"
#include "ui/input/HandleViewInputSystem.h"
#include "views/ChatButtonView.h"
#include "views/EmojiButtonView.h"

/// What the players of a match talk with: friends have the chat, all others the emoji.
namespace game {
namespace {

/// Counts what the friend has said since the chat was last open.
class ChatButtonView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

    // Update doesn't read this group. It is here to run Update again when a match with a friend
    // begins or ends.
    DataGroup<PlayWithFriendsEntity, PlayWithFriendComponent> Friend{*this, &ChatButtonView::Update, AddedOrRemoved};
    DataGroup<ChatEntity, NewMessageComponent> Unread{*this, &ChatButtonView::Update, AddedOrRemoved};

private:
    void Update() {
        // The number comes from the whole group of new messages, so it falls back to 0, and the
        // badge goes, once the chat has been opened and its messages are marked as seen.
        const std::size_t unread = C().chat().GetGroup(ChatMatcher::NewMessage()).count();
        _button->SetActive(IsTextChatOn(C()));
        _badge->SetActive(unread > 0);
        _count->text(std::to_string(unread));
    }

    engine::Ref<engine::SceneObject> _button, _badge;
    engine::Ref<engine::Text> _count;
};

class EmojiButtonView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

    DataGroup<PlayWithFriendsEntity, PlayWithFriendComponent> Friend{*this, &EmojiButtonView::Update, AddedOrRemoved};
    DataGroup<ChatEntity, ChatEnableComponent> Enabled{*this, &EmojiButtonView::Update, AddedOrRemoved};
    // Requests for other popups are filtered out, so Picker is set only by one for the emoji
    // popup.
    DataGroup<PopupEntity, PopupRequestComponent> Picker{
        *this, &EmojiButtonView::Update, AddedOrRemoved,
        [](const PopupEntity& popup) { return popup.popupRequest().Alias == MultiplayerPopup::EmojiChat; }};

private:
    void Update() {
        _button->SetActive(IsEmojiChatFeatureOn(C().gameInfo()) && !IsTextChatOn(C()));
        // Being switched off wins over an open picker: with the chat off and the picker showing,
        // the icon is still _off. With the chat on, a request whose Show is false gives _on, the
        // same as no request.
        _icon->sprite(!Enabled ? _off : Picker && Picker->Show ? _open : _on);
    }

    engine::Ref<engine::SceneObject> _button;
    engine::Ref<engine::Image> _icon;
    engine::SpritePtr _on, _off, _open;
};

}  // namespace

const engine::ComponentClass ChatButtonView::type = engine::Describe<ChatButtonView>(
    "ChatButtonView",
    {{"button", &ChatButtonView::_button}, {"badge", &ChatButtonView::_badge}, {"count", &ChatButtonView::_count}}, {},
    &ReactiveViewBase::type);
const engine::ComponentClass EmojiButtonView::type =
    engine::Describe<EmojiButtonView>("EmojiButtonView",
                                      {{"button", &EmojiButtonView::_button},
                                       {"icon", &EmojiButtonView::_icon},
                                       {"on", &EmojiButtonView::_on},
                                       {"off", &EmojiButtonView::_off},
                                       {"open", &EmojiButtonView::_open}},
                                      {}, &ReactiveViewBase::type);

static const ViewInput chatInput(ViewsLookup::ChatButtonViewName, [](Contexts& contexts, HandleViewInputSystem& on) {
    on.OnClick(ViewsLookup::ChatButtonView::ChatButton,
               [&] { OpenPopup(contexts.popup(), MultiplayerPopup::MessageChat); });
});
// There is no test for the chat being enabled, because the popup that opens here also holds the
// switch to turn it on again.
static const ViewInput emojiInput(ViewsLookup::EmojiButtonViewName, [](Contexts& contexts, HandleViewInputSystem& on) {
    on.OnClick(ViewsLookup::EmojiButtonView::EmojiButton,
               [&] { OpenPopup(contexts.popup(), MultiplayerPopup::EmojiChat); });
});

}  // namespace game
