/*
 * Runs a match without screens, network traffic or real time, with the test in the place of the
 * server. Helpers such as Start and Turn put backend events in; Step runs the systems frame by
 * frame, moves the clock and notes the hub calls, and Calls hands the notes over and empties them.
 * The contexts are one shared instance, so the constructor fills them before the systems are
 * initialised and the destructor resets them for the next test. An event has no effect until a
 * Step has run, and not every helper runs one.
 */
#pragma once

#include <gmock/gmock.h>

#include "app/Features.h"
#include "backend/Requests.h"
#include "backend/hubs/HubCalls.h"
#include "backend/hubs/SignalrManager.h"
#include "backend/records/ConfigSignature.h"
#include "backend/records/DiceInfo.h"
#include "backend/records/Ftrs.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/GameResources.h"
#include "contexts/Gameplay.h"
#include "contexts/Popup.h"
#include "engine/net/Network.h"
#include "match/Board.h"
#include "match/GameplayUtils.h"
#include "match/LandDiceFeature.h"
#include "match/Turns.h"

namespace game {

FeatureRules GameplayFeature, FirstTimeUxFeature, TimersFeature, CleanupFeature;

// Twenty-four points counted from 0, with 15 checkers for each side; the sign tells the sides
// apart.
inline const std::vector<int> Opening = {2, 0, 0, 0, 0, -5, 0, -3, 0, 0, 0, 5, -5, 0, 0, 0, 3, 0, 5, 0, 0, 0, 0, -2};

/// A match without screens. The test is its server: it tells what happens and sees what the game calls.
class MatchTests : public Stepped {
protected:
    // The time is in milliseconds and fixed, so each test starts at the same moment.
    static constexpr std::int64_t Me = 1007, Bot = 1, Noon = 1'700'000'000'000;

    MatchTests() {
        Logger::Targets() = {lines};
        contexts.dI().ReplaceSignalRManagerHolder(&hubs);
        contexts.dI().ReplaceRequestManagerHolder(&requests);
        contexts.gameFlow().ReplaceGameState(GameState::Gameplay);
        contexts.gameFlow().ReplaceGameServerTime(Noon, 0, Noon);
        contexts.gameInfo().CreateEntity().AddPlayerInfo(Me, "", GameplayPlayerType::Player, "Ann", nullptr, nullptr,
                                                         false);
        contexts.gameInfo().CreateEntity().AddPlayerInfo(Bot, "", GameplayPlayerType::Opponent, "Bo", nullptr, nullptr,
                                                         false);
        contexts.gameResources().ReplaceGameplayNecessariesPopups({});
        systems.Add(TimersFeature, contexts);
        systems.Add(FirstTimeUxFeature, contexts);
        systems.Add(GameplayFeature, contexts);
        systems.Add(LandDiceFeature, contexts);
        systems.Add(CleanupFeature, contexts);
        systems.Add<ecs::NextFrameCleanupSystem>(contexts.backend(), BackendMatcher::ReadyToDestroy());
        // Comes after the holders, the game state, the clock and both players are set, so the
        // systems find them from the start.
        systems.Initialize();
    }
    ~MatchTests() override {
        // The shared contexts outlive the fixture and were given the addresses of hubs and
        // requests. Members still exist while this body runs, so the reset happens in time.
        contexts.Reset();
        Logger::Targets().clear();
    }

    /// Ten frames a second.
    void Step(int frames = 3) {
        // Step() is 300 ms and Step(25) is 2.5 seconds. Only the frame time and the server time
        // move here; a test that needs the game time in whole seconds replaces it itself.
        while (frames-- > 0) {
            Frame();
            now += 100;
            contexts.gameFlow().ReplaceGameDeltaTime(.1f, 0);
            contexts.gameFlow().ReplaceGameServerTime(now, 0, now);
            systems.Execute();
            for (BackendEntity& call : contexts.backend().GetGroup(BackendMatcher::HubInfo()).entities()) {
                // The send time marks a call as noted, so one that waits several frames for its
                // answer is listed once.
                if (call.isReadyToDestroy() || call.hasSendTime()) continue;
                calls.push_back(call.hubInfo().MethodName + call.requestData().Argument);
                call.AddSendTime(now);
                // Without a reader there is no answer to wait for, and the call may go. A call
                // with one stays, so that AnswerRoll can still find it.
                if (!call.requestData().Read) call.isReadyToDestroy(true);
            }
            systems.Cleanup();
        }
    }

    /// What the game has called since the last time.
    std::vector<std::string> Calls() { return std::exchange(calls, {}); }

    /// The board of the match is found first of all.
    void Sit(LevelInfoComponent level = {.Index = "30", .Bet = 100, .MaxBet = 1000, .TimeForMove = {30'000}}) {
        GameplayEntity& board = gameplay.CreateEntity();
        board.Put(level);
        board.isNotDestroyableDuringGameplay(true);
        gameplay.ReplaceMatching({}, level.Index);
        gameplay.matchingEntity()->isNotDestroyableDuringGameplay(true);
    }
    void Start(CheckerColor color = CheckerColor::White, const std::vector<int>& points = Opening, int barPlayer = 0) {
        // While the matching is there, another Start keeps the board with its bet and only sends
        // the match start again.
        if (!gameplay.hasMatching()) Sit();
        CreateEvent(contexts.backend()).AddOnMatchStart(70, barPlayer, 0, 0, 0, points, color, false);
        Step();
        // Drops the calls made while starting, along with earlier ones the test has not read.
        Calls();
    }
    void Turn(std::int64_t userId) {
        // Leaves 30 seconds for the move, as TimeForMove does in the default level. When Turn
        // returns, 300 ms of them are gone.
        CreateEvent(contexts.backend()).AddOnTurnStart(now, userId, now + 30'000);
        Step();
    }
    void AnswerRoll(int first, int second) {
        // The Roll call must exist by now, so a step has to come between the tap and this. Calls
        // that already have a response are passed over.
        for (BackendEntity& call : contexts.backend().GetGroup(BackendMatcher::HubInfo()).entities())
            if (call.hubInfo().MethodName == "Roll" && !call.hasResponseData())
                call.AddResponseData(DiceInfo{{first, second}, {}, Me});
        Step(4);
    }
    /// The player's turn up to the first pass.
    void Roll(int first, int second) {
        Turn(Me);
        // The order matters: the turn, the tap, a step in which the call is made, and only then
        // the answer. The calls are dropped at the end, so a test sees what comes after the roll.
        gameplay.isMakeDiceRoll(true);
        Step();
        AnswerRoll(first, second);
        Calls();
    }
    /// The opponent's turn up to its move.
    void RollOfOpponent(int first, int second) {
        Turn(Bot);
        CreateEvent(contexts.backend()).AddDiceRolled(GameplayPlayerType::Opponent, {first, second});
        Step();
    }
    void MoveOfOpponent(const std::vector<PassInfo>& moves, const Board& result) {
        // Runs no frame, so a test can let the end of the match arrive together with the move.
        CreateEvent(contexts.backend()).AddOnOpponentMove(moves, BoardState(result));
    }
    void Try(int from, int to = PointComponent::DefaultValue) {
        gameplay.ReplacePassAttempt(from, to);
        Step();
    }

    int At(int index) { return GetBoard(gameplay)[index]; }
    std::vector<std::string> Texts() {
        std::vector<std::string> texts;
        for (const PopupEntity& popup : contexts.popup().GetGroup(PopupMatcher::GenericPopup()).entities())
            texts.push_back(popup.genericPopup().Text);
        return texts;
    }

    Contexts& contexts = Contexts::sharedInstance();
    GameplayContext& gameplay = contexts.gameplay();
    const std::shared_ptr<Lines> lines = std::make_shared<Lines>();
    std::int64_t now = Noon;
    std::vector<std::string> calls;
    DebugWebRequestCore core;
    // Takes contexts and core, so it has to be declared below them.
    RequestManager requests{contexts, core, "https://vale"};
    /// Nothing goes out: the test doesn't run its frames.
    engine::Network network{stage.clock()};
    SignalrManager hubs{"https://vale"};
    // Declared last and so destroyed first, while everything above still exists.
    ecs::Feature systems;
};

}  // namespace game
