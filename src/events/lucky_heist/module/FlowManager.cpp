/*
 * Runs the heist from Init to a single exit, as a loop of door, safes and win. The main screen
 * leads through MoveToGameplayRoutine to the safes; a won level leads through LevelWonRoutine and
 * CollectRoutine back to the door. _config describes the current level and is replaced whole when
 * the server opens the next. _minigameFinished is set once the server has confirmed a win, which
 * may be before or after the player collects. The overlay and the buffering sign also act as
 * state: EventTimerRoutine reads both before it ends the event.
 */
#include "events/lucky_heist/module/FlowManager.h"

#include "backend/records/LuckyHeistOpenLevelResponse.h"
#include "backend/records/LuckyHeistOpenedCardResponse.h"
#include "backend/records/LuckyHeistResponse.h"
#include "backend/reports/BIAttributes.h"
#include "engine/Log.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/scene/Fields.h"
#include "events/lucky_heist/module/AudioManager.h"
#include "events/lucky_heist/module/ILuckyHeistService.h"
#include "events/lucky_heist/module/MainScreen.h"
#include "events/lucky_heist/module/MinigameScreen.h"
#include "events/lucky_heist/module/WinScreen.h"

namespace game::luckyheist {

/// Until the win is shown, and until the wipe covers everything.
static constexpr float ShowDelay = 1, WipeTime = 2;

const engine::ComponentClass FlowManager::type =
    engine::Describe<FlowManager>("FlowManager",
                                  {{"sounds", &FlowManager::_audioManager},
                                   {"main", &FlowManager::_main},
                                   {"minigame", &FlowManager::_minigame},
                                   {"win", &FlowManager::_win},
                                   {"overlay", &FlowManager::_overlay},
                                   {"info", &FlowManager::_infoPanel},
                                   {"buffering", &FlowManager::_buffering},
                                   {"wiper", &FlowManager::_wiper},
                                   {"camera", &FlowManager::_camera}},
                                  {{"EnterLevel", &FlowManager::EnterLevel},
                                   {"PressExit", &FlowManager::PressExit},
                                   {"OpenInfo", &FlowManager::OpenInfo}});

namespace {

/// What the server says, for a routine that waits for it. It may come when the routine is long gone.
template <class TResponse>
class Answer {
public:
    ILuckyHeistService::Callback<TResponse> Receive() const {
        // The callback shares ownership of the slot, so a late answer still has somewhere to be
        // written when the routine's Answer is destroyed.
        return [answer = _answer](auto response) { *answer = std::move(response); };
    }
    std::function<bool()> HasArrived() const {
        return [answer = _answer] { return answer->has_value(); };
    }
    /// Null if the request has failed.
    const TResponse* get() const { return _answer->value().get(); }

private:
    using Response = std::shared_ptr<const TResponse>;
    // An empty optional means that nothing has come yet, a null pointer inside it that the request
    // has failed. So get may be called only once HasArrived gives true.
    std::shared_ptr<std::optional<Response>> _answer = std::make_shared<std::optional<Response>>();
};

/// Why it can't be played.
std::string FaultOf(const LuckyHeistConfigurationResponse* configuration) {
    return configuration ? Validate(*configuration) : "response configuration is null.";
}

}  // namespace

void FlowManager::Init(ILuckyHeistService& server, Exit exit) {
    _server = &server;
    _exit = std::move(exit);
    const auto response = server.GetConfig();
    const LuckyHeistConfigurationResponse* configuration = response ? response->Configuration.get() : nullptr;
    if (const std::string fault = FaultOf(configuration); !fault.empty())
        return ExitFeature(configuration ? MinigameExitReason::BadResponse : MinigameExitReason::NullConfig,
                           fault.c_str());
    _config.emplace(*configuration);
    if (_config->IsOver()) return ExitFeature(MinigameExitReason::DurationOver, "duration of the event is over.");
    _overlay->SetActive(true);
    StartRoutine(EventTimerRoutine());
    if (_config->IsInMainScreen())
        ShowMainScreen();
    else
        ShowMinigameScreen();
}

void FlowManager::ExitFeature(MinigameExitReason reason, const char* explanation) {
    if (!_exit) return;
    engine::LogInfo(std::string("Lucky Heist exit conditions: ") + explanation);
    StopRoutines();
    _overlay->SetActive(false);
    _buffering->SetActive(false);
    _minigame->BlockSafeButtons();
    // Cleared before the call, so an exit requested from inside the callback finds it empty and
    // returns.
    std::exchange(_exit, nullptr)(reason);
}

/// Whoever has enough dynamite goes on at once.
void FlowManager::ShowMainScreen() {
    _win->Hide();
    // Asked before the minigame is switched off: the camera moves out only if the safes were on
    // screen.
    if (_minigame->object().activeSelf()) _camera->Play("out");
    _minigame->object().SetActive(false);
    _main->Show(*_config);
    _overlay->SetActive(true);
    if (_config->CanEnterLevel()) EnterLevel();
}

void FlowManager::EnterLevel() { StartRoutine(MoveToGameplayRoutine()); }

engine::Routine FlowManager::MoveToGameplayRoutine() {
    // While the overlay is off EventTimerRoutine can't end the event, so a door that is being
    // opened isn't cut short.
    _overlay->SetActive(false);
    const Answer<LuckyHeistOpenLevelResponse> answer;
    // Sent before the fuse burns, so the animation and the request run at the same time.
    _server->SendOpenLevel(answer.Receive());
    co_await _main->BurnFuse();
    const std::function<bool()> hasAnswered = answer.HasArrived();
    co_await BufferingRoutine(hasAnswered);
    _overlay->SetActive(true);
    const LuckyHeistOpenLevelResponse* response = answer.get();
    const std::string fault = FaultOf(response && response->Success ? response->Configuration.get() : nullptr);
    if (!fault.empty()) {
        engine::LogWarning(fault);
        _main->ShowFuseOut();
        co_return;
    }
    _config.emplace(*response->Configuration);
    // The safes are shown before the door blows up, and the main screen is hidden only afterwards,
    // so there is something behind the door.
    ShowMinigameScreen();
    co_await _main->BlowUpDoor();
    _main->Hide();
}

void FlowManager::ShowMinigameScreen() {
    // Has to be cleared before a safe can be opened, or CollectRoutine would take the last level's
    // confirmation for this one's.
    _minigameFinished = false;
    _camera->Play("in");
    _minigame->Show(*_config, {[this](int safe) { StartRoutine(SafeOpenedRoutine(safe)); },
                               [this](LuckyHeistCardType kind) { StartRoutine(LevelWonRoutine(kind)); }});
}

engine::Routine FlowManager::SafeOpenedRoutine(int safe) {
    // The position must be set first: NextReward is asked again below, and null then means that
    // this safe held the last one.
    _config->NextReward()->Position = safe;
    _minigame->BlockSafeButtons();
    const BIAttributes attributes{
        {"current_level", _config->LevelConfiguration->Level}, {"event_id", _config->ID}, {"round", _config->Round}};
    _server->SendBI("heist_minigame", "minisafe_opened", std::to_string(_config->CardsSetId), _minigame->SafesOpened(),
                    attributes);
    const Answer<LuckyHeistOpenedCardResponse> answer;
    _server->SendClick(_config->LevelConfiguration->CurrentLevelMapCards, answer.Receive());
    const bool isLevelWon = !_config->NextReward();
    const std::function<bool()> hasAnswered = answer.HasArrived();
    // A prize is looked at meanwhile.
    if (!isLevelWon) co_await BufferingRoutine(hasAnswered);
    // Passes at once after BufferingRoutine; for a won level it is the only wait, without a
    // buffering sign.
    co_await engine::Until([&] { return hasAnswered(); });
    const LuckyHeistOpenedCardResponse* response = answer.get();
    const auto reason = _config->IsOver() ? MinigameExitReason::TimeOver : MinigameExitReason::BadResponse;
    // A prize must come exactly when the level is won: a win with an empty prize and a prize
    // without a win both end the heist, as does a refusal.
    if (!response)
        ExitFeature(reason, "send click response is null");
    else if (!response->Success || response->CollectedPrizeAmount.empty() == isLevelWon)
        ExitFeature(reason, "send click response success is false");
    else if (isLevelWon)
        _minigameFinished = true;
    else
        _minigame->EnableUnopenedSafeButtons();
}

engine::Routine FlowManager::LevelWonRoutine(LuckyHeistCardType kind) {
    _audioManager->Win();
    _overlay->SetActive(false);
    co_await engine::Seconds(ShowDelay);
    _win->Show(_config->RewardAmount(kind), _minigame->RewardIcon(kind), _config->FinishedAllLevels(),
               [this] { StartRoutine(CollectRoutine()); });
}

engine::Routine FlowManager::CollectRoutine() {
    // The player may collect before the last click is confirmed, so this waits for
    // SafeOpenedRoutine to set the flag.
    const std::function<bool()> isPaid = [this] { return _minigameFinished; };
    co_await BufferingRoutine(isPaid);
    // Checked before the time, so that finishing the last level counts as completed even if the
    // event is over.
    if (_config->FinishedAllLevels()) {
        ExitFeature(MinigameExitReason::FeatureCompleted, "finished all the levels.");
        co_return;
    }
    if (_config->IsOver()) {
        ExitFeature(MinigameExitReason::TimeOver, "time out modal");
        co_return;
    }
    // The wiper isn't switched off after the wipe, so it may still be active from the last level
    // and has to go off to start anew.
    _wiper->SetActive(false);
    _wiper->SetActive(true);
    co_await engine::Seconds(WipeTime);
    ShowMainScreen();
}

/// Who is at the safes may finish the level, and so may who has just paid for it.
engine::Routine FlowManager::EventTimerRoutine() {
    // Running out of time among the safes doesn't end the heist here; CollectRoutine checks the
    // time once the level is paid.
    co_await engine::Until(
        [this] { return _config->IsOver() && IsAtDoor() && _overlay->activeSelf() && !_buffering->activeSelf(); });
    ExitFeature(MinigameExitReason::DurationOver, "Duration of the event is over!");
}

// hasAnswered is held only by reference across the waits, so the caller's function has to live
// until the co_await is done.
engine::Routine FlowManager::BufferingRoutine(const std::function<bool()>& hasAnswered) {
    // An answer within two seconds shows no sign; one that takes three seconds shows it for the
    // last of them.
    const DateTime late = UtcNow() + TimeSpan::FromSeconds(2);
    co_await engine::Until([&] { return hasAnswered() || UtcNow() >= late; });
    if (hasAnswered()) co_return;
    _buffering->SetActive(true);
    // The overlay stays on after the wait, even if the caller had switched it off.
    _overlay->SetActive(true);
    co_await engine::Until([&] { return hasAnswered(); });
    _buffering->SetActive(false);
}

bool FlowManager::IsAtDoor() const { return _config->IsInMainScreen() || _minigameFinished; }

void FlowManager::PressExit() {
    // Once level 3 is confirmed this reports a locked door, level 4 and 0 opened safes, as _config
    // stays at level 3 until the next door opens.
    const BIAttributes attributes{{"door_state", IsAtDoor() ? "locked" : "opened"},
                                  {"current_level", _config->LevelConfiguration->Level + _minigameFinished},
                                  {"mini_safes_opened", IsAtDoor() ? 0 : _minigame->SafesOpened()},
                                  {"map_cards_id", _config->CardsSetId},
                                  {"event_id", _config->ID}};
    _server->SendBI("heist_feature_screen", "click", "x_button", 1, attributes);
    ExitFeature(MinigameExitReason::PlayerDecision, "Pressed X");
}

void FlowManager::OpenInfo() {
    _infoPanel->SetActive(true);
    const BIAttributes attributes{{"door_state", _config->IsInMainScreen() ? "locked" : "opened"},
                                  {"event_id", _config->ID}};
    _server->SendBI("heist_feature_screen", "click", "info_button", 1, attributes);
}

}  // namespace game::luckyheist
