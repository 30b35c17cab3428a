#pragma once

namespace game {

class PopupEntity;
struct PopupRequestComponent;

/// Hears of each request to a popup.
class IAbstractPopupListener {
public:
    virtual void Updated(const PopupRequestComponent& request, PopupEntity& popup) = 0;

protected:
    ~IAbstractPopupListener() = default;
};

}  // namespace game
