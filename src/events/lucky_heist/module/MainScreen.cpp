/*
 * Draws the level door with its fuse, the dynamite count and the column of level bubbles, and
 * plays the burning and the explosion as routines that a caller can wait for. Show has to come
 * first, because it stores the pointer to the configuration that the fuse methods read later; the
 * configuration must outlive that use. Burning changes only what is drawn, never the
 * configuration.
 */
#include "events/lucky_heist/module/MainScreen.h"

#include <cmath>

#include "engine/animation/ClipPlayer.h"
#include "engine/animation/Tween.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "events/lucky_heist/module/AudioManager.h"
#include "events/lucky_heist/module/LuckyHeistConfiguration.h"
#include "ui/widgets/CountdownView.h"
#include "util/Format.h"

namespace game::luckyheist {

/// From the first spark until the fuse gets shorter, and until it is gone.
static constexpr float SparkTime = 1, BurnTime = 1;

const engine::ComponentClass MainScreen::type =
    engine::Describe<MainScreen>("MainScreen", {{"sounds", &MainScreen::_audioManager},
                                                {"door", &MainScreen::_door},
                                                {"fuse", &MainScreen::_fuse},
                                                {"spark", &MainScreen::_spark},
                                                {"resource", &MainScreen::_resource},
                                                {"below", &MainScreen::_belowProgress},
                                                {"complete", &MainScreen::_completeProgress},
                                                {"not-enough", &MainScreen::_notEnoughDynamiteMessage},
                                                {"light-again", &MainScreen::_lightAgain},
                                                {"level", &MainScreen::_levelBubble},
                                                {"countdown", &MainScreen::_countdownTimer}});

void MainScreen::Show(const LuckyHeistConfiguration& config) {
    _config = &config;
    object().SetActive(true);
    ShowWhatIsCollected();
    ShowLevels();
    _countdownTimer->CountTo(config.End);
    _notEnoughDynamiteMessage->SetActive(!config.CanEnterLevel());
    _lightAgain->SetActive(false);
}

// BurnFuse has left CollectedItems alone, so drawing from it again undoes the burnt fuse and the
// lowered count.
void MainScreen::ShowFuseOut() {
    ShowWhatIsCollected();
    _lightAgain->SetActive(true);
}

void MainScreen::ShowWhatIsCollected() {
    const float held = _config->CollectedItems;
    // As held is a float, 30 of 120 gives 0.25 and not 0. A surplus is capped at a full fuse, and
    // a target of 0 never gets to the division.
    ShowResource(held, held < _config->TargetItemsAmount ? held / _config->TargetItemsAmount : 1);
}

void MainScreen::ShowResource(float held, float fuse) {
    _resource->text(Format("{0} / {1}", std::lround(held), _config->TargetItemsAmount));
    // Uses the same rounding as the text, so both change together while the fuse burns: 119.6 of
    // 120 reads as 120 and has the colour of enough.
    _resource->color(std::lround(held) < _config->TargetItemsAmount ? _belowProgress : _completeProgress);
    _fuse->fillAmount = fuse;
    _spark->SetActive(fuse > 0);
}

/// From the last one at the top down to the first.
void MainScreen::ShowLevels() {
    for (engine::SceneObject* bubble : _levelBubbles) bubble->DestroyNow();
    _levelBubbles.clear();
    const int current = _config->CurrentLevelIndex() + 1;
    // Away from the door, CurrentLevelIndex already means the next level. With level 2 of 5
    // finished, current is 3: bubbles 1 and 2 are done, and 2 pops as the one just won.
    const bool isLevelJustWon = !_config->IsInMainScreen();
    if (isLevelJustWon) _audioManager->PlayNextLevelUnlock();
    for (int level = _config->TotalLevelsAmount; level > 0; --level) {
        engine::SceneObject& bubble = _levelBubble->Copy(_levelBubble->parent());
        _levelBubbles.push_back(&bubble);
        bubble.SetActive(true);
        bubble.Find("Connector")->SetActive(level > 1);
        // The chosen state is switched on but the others are not switched off, so the template has
        // to keep all three inactive.
        engine::SceneObject& state = *bubble.Find(level < current ? "Done" : level == current ? "Now" : "Ahead");
        state.SetActive(true);
        if (auto* number = state.GetComponentInChildren<engine::Text>()) number->text(std::to_string(level));
        if (isLevelJustWon && level == current - 1) state.GetComponent<engine::ClipPlayer>()->Play("pop");
    }
}

engine::Routine MainScreen::BurnFuse() {
    _lightAgain->SetActive(false);
    _audioManager->PlayFuse();
    co_await engine::Seconds(SparkTime);
    const float held = _config->CollectedItems, cost = _config->TargetItemsAmount;
    // Needs held to be at least cost, or the count would fall below zero. With 150 held and a cost
    // of 120, a share of 0.5 shows 90 and half a fuse; the end shows 30, no fuse and no spark.
    engine::StartTween(object(), {{BurnTime, [=, this](float share) { ShowResource(held - cost * share, 1 - share); },
                                   engine::Ease::InOut}});
    // The tween runs on its own; this wait makes the routine last as long as it does.
    co_await engine::Seconds(BurnTime);
}

engine::Routine MainScreen::BlowUpDoor() {
    _audioManager->PlayExplosion();
    _door->Play("explode");
    co_await engine::Until([this] { return !_door->isPlaying(); });
}

}  // namespace game::luckyheist
