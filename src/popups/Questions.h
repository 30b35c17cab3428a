#pragma once

#include <functional>

/// What whoever needs it tells or asks the player, with one button or two. Each button closes the popup and does what
/// the asker says:
///
///     AskPlayer(contexts.popup(), {.HeaderText = "DELETE ACCOUNT", .LeftButtonText = "DELETE", ...},
///               [&] { OpenForm(contexts); });
namespace game {

class PopupContext;
class PopupEntity;
struct TextsInPopupComponent;
struct TwoButtonsPopupComponent;

PopupEntity& TellPlayer(PopupContext& popups, const TextsInPopupComponent& texts, std::function<void()> onButton = {});
/// Whoever closes it has chosen the right button.
PopupEntity& AskPlayer(PopupContext& popups, const TwoButtonsPopupComponent& question, std::function<void()> onLeft,
                       std::function<void()> onRight = {});

}  // namespace game
