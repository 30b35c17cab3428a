/*
 * Fills the chat bubbles from the popup request that opens them: one template gives the emoji
 * bubbles, which can also play a sound, and a separate class shows the opponent's text. Each class
 * is described by an engine::ComponentClass at namespace or class scope, which ties the field
 * names to the members.
 */
#include "contexts/Chat.h"
#include "contexts/DI.h"
#include "contexts/Popup.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Text.h"
#include "multiplayer/chat/Chat.h"
#include "resources/ISoundManager.h"
#include "ui/bubbles/BubbleViewBase.h"
#include "ui/widgets/UrlImage.h"

/// What is said at the table, beside the portrait of who says it.
namespace game {
namespace {

template <BubbleAlias alias>
class EmojiBubbleView final : public BubbleViewBase {
public:
    BubbleAlias Alias() const override { return alias; }

    void Activate(const PopupEntity& request) override {
        const ChatEmojiType emoji = request.emojiMessage().Emoji;
        BubbleViewBase::Activate(request);
        ShowEmoji(*_picture, emoji, C());
        // A missing setting means silence, just like a false one; the picture shows either way.
        if (C().chat().hasChatSoundEnabled() && C().chat().chatSoundEnabled().Value)
            C().dI().soundManager()->PlayOnce("emoji_" + NameOf(emoji), SoundGroup::SoundEffect);
    }

    // Public, since DescribeEmoji takes its address from outside the class.
    engine::Ref<UrlImage> _picture;
};

class ChatMessageBubbleView final : public BubbleViewBase {
public:
    static const engine::ComponentClass type;

    BubbleAlias Alias() const override { return BubbleAlias::ChatMessageOpponent; }

    void Activate(const PopupEntity& request) override {
        static constexpr int UsualMaxLength = 34;
        ChatContext& chat = C().chat();
        // With the usual limit, a text of 40 characters keeps 31 and gets three dots.
        _text->text(Shortened(request.textMessage().Text, chat.hasOpponentBubbleMaxLength()
                                                              ? chat.opponentBubbleMaxLength().Value
                                                              : UsualMaxLength));
        BubbleViewBase::Activate(request);
    }

private:
    engine::Ref<engine::Text> _text;
};

const engine::ComponentClass ChatMessageBubbleView::type = engine::Describe<ChatMessageBubbleView>(
    "ChatMessageBubbleView", {{"text", &ChatMessageBubbleView::_text}}, {}, &BubbleViewBase::type);

template <BubbleAlias alias>
engine::ComponentClass DescribeEmoji(std::string_view name) {
    using View = EmojiBubbleView<alias>;
    return engine::Describe<View>(name, {{"picture", &View::_picture}}, {}, &BubbleViewBase::type);
}

// Each alias makes a class of its own, so a new emoji bubble needs its own entry here.
const engine::ComponentClass bubbles[] = {
    DescribeEmoji<BubbleAlias::UserEmojiBubble>("UserEmojiBubbleView"),
    DescribeEmoji<BubbleAlias::OpponentEmojiBubble>("OpponentEmojiBubbleView"),
};

}  // namespace
}  // namespace game
