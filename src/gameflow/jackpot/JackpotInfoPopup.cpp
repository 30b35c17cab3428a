/*
 * Opens a popup about a board's jackpot from the button on the board's card, and starts the board
 * from there. The card's view id travels with the popup's data and becomes the view id of the
 * popup, so that a click on Play brings the same board back. The popup gives way to nearly
 * everything: the end of a tap closes it, and so does another popup that is shown.
 */
#include "app/Features.h"
#include "contexts/Contexts.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/Popup.h"
#include "contexts/private/JackpotInfoPopupData.h"
#include "engine/scene/Fields.h"
#include "gameinfo/LevelInfos.h"
#include "popups/GamePopup.h"
#include "popups/LobbyPopup.h"
#include "popups/PopupRequests.h"
#include "popups/views/PopupView.h"
#include "ui/input/HandleViewInputSystem.h"
#include "views/JackpotInfoPopupView.h"
#include "views/LobbyLevelIconListViewItemView.h"

namespace game {
namespace {

/// What a board's jackpot is. Its view id is the board's index.
class JackpotInfoPopupView final : public PopupView {
public:
    static const engine::ComponentClass type;
    PopupAlias GetPopupAlias() const override { return LobbyPopup::JackpotInfo; }

private:
    void PopupUpdated(const PopupRequestComponent& request, PopupEntity& popup) override {
        // An update may come before the data has been put on the popup; the view then keeps its id
        // and its button as they are.
        if (const auto* board = popup.Find<JackpotInfoPopupData>()) {
            ViewId = board->SelectedLevelId;
            // A locked board can't be started, so its popup only informs.
            _play->SetActive(!board->IsLocationLocked);
        }
        PopupView::PopupUpdated(request, popup);
    }

    engine::Ref<engine::SceneObject> _play;
};

}  // namespace

const engine::ComponentClass JackpotInfoPopupView::type = engine::Describe<JackpotInfoPopupView>(
    "JackpotInfoPopupView", {{"play", &JackpotInfoPopupView::_play}}, {}, &PopupView::type);

static const ViewInput card(ViewsLookup::LobbyLevelIconListViewItemViewName, [](Contexts& contexts,
                                                                                HandleViewInputSystem& on) {
    on.OnClick(ViewsLookup::LobbyLevelIconListViewItemView::JackpotInfoButton, [&](const InputEventComponent& click) {
        // A board that isn't found counts as unlocked. Play looks it up again and does nothing
        // without it.
        const GameInfoEntity* board = GetLevelInfo(contexts.gameInfo(), click.ViewId);
        if (PopupEntity* popup = OpenPopup(contexts.popup(), LobbyPopup::JackpotInfo))
            popup->Put(JackpotInfoPopupData{click.ViewId, board && board->hasLevelInfoLock()});
    });
});

static const ViewInput info(ViewsLookup::JackpotInfoPopupViewName, [](Contexts& contexts, HandleViewInputSystem& on) {
    // By a key: no finger comes up.
    on.OnClick(ViewsLookup::JackpotInfoPopupView::CloseButton,
               [&] { ClosePopup(contexts.popup(), LobbyPopup::JackpotInfo); });
    // Nothing closes the popup here, as the end of the same tap does that in
    // HandleJackpotInfoPopupAnyInputSystem.
    on.OnClick(ViewsLookup::JackpotInfoPopupView::Play, [&](const InputEventComponent& click) {
        if (const GameInfoEntity* board = GetLevelInfo(contexts.gameInfo(), click.ViewId))
            contexts.gameFlow().Put(StartLevelComponent{.LevelKey = click.ViewId,
                                                        .NeedBoardDescriptionPopup = true,
                                                        .IsAchievements = board->levelInfo().IsAchievements});
    });
});

/// It makes room for whatever comes next: any tap closes it, and any other popup.
void JackpotInfoPopupFeature(ecs::Feature& info, Contexts& contexts) {
    info.On("HandleJackpotInfoPopupAnyInputSystem", contexts.input(), {InputMatcher::MouseUp()},
            [&](const InputEntity& tap) {
                // The tap that opens the popup ends on this button; without the exception it would
                // close at once what it has just opened.
                if (tap.mouseUp().TouchedInput != ViewsLookup::LobbyLevelIconListViewItemView::JackpotInfoButton)
                    ClosePopup(contexts.popup(), LobbyPopup::JackpotInfo);
            });
    info.On("CloseJackpotPopupByAnyOtherPopupSystem", contexts.popup(), {PopupMatcher::PopupRequest()},
            [&](const PopupEntity& popup) {
                // Only requests to show count. The popup's own is left out, or it would close
                // itself on opening; one for LobbyPopup::Welcome, for example, closes it.
                const auto [alias, isShown] = popup.popupRequest();
                // Waiting shows while it is loaded itself.
                if (isShown && !AreEquals(alias, {LobbyPopup::JackpotInfo, GamePopup::Waiting}))
                    ClosePopup(contexts.popup(), LobbyPopup::JackpotInfo);
            });
}

}  // namespace game
