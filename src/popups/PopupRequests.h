#pragma once

#include <functional>
#include <initializer_list>
#include <optional>
#include <string>
#include <vector>

#include "popups/Caller.h"
#include "popups/CommonPopups.h"
#include "popups/PopupLayer.h"
#include "popups/PopupTable.h"
#include "util/WideEnums.h"

/// A popup is asked for by an entity with PopupRequest; there is one for each that is open or waits for its turn. It
/// never shows at once: its layer must be free and its view loaded. What it is to say goes onto the entity:
///
///     if (PopupEntity* popup = OpenPopup(_contexts.popup(), MatchPopup::LevelUp, *this))
///         popup->AddLevelUpPopup(level, bonus);
namespace ecs {
class Feature;
}

namespace game {

class Contexts;
class PopupContext;
class PopupEntity;

/// Null when it is open or waits already.
PopupEntity* OpenPopup(PopupContext& popups, PopupAlias alias, const Caller& caller = {},
                       std::optional<PopupLayer> overridePopupLayer = {});
/// Whether there was anything to close.
bool ClosePopup(PopupContext& popups, PopupAlias alias, const Caller& caller = {},
                bool isClosedByCloseButtonClick = false);
/// The player has tapped its close button, or may as well have.
inline bool CloseByButton(PopupContext& popups, PopupAlias alias) { return ClosePopup(popups, alias, {}, true); }
/// All but the hints of the first match.
void KillAllPopups(PopupContext& popups);
/// Shows or hides a popup through its entity.
void ReplacePopupRequest(PopupEntity& popup, PopupAlias alias, bool show, const Caller& caller = {});

/// Of several the one on the screen, then the first that waits, then the first that is going. Here and below Any stands
/// for every popup.
PopupEntity* GetPopupEntity(PopupContext& popups, PopupAlias alias);
PopupEntity* GetPopupShowingEntity(PopupContext& popups, PopupAlias alias);

bool IsShowingNow(PopupContext& popups, PopupAlias alias);
/// Any one of them.
bool IsShowingNow(PopupContext& popups, std::initializer_list<PopupAlias> aliases);
bool IsPending(PopupContext& popups, PopupAlias alias);
bool IsShowingNowOrPending(PopupContext& popups, PopupAlias alias);
/// Whether a popup that is no news shows or waits.
bool IsPlayerAsked(PopupContext& popups);
/// Nothing that shows lies above it.
bool IsTopLayerPopup(PopupContext& popups, PopupAlias popupAlias);
/// Whether the card of one of the lobby's boards is open, or an opponent for it is looked for.
bool IsBoardChosen(PopupContext& popups);

/// Rules for when one of the popups has opened, or closed.
void OnPopupOpened(ecs::Feature& feature, std::string name, Contexts& contexts, std::vector<PopupAlias> aliases,
                   std::function<void()> handler);
void OnPopupClosed(ecs::Feature& feature, std::string name, Contexts& contexts, std::vector<PopupAlias> aliases,
                   std::function<void()> handler);

bool AreEquals(PopupAlias alias, std::initializer_list<PopupAlias> aliases);

}  // namespace game
