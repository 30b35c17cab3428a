/*
 * Fills the popup that announces a newly opened board and answers its two buttons. PopupUpdated
 * copies the board's name, picture and first-board flag from the popup entity into the scene. The
 * input handlers at the end work on the contexts alone: one closes the popup, the other goes
 * through PlayNewBoard, which closes it and then puts a StartLevelComponent into the game flow for
 * the same board.
 */
#include "contexts/GameFlow.h"
#include "contexts/Gameplay.h"
#include "contexts/Popup.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "popups/LobbyPopup.h"
#include "popups/PopupRequests.h"
#include "popups/views/PopupView.h"
#include "ui/input/HandleViewInputSystem.h"
#include "util/Format.h"
#include "views/LevelUnlockedPopupView.h"

namespace game {
namespace {

/// "Mossford board", but just "The Card Room": a name with its own article needs no more.
std::string GetBoardNameFormat(const std::string& levelName) {
    // The space after "The" counts: "Theatre Row" doesn't match and becomes "Theatre Row board".
    return levelName.starts_with("The ") ? levelName : Format("{0} board", levelName);
}

// The popup closes in any case, but a start is put only when none is there yet, so a second press
// leaves the pending one as it was.
void PlayNewBoard(Contexts& contexts) {
    ClosePopup(contexts.popup(), LobbyPopup::LevelUnlocked);
    if (contexts.gameFlow().hasStartLevel()) return;
    for (GameplayEntity& board : contexts.gameplay().GetGroup(GameplayMatcher::LevelInfo()).entities()) board.Destroy();
    const PopupEntity* popup = GetPopupEntity(contexts.popup(), LobbyPopup::LevelUnlocked);
    if (popup && popup->hasLevelInfo())
        contexts.gameFlow().Put(StartLevelComponent{.LevelKey = popup->levelInfo().Index,
                                                    .NeedBoardDescriptionPopup = true,
                                                    .IsAchievements = popup->levelInfo().IsAchievements});
}

/// A board has opened to the player.
class LevelUnlockedPopup final : public PopupView {
public:
    static const engine::ComponentClass type;

    PopupAlias GetPopupAlias() const override { return LobbyPopup::LevelUnlocked; }

private:
    void PopupUpdated(const PopupRequestComponent& request, PopupEntity& popup) override {
        PopupView::PopupUpdated(request, popup);
        // The texts and the picture come from three components of the popup entity. If one of them
        // is absent, or the request is to hide, the scene keeps what it showed before.
        if (!request.Show || !popup.hasLevelIconResource() || !popup.hasLevelInfo() || !popup.hasBoardUnlocked())
            return;
        _levelNameText->text(GetBoardNameFormat(popup.levelInfo().Name));
        _levelImage->sprite(popup.levelIconResource().Icon);
        // The flag is turned round: IsFirstLevel true hides the container, false shows it.
        _bragContainer->SetActive(!popup.boardUnlocked().IsFirstLevel);
    }

    engine::Ref<engine::Image> _levelImage;
    engine::Ref<engine::Text> _levelNameText;
    /// Not for the very first board.
    engine::Ref<engine::SceneObject> _bragContainer;
};

const engine::ComponentClass LevelUnlockedPopup::type =
    engine::Describe<LevelUnlockedPopup>("LevelUnlockedPopup",
                                         {{"picture", &LevelUnlockedPopup::_levelImage},
                                          {"board-name", &LevelUnlockedPopup::_levelNameText},
                                          {"brag", &LevelUnlockedPopup::_bragContainer}},
                                         {}, &PopupView::type);

// The handlers live outside the view class, so they look the popup up by its alias and need no
// view instance.
const ViewInput input(ViewsLookup::LevelUnlockedPopupViewName, [](Contexts& contexts, HandleViewInputSystem& on) {
    on.OnClick(ViewsLookup::LevelUnlockedPopupView::CloseButton,
               [&] { CloseByButton(contexts.popup(), LobbyPopup::LevelUnlocked); });
    on.OnClick(ViewsLookup::LevelUnlockedPopupView::PlayNewBoard, [&] { PlayNewBoard(contexts); });
});

}  // namespace
}  // namespace game
