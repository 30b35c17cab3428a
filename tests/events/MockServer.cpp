/*
 * Stands in for the heist's server, keeping the account, the levels and the revealed cards in its
 * public fields. A level is paid with SendOpenLevel, played card by card with SendClick and locked
 * again once its last card is revealed, when the next level takes its place. State changes at
 * once, while the answers come later through Answer; GetConfig answers directly. Levels must not
 * be empty.
 */
#include "events/MockServer.h"

#include <algorithm>

#include "backend/records/LuckyHeistOpenLevelResponse.h"
#include "backend/records/LuckyHeistOpenedCardResponse.h"
#include "backend/records/LuckyHeistResponse.h"
#include "backend/reports/BIAttributes.h"
#include "engine/Log.h"
#include "engine/scene/Stage.h"
#include "events/lucky_heist/module/LuckyHeistConfiguration.h"
#include "util/Format.h"

namespace game::luckyheist {

// Past the timeout the client gets null at the timeout itself: a Delay of 60 with the default of 8
// answers null after 8 seconds. What was asked for has happened all the same.
template <class TResponse>
void MockServer::Answer(const Callback<TResponse>& callback, TResponse response) const {
    auto answer = std::make_shared<const TResponse>(std::move(response));
    if (Delay > ClientTimeout) answer = nullptr;
    engine::Stage::current().After(std::min(Delay, ClientTimeout), [callback, answer] { callback(answer); }).Forget();
}

std::shared_ptr<LuckyHeistConfigurationResponse> MockServer::Configuration() const {
    const PricedLevel& level = Levels[CurrentLevel];
    const bool isInMainMenu = level.State == LuckyHeistState::Locked;
    auto configuration = std::make_shared<LuckyHeistConfigurationResponse>();
    configuration->ID = 1;
    configuration->Duration = std::max<std::int64_t>(0, (End - UtcNow()).milliseconds / 1000);
    configuration->CollectedItems = PlayerResourceAmount;
    // At the door this is the price of the current level, inside it that of the next. With prices
    // 5 and 10, level 0 gives 5 when locked and 10 when unlocked; unlocked level 1 wraps round to
    // 5.
    configuration->TargetItemsAmount = Levels[(CurrentLevel + !isInMainMenu) % Levels.size()].EntryCost;
    configuration->TotalLevelsAmount = static_cast<int>(Levels.size());
    // Copies the level without its price, so later changes here don't reach what was sent.
    configuration->LevelConfiguration = std::make_shared<LuckyHeistLevelConfigurationResponse>(level);
    return configuration;
}

std::shared_ptr<const LuckyHeistResponse> MockServer::GetConfig() {
    if (PlayerLevel >= FeatureUnlockLevel)
        return std::make_shared<LuckyHeistResponse>(LuckyHeistResponse{FeatureUnlockLevel, Configuration()});
    engine::LogInfo("Player level is lower than feature unlock level");
    return std::make_shared<LuckyHeistResponse>(LuckyHeistResponse{FeatureUnlockLevel, nullptr});
}

void MockServer::SendOpenLevel(Callback<LuckyHeistOpenLevelResponse> callback) {
    PricedLevel& level = Levels[CurrentLevel];
    if (PlayerResourceAmount < level.EntryCost) return Answer(callback, LuckyHeistOpenLevelResponse{});
    PlayerResourceAmount -= level.EntryCost;
    level.State = LuckyHeistState::Unlocked;
    Answer(callback, LuckyHeistOpenLevelResponse{true, Configuration()});
}

void MockServer::SendClick(std::vector<LuckyHeistCardState> currentLevelMap,
                           Callback<LuckyHeistOpenedCardResponse> callback) {
    Answer(callback, Click(currentLevelMap));
}

/// The client says where a card was revealed, not what it is.
LuckyHeistOpenedCardResponse MockServer::Click(const std::vector<LuckyHeistCardState>& claimed) {
    PricedLevel& level = Levels[CurrentLevel];
    std::vector<LuckyHeistCardState>& cards = level.CurrentLevelMapCards;
    if (claimed.size() != cards.size()) return {};
    for (std::size_t i = 0; i < cards.size(); ++i) cards[i].Position = claimed[i].Position;
    // The last card decides: until it has a position the level goes on, and the prize is left
    // empty.
    if (!cards.back().Position) return {"", true};

    // In the order of the card types, which serve as the index.
    const std::int64_t prizes[] = {level.SmallPrizeAmount, level.LargePrizeAmount, level.HugePrizeAmount};
    const std::int64_t prize = prizes[static_cast<int>(cards.back().Card)];
    level.State = LuckyHeistState::Locked;
    // Wiped so the level can be played anew when CurrentLevel comes round to it.
    for (LuckyHeistCardState& card : cards) card.Position.reset();
    CurrentLevel = (CurrentLevel + 1) % static_cast<int>(Levels.size());
    return {std::to_string(prize), true};
}

void MockServer::SendBI(const std::string& name, const std::string& type, const std::string& subtype, int amount,
                        BIAttributes attributes) {
    std::string text;
    for (const auto& [key, value] : attributes.entries()) text += key + ": " + *value.text() + '\n';
    engine::LogInfo(
        Format("Bi event sent with these parameters: \nName: {0}\nType: {1}\nSubtype: {2}\nAmount: {3}\n"
               "Attributes:\n{4}",
               name, type, subtype, amount, text));
}

}  // namespace game::luckyheist
