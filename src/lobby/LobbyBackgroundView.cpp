/*
 * Two background pictures for the lobby, each following the LobbyBackgroundComponent of its own
 * kind. The base view only swaps its sprite when a picture arrives. The special view inherits that
 * and also watches which type of boards the lobby shows, fading its alpha between 0 and 1 to cover
 * or uncover what lies behind it.
 */
#include "app/DataGroup.h"
#include "contexts/GameInfo.h"
#include "contexts/GameResources.h"
#include "engine/animation/Tween.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Image.h"

namespace game {
namespace {

/// The view behind the boards: its own picture until the server has sent another.
class LobbyBackgroundView : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

    LobbyBackgroundView() : LobbyBackgroundView(LobbyBackgroundType::Regular) {}

    DataGroup<GameResourcesEntity, LobbyBackgroundComponent> LobbyBackground;

protected:
    // The kind is captured by value in the filter, so a view reacts to backgrounds of its own kind
    // and ignores the other's.
    explicit LobbyBackgroundView(LobbyBackgroundType kind)
        : LobbyBackground(*this, &LobbyBackgroundView::UpdatedLobbyBackground, ecs::GroupEvent::Added,
                          [kind](const GameResourcesEntity& background) {
                              return background.lobbyBackground().BackgroundType == kind;
                          }) {}

    engine::Image& image() const { return *object().GetComponent<engine::Image>(); }

private:
    void UpdatedLobbyBackground() {
        // A component without a picture changes nothing, so the sprite already shown stays.
        if (LobbyBackground && LobbyBackground->Background) image().sprite(LobbyBackground->Background);
    }
};

const engine::ComponentClass LobbyBackgroundView::type =
    engine::Describe<LobbyBackgroundView>("LobbyBackgroundView", {}, {}, &ReactiveViewBase::type);

/// The one of the special boards comes in over the other while the lobby shows them.
class LobbySpecialBoardsBackgroundView final : public LobbyBackgroundView {
public:
    static const engine::ComponentClass type;

    LobbySpecialBoardsBackgroundView() : LobbyBackgroundView(LobbyBackgroundType::Special) {}

    DataGroup<GameInfoEntity, SwitchLobbyTypeComponent> LobbyBoard{
        *this, &LobbySpecialBoardsBackgroundView::UpdatedLobbyBoard};

private:
    void ViewEnable() override {
        LobbyBackgroundView::ViewEnable();
        // Alpha must be 0 before the call below, which takes the current alpha as its starting
        // point. Special boards then fade in from nothing, and otherwise the fade runs from 0 to
        // 0.
        image().alpha(0);
        UpdatedLobbyBoard();
    }

    void UpdatedLobbyBoard() {
        // The comparison gives 1 or 0 as the target. Starting from the present alpha avoids a jump
        // when the type changes midway: at .4 on the way in, a turn back runs from .4 to 0, and
        // half way it stands at .2.
        const float from = image().alpha(), to = LobbyBoard && LobbyBoard->Type == LobbyBoardsType::SpecialBoards;
        engine::CancelTween(_fade);
        _fade = engine::StartTween(
            object(), {{.35f, [this, from, to](float share) { image().alpha(from + (to - from) * share); }}});
    }

    // Handle of the latest fade, cancelled before the next so that two don't write the alpha at
    // once.
    int _fade = 0;
};

const engine::ComponentClass LobbySpecialBoardsBackgroundView::type =
    engine::Describe<LobbySpecialBoardsBackgroundView>("LobbySpecialBoardsBackgroundView", {}, {},
                                                       &ReactiveViewBase::type);

}  // namespace
}  // namespace game
