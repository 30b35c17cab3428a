#include "ui/input/InputKeyboardFeature.h"

#include "app/BuildSettings.h"
#include "contexts/Contexts.h"
#include "contexts/Input.h"
#include "contexts/Popup.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Stage.h"
#include "engine/ui/EventSystem.h"
#include "popups/PopupRequests.h"

namespace game {
namespace {

class InitKeyboardInputComponentSystem final : public ecs::System, public ecs::InitializePhase {
public:
    explicit InitKeyboardInputComponentSystem(Contexts& contexts) : _input(contexts.input()) {}

    void Initialize() override {
        _input.ReplaceKeyboardBuffer("");
        _input.keyboardBufferEntity()->isDontDestroy(true);
    }

private:
    InputContext& _input;
};

class HandleKeyboardInputSystem final : public ecs::ReactiveSystem<InputEntity> {
public:
    explicit HandleKeyboardInputSystem(Contexts& contexts)
        : ReactiveSystem(contexts.input(), {InputMatcher::KeyboardEvent()}), _input(contexts.input()) {}

private:
    bool Filter(InputEntity& entity) override { return entity.hasKeyboardEvent(); }

    void Execute(const Entities& entities) override {
        constexpr std::size_t length = 12;
        for (InputEntity& entity : entities) {
            if (!_input.hasKeyboardBuffer() || entity.keyboardEvent().Processed) continue;
            const std::string& typed = _input.keyboardBuffer().Value;
            _input.ReplaceKeyboardBuffer((typed.size() < length ? typed : typed.substr(1, length - 1)) +
                                         entity.keyboardEvent().Key);
            entity.ReplaceKeyboardEvent("", true);
        }
    }

    InputContext& _input;
};

class CommandSystem : public ecs::ReactiveSystem<InputEntity> {
protected:
    CommandSystem(Contexts& contexts, std::string word)
        : ReactiveSystem(contexts.input(), {InputMatcher::KeyboardBuffer()}),
          _contexts(contexts),
          _word(std::move(word)) {}

    Contexts& _contexts;

private:
    virtual void Run() = 0;

    bool Filter(InputEntity& entity) final {
        return entity.hasKeyboardBuffer() && entity.keyboardBuffer().Value.find(_word) != std::string::npos;
    }
    void Execute(const Entities&) final {
        Run();
        _contexts.input().ReplaceKeyboardBuffer("");
    }

    const std::string _word;
};

class HandleInputKeyCloseButtonSystem final : public CommandSystem {
public:
    explicit HandleInputKeyCloseButtonSystem(Contexts& contexts) : CommandSystem(contexts, "close-btn") {}

private:
    void Run() override {
        for (const PopupEntity& popup : _contexts.popup().GetGroup(PopupMatcher::PopupRequest()).entities()) {
            if (!popup.popupRequest().Show) continue;
            ClosePopup(_contexts.popup(), popup.popupRequest().Alias, *this);
            return;
        }
    }
};

class HandleInputKeyOpenSettingsSystem final : public CommandSystem {
public:
    explicit HandleInputKeyOpenSettingsSystem(Contexts& contexts) : CommandSystem(contexts, "open-stgs") {}

private:
    void Run() override { OpenPopup(_contexts.popup(), PopupAlias::Settings, *this); }
};

/// Tells what is typed, wherever that is.
class InputKeyCatcher final : public engine::Component, public engine::LateFrameHook {
public:
    void OnLateFrame() override {
        const std::string& typed = engine::EventSystem::current().typed();
        if (!typed.empty()) Contexts::sharedInstance().input().CreateEntity().AddKeyboardEvent(typed, false);
    }
};

/// Tells the back key, once a second at most.
class KeyboardHandleManager final : public engine::Component, public engine::FrameHook {
public:
    void OnFrame() override {
        const engine::Clock& clock = engine::Stage::current().clock();
        const bool isPressed = engine::EventSystem::current().wentDown(engine::Key::Escape);
        if (!isPressed || !clock.isPast(_backButtonCooldown)) return;
        _backButtonCooldown = clock.time() + 1;
        Contexts::sharedInstance().input().CreateEntity().isBackButton(true);
    }

private:
    void OnCreated() override { enabled(BuildSettings::CurrentPlatform() == BuildPlatform::Android); }

    double _backButtonCooldown = 0;
};

const engine::ComponentClass classes[] = {engine::Describe<InputKeyCatcher>("InputKeyCatcher"),
                                          engine::Describe<KeyboardHandleManager>("KeyboardHandleManager")};

}  // namespace

InputKeyboardFeature::InputKeyboardFeature(Contexts& contexts) {
    Add<InitKeyboardInputComponentSystem>(contexts);
    Add<HandleKeyboardInputSystem>(contexts);
    Add<HandleInputKeyCloseButtonSystem>(contexts);
    Add<HandleInputKeyOpenSettingsSystem>(contexts);
}

}  // namespace game
