/*
 * Checks how LogUtils spreads text over numbered files, drops the oldest, and reads lines back
 * across file borders. The fixture starts it on a fresh folder for each test. Texts are added
 * through LogUtils or laid down as finished files, and Files() tells what is left.
 */
#include "util/LogUtils.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "TemporaryFolder.h"
#include "engine/platform/Files.h"

namespace game {

class LogUtilsTest : public testing::Test {
protected:
    LogUtilsTest() { LogUtils::Start(folder.path(), "1.2.3"); }

    std::vector<std::string> Files() const {
        std::vector<std::string> names;
        for (const auto& file : std::filesystem::directory_iterator(folder.path()))
            names.push_back(file.path().filename());
        // The directory iterator promises no order, so the names are sorted for comparison.
        std::ranges::sort(names);
        return names;
    }

    // The last line gets no newline: Lines("a", 2) is "a1\na2".
    static std::string Lines(const std::string& text, int count) {
        std::string lines;
        for (int i = 1; i < count; i++) lines += text + std::to_string(i) + "\n";
        return lines + text + std::to_string(count);
    }

    TemporaryFolder folder;
};

TEST_F(LogUtilsTest, RollsOverAfterAThousandLinesAndKeepsSixFiles) {
    // This leaves the first file just short of a thousand lines, so the next text still goes into
    // it whole. That carries it over the limit, and "next" opens the second file.
    LogUtils::AddTextToActualLogFile(std::string(998, '\n'));
    LogUtils::AddTextToActualLogFile("a\r\nb\rc\n");
    LogUtils::AddTextToActualLogFile("next");
    EXPECT_EQ(Files(), (std::vector<std::string>{"0000000001Log.txt", "0000000002Log.txt"}));
    EXPECT_EQ(engine::ReadFile(folder / "0000000002Log.txt"), "next\n");

    // The first of these texts joins "next" in file 2, the other four go to files 3 to 6, and
    // "last" opens file 7. File 1 is dropped to keep six.
    for (int i = 0; i < 5; i++) LogUtils::AddTextToActualLogFile(std::string(1001, '\n'));
    LogUtils::AddTextToActualLogFile("last");
    EXPECT_EQ(Files().size(), 6);
    EXPECT_EQ(Files().front(), "0000000002Log.txt");
    EXPECT_TRUE(LogUtils::GetLogFileContent().starts_with("next\n"));
    EXPECT_TRUE(LogUtils::GetLogFileContent().ends_with("last\n\n"));
}

TEST_F(LogUtilsTest, DeletesOnlyItsOwnFiles) {
    LogUtils::AddTextToActualLogFile("text");
    // The second name has eleven digits instead of ten and is therefore not taken for a log file.
    for (const char* other : {"notes.txt", "00000000001Log.txt", "picture.png"}) engine::WriteFile(folder / other, "x");
    LogUtils::DeleteAllLogFiles();
    EXPECT_EQ(Files(), (std::vector<std::string>{"00000000001Log.txt", "notes.txt", "picture.png"}));
}

TEST_F(LogUtilsTest, FindsTheLastLinesAcrossFiles) {
    engine::WriteFile(folder / "0000000001Log.txt", Lines("a", 300));
    engine::WriteFile(folder / "0000000002Log.txt", Lines("b", 300) + "\n");
    engine::WriteFile(folder / "0000000003Log.txt", Lines("c", 300));
    // The third file gives 300 lines and the second one more. Whether a file ends in a newline
    // makes no difference: no blank line is counted and no two lines run together.
    EXPECT_EQ(LogUtils::GetLastLines(301), "b300\n" + Lines("c", 300) + "\n");
    EXPECT_TRUE(LogUtils::GetLastLines(2000).starts_with("a1\n"));
}

TEST_F(LogUtilsTest, StopsAfterAFailureAndTellsWhy) {
    // A directory in the file's place makes the write fail. Even when the path is free again
    // nothing is written, as the first failure ends the writing.
    std::filesystem::create_directory(folder / "0000000001Log.txt");
    LogUtils::AddTextToActualLogFile("lost");
    EXPECT_TRUE(LogUtils::IssueWithWritingToFileMessage().starts_with("User has issues with writing to the log file."));
    std::filesystem::remove(folder / "0000000001Log.txt");
    LogUtils::AddTextToActualLogFile("lost too");
    EXPECT_TRUE(Files().empty());
}

}  // namespace game
