/*
 * Drives the log systems frame by frame and checks the text they write and the reports they send.
 * A test logs through the engine and then calls Written(), which plays a frame before it reads the
 * file, so that the newest lines are in it. Reports end up in a list instead of on a server, and
 * they wait for a configuration, which Configure() supplies.
 */
#include "diagnostics/LogFeatures.h"
#include "match/GameplayPlayerType.h"

#include <gmock/gmock.h>

#include "TemporaryFolder.h"
#include "backend/records/ConfigSignature.h"
#include "backend/records/Settings.h"
#include "contexts/Contexts.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/Gameplay.h"
#include "contexts/Input.h"
#include "contexts/Logs.h"
#include "ecs/Systems.h"
#include "engine/Log.h"
#include "engine/scene/Stage.h"
#include "util/LogUtils.h"

namespace game {

using engine::LogType;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::MatchesRegex;
using testing::Not;

class LogFeaturesTest : public testing::Test {
protected:
    // LogUtils gets its folder before the systems are built and initialized. The sender answers
    // done(true) within the call, so no report is left pending between frames.
    LogFeaturesTest() {
        LogUtils::Start(folder.path(), "1.2.3");
        LogFeatures(systems, contexts, [this](const LogReport& report, const std::function<void(bool)>& done) {
            sent.push_back(report.message + (report.isCrash ? " (crash)" : ""));
            done(true);
        });
        systems.Initialize();
    }

    // The setting is one string of "(type stack trace)" pairs. The frame at the end lets the
    // systems react to it before the test goes on.
    void Configure(const std::string& logSettings) {
        auto config = std::make_shared<ConfigSignature>();
        config->Settings = std::make_shared<Settings>();
        config->Settings->LogSettings = logSettings;
        contexts.gameInfo().ReplaceConfig(config);
        Frame();
    }

    void Frame() {
        stage.BeginFrame();
        systems.Execute();
        systems.Cleanup();
    }

    std::string Written() {
        Frame();
        return LogUtils::GetLogFileContent();
    }

    TemporaryFolder folder;
    engine::Stage stage{engine::Clock(.1)};
    Contexts contexts;
    std::vector<std::string> sent;
    // Declared last and so destroyed first, while the contexts and the list its sender writes to
    // still exist.
    ecs::Feature systems;
};

TEST_F(LogFeaturesTest, WritesLinesWithoutTagsAndEntityNumbers) {
    // Tags are cut out, the number of an entity becomes N and the one after the asterisk P, while
    // the lone "< 5" is no tag and stays. Lines that differ only in such numbers thus read alike.
    engine::Log(LogType::Warning, "<color=red>[N]</color> LogsEntity_12{} and Entity_3(*14) < 5", "stack");
    EXPECT_THAT(Written(), MatchesRegex("\n\\[Warning\\] \\[[0-9:.]+ [AP]M\\] \\[N\\] LogsEntity_N\\{\\} and "
                                        "Entity_N\\(\\*P\\) < 5\nstack\n\n\n\n"));
    EXPECT_EQ(contexts.logs().entities().size(), 0);
}

TEST_F(LogFeaturesTest, CountsRepeatedLines) {
    // The first "same" is written and the two after it are only counted; "other" ends the row, and
    // the count of 2 is written ahead of it.
    for (const char* line : {"same", "same", "same", "other"}) engine::LogInfo(line);
    const std::string written = Written();
    EXPECT_EQ(written.find("same"), written.rfind("same"));
    EXPECT_THAT(written, HasSubstr("\n <--- Last message was reported 2 times\n[Log] ["));
}

TEST_F(LogFeaturesTest, KeepsStackTracesAsConfigured) {
    // Case does not matter in "warning none", the unknown type is skipped, and of the two entries
    // for Error the later one counts, so its stack is shown.
    Configure("(warning none) (Nonsense Full)(Error None) (Error ScriptOnly)");
    engine::Log(LogType::Warning, "w", "hidden");
    engine::Log(LogType::Error, "e", "shown");
    EXPECT_THAT(Written(), AllOf(Not(HasSubstr("hidden")), HasSubstr("shown")));
}

TEST_F(LogFeaturesTest, StopsForGoodWhenNoLogsAreWanted) {
    Configure("");
    // A later configuration does not bring the logs back once an empty one has stopped them.
    Configure("(Exception Full)");
    engine::LogError("unheard");
    EXPECT_THAT(Written(), Not(HasSubstr("unheard")));
    EXPECT_THAT(sent, ElementsAre());
}

TEST_F(LogFeaturesTest, ReportsTheLastNewErrorOfAFrame) {
    engine::LogError("before the configuration");
    Frame();
    Configure("(Exception Full)");
    // Of this frame only b is reported, the last error; the info after it does not count. The b of
    // the next frame repeats the latest report and is held back, but after d it is new again.
    engine::LogError("a");
    engine::LogError("b");
    engine::LogInfo("c");
    Frame();
    engine::LogError("b");
    Frame();
    engine::Log(LogType::Exception, "d");
    Frame();
    engine::LogError("b");
    Frame();
    EXPECT_THAT(sent, ElementsAre(" b", " d", " b"));
}

TEST_F(LogFeaturesTest, ReportsACrashOnceConfigured) {
    LogUtils::IsNeedToSendCrashLogs = true;
    Frame();
    EXPECT_THAT(sent, ElementsAre());
    Configure("(Exception Full)");
    Frame();
    Frame();
    EXPECT_THAT(sent, ElementsAre(" Application crash! (crash)"));
}

TEST_F(LogFeaturesTest, SendsTheLogAfterFiveQuickTaps) {
    Configure("(Exception Full)");
    // Plays framesLater frames, then the click and one frame more, so a tap of 3 comes four frames
    // after the tap before it.
    const auto tap = [this](int framesLater) {
        while (framesLater-- > 0) Frame();
        contexts.input().CreateEntity().isSettingsUserIDClicked(true);
        Frame();
    };
    // The pause of 6 breaks the row after three taps, and its own tap begins a new one. With the
    // three that follow it stands at four, so the tap(3) below is the fifth.
    for (const int pause : {0, 3, 3, 6, 3, 3, 3}) tap(pause);
    EXPECT_THAT(sent, ElementsAre());
    tap(3);
    Frame();
    EXPECT_THAT(sent, ElementsAre(" SEND LOGS"));
}

TEST_F(LogFeaturesTest, AddsTheMatchToItsExceptions) {
    GameplayContext& gameplay = contexts.gameplay();
    gameplay.SetMatch(77, MatchStatus::Started, CheckerColor::White, false);
    gameplay.SetCanDouble(true, false);
    gameplay.SetDoubleInfo(4, GameplayPlayerType::Player, 100, DoubleStatus());
    GameplayEntity& point = gameplay.CreateEntity();
    // The opponent's checkers count negative: five on point 7 appear below as -5 at index 7.
    point.AddPoint(GameplayPlayerType::Opponent, 5);
    point.AddIndex(7);
    // The actions are created out of order, but the history is sorted by move and then by turn:
    // move 0 lists the passes from 0 and 1, and move 2 follows. The turn also serves as the pass's
    // origin, which makes the order visible. Dice that are only ready to drop are written as 0.
    for (const auto& [move, turn] : {std::pair(2, 0), {0, 1}, {0, 0}}) {
        GameplayEntity& action = gameplay.CreateEntity();
        action.AddAction(GameplayPlayerType::Player, {}, {}, turn, move);
        action.AddPass(turn, 9, {3}, {}, false);
        action.AddDiceDrop(move == 0 ? DiceDropState::Dropped : DiceDropState::ReadyToDrop, 3, 5);
    }

    // The match is already set, but outside the Gameplay state an exception gets no match block.
    engine::Log(LogType::Exception, "in the lobby");
    EXPECT_THAT(Written(), Not(HasSubstr("[Gameplay-log]")));
    contexts.gameFlow().SetGameState(GameState::Gameplay);
    engine::Log(LogType::Exception, "first");
    engine::Log(LogType::Exception, "second");
    const std::string written = Written();
    const std::string pass = R"("To":9,"UsedValues":[3],"BlotIndexes":[],"IsBlot":false})";
    EXPECT_THAT(written, HasSubstr("[Gameplay-log]\nMatch id: 77\nMatch status: Started\nChips color: White\n"));
    EXPECT_THAT(written,
                HasSubstr("\nCan double: True\nDouble step: 4\nRound history: "
                          R"({"Actions":[{"Number":0,"Dice1Num":3,"Dice2Num":5,"Passes":[{"From":0,)" +
                          pass + R"(,{"From":1,)" + pass +
                          R"(]},{"Number":2,"Dice1Num":0,"Dice2Num":0,"Passes":[{"From":0,)" + pass + "]}]}\n"));
    EXPECT_THAT(written, HasSubstr(R"("points":[0,0,0,0,0,0,0,-5,0)"));
    // Two exceptions in one frame share a single block.
    EXPECT_EQ(written.find("[Gameplay-log]"), written.rfind("[Gameplay-log]"));
}

}  // namespace game
