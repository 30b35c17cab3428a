/*
 * Collects typed text in a short buffer and runs an action when a command word turns up in it. One
 * component turns typed text into KeyboardEvent entities, Remember moves them into the buffer, and
 * the systems made by OnWord search it after each change. The back key takes a separate path: it
 * becomes a BackButton entity that nothing here handles.
 */
#include "app/BuildSettings.h"
#include "contexts/Contexts.h"
#include "contexts/Input.h"
#include "contexts/Popup.h"
#include "ecs/Systems.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Stage.h"
#include "engine/ui/EventSystem.h"
#include "popups/PlatformPopup.h"
#include "popups/PopupRequests.h"

namespace game {
namespace {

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
        // A press at 10.0 s sets this to 11.0; presses until then are dropped, not put off.
        _backButtonCooldown = clock.time() + 1;
        Contexts::sharedInstance().input().CreateEntity().isBackButton(true);
    }

private:
    // The component is off on iOS, so no BackButton entity comes from it there.
    void OnCreated() override { enabled(BuildSettings::CurrentPlatform() != BuildPlatform::iOS); }

    double _backButtonCooldown = 0;
};

const engine::ComponentClass classes[] = {engine::Describe<InputKeyCatcher>("InputKeyCatcher"),
                                          engine::Describe<KeyboardHandleManager>("KeyboardHandleManager")};

}  // namespace

// Moves a typed key to the end of the buffer. When keys come one at a time it holds at most 12
// characters: from a full one the oldest goes, 11 stay, and the new one makes 12 again. Both
// command words have 9, so they fit; a longer word than 12 would need a larger length.
static void Remember(InputContext& input, InputEntity& typed) {
    constexpr std::size_t length = 12;
    if (!input.hasKeyboardBuffer() || typed.keyboardEvent().Processed) return;
    const std::string& before = input.keyboardBuffer().Value;
    input.ReplaceKeyboardBuffer((before.size() < length ? before : before.substr(1, length - 1)) +
                                typed.keyboardEvent().Key);
    // This replacement sets off the same system again. Processed makes that second call return at
    // the check above; without it each key would be added over and over.
    typed.ReplaceKeyboardEvent("", true);
}

static void OnWord(ecs::Feature& keyboard, std::string name, Contexts& contexts, std::string word,
                   std::function<void()> action) {
    keyboard.On(std::move(name), contexts.input(), {InputMatcher::KeyboardBuffer()},
                [&contexts, word = std::move(word), action = std::move(action)](const InputEntity& typed) {
                    // The word may stand anywhere in the buffer, so what was typed before it does
                    // no harm.
                    if (typed.keyboardBuffer().Value.find(word) == std::string::npos) return;
                    action();
                    // Otherwise a word of 9 characters would stay in the buffer of 12 for up to
                    // three more keys, and each would run the action again.
                    contexts.input().ReplaceKeyboardBuffer("");
                });
}

static void CloseAnyPopup(PopupContext& popups) {
    // Requests that are not shown are passed over. It returns right after the first close, so the
    // group is not walked on once ClosePopup may have changed it.
    for (const PopupEntity& popup : popups.GetGroup(PopupMatcher::PopupRequest()).entities())
        if (popup.popupRequest().Show) return void(ClosePopup(popups, popup.popupRequest().Alias));
}

/// Words that can be typed anywhere.
void InputKeyboardFeature(ecs::Feature& keyboard, Contexts& contexts) {
    InputContext& input = contexts.input();

    keyboard.AtStart("InitKeyboardInputComponentSystem", [&] {
        input.ReplaceKeyboardBuffer("");
        // The cleanup of the Input context would otherwise destroy the buffer, and Remember
        // ignores keys while there is none.
        input.keyboardBufferEntity()->isDontDestroy(true);
    });
    keyboard.On("HandleKeyboardInputSystem", input, {InputMatcher::KeyboardEvent()},
                [&](InputEntity& typed) { Remember(input, typed); });
    OnWord(keyboard, "HandleInputKeyCloseButtonSystem", contexts, "close-btn",
           [&] { CloseAnyPopup(contexts.popup()); });
    OnWord(keyboard, "HandleInputKeyOpenSettingsSystem", contexts, "open-stgs",
           [&] { OpenPopup(contexts.popup(), PlatformPopup::Settings); });
}

}  // namespace game
