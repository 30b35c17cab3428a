#include "match/IncreaseBetFeature.h"

#include <algorithm>

#include "contexts/Backend.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/IncreaseBet.h"
#include "contexts/Matching.h"
#include "contexts/Popup.h"
#include "gameinfo/FeatureSwitches.h"
#include "gameinfo/LevelInfos.h"
#include "gameinfo/PlayerInfos.h"
#include "match/MatchLevel.h"
#include "match/MatchSystem.h"
#include "multiplayer/MatchingFlow.h"
#include "popups/PopupRequests.h"

namespace game {
namespace {

class FilterIncreaseBetLocationsSystem final : public MatchSystem<PopupEntity> {
public:
    explicit FilterIncreaseBetLocationsSystem(Contexts& contexts)
        : MatchSystem(contexts, contexts.popup(), {PopupMatcher::PopupRequest()}) {}

private:
    static constexpr int MostOffers = 2;

    bool Filter(PopupEntity& popup) override {
        return popup.hasPopupRequest() && popup.popupRequest().Show &&
               AreEquals(popup.popupRequest().Alias, {PopupAlias::EndGameYouWon, PopupAlias::YouLost});
    }

    void Execute(const Entities&) override {
        IncreaseBetContext& offers = _contexts.increaseBet();
        for (IncreaseBetEntity& old : offers.GetGroup(IncreaseBetMatcher::IncreaseBetLocation()).entities())
            old.Destroy();
        const LevelInfoComponent* played = LevelInfo(_gameplay);
        if (!played || !FeatureSwitch(&Ftrs::IncreaseBet)(_contexts.gameInfo())) return;

        int order = 0;
        std::int64_t bet = played->Bet;
        offers.CreateEntity().AddIncreaseBetLocation(played->Index, order);
        for (const LevelInfoComponent* level : LevelsByBet()) {
            if (level->Bet <= bet || !IsLevelValidForIncreaseBet(_contexts, level->Index)) continue;
            offers.CreateEntity().AddIncreaseBetLocation(level->Index, ++order);
            bet = level->Bet;
            if (order == MostOffers) return;
        }
    }

    std::vector<const LevelInfoComponent*> LevelsByBet() {
        std::vector<const LevelInfoComponent*> levels;
        for (const GameInfoEntity& level : _contexts.gameInfo().GetGroup(GameInfoMatcher::LevelInfo()).entities())
            levels.push_back(&level.levelInfo());
        std::ranges::stable_sort(levels, {}, &LevelInfoComponent::Bet);
        return levels;
    }
};

/// Boards that are all locked are offered once, not after every match.
class HasSameLockedLocationFilterSystem final : public MatchSystem<IncreaseBetEntity> {
public:
    explicit HasSameLockedLocationFilterSystem(Contexts& contexts)
        : MatchSystem(contexts, contexts.increaseBet(), {IncreaseBetMatcher::IncreaseBetLocation()}),
          _offers(contexts.increaseBet()) {}

private:
    bool Filter(IncreaseBetEntity& offer) override { return offer.hasIncreaseBetLocation(); }

    void Execute(const Entities& offers) override {
        std::vector<std::string> locked;
        bool isAnyOpen = false;
        for (const IncreaseBetEntity& offer : offers) {
            const auto& [index, order] = offer.increaseBetLocation();
            if (order == 0) continue;
            const GameInfoEntity* level = GetLevelInfo(_contexts.gameInfo(), index);
            isAnyOpen |= level && !level->hasLevelInfoLock();
            locked.push_back(index);
        }
        const bool isSame =
            _offers.hasLockedFilterConfiguration() && _offers.lockedFilterConfiguration().Configuration == locked;
        if (locked.empty() || isAnyOpen) {
            if (_offers.hasLockedFilterConfiguration()) _offers.RemoveLockedFilterConfiguration();
        } else {
            _offers.ReplaceLockedFilterConfiguration(locked);
        }
        if (locked.empty())
            _offers.ReplaceIgnoreIncreaseBetPopup("Only one location in filter");
        else if (isAnyOpen && _offers.hasIgnoreIncreaseBetPopup())
            _offers.RemoveIgnoreIncreaseBetPopup();
        else if (!isAnyOpen && isSame)
            _offers.ReplaceIgnoreIncreaseBetPopup("Same locked locations second time");
    }

    IncreaseBetContext& _offers;
};

class GameplayResourcesSystem : public MatchSystem<GameFlowEntity> {
protected:
    explicit GameplayResourcesSystem(Contexts& contexts)
        : MatchSystem(contexts, contexts.gameFlow(), {GameFlowMatcher::GameplayResourcesState()}) {}

    bool Filter(GameFlowEntity& entity) override {
        return entity.hasGameplayResourcesState() && entity.gameplayResourcesState().State == ResourceState::Downloaded;
    }
};

class CloseIncreaseBetPopupOnNewBoardLoadedSystem final : public GameplayResourcesSystem {
public:
    explicit CloseIncreaseBetPopupOnNewBoardLoadedSystem(Contexts& contexts) : GameplayResourcesSystem(contexts) {}

private:
    void Execute(const Entities&) override {
        if (IsShowingNow(_contexts.popup(), PopupAlias::IncreaseBetPopup))
            ClosePopup(_contexts.popup(), PopupAlias::IncreaseBetPopup, *this);
    }
};

class StartMatchingSystemOnGameplayLoadResourcesSystem final : public GameplayResourcesSystem {
public:
    explicit StartMatchingSystemOnGameplayLoadResourcesSystem(Contexts& contexts) : GameplayResourcesSystem(contexts) {}

private:
    void Execute(const Entities&) override {
        if (!_contexts.increaseBet().isNewLevelPlayClicked() || _contexts.matching().hasMatchingFlow()) return;
        _contexts.increaseBet().isNewLevelPlayClicked(false);
        InitiateMatchingFlow(_contexts.matching());
    }
};

class ClosePopupsOnMatchStartSystem final : public MatchSystem<BackendEntity> {
public:
    explicit ClosePopupsOnMatchStartSystem(Contexts& contexts)
        : MatchSystem(contexts, contexts.backend(), {BackendMatcher::OnMatchStart()}) {}

private:
    void Execute(const Entities&) override {
        ClosePopup(_contexts.popup(), PopupAlias::IncreaseBetPopup, *this);
        ClosePopup(_contexts.popup(), PopupAlias::OutOfCoins, *this);
    }
};

}  // namespace

IncreaseBetFeature::IncreaseBetFeature(Contexts& contexts) {
    Add<FilterIncreaseBetLocationsSystem>(contexts);
    Add<HasSameLockedLocationFilterSystem>(contexts);
    Add<CloseIncreaseBetPopupOnNewBoardLoadedSystem>(contexts);
    Add<StartMatchingSystemOnGameplayLoadResourcesSystem>(contexts);
    Add<ClosePopupsOnMatchStartSystem>(contexts);
}

int GetDoublesAmount(std::int64_t minBet, std::int64_t maxBet) {
    if (maxBet <= minBet) return 0;
    int factor = 2;
    while (factor < 64 && minBet * factor < maxBet) factor *= 2;
    return factor;
}

}  // namespace game
