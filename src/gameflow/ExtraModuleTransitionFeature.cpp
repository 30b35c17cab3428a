/*
 * Takes the player into a module and back by raising the step on a single entity. Each rule acts
 * at its own step, and GoOn moves to the next one, at once or when the popup, the scene or the
 * server is ready. A timer of 15 seconds, renewed at each step, ends the waiting: a way in is
 * given up, a way out goes on regardless. EnterModule and LeaveModule create the entity and the
 * last step destroys it, so its absence means that nobody is under way.
 */
#include "app/EngineServices.h"
#include "app/Features.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/GameFlow.h"
#include "contexts/Popup.h"
#include "contexts/View.h"
#include "engine/scene/Stage.h"
#include "gameflow/ExtraModules.h"
#include "gameflow/GameStates.h"
#include "gameflow/SceneName.h"
#include "popups/GamePopup.h"
#include "popups/PopupRequests.h"
#include "util/Logger.h"

/// An entity with ExtraModule is on its way into the module, as long as it has ExtraModuleUnwrapping, or out of it.
/// There is one at most.
namespace game {

using Entering = ExtraModuleUnwrapState;
using Leaving = ExtraModuleWrapState;

static const Logger logger("ExtraModuleTransition");

// Whatever isn't LuckyHeist counts as the treasure portal, so a new module needs a case here and
// in StateIn.
static const char* SceneOf(ExtraModule module) {
    return module == ExtraModule::LuckyHeist ? SceneName::LuckyHeist : SceneName::TreasurePortal;
}

static GameState StateIn(ExtraModule module) {
    return module == ExtraModule::LuckyHeist ? GameState::LuckyHeist : GameState::TreasurePortal;
}

static GameFlowEntity* FindWay(GameFlowContext& gameFlow) {
    return gameFlow.GetGroup(GameFlowMatcher::ExtraModule()).single();
}

static bool IsAt(const GameFlowEntity& way, Entering step) {
    return way.hasExtraModuleUnwrapping() && way.extraModuleUnwrapping().State == step;
}

static bool IsAt(const GameFlowEntity& way, Leaving step) {
    return way.hasExtraModuleWrapping() && way.extraModuleWrapping().State == step;
}

// Steps follow each other by number, without an upper bound: the rules for HidePreloader must end
// the way or turn it round instead of going on.
template <class TStep>
static TStep After(TStep step) {
    return static_cast<TStep>(static_cast<int>(step) + 1);
}

static void GoOn(GameFlowEntity& way) {
    if (way.hasExtraModuleUnwrapping())
        way.ReplaceExtraModuleUnwrapping(After(way.extraModuleUnwrapping().State));
    else
        way.ReplaceExtraModuleWrapping(After(way.extraModuleWrapping().State));
}

/// What the step waits for doesn't come. Who is leaving gets out all the same.
static void GiveUpStep(Contexts& contexts, GameFlowEntity& way) {
    // A way out that hangs skips the step, so a lost answer at Release can't keep the player
    // behind the preloader.
    if (way.hasExtraModuleWrapping()) return GoOn(way);
    logger.Error("There is no way into {0} at {1}.", way.extraModule().Name, way.extraModuleUnwrapping().State);
    way.Destroy();
    ClosePopup(contexts.popup(), GamePopup::Preloader);
    ShowInfoModalPopup(contexts.popup(), "The way there is blocked. Please try again in a moment.", "No way in", "OK");
}

bool EnterModule(GameFlowContext& gameFlow, ExtraModule module) {
    if (IsNotIn(gameFlow, GameState::Lobby) || FindWay(gameFlow)) return false;
    GameFlowEntity& way = gameFlow.CreateEntity();
    way.AddExtraModule(module);
    way.AddExtraModuleUnwrapping(Entering::ShowPreloader);
    return true;
}

void LeaveModule(GameFlowContext& gameFlow, ExtraModule module) {
    if (GameFlowEntity* way = FindWay(gameFlow)) {
        // Only a note for later: the rule for Entering::HidePreloader reads it when the module is
        // there.
        if (way->extraModule().Name == module) way->isExtraModuleExitAsked(true);
    } else if (IsIn(gameFlow, StateIn(module))) {
        GameFlowEntity& wayOut = gameFlow.CreateEntity();
        wayOut.AddExtraModule(module);
        wayOut.AddExtraModuleWrapping(Leaving::ShowPreloader);
    }
}

// Both directions trigger the rule; the type of the step picks the overload of IsAt, which lets
// through this one step.
template <class TStep>
static void AtStep(ecs::Feature& feature, std::string name, GameFlowContext& gameFlow, TStep step,
                   std::function<void(GameFlowEntity& way)> act) {
    feature.On(std::move(name), gameFlow,
               {GameFlowMatcher::ExtraModuleUnwrapping(), GameFlowMatcher::ExtraModuleWrapping()},
               [step, act = std::move(act)](GameFlowEntity& way) {
                   if (IsAt(way, step)) act(way);
               });
}

void OnModuleRefresh(ecs::Feature& feature, const std::string& name, GameFlowContext& gameFlow, ExtraModule module,
                     std::function<void()> refresh) {
    const auto act = [module, refresh = std::move(refresh)](const GameFlowEntity& way) {
        if (way.extraModule().Name == module) refresh();
    };
    // No rule below serves Preparation or Release. The refresh has to lead to EndModuleRefresh, or
    // the step lasts until the timer gives it up.
    AtStep(feature, name, gameFlow, Entering::Preparation, act);
    AtStep(feature, name, gameFlow, Leaving::Release, act);
}

void EndModuleRefresh(Contexts& contexts, ExtraModule module, bool isAnswered) {
    GameFlowEntity* way = FindWay(contexts.gameFlow());
    if (!way || way->extraModule().Name != module) return;
    // An answer that comes after the timer has given up must not push on a step that waits for
    // something else, such as a scene.
    if (!IsAt(*way, Entering::Preparation) && !IsAt(*way, Leaving::Release)) return;
    if (isAnswered)
        GoOn(*way);
    else
        GiveUpStep(contexts, *way);
}

/// The way from the lobby into an event with screens of its own, and back.
void ExtraModuleTransitionFeature(ecs::Feature& transitions, Contexts& contexts) {
    GameFlowContext& gameFlow = contexts.gameFlow();
    PopupContext& popups = contexts.popup();
    auto& scene = transitions.Keep<ISceneManager::SceneRef>();
    auto& change = transitions.Keep<engine::Subscription>();
    auto& patience = transitions.Keep<engine::Subscription>();

    const auto at = [&](std::string name, auto step, std::function<void(GameFlowEntity & way)> act) {
        AtStep(transitions, std::move(name), gameFlow, step, std::move(act));
    };
    // Callbacks come late, so they name the step they belong to: if the way has gone or moved on,
    // nothing happens. They copy this lambda, since the local one ends with the function.
    const auto goOnFrom = [&](auto step) {
        GameFlowEntity* way = FindWay(gameFlow);
        if (way && IsAt(*way, step)) GoOn(*way);
    };

    transitions.On("ExtraModuleStepSystem", gameFlow,
                   {GameFlowMatcher::ExtraModuleUnwrapping(), GameFlowMatcher::ExtraModuleWrapping()},
                   [&](const GameFlowEntity& way) {
                       static constexpr double Seconds = 15;
                       if (way.hasExtraModuleUnwrapping())
                           logger.Info("[ExtraModuleUnwrapping state: {0}]", way.extraModuleUnwrapping().State);
                       else
                           logger.Info("[ExtraModuleWrapping state: {0}]", way.extraModuleWrapping().State);
                       // Each step puts a new timer in the place of the last. After the way has
                       // ended, FindWay gives null and the timer does nothing.
                       patience = engine::Stage::current().After(Seconds, [&] {
                           if (GameFlowEntity* stuck = FindWay(gameFlow)) GiveUpStep(contexts, *stuck);
                       });
                   });

    const auto showPreloader = [&](GameFlowEntity&) { OpenPopup(popups, GamePopup::Preloader); };
    at("ShowScenePreloaderPopupSystem", Entering::ShowPreloader, showPreloader);
    at("ShowScenePreloaderPopupSystem", Leaving::ShowPreloader, showPreloader);
    transitions.EachFrame("HandlePreloaderPopupOpenedSystem", [&, goOnFrom] {
        // Waiting for both the blur and the popup hides the change of scenes. At most one of the
        // two calls finds its step, because a way has one direction at a time.
        if (!contexts.view().isBlured() || !IsShowingNow(popups, GamePopup::Preloader)) return;
        goOnFrom(Entering::ShowPreloader);
        goOnFrom(Leaving::ShowPreloader);
    });

    at("SceneLoaderUnwrapSystem", Entering::LoadScene, [&, goOnFrom](const GameFlowEntity& way) {
        ISceneManager& scenes = *contexts.dI().sceneManager();
        // Additive leaves the lobby's scene in place, so the way back only has to unload the
        // module.
        change = scenes.LoadSceneAsync(SceneOf(way.extraModule().Name), engine::SceneLoadMode::Additive)(
            [&, goOnFrom](const ISceneManager::SceneRef& loaded) {
                scene = loaded;
                goOnFrom(Entering::LoadScene);
            });
    });
    at("SwitchToSpecificGameStateUnwrapSystem", Entering::SwitchGameState, [&](GameFlowEntity& way) {
        gameFlow.ReplaceGameState(StateIn(way.extraModule().Name));
        GoOn(way);
    });
    at("HideScenePreloaderPopupSystem", Entering::HidePreloader, [&](GameFlowEntity& way) {
        // The player asked to leave while entering: the same entity turns round under the
        // preloader, which stays open. The old component goes first, because GoOn takes a way that
        // has it for one leading in.
        if (way.isExtraModuleExitAsked()) {
            way.RemoveExtraModuleUnwrapping();
            return way.AddExtraModuleWrapping(Leaving::ShowPreloader);
        }
        way.Destroy();
        ClosePopup(popups, GamePopup::Preloader);
    });

    at("SceneUnloadWrapSystem", Leaving::UnloadScene, [&, goOnFrom](const GameFlowEntity&) {
        change = contexts.dI().sceneManager()->UnloadSceneAsync(scene)(
            [goOnFrom](const auto&) { goOnFrom(Leaving::UnloadScene); });
    });
    at("SwitchToSpecificGameStateWrapSystem", Leaving::SwitchGameState, [&](GameFlowEntity& way) {
        gameFlow.ReplaceGameState(GameState::Lobby);
        GoOn(way);
    });
    at("HidePreloaderPopupWrapSystem", Leaving::HidePreloader, [&](GameFlowEntity& way) {
        // With the entity gone, EnterModule can start a new way.
        way.Destroy();
        ClosePopup(popups, GamePopup::Preloader);
    });
}

}  // namespace game
