#include "ui/input/InputFeatures.h"

#include "app/EngineServices.h"
#include "app/ViewsLookup.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/Gameplay.h"
#include "contexts/Input.h"
#include "engine/scene/SceneObject.h"
#include "ui/input/HandleInputSystem.h"
#include "ui/input/InputBase.h"
#include "ui/input/InputBlocking.h"
#include "ui/input/InputKeyboardFeature.h"

namespace game {
namespace {

/// Lets the frames pass that BlockInput has asked for.
class InputBlockerSystem final : public ecs::ReactiveSystem<InputEntity> {
public:
    explicit InputBlockerSystem(Contexts& contexts)
        : ReactiveSystem(contexts.input(), {InputMatcher::InputBlocker()}) {}

private:
    bool Filter(InputEntity& entity) override {
        return entity.hasInputBlocker() && entity.inputBlocker().BlockFramesLeft > 0;
    }

    void Execute(const Entities& entities) override {
        for (InputEntity& entity : entities) {
            const InputBlockerComponent blocker = entity.inputBlocker();
            entity.ReplaceInputBlocker(blocker.BlockCaller, blocker.BlockFramesLeft - 1);
        }
    }
};

/// Whoever closes something when the player taps elsewhere learns here what was touched.
class MouseCheckSystem : public ecs::System, public ecs::ExecutePhase {
public:
    explicit MouseCheckSystem(Contexts& contexts) : _input(contexts.input()), _dI(contexts.dI()) {}

    void Execute() final {
        const IInputService& mouse = *_dI.input();
        if (HasHappened(mouse) && IsOnScreen(mouse.mousePosition())) Tell();
    }

protected:
    InputBase* FindTouched(bool alsoBelow) const {
        const engine::SceneObject* selected = _dI.eventSystem()->selectedObject();
        if (!selected) return nullptr;
        InputBase* element = selected->GetComponentInParent<InputBase>();
        return element || !alsoBelow ? element : selected->GetComponentInChildren<InputBase>();
    }
    static int ElementOf(const InputBase& element) { return ViewsLookup::GetIdByElement(element.ElementAlias); }

    InputContext& _input;

private:
    virtual bool HasHappened(const IInputService& mouse) const = 0;
    virtual void Tell() = 0;

    bool IsOnScreen(engine::Vector2 position) const {
        const engine::Rectangle screen = _dI.screen()->screenRect();
        return position.x >= screen.x && position.x < screen.x + screen.width && position.y >= screen.y &&
               position.y < screen.y + screen.height;
    }

    DIContext& _dI;
};

class EveryFrameMouseUpCheckSystem final : public MouseCheckSystem {
    using MouseCheckSystem::MouseCheckSystem;

    bool HasHappened(const IInputService& mouse) const override { return mouse.isLeftMouseButtonUp(); }

    void Tell() override {
        InputBase* element = FindTouched(false);
        _input.CreateEntity().AddMouseUp(element ? element->ViewAlias() : -1, element ? ElementOf(*element) : -1);
    }
};

class EveryFrameMouseDownCheckSystem final : public MouseCheckSystem {
    using MouseCheckSystem::MouseCheckSystem;

    bool HasHappened(const IInputService& mouse) const override { return mouse.isLeftMouseButtonDown(); }

    void Tell() override {
        InputBase* element = FindTouched(true);
        _input.CreateEntity().AddMouseDown(element ? element->ViewAlias() : -1, element ? ElementOf(*element) : -1);
    }
};

class EveryFrameMouseScrollCheckSystem final : public MouseCheckSystem {
    using MouseCheckSystem::MouseCheckSystem;

    bool HasHappened(const IInputService& mouse) const override { return mouse.isMouseScrolling(); }
    void Tell() override { _input.isMouseScroll(true); }
};

class CloseMenuIfMissClickSystem final : public ecs::ReactiveSystem<InputEntity> {
public:
    explicit CloseMenuIfMissClickSystem(Contexts& contexts)
        : ReactiveSystem(contexts.input(), {InputMatcher::MouseUp()}), _gameplay(contexts.gameplay()) {}

private:
    bool Filter(InputEntity& entity) override {
        return entity.hasMouseUp() && _gameplay.hasGameMenu() && _gameplay.gameMenu().IsOpened;
    }

    void Execute(const Entities& entities) override {
        const auto isOnMenu = [](const InputEntity& entity) {
            return entity.mouseUp().TouchedView == ViewsLookup::InGameMenuViewName;
        };
        if (std::ranges::none_of(entities, isOnMenu)) _gameplay.ReplaceGameMenu(false);
    }

    GameplayContext& _gameplay;
};

class CleanupInputContext final : public ecs::System, public ecs::CleanupPhase {
public:
    explicit CleanupInputContext(Contexts& contexts) : _context(contexts.input()) {}

    void Cleanup() override {
        for (const ecs::WeakEntity& entity : std::exchange(_queueToDestroy, {}))
            if (entity.get()) entity.get()->Destroy();
        for (InputEntity& entity : _context.entities())
            if (!entity.isDontDestroy()) _queueToDestroy.emplace_back(entity);
    }

private:
    InputContext& _context;
    std::vector<ecs::WeakEntity> _queueToDestroy;
};

class ApplicationOpenUrlSystem final : public ecs::ReactiveSystem<InputEntity> {
public:
    explicit ApplicationOpenUrlSystem(Contexts& contexts)
        : ReactiveSystem(contexts.input(), {InputMatcher::ApplicationOpenUrl()}), _dI(contexts.dI()) {}

private:
    bool Filter(InputEntity& entity) override {
        return entity.hasApplicationOpenUrl() && !entity.applicationOpenUrl().Url.empty();
    }

    void Execute(const Entities& entities) override {
        for (const InputEntity& entity : entities) _dI.application()->OpenUrl(entity.applicationOpenUrl().Url);
    }

    DIContext& _dI;
};

}  // namespace

InputFeatures::InputFeatures(Contexts& contexts) {
    Add<HandleInputSystem>(contexts);
    Add<InputBlockerSystem>(contexts);
    Add<EveryFrameMouseUpCheckSystem>(contexts);
    Add<EveryFrameMouseDownCheckSystem>(contexts);
    Add<EveryFrameMouseScrollCheckSystem>(contexts);
    Add<CloseMenuIfMissClickSystem>(contexts);
    Add<CleanupInputContext>(contexts);
    Add<ApplicationOpenUrlSystem>(contexts);
    Add<InputBlockFeature>(contexts);
    Add<InputKeyboardFeature>(contexts);
}

}  // namespace game
