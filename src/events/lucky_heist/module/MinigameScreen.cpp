/*
 * Runs the board of safes for one level: it restores the safes opened earlier, lets the player
 * open more and ends the level at three of a kind. The configuration supplies the next reward,
 * while _openedSafes records where each one was shown and is what wins are counted from. The
 * listener hears of each safe the player opens, then of the win, after which the remaining safes
 * are filled with invented rewards.
 */
#include "events/lucky_heist/module/MinigameScreen.h"

#include <algorithm>
#include <random>

#include "engine/scene/Fields.h"
#include "engine/scene/Routine.h"
#include "events/lucky_heist/module/AudioManager.h"
#include "events/lucky_heist/module/LuckyHeistConfiguration.h"
#include "events/lucky_heist/module/RewardViews.h"
#include "util/Format.h"

namespace game::luckyheist {

/// Before safes open by themselves.
static constexpr float SafeOpenDelay = 1;

const engine::ComponentClass MinigameScreen::type =
    engine::Describe<MinigameScreen>("MinigameScreen",
                                     {{"sounds", &MinigameScreen::_audioManager},
                                      {"level", &MinigameScreen::_currentLevel},
                                      {"strips", &MinigameScreen::_rewardStrips}},
                                     {{"TryOpenSafe", &MinigameScreen::TryOpenSafe}});

// Takes the function by value, so that the routine still owns it after the wait.
static engine::Routine Later(std::function<void()> action) {
    co_await engine::Seconds(SafeOpenDelay);
    action();
}

void MinigameScreen::OnCreated() {
    // The order found here gives each safe its position, so rearranging the children would move
    // the safes of a saved level.
    for (auto* safe : object().GetComponentsInChildren<UIView_SelectableRewardGridObject>(true))
        _safeElements.push_back(safe);
}

void MinigameScreen::Show(const LuckyHeistConfiguration& config, Listener listener) {
    object().SetActive(false);  // which closes the safes of the last level
    object().SetActive(true);
    _config = &config;
    _listener = std::move(listener);
    _openedSafes.clear();
    _currentLevel->text(Format("Level {0}/{1}", config.CurrentLevelIndex() + 1, config.TotalLevelsAmount));
    for (int kind = 0; kind < RewardsAmount; ++kind)
        _rewardStrips[kind]->Init(config.RewardAmount(static_cast<LuckyHeistCardType>(kind)));

    if (!config.LevelConfiguration->CurrentLevelMapCards.front().Position) return EnableUnopenedSafeButtons();
    // Until the saved safes have opened, IsOpened does not know them and a press could take one of
    // their places.
    BlockSafeButtons();
    StartRoutine(Later([this] {
        for (const LuckyHeistCardState& card : _config->LevelConfiguration->CurrentLevelMapCards)
            if (card.Position) OpenSafe(*card.Position, card.Card);
        EnableUnopenedSafeButtons();
    }));
}

void MinigameScreen::BlockSafeButtons() {
    for (const auto& safe : _safeElements) safe->interactable(false);
}

void MinigameScreen::EnableUnopenedSafeButtons() {
    for (int safe = 0; safe < SafesAmount; ++safe) _safeElements[safe]->interactable(!IsOpened(safe));
}

const engine::SpritePtr& MinigameScreen::RewardIcon(LuckyHeistCardType kind) const {
    return _rewardStrips[static_cast<int>(kind)]->rewardIcon();
}

bool MinigameScreen::IsOpened(int safe) const { return std::ranges::count(_openedSafes, safe, &OpenedSafe::safe); }

void MinigameScreen::OpenSafe(int safe, LuckyHeistCardType kind) {
    UIView_RewardStrip& strip = *_rewardStrips[static_cast<int>(kind)];
    _openedSafes.push_back({safe, kind});
    _safeElements[safe]->Open(strip.rewardIcon(), true);
    strip.GainReward();
}

void MinigameScreen::TryOpenSafe(int safe) {
    const LuckyHeistCardState* next = _config->NextReward();
    if (!next || IsOpened(safe)) return;
    // Copied before the listener is called, since NextReward may point to another card afterwards.
    const LuckyHeistCardType kind = next->Card;
    OpenSafe(safe, kind);
    _audioManager->PlayReward(kind);
    _listener.safeOpened(safe);
    // Only this kind has grown, so only it can have reached three. Safes reopened by Show count
    // too: two from before and one now win.
    if (std::ranges::count(_openedSafes, kind, &OpenedSafe::kind) == CardsToWin) OnLevelWon(kind);
}

void MinigameScreen::OnLevelWon(LuckyHeistCardType kind) {
    for (const OpenedSafe& opened : _openedSafes)
        if (opened.kind == kind) _safeElements[opened.safe]->Win();
    _rewardStrips[static_cast<int>(kind)]->Win();
    BlockSafeButtons();
    // The reveal waits, but the listener is told of the win at once.
    StartRoutine(Later([this] { RevealOtherSafes(); }));
    _listener.gameEnded(kind);
}

/// What the player has missed is made up: there are four of each kind, and five of one.
void MinigameScreen::RevealOtherSafes() {
    static std::minstd_rand random{std::random_device()()};
    // One kind gets the odd safe, as 13 / 3 leaves 1. If 3, 1 and 1 are opened, the loop adds 1, 3
    // and 3; with this one that makes 8, exactly the safes still closed, so rest never runs out
    // below.
    std::vector<int> rest{static_cast<int>(random() % RewardsAmount)};
    for (int kind = 0; kind < RewardsAmount; ++kind)
        rest.resize(rest.size() + SafesAmount / RewardsAmount -
                        std::ranges::count(_openedSafes, static_cast<LuckyHeistCardType>(kind), &OpenedSafe::kind),
                    kind);
    std::ranges::shuffle(rest, random);
    for (int safe = 0; safe < SafesAmount; ++safe) {
        if (IsOpened(safe)) continue;
        // Not entered in _openedSafes, so SafesOpened still counts only real rewards.
        _safeElements[safe]->Open(_rewardStrips[rest.back()]->rewardIcon(), false);
        rest.pop_back();
    }
}

}  // namespace game::luckyheist
