/*
 * Carries console lines as entities of the logs context through a chain of systems.
 * ConvertEngineLogSystem makes them, ProcessLogDuringGameplay adds the state of the match to
 * exceptions, LogInputHandleSystem writes them to the log file, SendLogsSystem reports an error,
 * and a clean-up at the end of the frame destroys them. IsReadyToDestroy steers this: it starts as
 * false, the file writer sets it, and the sender and the clean-up take only lines that have it.
 * Crashes and the taps on the user id just log a line, which then goes the same way.
 */
#include "diagnostics/LogFeatures.h"

#include <cctype>
#include <filesystem>
#include <set>

#include "backend/records/ConfigSignature.h"
#include "backend/records/Settings.h"
#include "contexts/Contexts.h"
#include "contexts/GameInfo.h"
#include "contexts/Input.h"
#include "contexts/Logs.h"
#include "diagnostics/ProcessLogDuringGameplay.h"
#include "engine/scene/Stage.h"
#include "gameinfo/FeatureSwitches.h"
#include "util/DateTime.h"
#include "util/LogTypeNames.h"
#include "util/LogUtils.h"
#include "util/Logger.h"
#include "util/StackTraceLogType.h"

namespace game {
namespace {

using engine::LogType;

/// Empty: no logs are wanted.
std::string LogSettings(Contexts& contexts) {
    const ConfigSignature* config = FindConfig(contexts.gameInfo());
    return config && config->Settings ? config->Settings->LogSettings : "";
}

/// The engine's errors about different entities become equal: "Entity_12(*3)" -> "Entity_N(*P)".
void HideEntityNumbers(std::string& text) {
    // Puts one letter in place of the digits that start at the given position, and returns false
    // if there are none.
    const auto replaceDigits = [&](std::size_t at, char letter) {
        std::size_t end = at;
        while (end < text.size() && std::isdigit(static_cast<unsigned char>(text[end]))) end++;
        if (end == at) return false;
        text.replace(at, end - at, 1, letter);
        return true;
    };
    const std::string name = "Entity_";
    for (auto at = text.find(name); at != text.npos; at = text.find(name, at)) {
        at += name.size();
        // In "Entity_12(*3)" the first number starts at 7. Once it is N, "(*" stands at 8 and the
        // second number at 10. The first condition also guards the second: if the text ended right
        // after the name, compare would get a position past the end and throw.
        if (replaceDigits(at, 'N') && text.compare(at + 1, 2, "(*") == 0) replaceDigits(at + 3, 'P');
    }
}

// Whatever stands between '<' and the next '>' goes, so "vector<int> is empty" becomes "vector is
// empty". A '<' that is never closed stays and ends the search.
void RemoveTags(std::string& text) {
    for (auto start = text.find('<'); start != text.npos; start = text.find('<', start)) {
        const auto end = text.find('>', start);
        if (end == text.npos) return;
        text.erase(start, end + 1 - start);
    }
}

/// Makes an entity of each line on the console, until a configuration wants no logs.
class ConvertEngineLogSystem final : public ecs::ReactiveSystem<GameInfoEntity>, public ecs::InitializePhase {
public:
    explicit ConvertEngineLogSystem(Contexts& contexts)
        : ReactiveSystem(contexts.gameInfo(), {GameInfoMatcher::Config()}), _contexts(contexts) {}
    // The listener holds a pointer to this system, so it must not outlive it.
    ~ConvertEngineLogSystem() override { engine::RemoveLogListener(_listener); }

    void Initialize() override {
        _listener =
            engine::AddLogListener([this](LogType type, const std::string& message, const std::string& stackTrace) {
                Capture(type, message, stackTrace);
            });
        // Execute answers changes only, so a configuration that is already there is applied here.
        if (_contexts.gameInfo().hasConfig()) Configure();
    }

private:
    bool Filter(GameInfoEntity& entity) override { return entity.hasConfig(); }
    void Execute(const Entities&) override { Configure(); }

    void Configure() {
        // SendLogsOnCrash waits for this flag. It is set even if the settings are empty.
        _contexts.logs().isLogsInitialized(true);
        const std::string settings = LogSettings(_contexts);
        if (settings.empty()) engine::RemoveLogListener(_listener);
        std::size_t end = 0;
        // Takes the groups in brackets one by one and skips what stands between them. In
        // "(Exception Full)" the brackets are at 0 and 15, which leaves 14 characters for
        // ConfigureType. A group without a closing bracket ends the loop.
        for (auto start = settings.find('('); start != settings.npos; start = settings.find('(', end)) {
            end = settings.find(')', start);
            if (end == settings.npos) return;
            ConfigureType(settings.substr(start + 1, end - start - 1));
        }
    }

    /// "Exception Full": a type of line, and how much of its stack trace to keep.
    void ConfigureType(const std::string& group) {
        // Without a blank this is the length of the group, and the kind counts as None. For
        // "Exception Full" it is 9, so the kind starts at 10. With no second blank the length
        // passed to substr is huge and means the rest of the group; a third word is ignored.
        const std::size_t blank = std::min(group.find(' '), group.size());
        const std::string kindName =
            blank < group.size() ? group.substr(blank + 1, group.find(' ', blank + 1) - blank - 1) : "None";
        const auto type = ParseEnum<LogType>(group.substr(0, blank));
        const auto kind = ParseEnum<StackTraceLogType>(kindName);
        // A group with an unknown name changes nothing.
        if (!type || !kind) return;
        // The set holds the types that lose their trace, so a type without a group keeps it.
        if (kind == StackTraceLogType::None)
            _withoutTrace.insert(*type);
        else
            _withoutTrace.erase(*type);
    }

    void Capture(LogType type, const std::string& message, const std::string& stackTrace) {
        std::string text = message;
        // Texts that differ only in entity numbers become equal, which lets SendLogsSystem see
        // that an error has been sent already.
        HideEntityNumbers(text);
        RemoveTags(text);
        // As warnings these lines are no errors for SendLogsSystem. The choice about the stack
        // trace below goes by the new type as well.
        for (const char* harmless : {"GLSL link error", "Some objects were not cleaned up when closing the scene."})
            if (text.find(harmless) != text.npos) type = LogType::Warning;
        _contexts.logs().CreateEntity().AddLogInput(Format("[{0:hh:mm:ss.ff tt}] {1}", ToLocalTime(UtcNow()), text),
                                                    _withoutTrace.contains(type) ? "" : stackTrace, type, false);
    }

    Contexts& _contexts;
    int _listener = 0;
    std::set<LogType> _withoutTrace;
};

/// Writes each new line into the log files, repeated ones as a number.
class LogInputHandleSystem final : public ecs::ReactiveSystem<LogsEntity>, public ecs::InitializePhase {
public:
    explicit LogInputHandleSystem(Contexts& contexts) : ReactiveSystem(contexts.logs(), {LogsMatcher::LogInput()}) {}

    void Initialize() override {
        try {
            LogUtils::DeleteAllLogFiles();
            // InitialLogs stops at its next line once this is false. It has to happen before the
            // copy, or a line could still be added to the file between the copy and its removal,
            // and be lost.
            LogUtils::IsNeedWriteInitialLogs = false;
            LogUtils::AddTextToActualLogFile(LogUtils::GetInitialLogFileContent());
            std::filesystem::remove(LogUtils::GetPathToInitialLogFile());
        } catch (const std::exception& error) {
            engine::LogError(Format("Can't Delete some files. Error: {0}", error.what()));
        }
    }

private:
    // Execute replaces the component of each line it takes, which is a change to LogInput again.
    // Without the check of IsReadyToDestroy the line could come back and be written twice.
    bool Filter(LogsEntity& entity) override { return entity.hasLogInput() && !entity.logInput().IsReadyToDestroy; }

    void Execute(const Entities& entities) override {
        int repeats = 0;
        for (LogsEntity& entity : entities) {
            // A copy, because ReplaceLogInput changes the component while its old fields are still
            // needed below.
            const LogInputComponent line = entity.logInput();
            entity.ReplaceLogInput(line.Message, line.StackTrace, line.Type, true);
            const std::string text = Format("[{0}] {1}", ToText(line.Type), line.Message);
            // The message includes its time, so lines are repeats only if that is equal too. For
            // A, A, A, B in one batch the count is 2 when B comes, and the note about it goes
            // before B.
            if (text == _lastText) {
                repeats++;
                continue;
            }
            std::string block = repeats ? Format(" <--- Last message was reported {0} times\n", repeats) : "";
            repeats = 0;
            _lastText = text;
            block += text + "\n" + line.StackTrace + "\n\n";
            if (entity.hasLogGameplayState()) block += Describe(entity.logGameplayState());
            LogUtils::AddTextToActualLogFile(block);
        }
    }

    static std::string Describe(const LogGameplayStateComponent& state) {
        return Format(
            "[Gameplay-log]\nMatch id: {0}\nMatch status: {1}\nChips color: {2}\nDice state: {3}\n"
            "Can double: {4}\nDouble step: {5}\nRound history: {6}\nBoard state: {7}\n",
            state.MatchId, state.MatchStatus, state.CheckerColor, state.State, state.CanDouble, state.DoubleStep,
            state.RoundHistory, state.Board);
    }

    std::string _lastText;
};

/// Reports the last new error of a frame.
class SendLogsSystem final : public ecs::ReactiveSystem<LogsEntity> {
public:
    SendLogsSystem(Contexts& contexts, SendLogReport send)
        : ReactiveSystem(contexts.logs(), {LogsMatcher::LogInput()}), _contexts(contexts), _send(std::move(send)) {}

private:
    // Takes only lines that LogInputHandleSystem has marked, so the log file already has the line
    // when the report goes out.
    bool Filter(LogsEntity& entity) override { return entity.hasLogInput() && entity.logInput().IsReadyToDestroy; }

    void Execute(const Entities& entities) override {
        if (LogSettings(_contexts).empty()) return;
        std::vector<const LogInputComponent*> errors, crashes;
        bool isCrash = false;
        for (const LogsEntity& entity : entities) {
            const LogInputComponent& line = entity.logInput();
            const bool isError = line.Type == LogType::Exception || line.Type == LogType::Error;
            const bool isCrashLine = line.Message.find(LogUtils::ApplicationCrashError) != std::string::npos;
            isCrash |= isCrashLine;
            if (isError || isCrashLine) (isError ? errors : crashes).push_back(&line);
        }
        // Crash lines that aren't errors go last, so the search from the back meets them first. An
        // error A, a crash line C and an error B become A, B, C, and C is reported.
        errors.insert(errors.end(), crashes.begin(), crashes.end());
        // Skips lines equal to the last one sent. If that was B, a batch of A and B reports A.
        const auto last = std::find_if(errors.rbegin(), errors.rend(),
                                       [this](const LogInputComponent* line) { return Key(*line) != _lastSent; });
        if (last == errors.rend()) return;
        _lastSent = Key(**last);
        // The crash flag speaks for the whole batch, not just for the chosen line.
        _send({WithoutTime(**last), (*last)->StackTrace, isCrash}, [](bool isSent) {
            static const Logger logger(typeid(SendLogsSystem));
            if (isSent)
                logger.Debug("SendLogsSystem.Execute: Error messages to backend was sent.");
            else
                logger.Warning("SendLogsSystem.Execute: Cant send error messages");
        });
    }

    // Cuts off the time that ConvertEngineLogSystem puts in front; the blank after it stays. If
    // there is no ']', find returns npos, adding 1 gives 0, and the whole message is kept.
    static std::string WithoutTime(const LogInputComponent& line) {
        return line.Message.starts_with('[') ? line.Message.substr(line.Message.find(']') + 1) : line.Message;
    }

    // The type is part of the key, so the same text as another type counts as new.
    static std::string Key(const LogInputComponent& line) { return WithoutTime(line) + ToText(line.Type); }

    Contexts& _contexts;
    SendLogReport _send;
    std::string _lastSent;
};

}  // namespace

/// Five quick taps on the user id in the settings send the log.
static void SendLogsByMultipleClicks(ecs::Feature& logs, Contexts& contexts) {
    // Both live in the feature, because the handlers below use them long after this function has
    // returned.
    auto& clicks = logs.Keep<int>(0);
    auto& pause = logs.Keep<engine::Subscription>();
    logs.On("SendLogsByMultipleClicksSystem", contexts.input(), {InputMatcher::SettingsUserIDClicked()},
            [&](InputEntity& click) {
                click.isSettingsUserIDClicked(false);
                // Ends the reset that the tap before has planned, which could otherwise clear the
                // count in the middle of a series.
                pause.End();
                // The first four taps see 0 to 3 and each plans a reset in half a second. The
                // fifth sees 4 and logs an exception, which SendLogsSystem takes for an error.
                if (clicks++ == 4)
                    engine::Log(LogType::Exception, "SEND LOGS");
                else
                    pause = engine::Stage::current().After(.5, [&] { clicks = 0; });
            });
}

static void SendLogsOnCrash(LogsContext& logs) {
    if (!LogUtils::IsNeedToSendCrashLogs || !logs.isLogsInitialized()) return;
    // Cleared first, so that a crash is told once and not in each frame.
    LogUtils::IsNeedToSendCrashLogs = false;
    // Only an info line: SendLogsSystem knows it by its text, not by its type.
    engine::LogInfo(LogUtils::ApplicationCrashError);
}

void LogFeatures(ecs::Feature& logs, Contexts& contexts, SendLogReport send) {
    LogsContext& lines = contexts.logs();

    SendLogsByMultipleClicks(logs, contexts);
    logs.EachFrame("SendLogsOnCrashSystem", [&] { SendLogsOnCrash(lines); });
    logs.Add<ConvertEngineLogSystem>(contexts);
    // The order matters from here on. This system takes only unmarked lines, so it must run before
    // LogInputHandleSystem marks them, and SendLogsSystem needs the mark and comes after.
    logs.Add<ProcessLogDuringGameplay>(contexts);
    logs.Add<LogInputHandleSystem>(contexts);
    logs.Add<SendLogsSystem>(contexts, std::move(send));
    // Lines that haven't been written yet stay for a later frame.
    logs.AtFrameEnd("LogInputCleanupSystem", [&] {
        for (LogsEntity& line : lines.GetGroup(LogsMatcher::LogInput()).entities())
            if (line.logInput().IsReadyToDestroy) line.Destroy();
    });
}

}  // namespace game
