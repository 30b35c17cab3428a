/*
 * Plays several runs of the game over one folder to check how a run judges the end of the one
 * before, and how console lines reach the initial log. The runs share the files in the folder and
 * the static state of LogUtils, so each expectation depends on the runs started earlier in the
 * test. Singleton is checked apart from this, on a stage of its own.
 */
#include "diagnostics/InitialLogs.h"

#include <gtest/gtest.h>

#include "TemporaryFolder.h"
#include "engine/platform/Files.h"
#include "engine/scene/Fields.h"
#include "util/LogUtils.h"

namespace game {

/// One run of the game after another on the same device.
class InitialLogsTest : public testing::Test {
protected:
    // The old stage is destroyed before the new one is built; the assignment alone would construct
    // the second while the first still lives. LogUtils knows folder and version before the
    // component's hooks run.
    void StartRun(const std::string& version = "1.2.3") {
        stage.reset();
        stage = std::make_unique<engine::Stage>(engine::Clock(.1));
        LogUtils::Start(folder.path(), version);
        engine::SceneObject::Create("Logs").AddComponent<InitialLogs>();
        stage->BeginFrame();
        stage->RunHooks();
    }

    // Declared before the stage and so destroyed after it: the folder outlasts the stage.
    TemporaryFolder folder;
    std::unique_ptr<engine::Stage> stage;
};

TEST_F(InitialLogsTest, ReportsACrashOfTheSameVersionOnly) {
    StartRun();
    EXPECT_FALSE(LogUtils::IsNeedToSendCrashLogs);
    LogUtils::AddTextToActualLogFile("last words");
    StartRun();
    EXPECT_TRUE(LogUtils::IsNeedToSendCrashLogs);
    EXPECT_TRUE(LogUtils::GetCrashLogFileContent().ends_with(", version 1.2.3\n\nlast words\n"));
    // The run before ended just as abruptly, but as 1.2.3, so 1.2.4 does not take it for a crash
    // of its own.
    StartRun("1.2.4");
    EXPECT_FALSE(LogUtils::IsNeedToSendCrashLogs);
    EXPECT_EQ(LogUtils::GetCrashLogFileContent(), "");
}

TEST_F(InitialLogsTest, TakesAnEndWhilePausedOrAfterQuittingForNormal) {
    StartRun();
    stage->Pause(true);
    StartRun();
    EXPECT_FALSE(LogUtils::IsNeedToSendCrashLogs);
    stage->Quit();
    StartRun();
    EXPECT_FALSE(LogUtils::IsNeedToSendCrashLogs);
    // A pause that was taken back no longer counts as a normal end.
    stage->Pause(true);
    stage->Pause(false);
    StartRun();
    EXPECT_TRUE(LogUtils::IsNeedToSendCrashLogs);
}

TEST_F(InitialLogsTest, WritesTheConsoleDownUntilTheLogSystemsTakeOver) {
    engine::WriteFile(folder / "Logs.init", "old");
    StartRun();
    engine::Log(engine::LogType::Warning, "message", "stack");
    LogUtils::IsNeedWriteInitialLogs = false;
    engine::LogInfo("too late");
    EXPECT_EQ(LogUtils::GetInitialLogFileContent(), "[Warning] message\nstack\n\n");
}

TEST_F(InitialLogsTest, GoesOnWhenTheFolderCannotBeWritten) {
    StartRun();
    // A directory under the file's name makes the first write fail. Once it is removed the path is
    // free, yet the second line is not written either.
    std::filesystem::create_directory(folder / "Logs.init");
    engine::LogInfo("lost");
    std::filesystem::remove(folder / "Logs.init");
    engine::LogInfo("lost too");
    EXPECT_EQ(LogUtils::GetInitialLogFileContent(), "");
}

class OnlyOne final : public Singleton<OnlyOne> {
public:
    static const engine::ComponentClass type;
};
const engine::ComponentClass OnlyOne::type = engine::Describe<OnlyOne>("OnlyOne");

TEST(Singleton, IsMadeOnceAndThenOnlyFound) {
    auto stage = std::make_unique<engine::Stage>(engine::Clock(.1));
    OnlyOne* instance = OnlyOne::Instance();
    EXPECT_EQ(instance->object().name(), "(singleton) game::OnlyOne");
    EXPECT_EQ(OnlyOne::Instance(), instance);

    // After the instance is destroyed, Instance() gives null instead of making a second one, until
    // a component added by hand is found.
    instance->object().DestroyNow();
    EXPECT_EQ(OnlyOne::Instance(), nullptr);
    OnlyOne& next = engine::SceneObject::Create("next").AddComponent<OnlyOne>();
    EXPECT_EQ(OnlyOne::Instance(), &next);
}

}  // namespace game
