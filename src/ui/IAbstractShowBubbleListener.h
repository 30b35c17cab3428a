#pragma once

namespace game {

class PopupEntity;
struct ShowBubbleComponent;

/// Hears when a bubble is to be shown.
class IAbstractShowBubbleListener {
public:
    virtual void Updated(const ShowBubbleComponent& bubble, PopupEntity& popup) = 0;

protected:
    ~IAbstractShowBubbleListener() = default;
};

}  // namespace game
