/*
 * Prints a line at once on the thread that logs it, but tells listeners on the main thread. Lines
 * of other threads wait under the mutex until TellLinesOfOtherThreads takes them. The listeners
 * and isTelling have no lock, so adding and removing listeners belongs on the main thread too.
 */
#include "engine/Log.h"

#include <cxxabi.h>

#include <cstdio>
#include <cstdlib>
#include <map>
#include <mutex>
#include <thread>
#include <typeinfo>
#include <vector>

namespace engine {

namespace {

struct Line {
    LogType type;
    std::string message, stackTrace;
};

// Set while statics are initialised; the thread that does this counts as the main one.
const std::thread::id mainThread = std::this_thread::get_id();
std::map<int, LogListener> listeners;
bool isTelling = false;

std::mutex mutex;
std::vector<Line> linesOfOtherThreads;

const char* Prefix(LogType type) {
    switch (type) {
        case LogType::Warning: return "Warning: ";
        case LogType::Log: return "";
        default: return "Error: ";
    }
}

void Print(const Line& line) {
    std::string text = Prefix(line.type) + line.message + '\n';
    if (!line.stackTrace.empty()) text += "    " + line.stackTrace + '\n';
    std::fputs(text.c_str(), line.type == LogType::Log ? stdout : stderr);
}

/// What a listener logs itself is only printed: telling it would never end.
void Tell(const Line& line) {
    if (isTelling) return;
    isTelling = true;
    // A copy, so that a listener may add or remove others during the loop. One removed meanwhile
    // is skipped; one added hears the next line.
    const auto told = listeners;
    for (const auto& [number, listener] : told) {
        if (!listeners.contains(number)) continue;
        try {
            listener(line.type, line.message, line.stackTrace);
        } catch (...) {
            // isTelling is still set, so this is printed without going round again.
            LogException("a listener of the log");
        }
    }
    isTelling = false;
}

/// "InvalidState", not "game::InvalidState" in the compiler's spelling.
std::string ExceptionName() {
    const std::type_info* type = abi::__cxa_current_exception_type();
    if (!type) return "exception";
    char* plain = abi::__cxa_demangle(type->name(), nullptr, nullptr, nullptr);
    const std::string name = plain ? plain : type->name();
    // The demangled name comes from malloc; on failure it is null, which free accepts.
    std::free(plain);
    // Without a colon, npos + 1 wraps to 0 and the whole name stays.
    return name.substr(name.rfind(':') + 1);
}

}  // namespace

void Log(LogType type, const std::string& message, const std::string& stackTrace) {
    Line line{type, message, stackTrace};
    Print(line);
    if (std::this_thread::get_id() == mainThread) return Tell(line);
    const std::lock_guard lock(mutex);
    linesOfOtherThreads.push_back(std::move(line));
}

void LogException(const std::string& place) {
    std::string message = ExceptionName();
    try {
        // Throws the current exception again to learn its type; outside a catch block this would
        // end the program.
        throw;
    } catch (const std::exception& exception) {
        message += std::string(": ") + exception.what();
    } catch (...) {
    }
    Log(LogType::Exception, message, "in " + place);
}

int AddLogListener(LogListener listener) {
    static int last = 0;
    listeners[++last] = std::move(listener);
    return last;
}

void RemoveLogListener(int number) { listeners.erase(number); }

void TellLinesOfOtherThreads() {
    std::vector<Line> lines;
    {
        const std::lock_guard lock(mutex);
        // Swapping keeps the lock short: other threads can go on logging while listeners run.
        lines.swap(linesOfOtherThreads);
    }
    for (const Line& line : lines) Tell(line);
}

}  // namespace engine
