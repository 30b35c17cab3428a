/*
 * Sends messages through Logger to an EngineEditorTarget and collects what arrives at the engine's
 * log. The list of targets is static and shared by the loggers, so a test sets up its own with
 * Use() before it logs.
 */
#include "util/Logger.h"

#include <gtest/gtest.h>

#include "engine/Log.h"
#include "util/LogTargets.h"

namespace game {

namespace {
struct UnnamedClass {};
}  // namespace

class LoggerTest : public testing::Test {
protected:
    // Targets left over from another test would add lines, so the list is emptied before and after
    // each test. The listener captures this and has to be removed before the fixture is gone.
    LoggerTest() {
        Logger::Targets().clear();
        _listener = engine::AddLogListener([this](engine::LogType type, const std::string& message,
                                                  const std::string&) { lines.emplace_back(type, message); });
    }
    ~LoggerTest() override {
        Logger::Targets().clear();
        engine::RemoveLogListener(_listener);
    }

    // An empty list of names lets every logger through; minLevel is the lowest level that is
    // written.
    void Use(LogLevel minLevel, std::vector<std::string> loggers = {}) {
        Logger::Targets().push_back(std::make_shared<EngineEditorTarget>(minLevel, loggers));
    }

    using Lines = std::vector<std::pair<engine::LogType, std::string>>;
    Lines lines;

private:
    int _listener;
};

using engine::LogType;

TEST_F(LoggerTest, WritesEachLevelToTheConsole) {
    Use(LogLevel::Trace);
    const Logger logger(typeid(UnnamedClass));
    logger.Trace("a");
    logger.Debug("{0}", LogLevel::Warning);
    logger.Info("{0} of {1}", 1, 2);
    logger.Warning("w");
    logger.Error("e");
    EXPECT_EQ(lines, (Lines{{LogType::Log, "[game::UnnamedClass] a"},
                            {LogType::Log, "<color=grey>[game::UnnamedClass]</color> Warning"},
                            {LogType::Log, "<color=green>[game::UnnamedClass]</color> 1 of 2"},
                            {LogType::Warning, "<color=orange>[game::UnnamedClass]</color> w"},
                            {LogType::Error, "<color=red>[game::UnnamedClass]</color> e"}}));
}

TEST_F(LoggerTest, ChoosesByLevelAndName) {
    Use(LogLevel::Warning, {"A"});
    // Info lies below Warning, and "a" is not "A", since names are compared with their case. Just
    // the third message passes both tests.
    Logger("A").Info("too low");
    Logger("a").Error("not accepted");
    Logger("A").Warning("taken");
    ASSERT_EQ(lines.size(), 1);
    EXPECT_TRUE(lines[0].second.ends_with("taken"));
}

TEST_F(LoggerTest, KeepsExceptionsWithBraces) {
    Use(LogLevel::Trace);
    // The exception's text is appended behind the formatted message and not formatted itself; its
    // open brace would otherwise break the format.
    Logger("N").Error(std::runtime_error("{\"status\":"), "Answer {0}", 7);
    EXPECT_EQ(lines, (Lines{{LogType::Error, "<color=red>[N]</color> Answer 7\r\nstd::runtime_error: {\"status\":"}}));
}

TEST_F(LoggerTest, ReportsAMessageThatCannotBeWritten) {
    Use(LogLevel::Trace);
    // Here the braces are in the format itself and name no valid argument. The call does not throw
    // but logs an error that ends in the raw message.
    Logger("N").Debug("{\"wallet\": 5}");
    ASSERT_EQ(lines.size(), 1);
    EXPECT_EQ(lines[0].first, LogType::Error);
    EXPECT_TRUE(lines[0].second.starts_with("BaseTarget.Write: "));
    EXPECT_TRUE(lines[0].second.ends_with("{\"wallet\": 5}"));
}

}  // namespace game
