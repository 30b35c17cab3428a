/*
 * Turns the state of the mouse into entities of the Input context, reacts to some of them, and
 * clears that context at the end of the frame. Mouse events carry the view and element they hit,
 * which lets a tap outside the open game menu close it. The block and keyboard features are added
 * after these systems. Entities that must outlast the cleanup need DontDestroy.
 */
#include "app/EngineServices.h"
#include "app/Features.h"
#include "app/ViewsLookup.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/Gameplay.h"
#include "contexts/Input.h"
#include "engine/scene/SceneObject.h"
#include "ui/input/InputBase.h"
#include "views/InGameMenuView.h"

namespace game {

// The left and top limits belong to the screen, the far ones do not: with x 0 and width 800, 799
// is on it and 800 is off.
static bool IsMouseOnScreen(DIContext& dI) {
    const engine::Vector2 position = dI.input()->mousePosition();
    const engine::Rectangle screen = dI.screen()->screenRect();
    return position.x >= screen.x && position.x < screen.x + screen.width && position.y >= screen.y &&
           position.y < screen.y + screen.height;
}

/// The view and the element that the mouse is on, or -1.
static std::pair<int, int> FindTouched(DIContext& dI, bool alsoBelow) {
    const engine::SceneObject* selected = dI.eventSystem()->selectedObject();
    // Parents come first, so a hit on a label inside a button counts as the button. The search in
    // the children is a second choice, and mouse down alone asks for it.
    InputBase* element = selected ? selected->GetComponentInParent<InputBase>() : nullptr;
    if (selected && !element && alsoBelow) element = selected->GetComponentInChildren<InputBase>();
    if (!element) return {-1, -1};
    return {element->ViewAlias(), ViewsLookup::GetIdByElement(element->ElementAlias)};
}

/// Whoever closes something when the player taps elsewhere learns here what was touched.
static void MouseFeature(ecs::Feature& mouse, Contexts& contexts) {
    // The lambdas outlive this function. They capture by reference, which holds because these are
    // references to longer-lived objects; a local value captured so would dangle.
    InputContext& input = contexts.input();
    DIContext& dI = contexts.dI();

    mouse.EachFrame("EveryFrameMouseUpCheckSystem", [&] {
        if (!dI.input()->isLeftMouseButtonUp() || !IsMouseOnScreen(dI)) return;
        const auto [view, element] = FindTouched(dI, false);
        input.CreateEntity().AddMouseUp(view, element);
    });
    mouse.EachFrame("EveryFrameMouseDownCheckSystem", [&] {
        if (!dI.input()->isLeftMouseButtonDown() || !IsMouseOnScreen(dI)) return;
        const auto [view, element] = FindTouched(dI, true);
        input.CreateEntity().AddMouseDown(view, element);
    });
    mouse.EachFrame("EveryFrameMouseScrollCheckSystem", [&] {
        if (dI.input()->isMouseScrolling() && IsMouseOnScreen(dI)) input.isMouseScroll(true);
    });
}

FeatureRules GameStatsProfileFeature, InputBlockFeature, InputKeyboardFeature;

/// What players do, apart from the elements of views: those stand beside their views, see ViewInput.
void InputFeatures(ecs::Feature& features, Contexts& contexts) {
    InputContext& input = contexts.input();

    // Lets the frames pass that BlockInput has asked for.
    features.On("InputBlockerSystem", input, {InputMatcher::InputBlocker()}, [](InputEntity& entity) {
        // Replacing the component is a change that this system hears of again, so the count runs
        // on by itself: 2, 1, 0. At 0 nothing is replaced, and it rests.
        const InputBlockerComponent blocker = entity.inputBlocker();
        if (blocker.BlockFramesLeft > 0) entity.ReplaceInputBlocker(blocker.BlockCaller, blocker.BlockFramesLeft - 1);
    });
    features.Add(MouseFeature, contexts);
    features.On("CloseMenuIfMissClickSystem", input, {InputMatcher::MouseUp()}, [&](const InputEntity& tap) {
        // A tap on no element has view -1, which differs from the menu's id and so closes the menu
        // too.
        GameplayContext& gameplay = contexts.gameplay();
        if (gameplay.hasGameMenu() && gameplay.gameMenu().IsOpened &&
            tap.mouseUp().TouchedView != ViewsLookup::InGameMenuViewName)
            gameplay.ReplaceGameMenu(false);
    });
    features.Add(GameStatsProfileFeature, contexts);
    // Kept by the feature, because the list must last from one frame to the next, after this
    // function has returned.
    auto& doomed = features.Keep<std::vector<ecs::WeakEntity>>();
    features.AtFrameEnd("CleanupInputContext", [&] {
        // Destroying comes before listing. An entity made in pass 1 is listed at the end of pass 1
        // and destroyed at the end of pass 2, so systems that run before its creator still get to
        // see it. In the opposite order it would go in the pass that listed it. The references are
        // weak, as an entity may be gone by then.
        for (const ecs::WeakEntity& entity : std::exchange(doomed, {}))
            if (entity.get()) entity.get()->Destroy();
        // DontDestroy is looked at here and not when destroying, so it has to be set before the
        // end of the entity's first pass.
        for (InputEntity& entity : input.entities())
            if (!entity.isDontDestroy()) doomed.emplace_back(entity);
    });
    features.On("ApplicationOpenUrlSystem", input, {InputMatcher::ApplicationOpenUrl()},
                [&](const InputEntity& entity) {
                    const std::string& url = entity.applicationOpenUrl().Url;
                    if (!url.empty()) contexts.dI().application()->OpenUrl(url);
                });
    AddFeatures(features, contexts, {InputBlockFeature, InputKeyboardFeature});
}

}  // namespace game
