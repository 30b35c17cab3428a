/*
 * Joins the game's systems to a practice server in the same process and drives both frame by frame
 * on the stage's clock. The constructor signs in and waits for the connection; after that a match
 * goes through Sit, Play and Leave, in that order. All waiting is done by RunUntil, which repeats
 * Frame until a condition holds or its time is up. The state lives in the shared Contexts, so the
 * destructor has to clear it for the next table.
 */
#pragma once

#include "TemporaryFolder.h"
#include "app/EngineServices.h"
#include "app/Features.h"
#include "backend/http/RequestManager.h"
#include "backend/hubs/HubCalls.h"
#include "backend/hubs/SignalrManager.h"
#include "backend/records/StartMatchingInfo.h"
#include "backend/requests/RequestDefaults.h"
#include "contexts/DI.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/GameResources.h"
#include "contexts/Popup.h"
#include "engine/net/Network.h"
#include "engine/platform/Preferences.h"
#include "engine/scene/Stage.h"
#include "gameinfo/LevelInfos.h"
#include "gameinfo/PlayerInfos.h"
#include "match/Hand.h"
#include "match/LandDiceFeature.h"
#include "popups/MatchPopup.h"
#include "popups/PopupRequests.h"
#include "practice/Session.h"
#include "resources/IResourceLoader.h"
#include "server/PracticeServer.h"

namespace game {

FeatureRules EndMatchFlowFeature, GameplayFeature, TimersFeature, GameInfoFeatures, PlayerDataFeature,
    OpponentDataFeature, CleanupFeature, BackendFeature;

/// Pictures that never come.
class NoPictures : public IResourceLoader<engine::SpritePtr> {
public:
    engine::Observable<engine::SpritePtr> LoadFromUrl(const std::string&, Progress) override { return _nothing; }
    engine::Observable<engine::SpritePtr> LoadFromUrl(const std::string&, std::function<void(std::exception_ptr)>, int,
                                                      TimeSpan, Progress) override {
        return _nothing;
    }
    void UnloadFromUrl(const std::string&) override {}
    void ClearAll() override {}

private:
    // Nothing is ever sent through it, neither a picture nor an error, so whoever waits for one
    // goes on waiting.
    engine::Subject<engine::SpritePtr> _nothing;
};

/// The game without screens and the practice server on one clock, with a player who plays by hand.
class Table {
public:
    explicit Table(engine::Stage& stage) : _stage(stage), network(stage.clock()) {
        network.server = &server.http;
        SessionGuid("0f8fad5b-d9cb-469f-a165-70867728950e");
        // The server must know the same session as the game, or the game would come to it as a
        // stranger.
        server.players.Create().Get<practice::Session>().Guid = SessionGuid();
        server.players.Save();
        // The contexts get bare pointers to members of this table, which is one more reason to
        // reset them before it goes.
        contexts.dI().ReplaceSignalRManagerHolder(&hubs);
        contexts.dI().ReplaceRequestManagerHolder(&requests);
        contexts.dI().ReplaceSpriteLoaderHolder(&pictures);
        contexts.gameFlow().ReplaceGameTimeMilliseconds(0);
        systems.Add(TimersFeature, contexts);
        systems.Add(GameInfoFeatures, contexts);
        systems.Add(EndMatchFlowFeature, contexts);
        systems.Add(GameplayFeature, contexts);
        systems.Add(LandDiceFeature, contexts);
        systems.Add(PlayerDataFeature, contexts);
        systems.Add(OpponentDataFeature, contexts);
        systems.Add(CleanupFeature, contexts);
        systems.Add(BackendFeature, contexts);
        // The systems are initialized before the state moves to Preloader, so they are ready for
        // the change that sets off the connecting.
        systems.Initialize();
        contexts.gameInfo().isInitialized(true);
        contexts.gameFlow().ReplaceGameState(GameState::Preloader);
        // The result isn't looked at: without a connection after 60 seconds the table is still
        // built, and Sit will fail.
        RunUntil(60, [this] { return contexts.gameInfo().isSrApiConnect(); });
        contexts.gameResources().ReplaceGameplayNecessariesPopups({});
    }
    ~Table() {
        SessionGuid("");
        // Runs while all members are still alive, so nothing in the contexts points to a dead
        // object meanwhile.
        contexts.Reset();
    }

    // The network goes first, so what has arrived is seen by the systems in the same frame. The
    // game's clocks are set before Execute, for the systems read the time from the contexts.
    void Frame() {
        network.RunFrame();
        _stage.BeginFrame();
        _stage.RunHooks();
        const float step = static_cast<float>(_stage.clock().deltaTime());
        // Rounded to the nearest millisecond: 1.2346 seconds become 1235.
        const auto now = static_cast<std::int64_t>(_stage.clock().realTime() * 1000 + .5);
        GameFlowContext& gameFlow = contexts.gameFlow();
        gameFlow.ReplaceGameDeltaTime(step, static_cast<float>(now) / 1000);
        gameFlow.ReplaceGameTimeMilliseconds(now);
        // The game time counts whole seconds and is replaced only when it grows, at 2000 but not
        // at 1999. Who listens for it is thus not woken every frame.
        if (!gameFlow.hasGameTime() || gameFlow.gameTime().Time < now / 1000) gameFlow.ReplaceGameTime(now / 1000);
        systems.Execute();
        systems.Cleanup();
        _stage.EndFrame();
    }

    /// Whether it happened in so many seconds.
    bool RunUntil(double seconds, const std::function<bool()>& hasHappened) {
        // The limit is in the stage's seconds, not those of the wall clock. One frame always runs
        // before the first question, even if the answer is already yes.
        for (const double end = _stage.clock().realTime() + seconds; _stage.clock().realTime() < end;) {
            Frame();
            if (hasHappened()) return true;
        }
        return false;
    }

    std::vector<std::string> Boards() {
        std::vector<std::string> boards;
        for (const GameInfoEntity& board : contexts.gameInfo().GetGroup(GameInfoMatcher::LevelInfo()).entities())
            if (board.levelInfo().Type == LocationTypeEnum::Backgammon) boards.push_back(board.levelInfo().Index);
        return boards;
    }

    /// From the search for an opponent to the server's Started.
    bool Sit(const std::string& board) {
        StartMatchingInfo wish;
        wish.LocationId = board;
        MakeSimpleCall(contexts.backend(), matchinghub::Method::StartMatching, wish);
        return RunUntil(60, [&] {
            for (BackendEntity& found : contexts.backend().GetGroup(BackendMatcher::MatchingFound()).entities())
                Enter(board, found);
            return contexts.gameplay().hasMatch();
        });
    }

    /// By hand, up to the result on the screen.
    bool Play(double seconds) {
        return RunUntil(seconds, [this] {
            hand.Act();
            return IsShowingNowOrPending(contexts.popup(), MatchPopup::EndGameYouWon) ||
                   IsShowingNowOrPending(contexts.popup(), MatchPopup::YouLost);
        });
    }

    void Leave() {
        MakeSimpleCall(contexts.backend(), gameplayhub::Method::FinishMatching, contexts.gameplay().matching().Id);
        // Gives the call a frame to go out before the connection is cut.
        Frame();
        contexts.gameInfo().isSrGameplayConnect(false);
        hubs.GameplayDisconnect();
        for (PopupEntity& popup : contexts.popup().entities()) popup.Destroy();
        contexts.gameFlow().ReplaceGameState(GameState::Lobby);
        Frame();
    }

    Contexts& contexts = Contexts::sharedInstance();
    Hand hand{contexts};

private:
    /// What matchmaking does.
    void Enter(const std::string& index, BackendEntity& found) {
        // A copy, because the entity it comes from is destroyed on the next line.
        const MatchingFoundComponent match = found.matchingFound();
        found.Destroy();
        OpponentData(contexts.gameInfo())->ReplacePlayerData(match.Opponent);
        GameplayEntity& board = contexts.gameplay().CreateEntity();
        // The index must be one that Boards gave, as the level is used without asking whether it
        // was found.
        board.Put(GetLevelInfo(contexts.gameInfo(), index)->levelInfo());
        board.isNotDestroyableDuringGameplay(true);
        contexts.gameFlow().ReplaceGameState(GameState::Gameplay);
        // Runs when the connection is there, perhaps long after Enter has returned, so match and
        // index are captured by value.
        const auto connected = [this, match, index] {
            contexts.gameInfo().isSrGameplayConnect(true);
            contexts.gameplay().ReplaceMatching(match.MatchingId, index);
            contexts.gameplay().matchingEntity()->isNotDestroyableDuringGameplay(true);
        };
        hubs.GameplayConnect(connected, match.GameServerUrl);
    }

    engine::Stage& _stage;
    NoPictures pictures;
    TemporaryFolder folder;
    engine::Preferences preferences{folder / "preferences"};
    EngineServices services{contexts, preferences, nullptr, folder.path()};

public:
    // The order of the members matters here: the server needs the folder, and the hubs and
    // requests need the server's address. The systems come last, so they are the first to go.
    engine::Network network;
    practice::PracticeServer server{{.dataFolder = folder.path()}};
    SignalrManager hubs{server.http.url()};
    WebRequestCore core{contexts};
    RequestManager requests{contexts, core, server.http.url()};
    ecs::Feature systems;
};

}  // namespace game
