#pragma once

#include "ui/input/HandleViewInputSystem.h"

namespace game {

class GameplayEntity;

/// The buttons below the result of a match: home, once more, with somebody else.
class HandleMatchResultPopupInputSystem : public HandleViewInputSystem {
protected:
    /// The name is that of the popup for the server.
    HandleMatchResultPopupInputSystem(Contexts& contexts, int view, PopupAlias popup, std::string popupName);

    void SendEvent(int element);

    Contexts& _contexts;
    const PopupAlias _popup;

private:
    void Leave(int element);
    void PlayAgain();
    void PlayWithNewOpponent();

    /// Something more that keeps a button from doing anything.
    virtual bool IsPlayAgainBlocked() { return false; }
    virtual bool IsNewOpponentBlocked() { return false; }
    virtual void OnPlayAgain() {}

    bool IsReady();
    bool CanIncreaseBet();
    /// Asks for coins if they don't cover the bet.
    bool CanPay(const GameplayEntity& level, const std::string& button);

    const std::string _popupName;
};

class HandleYouWonPopupViewInputSystem final : public HandleMatchResultPopupInputSystem {
public:
    explicit HandleYouWonPopupViewInputSystem(Contexts& contexts);

private:
    void PlayDoubleOrNothing();
};

class HandleYouLostPopupViewInputSystem final : public HandleMatchResultPopupInputSystem {
public:
    explicit HandleYouLostPopupViewInputSystem(Contexts& contexts);

private:
    bool IsPlayAgainBlocked() override;
    bool IsNewOpponentBlocked() override;
    void OnPlayAgain() override;
};

}  // namespace game
