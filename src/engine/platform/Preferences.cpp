/*
 * Holds preferences in memory and stores them as one JSON object through ReadKept and WriteKept.
 * _isChanged links the methods: Set and DeleteKey raise it, and Save writes only when it is raised
 * and clears it after success.
 */
#include "engine/platform/Preferences.h"

#include <boost/json.hpp>
#include <utility>

#include "engine/Log.h"
#include "engine/platform/Files.h"

namespace engine {

Preferences::Preferences(std::string path, const std::function<void()>& onDamaged) : _path(std::move(path)) {
    ReadKept(_path, [&](const std::string& text) {
        try {
            Load(text);
        } catch (const std::exception&) {
            if (onDamaged) onDamaged();
            // Thrown on so that ReadKept sets the file aside and tries the copy; onDamaged may
            // thus be called twice.
            throw;
        }
    });
}

void Preferences::Load(const std::string& text) {
    const boost::json::value document = boost::json::parse(text);
    // Filled apart and moved in at the end, so a file that proves damaged halfway leaves nothing
    // in _values.
    std::map<std::string, Value> values;
    for (const auto& [key, value] : document.as_object()) {
        if (value.is_string())
            values[key] = std::string(value.as_string());
        else
            values[key] = value.to_number<int>();
    }
    _values = std::move(values);
}

std::string Preferences::GetString(const std::string& key, const std::string& defaultValue) const {
    const auto found = _values.find(key);
    const auto* text = found != _values.end() ? std::get_if<std::string>(&found->second) : nullptr;
    return text ? *text : defaultValue;
}

int Preferences::GetInt(const std::string& key, int defaultValue) const {
    const auto found = _values.find(key);
    const auto* number = found != _values.end() ? std::get_if<int>(&found->second) : nullptr;
    return number ? *number : defaultValue;
}

void Preferences::Set(const std::string& key, Value value) {
    const auto [place, isNew] = _values.try_emplace(key);
    // A new key starts as the number 0, so without isNew a first Set to 0 would never be saved.
    if (!isNew && place->second == value) return;
    place->second = std::move(value);
    _isChanged = true;
}

void Preferences::DeleteKey(const std::string& key) { _isChanged |= _values.erase(key) > 0; }

void Preferences::Save() {
    if (!_isChanged) return;
    boost::json::object document;
    for (const auto& [key, value] : _values)
        std::visit([&](const auto& content) { document[key] = boost::json::value_from(content); }, value);
    try {
        WriteKept(_path, boost::json::serialize(document));
        _isChanged = _hasFailed = false;
    } catch (const std::exception& error) {
        // Only the first failure in a row is logged; _isChanged stays raised, so the next Save
        // tries again.
        if (!std::exchange(_hasFailed, true)) LogError(std::string("The preferences can't be saved: ") + error.what());
    }
}

}  // namespace engine
