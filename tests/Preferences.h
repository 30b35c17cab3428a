/*
 * Keeps text preferences in a map in memory, so they last as long as this object and reach no
 * disk.
 */
#pragma once

#include <map>

#include "app/EngineServices.h"

namespace game {

/// What the device remembers over all starts of the game.
struct Preferences final : IPlayerPrefsService {
    bool HasKey(const std::string& key) const override { return texts.contains(key); }
    void SetString(const std::string& key, const std::string& value) override { texts[key] = value; }
    std::string GetString(const std::string& key, const std::string& defaultValue) const override {
        // Asks first because at() throws for a missing key. A key stored with empty text gives
        // that text, not the default.
        return HasKey(key) ? texts.at(key) : defaultValue;
    }
    // Numbers aren't kept: GetInt gives the caller's default even after a SetInt.
    void SetInt(const std::string&, int) override {}
    int GetInt(const std::string&, int defaultValue) const override { return defaultValue; }
    void DeleteKey(const std::string& key) override { texts.erase(key); }
    void Save() override {}

    std::map<std::string, std::string> texts;
};

}  // namespace game
