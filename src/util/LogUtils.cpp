/*
 * Keeps the log in numbered files below one folder, with the position in them held in variables
 * that all functions here share. Start sets the folder from which every path is built.
 * AddTextToActualLogFile appends to the current file and moves to the next number once linesInFile
 * passes its limit, while the reading functions find the files again by their names.
 */
#include "util/LogUtils.h"

#include <filesystem>
#include <system_error>

#include "engine/platform/Files.h"
#include "util/Format.h"

namespace game::LogUtils {

bool IsNeedWriteInitialLogs = true;
bool IsNeedToSendCrashLogs = false;

namespace {

constexpr int maxLinesInFile = 1000, maxFiles = 6;

std::string folder, version, issue;
int currentFile = 1, linesInFile = 0;

std::string PathTo(const std::string& name) { return folder + "/" + name; }

// File 1 is "0000000001Log.txt". The zeros make the order of names the order of numbers, on which
// the sorting in LogFiles relies.
std::string PathToFile(int number) { return PathTo(Format("{0:0000000000}Log.txt", number)); }

bool IsLogFile(const std::string& name) {
    // Ten digits and the seven characters of "Log.txt" make 17. This keeps the start-up, lock and
    // crash files out of reading and deleting.
    return name.size() == 17 && name.find_first_not_of("0123456789") == 10 && name.ends_with("Log.txt");
}

std::vector<std::string> LogFiles() {
    std::vector<std::string> paths;
    // With an error code, a folder that can't be opened gives an empty list instead of an
    // exception.
    std::error_code noFolder;
    for (const auto& file : std::filesystem::directory_iterator(folder, noFolder))
        if (IsLogFile(file.path().filename())) paths.push_back(file.path());
    std::ranges::sort(paths);
    return paths;
}

/// "\n", "\r" and "\r\n" each end a line.
std::vector<std::string_view> SplitLines(std::string_view text) {
    std::vector<std::string_view> lines;
    for (;;) {
        const std::size_t end = text.find_first_of("\r\n");
        // Without a line end, end is npos and this takes the rest. Thus even an empty text yields
        // one line, and "a\n" yields "a" and "".
        lines.push_back(text.substr(0, end));
        if (end == text.npos) return lines;
        text.remove_prefix(end + (text.substr(end, 2) == "\r\n" ? 2 : 1));
    }
}

}  // namespace

void Start(std::string newFolder, std::string applicationVersion) {
    folder = std::move(newFolder);
    version = std::move(applicationVersion);
    // Also lets writing resume, since a remembered issue blocks AddTextToActualLogFile.
    issue.clear();
    currentFile = 1;
    linesInFile = 0;
    IsNeedWriteInitialLogs = true;
    IsNeedToSendCrashLogs = false;
}

const std::string& PathToLogFiles() { return folder; }
const std::string& ApplicationVersion() { return version; }

std::string GetPathToInitialLogFile() { return PathTo("Logs.init"); }
std::string GetPathToAppIsRunningLockFile() { return PathTo("AppIsRunning.lock"); }
std::string GetPathToCrashLogFile() { return PathTo("Logs.crash"); }

std::string GetInitialLogFileContent() { return engine::ReadFile(GetPathToInitialLogFile()).value_or(""); }
std::string GetCrashLogFileContent() { return engine::ReadFile(GetPathToCrashLogFile()).value_or(""); }

std::string GetLogFileContent() {
    std::string text;
    for (const std::string& path : LogFiles()) text += engine::ReadFile(path).value_or("") + "\n";
    return text;
}

std::string GetLastLines(int count) {
    std::vector<std::string> lines;
    for (const std::string& path : LogFiles()) {
        const std::string text = engine::ReadFile(path).value_or("");
        const std::vector<std::string_view> linesOfFile = SplitLines(text);
        // The views point into text, which is gone after this round, so the lines are copied into
        // strings.
        lines.insert(lines.end(), linesOfFile.begin(), linesOfFile.end());
        // A file that ends in a line break leaves an empty piece behind it, which is no line.
        if (lines.back().empty()) lines.pop_back();
    }
    std::string text;
    // With 10 lines and a count of 3 this starts at index 7; a count above the number of lines
    // starts at 0.
    for (std::size_t i = lines.size() - std::min<std::size_t>(count, lines.size()); i < lines.size(); i++)
        text += lines[i] + "\n";
    return text;
}

void AddTextToActualLogFile(const std::string& text) {
    if (!issue.empty()) return;
    try {
        engine::AppendToFile(PathToFile(currentFile), text + "\n");
    } catch (const std::system_error& error) {
        issue = Format(
            "User has issues with writing to the log file. All logs after occuring this issue will be lost.\nError: "
            "{0}",
            error.what());
    }
    linesInFile += static_cast<int>(SplitLines(text).size()) - 1;
    if (linesInFile <= maxLinesInFile) return;
    linesInFile = 0;
    currentFile++;
    std::error_code missing;
    // On moving to file 7, file 1 goes, which leaves 2 to 6 and the new one. The error code keeps
    // a failed removal from throwing.
    if (currentFile > maxFiles) std::filesystem::remove(PathToFile(currentFile - maxFiles), missing);
}

const std::string& IssueWithWritingToFileMessage() { return issue; }

void DeleteAllLogFiles() {
    currentFile = 1;
    linesInFile = 0;
    // The list is complete before the first removal, so the folder doesn't change while it is
    // being read. A removal that fails throws.
    for (const std::string& path : LogFiles()) std::filesystem::remove(path);
}

}  // namespace game::LogUtils
