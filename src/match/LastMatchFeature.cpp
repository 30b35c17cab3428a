#include "match/LastMatchFeature.h"

#include "app/EngineServices.h"
#include "backend/hubs/SignalrManager.h"
#include "contexts/Backend.h"
#include "contexts/DI.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/Matching.h"
#include "gameflow/GameStates.h"
#include "gameinfo/PlayerInfos.h"
#include "match/MatchSystem.h"
#include "match/Turns.h"
#include "multiplayer/MatchingFlow.h"
#include "popups/PopupRequests.h"

namespace game {
namespace {

/// Where the player's last match was played, until its end is known.
class LastServer {
public:
    explicit LastServer(Contexts& contexts) : _contexts(contexts) {}

    bool isKnown() const { return prefs().HasKey(Key()); }
    std::string url() const { return prefs().GetString(Key()); }
    void Remember(const std::string& url) const { prefs().SetString(Key(), url); }
    void Forget() const { prefs().DeleteKey(Key()); }

private:
    IPlayerPrefsService& prefs() const { return *_contexts.dI().playerPrefs(); }
    std::string Key() const {
        const GameInfoEntity* player = PlayerEntity(_contexts.gameInfo());
        return Format("LastMatchServer{0}", player ? player->playerInfo().Id : 0);
    }

    Contexts& _contexts;
};

class RememberMatchSystem final : public MatchSystem<GameplayEntity> {
public:
    explicit RememberMatchSystem(Contexts& contexts) : MatchSystem(contexts, {GameplayMatcher::Match()}) {}

private:
    bool Filter(GameplayEntity&) override { return MatchIs(_gameplay, MatchStatus::Started); }

    void Execute(const Entities&) override {
        for (const BackendEntity& found : _contexts.backend().GetGroup(BackendMatcher::MatchingFound()).entities())
            LastServer(_contexts).Remember(found.matchingFound().GameServerUrl);
    }
};

/// The server tells whoever comes back to a match what has become of it.
class AskForResultSystem final : public MatchSystem<GameFlowEntity> {
public:
    explicit AskForResultSystem(Contexts& contexts)
        : MatchSystem(contexts, contexts.gameFlow(), {GameFlowMatcher::GameState()}) {}

private:
    bool Filter(GameFlowEntity&) override {
        return IsIn(_contexts.gameFlow(), GameState::Lobby) && !_contexts.matching().hasMatchingFlow() &&
               LastServer(_contexts).isKnown();
    }

    void Execute(const Entities&) override {
        _contexts.dI().signalRManager()->GameplayConnect([] {}, LastServer(_contexts).url());
    }
};

class HearResultSystem final : public MatchSystem<BackendEntity> {
public:
    explicit HearResultSystem(Contexts& contexts)
        : MatchSystem(contexts, contexts.backend(), {BackendMatcher::MatchEnded()}) {}

private:
    bool Filter(BackendEntity& event) override { return event.hasMatchEnded() && LastServer(_contexts).isKnown(); }

    void Execute(const Entities& events) override {
        LastServer(_contexts).Forget();
        // There it is shown in its own time, and whoever is just taking leave knows it.
        if (IsIn(_contexts.gameFlow(), GameState::Gameplay) || IsLeavingMatch(_contexts.matching())) return;
        ShowInfoModalPopup(_contexts.popup(), Describe(events[0].matchEnded()), "Your last match", "OK");
        if (!_contexts.matching().hasMatchingFlow()) _contexts.dI().signalRManager()->GameplayDisconnect();
    }

    std::string Describe(const MatchEndedComponent& end) {
        if (!end.WinnerId) return "It was called off, and your bet is back in your purse.";
        const GameInfoEntity* player = PlayerEntity(_contexts.gameInfo());
        const bool hasWon = player && player->playerInfo().Id == end.WinnerId;
        return Format(hasWon ? "You have won {0} coins." : "You were away for too long and have lost {0} coins.",
                      end.Coins);
    }
};

}  // namespace

LastMatchFeature::LastMatchFeature(Contexts& contexts) {
    Add<RememberMatchSystem>(contexts);
    Add<AskForResultSystem>(contexts);
    Add<HearResultSystem>(contexts);
}

}  // namespace game
