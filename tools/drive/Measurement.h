#pragma once

#include <string>
#include <vector>

/// In megabytes, without the programs and libraries that are mapped from files.
double MemoryInUse();

/// What the frames of a part of the script cost.
class Measurement {
public:
    explicit Measurement(std::string name) : _name(std::move(name)) {}
    ~Measurement();

    void Add(double ownTime, double wholeTime) {
        _ownTimes.push_back(ownTime);
        _wholeTimes.push_back(wholeTime);
    }

private:
    std::string _name;
    std::vector<double> _ownTimes, _wholeTimes;
};
