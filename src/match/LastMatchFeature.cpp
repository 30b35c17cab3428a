#include "app/EngineServices.h"
#include "app/Features.h"
#include "backend/hubs/HubCalls.h"
#include "backend/hubs/SignalrManager.h"
#include "contexts/Backend.h"
#include "contexts/Challenge.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/Featured.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/Gameplay.h"
#include "contexts/Input.h"
#include "contexts/Matching.h"
#include "contexts/PlayWithFriends.h"
#include "engine/scene/Stage.h"
#include "gameflow/GameStates.h"
#include "gameflow/MatchingFlow.h"
#include "gameflow/StartLevelFeature.h"
#include "gameflow/featured/FeaturedQueue.h"
#include "gameinfo/LevelInfos.h"
#include "gameinfo/PlayerInfos.h"
#include "match/Turns.h"
#include "popups/AfterPopups.h"
#include "popups/CommonPopups.h"
#include "popups/MultiplayerPopup.h"
#include "popups/PopupTable.h"
#include "util/Format.h"
#include "util/Numbers.h"

namespace game {
namespace {

/// Where the player's last match is played, until its end is known.
class LastServer {
public:
    explicit LastServer(Contexts& contexts) : _contexts(contexts) {}

    bool isKnown() const { return prefs().HasKey(Key()); }
    std::string url() const { return prefs().GetString(Key()); }
    std::string board() const { return prefs().GetString(Key("Board")); }
    void Remember(const std::string& url, const std::string& board) const {
        prefs().SetString(Key(), url);
        prefs().SetString(Key("Board"), board);
    }
    void Forget() const {
        prefs().DeleteKey(Key());
        prefs().DeleteKey(Key("Board"));
    }

private:
    IPlayerPrefsService& prefs() const { return *_contexts.dI().playerPrefs(); }
    std::string Key(const char* what = "Server") const {
        const GameInfoEntity* player = PlayerEntity(_contexts.gameInfo());
        return Format("LastMatch{0}{1}", what, player ? player->playerInfo().Id : 0);
    }

    Contexts& _contexts;
};

}  // namespace

static std::string Describe(const MatchEndedComponent& end, const GameInfoEntity* player) {
    if (!end.WinnerId) return "It was called off, and your bet is back in your purse.";
    const bool hasWon = player && player->playerInfo().Id == end.WinnerId;
    return Format("{0}\n<size=20> \n</size><size=72><sprite=0> <b>{1}{2}</b></size>",
                  hasWon ? "You have won!" : "You were away, and your opponent has won.", hasWon ? "+" : "-",
                  ToBalanceFormat(end.Coins));
}

/// Else the way would lead to another match, and cost another bet.
static void StopReturning(Contexts& contexts) {
    if (!contexts.gameFlow().isReturningToMatch()) return;
    // Before OpenMatchingPopup is over the server knows of no search: taking the board away is enough.
    if (contexts.matching().hasMatchingFlow() && !IsInState(contexts.matching(), MatchingState::OpenMatchingPopup))
        return CreateEvent(contexts.backend()).isMatchingFailed(true);
    if (contexts.gameFlow().hasStartLevel()) contexts.gameFlow().RemoveStartLevel();
    // The board may still be loading.
    contexts.gameFlow().ReplaceGameplayResourcesState(ResourceState::Clean);
    ClosePopup(contexts.popup(), MultiplayerPopup::Matching);
}

/// news: what the player is to be told.
static void HearResult(Contexts& contexts, const MatchEndedComponent& end, const LastServer& server,
                       std::string& news) {
    // The next start asks for it.
    if (IsIn(contexts.gameFlow(), GameState::ExitGame)) return;
    // There a result is shown in its own time.
    const bool isInMatch = IsIn(contexts.gameFlow(), GameState::Gameplay);
    if (isInMatch && (end.WinnerId || end.EndReason == EndGameReason::GameClosed)) return;
    server.Forget();
    // Whoever is just taking leave knows it.
    if (isInMatch || IsLeavingMatch(contexts.matching())) return;
    StopReturning(contexts);
    news = Describe(end, PlayerEntity(contexts.gameInfo()));
    if (!contexts.matching().hasMatchingFlow()) contexts.dI().signalRManager()->GameplayDisconnect();
}

/// By the same way as to any match, but nothing is paid and nobody is searched for.
static void ReturnToMatch(Contexts& contexts, const LastServer& server) {
    GameFlowContext& gameFlow = contexts.gameFlow();
    const GameInfoEntity* known = GetLevelInfo(contexts.gameInfo(), server.board());
    if (!known || gameFlow.hasStartLevel()) return;
    const LevelInfoComponent& board = known->levelInfo();
    const ChallengeEntity* challenge = contexts.challenge().challengeConfigEntity();
    // A friends' table that was closed before it had opened may have left this set.
    contexts.playWithFriends().isPlayWithFriend(false);
    gameFlow.isReturningToMatch(true);
    gameFlow.Put(StartLevelComponent{
        .LevelKey = board.Index,
        .IsChallenge = board.IsChallenge,
        .IsAchievements = board.IsAchievements,
        .ChallengeId = board.IsChallenge && challenge ? static_cast<int>(challenge->challengeConfig().Id) : 0,
        .BenchmarkId = board.BenchmarkId});
    if (contexts.featured().GetGroup(FeaturedMatcher::QueueItem()).count() > 0) ForceFinishQueue(contexts.featured());
}

/// Whoever loses the game in the middle of a match is led back to it from the lobby, or hears there how it has ended.
void LastMatchFeature(ecs::Feature& last, Contexts& contexts) {
    GameplayContext& gameplay = contexts.gameplay();
    const auto& server = last.Keep<LastServer>(contexts);

    last.On("RememberMatchSystem", gameplay, {GameplayMatcher::Match()}, [&] {
        if (!MatchIs(gameplay, MatchStatus::Started)) return;
        for (const BackendEntity& found : contexts.backend().GetGroup(BackendMatcher::MatchingFound()).entities())
            server.Remember(found.matchingFound().GameServerUrl, gameplay.matching().LevelKey);
    });
    // The server tells whoever comes back to a match where it stands, or what has become of it.
    const auto ask = [&] {
        if (IsIn(contexts.gameFlow(), GameState::Lobby) && !contexts.matching().hasMatchingFlow() && server.isKnown())
            contexts.dI().signalRManager()->GameplayConnect([] {}, server.url());
    };
    last.On("AskForResultSystem", contexts.gameFlow(), {GameFlowMatcher::GameState()}, ask);
    // The lobby may have opened before its connection was there.
    last.On("AskForResultSystem", contexts.gameInfo(), {GameInfoMatcher::SrApiConnect()}, ask);
    // A server that doesn't answer any more is asked again in the next lobby.
    last.On("LeaveLostServerSystem", contexts.gameFlow(), {GameFlowMatcher::GameTime()}, [&] {
        SignalrManager& hubs = *contexts.dI().signalRManager();
        if (!contexts.matching().hasMatchingFlow() && hubs.GameplayConnectionState() == ConnectionState::Closed)
            hubs.GameplayDisconnect();
    });
    // An open card of a board is closed first. Then the server is asked again, and the way is free.
    auto& isBusy = last.Keep<bool>();
    auto& question = last.Keep<engine::Subscription>();
    const auto putAway = [&] {
        if (isBusy && contexts.gameFlow().hasStartLevel())
            CloseByButton(contexts.popup(), GetPregamePopupAlias(contexts));
    };
    last.On("ReturnToMatchSystem", contexts.backend(), {BackendMatcher::OnMatchStart()}, [&, putAway] {
        GameFlowContext& gameFlow = contexts.gameFlow();
        if (IsNotIn(gameFlow, GameState::Lobby) || contexts.matching().hasMatchingFlow() || !server.isKnown()) return;
        isBusy = gameFlow.hasStartLevel() && !gameFlow.isReturningToMatch();
        if (isBusy)
            putAway();
        else
            ReturnToMatch(contexts, server);
    });
    // The board may have been chosen already, and its card open only now.
    last.On("ReturnToMatchSystem", contexts.input(), {InputMatcher::UiPopupPlayAnimation()},
            [putAway](const InputEntity& opened) {
                if (IsPregamePopup(opened.uiPopupPlayAnimation().Alias)) putAway();
            });
    // Whatever way has come to nothing, the match may still be running.
    last.On("ReturnToMatchSystem", contexts.gameFlow(), {Removed(GameFlowMatcher::StartLevel())}, [&, ask] {
        isBusy = false;
        question = engine::Stage::current().After(1, ask);
    });
    auto& news = last.Keep<std::string>();
    last.On("HearResultSystem", contexts.backend(), {BackendMatcher::MatchEnded()}, [&](const BackendEntity& event) {
        if (server.isKnown()) HearResult(contexts, event.matchEnded(), server, news);
    });
    InQuietLobby(
        last, "TellResultSystem", contexts, [&] { return !news.empty(); },
        [&] { ShowInfoModalPopup(contexts.popup(), std::exchange(news, ""), "The match you left", "OK"); });
    last.On("ForgetShownMatchSystem", gameplay, {GameplayMatcher::ReadyToShowMatchResult()}, [&] { server.Forget(); });
}

}  // namespace game
