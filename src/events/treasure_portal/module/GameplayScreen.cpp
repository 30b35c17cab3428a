/*
 * Joins the portal's rules to what the player sees and taps. Init subscribes to the configuration,
 * builds the first level and starts two routines, one for the welcome gift and the tutorial, one
 * that ends the visit when time is up. A tap changes the configuration, whose messages come back
 * to handlers that update the counter, the grid and the animations; a win leads over a prize to
 * the next level or out. These paths share _duringGameplay: while it is false, the grid is locked
 * and the time limit waits.
 */
#include "events/treasure_portal/module/GameplayScreen.h"

#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "engine/Log.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Button.h"
#include "events/treasure_portal/module/PlacementFoundAnimation.h"
#include "events/treasure_portal/module/Tutorial.h"
#include "events/treasure_portal/module/UIView_Grid.h"
#include "events/treasure_portal/module/UIView_LevelMap.h"
#include "events/treasure_portal/module/UIView_PortalPlacements.h"
#include "events/treasure_portal/module/UIView_WinModal.h"
#include "events/treasure_portal/module/WinSequence.h"
#include "resources/ISoundManager.h"
#include "ui/widgets/CountdownView.h"
#include "ui/widgets/UIView_InfoPanel.h"
#include "ui/widgets/UIView_Tooltip.h"
#include "util/CounterComponent.h"
#include "util/Format.h"

namespace game::treasureportal {

const engine::ComponentClass GameplayScreen::type =
    engine::Describe<GameplayScreen>("GameplayScreen",
                                     {{"grid", &GameplayScreen::_grid},
                                      {"map", &GameplayScreen::_levelMap},
                                      {"portal", &GameplayScreen::_portalPlacements},
                                      {"found", &GameplayScreen::_placementFoundAnimation},
                                      {"first-dig", &GameplayScreen::_tutorial},
                                      {"timer", &GameplayScreen::_timer},
                                      {"resources", &GameplayScreen::_resourceCounter},
                                      {"exit", &GameplayScreen::_exit},
                                      {"info", &GameplayScreen::_info},
                                      {"hud", &GameplayScreen::_hud},
                                      {"buffering", &GameplayScreen::_buffering},
                                      {"transition", &GameplayScreen::_transition},
                                      {"tooltip", &GameplayScreen::_tooltip},
                                      {"panels", &GameplayScreen::_panels},
                                      {"bare-ground", &GameplayScreen::_bareGround},
                                      {"info-panel", &GameplayScreen::_infoPanel},
                                      {"reward-panel", &GameplayScreen::_rewardPanel},
                                      {"win-modal", &GameplayScreen::_winModal}},
                                     {{"ShowNoPickaxes", &GameplayScreen::ShowNoPickaxes}});

void GameplayScreen::Init(FeatureConfiguration& configuration) {
    _config = configuration;
    _subscriptions += _config->WinConditionsMet([this](int level) { WinConditionsMetHandler(level); });
    _subscriptions += _config->ClickCallback([this](auto) { ClickCallbackHandler(); });
    _subscriptions += _config->PlayerResourcesChanged([this](const auto& by) { PlayerResourcesChangedHandler(by); });
    _subscriptions += _config->PlacementFound([this](int index) { HandlePlacementFound(index); });
    InitializeButtons();
    _timer->alertFrom(_config->CriticalDuration);
    _timer->CountTo(_config->EndTime);
    _resourceCounter->CountTo(_config->PlayerResourcesLeft(), 0);
    // Set before InitializeLevel, which passes it on to the grid through UpdateGridLock.
    _duringGameplay = true;
    InitializeLevel(false);
    StartRoutine(WelcomeRoutine());
    StartRoutine(ExitOnTimeOver());
}

void GameplayScreen::OnDisabled() {
    _subscriptions = {};
    _duringGameplay = false;
    _buffering->SetActive(false);
    UpdateGridLock();
}

void GameplayScreen::InitializeLevel(bool isNext) {
    // CurrentLevel is null once the portal is completed, so this may run only while a level is
    // left; OnPrizeCollected tests that before going on.
    const Level& level = *_config->CurrentLevel();
    _grid->Init(level, [this](const Point& coordinates) { OnClickTile(coordinates); });
    _portalPlacements->Init(level.Placements);
    _levelMap->Init(*_config, isNext);
    Recolour(object(), *level.Theme);
    UpdateGridLock();
}

void GameplayScreen::InitializeButtons() {
    _subscriptions += _exit->clicked([this](auto) { PressExit(); });
    _subscriptions += _info->clicked([this](auto) { ShowInfo(); });
}

void GameplayScreen::PressExit() {
    const Level* level = _config->CurrentLevel();
    // The last treasure is found but the server hasn't confirmed it, so there is no prize yet.
    // ShowPrize then does nothing, and _isLeaving makes WinConditionsMetHandler show the prize as
    // soon as it exists.
    const bool isPrizeComing = level && level->IsWon() && _config->AggregatedClickCalls > 0;
    if (!_prize && !isPrizeComing)
        return _config->Leave(MinigameExitReason::PlayerDecision, "Player clicked exit button.");
    _isLeaving = true;
    ShowPrize();
}

/// Who taps the ground without pickaxes is told what is missing.
void GameplayScreen::UpdateGridLock() {
    const bool hasPickaxes = _config && _config->PlayerResourcesLeft() > 0;
    // With 3 pickaxes and one open click the grid is locked and the bare ground is off; with 0
    // pickaxes the bare ground is on, even if a click is open.
    _grid->SetInteractable(_duringGameplay && hasPickaxes && _config->AggregatedClickCalls == 0);
    _bareGround->SetActive(_duringGameplay && !hasPickaxes);
}

void GameplayScreen::OnClickTile(const Point& coordinates) {
    _config->ClickOnTile(coordinates);
    _grid->Update(*_config->CurrentLevel(), coordinates);
    UpdateGridLock();
    // The earlier wait is stopped first, so that its timeout doesn't end the visit during the
    // newer click.
    StopRoutine(_bufferingRoutine);
    _bufferingRoutine = StartRoutine(ShowClickBufferingRoutine());
}

/// The answer ends it.
engine::Routine GameplayScreen::ShowClickBufferingRoutine() {
    // A quick answer shows nothing. The indicator comes after 0.2 s, and 5 s later, 5.2 s after
    // the tap, the player leaves.
    constexpr double beforeBuffering = .2, beforeKickingOut = 5;
    co_await engine::Seconds(beforeBuffering);
    _buffering->SetActive(true);
    co_await engine::Seconds(beforeKickingOut);
    _config->Leave(MinigameExitReason::ServerTimeout, "Player kicked out because of click delays.");
}

void GameplayScreen::ClickCallbackHandler() {
    StopRoutine(_bufferingRoutine);
    _buffering->SetActive(false);
    UpdateGridLock();
}

void GameplayScreen::PlayerResourcesChangedHandler(const FeatureConfiguration::ResourceChange& change) {
    _resourceCounter->CountTo(change.Left, 0);
    UpdateGridLock();
    // Only spending the last pickaxe, from 1 to 0, brings the tooltip; a gain doesn't.
    if (change.By < 0 && change.Left == 0) ShowNoPickaxes();
}

void GameplayScreen::ShowNoPickaxes() {
    constexpr int seconds = 4;
    if (_noPickaxes) return;
    _noPickaxes = _tooltip->Copy(_tooltip->parent());
    _noPickaxes->GetComponent<UIView_Tooltip>()->Show(seconds, "");
}

void GameplayScreen::HandlePlacementFound(int index) {
    _placementFoundAnimation->Animate(*_grid->Placements()[index], _portalPlacements->GetPlacement(index));
}

void GameplayScreen::WinConditionsMetHandler(int level) {
    engine::LogInfo(Format("Showing rewards for level (index 0 based) {0}", level));
    // Keeps the time limit from ending the visit while the prize is handed over.
    _duringGameplay = false;
    UpdateGridLock();
    _prize = _winModal->Copy(_panels.get()).GetComponent<UIView_WinModal>();
    _prize->Init(*_config, level, *_resourceCounter, [this] { OnPrizeCollected(); });
    _winRoutine = StartRoutine(WinAnimationRoutine(*_portalPlacements, *_prize));
    if (_isLeaving) ShowPrize();
}

void GameplayScreen::ShowPrize() {
    // The active state tells whether the prize is showing already, so a second press on exit
    // doesn't start it again. Stopping the win routine below cuts its animation short.
    if (!_prize || _prize->object().activeSelf()) return;
    StopRoutine(_winRoutine);
    _prize->Show();
}

void GameplayScreen::OnPrizeCollected() {
    _prize = nullptr;
    // A completed portal outranks the wish to leave, so the reason is then FeatureCompleted.
    if (_config->IsFeatureCompleted())
        _config->Leave(MinigameExitReason::FeatureCompleted);
    else if (_isLeaving)
        _config->Leave(MinigameExitReason::PlayerDecision, "Player clicked exit button.");
    else
        StartRoutine(NextLevelRoutine());
}

engine::Routine GameplayScreen::NextLevelRoutine() {
    Contexts::sharedInstance().dI().soundManager()->PlayOnce("portal_next_level", SoundGroup::SoundEffect);
    co_await Play("TransitionToNextLevel");
    // The level is replaced between the two clips. _duringGameplay is still false here, so the new
    // grid stays locked until the second clip has ended.
    InitializeLevel(true);
    co_await Play("FinishTransitionToNextLevel");
    _duringGameplay = true;
    UpdateGridLock();
}

engine::Routine GameplayScreen::Play(std::string clip) {
    _transition->Play(clip);
    co_await engine::Until([this] { return !_transition->isPlaying(); });
}

/// A prize that was won in time is still handed over.
engine::Routine GameplayScreen::ExitOnTimeOver() {
    // Time alone isn't enough: an open click may still bring a win, and after a win the flag is
    // false until the next level is ready.
    co_await engine::Until(
        [this] { return UtcNow() >= _config->EndTime && _duringGameplay && _config->AggregatedClickCalls == 0; });
    _config->Leave(MinigameExitReason::TimeOver, "Exited during flow due to time out of minigame.");
}

/// One thing after the other.
engine::Routine GameplayScreen::WelcomeRoutine() {
    if (_config->ShowWelcomeScreen) co_await ShowRewardScreenRoutine();
    if (std::exchange(_config->Tutorial, false)) _tutorial->StartTutorial(*_config);
}

/// The player may dig meanwhile.
engine::Routine GameplayScreen::ShowRewardScreenRoutine() {
    const DateTime latest = UtcNow() + TimeSpan::FromSeconds(5);
    // Ends with the gift, with the flag cleared by a failed request, or after 5 s.
    co_await engine::Until(
        [this, latest] { return _config->ResourceRewards || !_config->ShowWelcomeScreen || UtcNow() >= latest; });
    // Clearing the flag makes a late gift go through PlayerResourcesChanged. If it was already
    // false, the configuration has logged the failure, and no timeout is reported.
    const bool isExpected = std::exchange(_config->ShowWelcomeScreen, false);
    if (_config->ResourceRewards)
        co_await ShowReward(*_config->ResourceRewards);
    else if (isExpected)
        engine::LogWarning("Timeout when trying to reach server on account of reward screen.");
}

/// It counts as it arrives.
engine::Routine GameplayScreen::ShowReward(int amount) {
    constexpr float flight = 1.4f, each = .2f, longest = 2;
    if (_runtimePanel) _runtimePanel->Destroy();
    _runtimePanel = _rewardPanel->Copy(_panels.get());
    _runtimePanel->GetComponent<UIView_InfoPanel>()->InitAsReward(amount, _resourceCounter->transform(),
                                                                  GetRewardView(RewardType::Pickaxes));
    _runtimePanel->SetActive(true);
    co_await engine::Until([this] { return !_runtimePanel; });
    // The gift was added without a message, so the lock has to be refreshed here; with 0 pickaxes
    // before, the grid would otherwise stay locked.
    UpdateGridLock();
    co_await engine::Seconds(flight);
    // 5 pickaxes take 1 s; 20 would take 4 s and are cut to 2 s.
    const float counting = std::min(each * static_cast<float>(amount), longest);
    // Read only now, so that clicks made during the flight are included.
    _resourceCounter->CountTo(_config->PlayerResourcesLeft(), counting);
    co_await engine::Seconds(counting);
}

void GameplayScreen::ShowInfo() {
    // An open reward panel isn't replaced, since ShowReward waits for it to go.
    if (_runtimePanel) return;
    _runtimePanel = _infoPanel->Copy(_panels.get());
    _runtimePanel->GetComponent<UIView_InfoPanel>()->InitAsInfo();
    _runtimePanel->SetActive(true);
}

}  // namespace game::treasureportal
