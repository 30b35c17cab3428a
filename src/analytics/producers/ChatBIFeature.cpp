/*
 * Reports the use of the chat button, the chat popup and its sound switch through event tables.
 * Sent messages have a system of their own, because they arrive as input that can come from a
 * button or a key and not as a tap on one view.
 */
#include "analytics/EventTable.h"
#include "app/Features.h"
#include "contexts/Chat.h"
#include "contexts/Input.h"
#include "popups/MultiplayerPopup.h"
#include "views/ChatButtonView.h"
#include "views/MessageChatPopupView.h"

namespace game {

/// The sound is still as it was before the tap.
static std::string SoundChange(Contexts& contexts) {
    ChatContext& chat = contexts.chat();
    // With the sound on, the tap is reported as "mute"; with it off, or with no setting yet, as
    // "unmute".
    return chat.hasChatSoundEnabled() && chat.chatSoundEnabled().Value ? "mute" : "unmute";
}

/// What players write stays between them.
void ChatBIFeature(ecs::Feature& events, Contexts& contexts) {
    using namespace ViewsLookup;
    AddEvents(events, contexts, "chat_button", {{Clicked(ChatButtonViewName, ChatButtonView::ChatButton), "click"}});
    AddEvents(events, contexts, "chat_popup",
              {
                  {Opened(MultiplayerPopup::MessageChat), "show"},
                  {Clicked(MessageChatPopupViewName, MessageChatPopupView::SoundButton), "click", SoundChange},
                  {Clicked(MessageChatPopupViewName, MessageChatPopupView::CloseButton), "click", "close"},
                  {Closed(MultiplayerPopup::MessageChat), "close"},
              });
    events.On("ChatSendMessageBIEventSystem", contexts.input(), {InputMatcher::ChatSendMessage()},
              [&](const InputEntity& message) {
                  static const std::map<SendByEnum, const char*> ways = {{SendByEnum::SendButton, "send"},
                                                                         {SendByEnum::EnterKeyPress, "enter"},
                                                                         {SendByEnum::DoneTap, "keyboard"}};
                  ChatContext& chat = contexts.chat();
                  // Text of spaces alone isn't reported: "  " finds nothing, " hi" finds index 1.
                  // The text must still be in the input when this runs. A new way of sending needs
                  // an entry in the map, or at() throws.
                  if (chat.hasChatInputText() && chat.chatInputText().Value.find_first_not_of(' ') != std::string::npos)
                      ReportEvent(contexts.bI(), "chat_popup", "click", ways.at(message.chatSendMessage().SendBy));
              });
}

}  // namespace game
