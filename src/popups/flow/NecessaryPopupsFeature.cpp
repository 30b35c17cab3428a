#include "popups/flow/NecessaryPopupsFeature.h"

#include "contexts/Cleanup.h"
#include "contexts/Contexts.h"
#include "contexts/EventHandlers.h"
#include "contexts/GameResources.h"
#include "contexts/Gameplay.h"
#include "popups/flow/PopupLoadingFeature.h"

namespace game {
namespace {

class StartLoadNecessariesGameplayPopupsSystem final : public ecs::ReactiveSystem<GameplayEntity> {
public:
    explicit StartLoadNecessariesGameplayPopupsSystem(Contexts& contexts)
        : ReactiveSystem(contexts.gameplay(), {GameplayMatcher::StartMatchFlow()}), _contexts(contexts) {}

private:
    bool Filter(GameplayEntity& entity) override {
        return entity.hasStartMatchFlow() && entity.startMatchFlow().State == StartMatchState::LoadResources;
    }

    void Execute(const Entities&) override {
        GameResourcesContext& resources = _contexts.gameResources();
        std::vector<PopupAlias> missing = resources.gameplayNecessariesPopups().List;
        std::erase_if(missing, [&](PopupAlias alias) { return IsPopupLoaded(_contexts.eventHandlers(), alias); });
        resources.ReplaceGameplayNecessariesPopups(missing);
        for (const PopupAlias alias : missing) PreloadPopup(_contexts, alias);
        if (missing.empty()) _contexts.gameplay().CreateEntity().isReadyToNextStepOfStartMatchFlow(true);
    }

    Contexts& _contexts;
};

class CompleteLoadNecessariesGameplayPopupsSystem final : public ecs::ReactiveSystem<CleanupEntity> {
public:
    explicit CompleteLoadNecessariesGameplayPopupsSystem(Contexts& contexts)
        : ReactiveSystem(contexts.cleanup(), {CleanupMatcher::LoadPopupRequest()}), _contexts(contexts) {}

private:
    bool Filter(CleanupEntity& loaded) override {
        return loaded.hasLoadPopupRequest() && _contexts.gameResources().hasGameplayNecessariesPopups();
    }

    void Execute(const Entities& loaded) override {
        GameResourcesContext& resources = _contexts.gameResources();
        std::vector<PopupAlias> missing = resources.gameplayNecessariesPopups().List;
        const std::size_t before = missing.size();
        for (const CleanupEntity& popup : loaded) std::erase(missing, popup.loadPopupRequest().TargetPopup);
        if (missing.size() == before) return;
        resources.ReplaceGameplayNecessariesPopups(missing);
        if (missing.empty()) _contexts.gameplay().CreateEntity().isReadyToNextStepOfStartMatchFlow(true);
    }

    Contexts& _contexts;
};

}  // namespace

NecessaryPopupsFeature::NecessaryPopupsFeature(Contexts& contexts) {
    Add<StartLoadNecessariesGameplayPopupsSystem>(contexts);
    Add<CompleteLoadNecessariesGameplayPopupsSystem>(contexts);
}

}  // namespace game
