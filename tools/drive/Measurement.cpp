/*
 * Sorts the frame times that a Measurement has gathered and prints their median, 95 % mark and
 * worst in milliseconds when it is destroyed, with the memory in use then; without frames it
 * prints nothing.
 */
#include "Measurement.h"

#include <unistd.h>

#include <algorithm>
#include <cstdio>
#include <fstream>

double MemoryInUse() {
    std::ifstream file("/proc/self/statm");
    double all = 0, resident = 0, shared = 0;
    file >> all >> resident >> shared;
    return (resident - shared) * static_cast<double>(sysconf(_SC_PAGESIZE)) / 1e6;
}

static std::string Summary(std::vector<double> times) {
    std::ranges::sort(times);
    // The fraction is cut off: of ten times, .95 gives 8.55 and reads index 8.
    const auto at = [&](double share) { return times[static_cast<std::size_t>(share * (times.size() - 1))] * 1000; };
    char text[50];
    std::snprintf(text, sizeof text, "%.2f %.2f %.2f", at(.5), at(.95), at(1));
    return text;
}

Measurement::~Measurement() {
    if (_ownTimes.empty()) return;
    std::printf("%s: %zu frames, ms (median, 95 %%, worst): own %s, whole %s; %.0f MB\n", _name.c_str(),
                _ownTimes.size(), Summary(_ownTimes).c_str(), Summary(_wholeTimes).c_str(), MemoryInUse());
    std::fflush(stdout);
}
