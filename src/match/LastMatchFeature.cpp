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
#include "util/Numbers.h"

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
        const MatchEndedComponent& end = events[0].matchEnded();
        // There a result is shown in its own time.
        const bool isInMatch = IsIn(_contexts.gameFlow(), GameState::Gameplay);
        if (isInMatch && end.WinnerId) return;
        LastServer(_contexts).Forget();
        // Whoever is just taking leave knows it.
        if (isInMatch || IsLeavingMatch(_contexts.matching())) return;
        ShowInfoModalPopup(_contexts.popup(), Describe(end), "Your last match", "OK");
        if (!_contexts.matching().hasMatchingFlow()) _contexts.dI().signalRManager()->GameplayDisconnect();
    }

    std::string Describe(const MatchEndedComponent& end) {
        if (!end.WinnerId) return "It was called off, and your bet is back in your purse.";
        const GameInfoEntity* player = PlayerEntity(_contexts.gameInfo());
        const bool hasWon = player && player->playerInfo().Id == end.WinnerId;
        return Format("{0}\n<size=20> \n</size><size=72><sprite=0> <b>{1}{2}</b></size>",
                      hasWon ? "You have won!" : "You were away, and your opponent has won.", hasWon ? "+" : "-",
                      ToBalanceFormat(end.Coins));
    }
};

class ForgetShownMatchSystem final : public MatchSystem<GameplayEntity> {
public:
    explicit ForgetShownMatchSystem(Contexts& contexts)
        : MatchSystem(contexts, {GameplayMatcher::ReadyToShowMatchResult()}) {}

private:
    void Execute(const Entities&) override { LastServer(_contexts).Forget(); }
};

}  // namespace

LastMatchFeature::LastMatchFeature(Contexts& contexts) {
    Add<RememberMatchSystem>(contexts);
    Add<AskForResultSystem>(contexts);
    Add<HearResultSystem>(contexts);
    Add<ForgetShownMatchSystem>(contexts);
}

}  // namespace game
