/*
 * Asks for bubbles by creating entities in the popup context; nothing is drawn here. ShowBubble
 * returns the new entity so that a caller can add to it, as ShowInfoBubble does with its message.
 */
#include "popups/Bubbles.h"

#include <stdexcept>

#include "contexts/Popup.h"

namespace game {

void ShowInfoBubble(PopupContext& popups, const std::string& message) {
    ShowBubble(popups, BubbleAlias::InfoMessage).AddInfoMessage(message);
}

void ShowFailureBubble(PopupContext& popups) { ShowInfoBubble(popups, "Something went wrong, please try again"); }

PopupEntity& ShowBubble(PopupContext& popups, BubbleAlias alias) {
    PopupEntity& bubble = popups.CreateEntity();
    bubble.AddShowBubble(alias);
    return bubble;
}

// Closing is a request on an entity of its own; the one that asked for the bubble isn't touched.
void CloseBubble(PopupContext& popups, BubbleAlias alias) { popups.CreateEntity().AddCloseBubble(alias); }

BubbleAlias GetBubbleAlias(NotificationType notification) {
    switch (notification) {
        case NotificationType::Quest: return BubbleAlias::QuestNotification;
        case NotificationType::Challenge: return BubbleAlias::ChallengeNotification;
        case NotificationType::SpecialSale: return BubbleAlias::SpecialSaleNotification;
    }
    // Reached by a value without a case above, so a new notification type needs one.
    throw std::out_of_range("This notification has no bubble.");
}

}  // namespace game
