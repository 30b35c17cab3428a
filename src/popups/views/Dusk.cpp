#include <algorithm>

#include "contexts/Contexts.h"
#include "contexts/GameFlow.h"
#include "contexts/Gameplay.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Stage.h"
#include "engine/ui/Image.h"
#include "gameflow/GameStates.h"
#include "popups/views/PopupView.h"

namespace game {
namespace {

/// After a match one popup follows the other until the player leaves the table.
bool IsMatchOver(Contexts& contexts) {
    return IsIn(contexts.gameFlow(), GameState::Gameplay) && contexts.gameplay().hasMatchResult();
}

/// The lobby has more to show, or first brings the board to the middle that a popup has led to.
bool IsMoreToCome(GameFlowContext& gameFlow) {
    return IsIn(gameFlow, GameState::Lobby) &&
           (!IsLobbyQuiet(gameFlow) || gameFlow.GetGroup(GameFlowMatcher::BoardUnlocked()).count() > 0);
}

/// Between popups that follow one another the screen stays dark: it grows light a moment after the last one has gone.
class Dusk final : public engine::Component, public engine::LateFrameHook {
public:
    static const engine::ComponentClass type;

private:
    void OnLateFrame() override {
        constexpr float seconds = .2f;
        float dim = 0;
        for (const PopupView* popup : object().parent()->GetComponentsInChildren<PopupView>())
            if (const engine::SceneObject* ground = popup->object().Find("Dim"))
                dim = std::max(dim, ground->GetComponent<engine::Graphic>()->alpha());
        const float passed = engine::Stage::current().clock().deltaTime();
        _waited = dim < _darkness ? _waited + passed : 0;
        // On the way home there is time for the lobby's first hint.
        if (IsMatchOver(Contexts::sharedInstance())) _waited = -.3f;
        _calm = IsMoreToCome(Contexts::sharedInstance().gameFlow()) ? 0 : std::min(_calm + passed, _waited);
        const bool isOver = _calm > .3f || _waited > .6f;
        _darkness = std::max(dim, isOver ? _darkness - passed / seconds : _darkness);
        object().GetComponent<engine::Image>()->alpha(_darkness - dim);
    }

    float _darkness = 0, _waited = 0, _calm = 0;
};

const engine::ComponentClass Dusk::type = engine::Describe<Dusk>("Dusk");

}  // namespace
}  // namespace game
