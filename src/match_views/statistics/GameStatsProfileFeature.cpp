/*
 * Opens and closes the statistics of the two sides during a match. A tap on a portrait is assigned
 * to a side by profile id and goes to Toggle, which asks for new figures and opens that side's
 * widget. A separate system closes both widgets on a tap elsewhere and leaves portrait taps to
 * Toggle.
 */
#include "contexts/Contexts.h"
#include "contexts/OpponentData.h"
#include "contexts/PlayerData.h"
#include "gameinfo/FeatureSwitches.h"
#include "gameinfo/Profiles.h"
#include "popups/Bubbles.h"
#include "popups/MatchPopup.h"
#include "popups/PopupRequests.h"
#include "ui/input/HandleViewInputSystem.h"
#include "views/PlayerProfilePopupView.h"
#include "views/PlayerProfileView.h"

namespace game {

using ViewsLookup::PlayerProfileView::UserIcon;

/// Opens one side's statistics, or closes them. There is never more than one.
static void Toggle(Contexts& contexts, bool isPlayer) {
    PopupContext& popups = contexts.popup();
    const PopupAlias own = MatchPopup::PlayerStatsWidget, others = MatchPopup::OpponentStatsWidget;
    // ClosePopup tells whether there was something to close. If the widget was open, this tap was
    // meant to close it, and no figures are asked for.
    if (ClosePopup(popups, isPlayer ? own : others)) return;
    if (isPlayer)
        contexts.playerData().CreateEntity().AddUpdateStats(PlayerProfile(contexts.playerData()).id().Value);
    else
        contexts.opponentData().CreateEntity().AddUpdateStats(OpponentProfile(contexts.opponentData()).id().Value);
    ClosePopup(popups, isPlayer ? others : own);
    // Faces would lie over it.
    for (const BubbleAlias face : {BubbleAlias::UserEmojiBubble, BubbleAlias::OpponentEmojiBubble})
        CloseBubble(popups, face);
    OpenPopup(popups, isPlayer ? own : others);
}

static const ViewInput input(ViewsLookup::PlayerProfileViewName, [](Contexts& contexts, HandleViewInputSystem& on) {
    on.OnClick(UserIcon, [&](const InputEventComponent& tap) {
        // View ids are text, so the number is converted: profile 42 answers to "42".
        const auto isOf = [&tap](const auto& profile) { return tap.ViewId == std::to_string(profile.id().Value); };
        // Whether a profile exists is tested before it is read. A tap that fits neither side does
        // nothing.
        if (IsPlayerProfileExist(contexts.playerData()) && isOf(PlayerProfile(contexts.playerData())))
            Toggle(contexts, true);
        else if (IsOpponentProfileExist(contexts.opponentData()) && isOf(OpponentProfile(contexts.opponentData())))
            Toggle(contexts, false);
    });
});

static const ViewInput profile(ViewsLookup::PlayerProfilePopupViewName,
                               [](Contexts& contexts, HandleViewInputSystem& on) {
                                   on.OnClick(ViewsLookup::PlayerProfilePopupView::CloseButton,
                                              [&] { CloseByButton(contexts.popup(), MatchPopup::PlayerProfile); });
                               });

/// What a side has achieved lies beside its portrait until the player taps elsewhere.
void GameStatsProfileFeature(ecs::Feature& statistics, Contexts& contexts) {
    statistics.On("CloseStatsProfileIfMissClickSystem", contexts.input(), {InputMatcher::MouseUp()},
                  [&](const InputEntity& tap) {
                      const MouseUpComponent& up = tap.mouseUp();
                      // Without this return a tap on the portrait could close the widget here, and
                      // Toggle would then find it closed and open it again.
                      if (up.TouchedView == ViewsLookup::PlayerProfileViewName && up.TouchedInput == UserIcon) return;
                      for (const PopupAlias alias : {MatchPopup::PlayerStatsWidget, MatchPopup::OpponentStatsWidget})
                          ClosePopup(contexts.popup(), alias);
                  });
}

}  // namespace game
