#pragma once

#include <functional>
#include <optional>

#include "engine/scene/Routine.h"
#include "engine/scene/SceneObject.h"
#include "events/LuckyHeistCardType.h"
#include "events/MinigameExitReason.h"
#include "events/lucky_heist/module/LuckyHeistConfiguration.h"

namespace engine {
class ClipPlayer;
}

namespace game::luckyheist {

class AudioManager;
class ILuckyHeistService;
class MainScreen;
class MinigameScreen;
class WinScreen;

/// Leads the player from the door to the safes, to the prize and to the next door, as long as the dynamite lasts.
class FlowManager final : public engine::Component {
public:
    static const engine::ComponentClass type;

    /// Told once: whatever happens later does nothing.
    using Exit = std::function<void(MinigameExitReason reason)>;

    /// The service must live as long as the scene.
    void Init(ILuckyHeistService& server, Exit exit);
    void ExitFeature(MinigameExitReason reason, const char* explanation);

private:
    void ShowMainScreen();
    void EnterLevel();
    void ShowMinigameScreen();
    engine::Routine MoveToGameplayRoutine();
    engine::Routine SafeOpenedRoutine(int safe);
    engine::Routine LevelWonRoutine(LuckyHeistCardType kind);
    engine::Routine CollectRoutine();
    engine::Routine EventTimerRoutine();
    /// Until the server has answered. When that takes long, the player sees it and may leave: the server keeps what was
    /// won. The caller keeps the function.
    engine::Routine BufferingRoutine(const std::function<bool()>& hasAnswered);

    /// Of this level or, once it is won, of the next.
    bool IsAtDoor() const;
    void PressExit();
    void OpenInfo();

    engine::Ref<AudioManager> _audioManager;
    engine::Ref<MainScreen> _main;
    engine::Ref<MinigameScreen> _minigame;
    engine::Ref<WinScreen> _win;
    /// What leads out and explains; the cards that do so; what asks for patience; what covers the change of screens.
    engine::Ref<engine::SceneObject> _overlay, _infoPanel, _buffering, _wiper;
    /// Takes the player up to the safes and back.
    engine::Ref<engine::ClipPlayer> _camera;

    ILuckyHeistService* _server = nullptr;
    Exit _exit;
    std::optional<LuckyHeistConfiguration> _config;
    /// The server has paid the prize of this level.
    bool _minigameFinished = false;
};

}  // namespace game::luckyheist
