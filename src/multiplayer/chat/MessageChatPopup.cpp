/*
 * Shows the chat between friends as a scrolling list of copied bubbles, with a text field and a
 * sound button below. What is typed goes into the chat context and comes back from there to the
 * field, so the sending rule can empty the field by emptying the context. Sending is only asked
 * for here, through an input entity, whether it comes from the button or the keyboard. Lines are
 * added and never redrawn: the view remembers the index and speaker of the last line it has shown
 * and continues from there.
 */
#include "app/BuildSettings.h"
#include "app/DataGroup.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/Input.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Image.h"
#include "engine/ui/Layout.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Text.h"
#include "engine/ui/TextField.h"
#include "gameinfo/PlayerInfos.h"
#include "multiplayer/chat/Chat.h"
#include "popups/MultiplayerPopup.h"
#include "popups/PopupRequests.h"
#include "popups/views/PopupView.h"
#include "ui/input/ButtonInput.h"
#include "ui/input/HandleViewInputSystem.h"
#include "ui/widgets/UrlImage.h"
#include "views/MessageChatPopupView.h"

namespace game {
namespace {

/// A line of the chat.
class MessageChatBubbleView final : public engine::Component {
public:
    static const engine::ComponentClass type;

    void Show(const ChatEntity& message, Contexts& contexts) {
        // A message has either a text or an emoji, so exactly one of the two parts is switched on
        // and the other part is left unfilled.
        const bool isText = message.hasTextMessage();
        _bubble->SetActive(isText);
        _emoji->object().SetActive(!isText);
        if (isText)
            _text->text(message.textMessage().Text);
        else
            ShowEmoji(*_emoji, message.emojiMessage().Emoji, contexts);
    }
    void ShowAvatar(const engine::SpritePtr& avatar) {
        _avatar->sprite(avatar);
        // The parent is switched on and not just the image, so that whatever frames the avatar
        // appears with it.
        _avatar->object().parent()->SetActive(true);
    }

private:
    engine::Ref<engine::SceneObject> _bubble;
    engine::Ref<engine::Text> _text;
    engine::Ref<UrlImage> _emoji;
    engine::Ref<engine::Image> _avatar;
};

/// What two friends say to each other during a match.
class MessageChatPopupView final : public PopupView {
public:
    static const engine::ComponentClass type;

    DataGroup<ChatEntity, TextMessageComponent> Texts{*this, &MessageChatPopupView::UpdatedMessages};
    DataGroup<ChatEntity, EmojiMessageComponent> Emoji{*this, &MessageChatPopupView::UpdatedMessages};
    // Unlike the groups in the button views, these don't ask for removals. UpdatedTyped and
    // UpdatedLength read their component without a test, so they may run only while it exists.
    DataGroup<ChatEntity, ChatInputTextComponent> Typed{*this, &MessageChatPopupView::UpdatedTyped};
    DataGroup<ChatEntity, LengthOfInputMessageComponent> Length{*this, &MessageChatPopupView::UpdatedLength};
    DataGroup<ChatEntity, ChatSoundEnabledComponent> Sound{*this, &MessageChatPopupView::UpdatedSound};
    DataGroup<GameFlowEntity, SoundSettingsComponent> SoundSettings{*this, &MessageChatPopupView::UpdatedSound};

    PopupAlias GetPopupAlias() const override { return MultiplayerPopup::MessageChat; }

private:
    void ViewAwake() override {
        _typing += _input->changed([](const std::string& text) { C().chat().ReplaceChatInputText(text); });
        _typing += _input->endEdit([this](const std::string&) {
            // Editing also ends when the field merely loses focus, and that must not send a
            // half-written message.
            if (_input->keyboardStatus() != engine::KeyboardStatus::Done) return;
            const bool isMobile = BuildSettings::IsMobilePlatform();
            // The text isn't passed along: the sending rule takes it from the chat context, where
            // the changed handler above has already put it.
            C().input().CreateEntity().AddChatSendMessage(isMobile ? SendByEnum::DoneTap : SendByEnum::EnterKeyPress);
            // Ending the edit has closed the field, so it is activated again to let the player
            // write on.
            _input->Activate();
        });
    }

    /// A keyboard on the screen would cover what is said.
    void UpdatedTyped() {
        _input->text(Typed->Value);
        // The value is empty after sending, so on a desktop the player can type the next message
        // at once.
        if (Typed->Value.empty() && !BuildSettings::IsMobilePlatform()) _input->Activate();
    }
    void UpdatedLength() { _input->characterLimit = Length->Value; }

    void UpdatedSound() {
        // The general setting for sound effects comes first: while it is off or unknown, the icon
        // shows off and the button can't be used, whatever the chat's own setting says.
        const bool canSound = SoundSettings && SoundSettings->IsSoundEffectsEnabled;
        _soundIcon->sprite(canSound && Sound && Sound->Value ? _soundOn : _soundOff);
        _soundButton->SetInteractable(canSound, canSound);
    }

    /// Begins with the first one that the player hasn't seen; later the last one is in view.
    void UpdatedMessages() {
        engine::SceneObject* firstUnread = nullptr;
        for (const ChatEntity* message : MessagesInOrder(C().chat())) {
            // Skips what is already in the list. With _lastMessage at 7 and messages 5, 7 and 9,
            // only 9 is added. This needs the messages in rising order of creationIndex, because
            // Add moves the mark forward with each line.
            if (message->creationIndex() <= _lastMessage) continue;
            engine::SceneObject& line = Add(*message);
            if (message->isNewMessage() && !firstUnread) firstUnread = &line;
        }
        // The new lines have no valid place until the layout has run, and both the scrolling to
        // the end and ScrollUpTo depend on their places.
        engine::LayoutRule::ArrangeAll();
        _messages->normalizedPosition({0, 0});
        // Starts from the end of the list and moves back only as far as needed to bring the first
        // unread line into view.
        if (firstUnread) ScrollUpTo(*firstUnread);
    }

    engine::SceneObject& Add(const ChatEntity& message) {
        const auto copy = [this](const engine::SceneObject& original) -> engine::SceneObject& {
            engine::SceneObject& copied = original.Copy(&_messages->content()->object());
            // The copy is switched on itself, so the original can stay hidden in the scene as a
            // mere pattern.
            copied.SetActive(true);
            return copied;
        };
        const GameplayPlayerType speaker = SpeakerOf(message);
        const bool isPlayer = speaker == GameplayPlayerType::Player, isFirst = speaker != _lastSpeaker;
        // A gap goes between speakers but not above the very first line. For opponent, opponent,
        // player there is one gap, before the third line.
        if (isFirst && _lastMessage >= 0) copy(*_spacing);
        engine::SceneObject& line = copy(isPlayer ? *_playerBubble : *_opponentBubble);
        auto& bubble = *line.GetComponent<MessageChatBubbleView>();
        bubble.Show(message, C());
        const GameInfoEntity* opponent = OpponentEntity(C().gameInfo());
        // The avatar stands only at the first line of a run by the opponent, and is left out if
        // there is no opponent or no picture.
        if (!isPlayer && isFirst && opponent && opponent->playerInfo().Avatar)
            bubble.ShowAvatar(opponent->playerInfo().Avatar);
        // Both marks are set after the line is built, because isFirst and the test for the gap
        // need the values of the line before.
        _lastSpeaker = speaker;
        _lastMessage = message.creationIndex();
        return line;
    }

    void ScrollUpTo(engine::SceneObject& line) {
        engine::Transform &content = *_messages->content(), &place = line.transform();
        // Adding up the places gives the line's upper edge in the coordinates of the scroll view,
        // provided that the content lies directly in it and isn't scaled.
        const float top = content.localPosition().y + place.localPosition().y + place.rectangle().top();
        const float hidden = top - _messages->transform().rectangle().top();
        // With the content at 300, the line at -100 and its rectangle's top at 20, the edge is at
        // 220. If the view ends at 200, 20 are hidden and the content moves down by 20. At zero or
        // less the line is already below the upper edge and nothing moves.
        if (hidden > 0) content.anchoredPosition(content.anchoredPosition() - engine::Vector2(0, hidden));
    }

    engine::Ref<engine::ScrollView> _messages;
    engine::Ref<engine::SceneObject> _playerBubble, _opponentBubble, _spacing;
    engine::Ref<engine::TextField> _input;
    engine::Ref<ButtonInput> _soundButton;
    engine::Ref<engine::Image> _soundIcon;
    engine::SpritePtr _soundOn, _soundOff;

    engine::Subscriptions _typing;
    // Below any index a message can have, so the first message counts as new, and also the sign
    // that no line has been added yet.
    int _lastMessage = -1;
    // Equal to neither speaker, so the first line always counts as the beginning of a run.
    GameplayPlayerType _lastSpeaker = GameplayPlayerType::None;
};

}  // namespace

// The avatar may be missing from a bubble, since ShowAvatar is called for the opponent's lines
// only.
const engine::ComponentClass MessageChatBubbleView::type = engine::Describe<MessageChatBubbleView>(
    "MessageChatBubbleView", {{"bubble", &MessageChatBubbleView::_bubble},
                              {"text", &MessageChatBubbleView::_text},
                              {"emoji", &MessageChatBubbleView::_emoji},
                              {"avatar", &MessageChatBubbleView::_avatar, engine::Optional}});
const engine::ComponentClass MessageChatPopupView::type =
    engine::Describe<MessageChatPopupView>("MessageChatPopupView",
                                           {{"messages", &MessageChatPopupView::_messages},
                                            {"mine", &MessageChatPopupView::_playerBubble},
                                            {"theirs", &MessageChatPopupView::_opponentBubble},
                                            {"spacing", &MessageChatPopupView::_spacing},
                                            {"input", &MessageChatPopupView::_input},
                                            {"sound-button", &MessageChatPopupView::_soundButton},
                                            {"sound-icon", &MessageChatPopupView::_soundIcon},
                                            {"sound-on", &MessageChatPopupView::_soundOn},
                                            {"sound-off", &MessageChatPopupView::_soundOff}},
                                           {}, &PopupView::type);

static const ViewInput input(ViewsLookup::MessageChatPopupViewName, [](Contexts& contexts, HandleViewInputSystem& on) {
    using namespace ViewsLookup::MessageChatPopupView;
    for (const int element : {CloseButton, Background})
        on.OnClick(element, [&] { ClosePopup(contexts.popup(), MultiplayerPopup::MessageChat); });
    on.OnClick(SendButton, [&] { contexts.input().CreateEntity().AddChatSendMessage(SendByEnum::SendButton); });
    on.OnClick(SoundButton, [&chat = contexts.chat()] {
        // A missing setting counts as off, as it does for the icon: missing or false becomes true,
        // and true becomes false.
        chat.ReplaceChatSoundEnabled(!chat.hasChatSoundEnabled() || !chat.chatSoundEnabled().Value);
    });
});

}  // namespace game
