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

/// Between popups that follow one another the screen stays dark: it grows light a moment after the last one has gone.
class Dusk final : public engine::Component, public engine::LateFrameHook {
public:
    static const engine::ComponentClass type;

private:
    void OnLateFrame() override {
        constexpr float seconds = .3f;
        // The lobby first brings the board to the middle that a popup has led to.
        const float pause = IsIn(Contexts::sharedInstance().gameFlow(), GameState::Lobby) ? .6f : .3f;
        float dim = 0;
        for (const PopupView* popup : object().parent()->GetComponentsInChildren<PopupView>())
            if (const engine::SceneObject* ground = popup->object().Find("Dim"))
                dim = std::max(dim, ground->GetComponent<engine::Graphic>()->alpha());
        const float passed = engine::Stage::current().clock().deltaTime();
        _waited = dim < _darkness && !IsMatchOver(Contexts::sharedInstance()) ? _waited + passed : 0;
        _darkness = std::max(dim, _waited > pause ? _darkness - passed / seconds : _darkness);
        object().GetComponent<engine::Image>()->alpha(_darkness - dim);
    }

    float _darkness = 0, _waited = 0;
};

const engine::ComponentClass Dusk::type = engine::Describe<Dusk>("Dusk");

}  // namespace
}  // namespace game
