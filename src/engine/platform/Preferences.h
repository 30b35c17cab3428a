#pragma once

#include <functional>
#include <map>
#include <string>
#include <variant>

namespace engine {

/// What the player's device remembers between runs: numbers and texts by name, in one file with a copy.
class Preferences {
public:
    /// Damaged ones are set aside.
    explicit Preferences(std::string path, const std::function<void()>& onDamaged = nullptr);
    Preferences(const Preferences&) = delete;
    ~Preferences() { Save(); }

    bool HasKey(const std::string& key) const { return _values.contains(key); }
    std::string GetString(const std::string& key, const std::string& defaultValue = "") const;
    int GetInt(const std::string& key, int defaultValue = 0) const;
    void SetString(const std::string& key, const std::string& value) { Set(key, value); }
    void SetInt(const std::string& key, int value) { Set(key, value); }
    void DeleteKey(const std::string& key);
    /// What can't be saved now, because the disk is full, is saved by a later call.
    void Save();

private:
    using Value = std::variant<int, std::string>;

    void Load(const std::string& text);
    void Set(const std::string& key, Value value);

    std::string _path;
    std::map<std::string, Value> _values;
    bool _isChanged = false, _hasFailed = false;
};

}  // namespace engine
