#include "engine/platform/Preferences.h"

#include <boost/json.hpp>
#include <filesystem>
#include <utility>

#include "engine/Log.h"
#include "engine/platform/Files.h"

namespace engine {

static std::string CopyOf(const std::string& path) { return path + ".copy"; }

Preferences::Preferences(std::string path) : _path(std::move(path)) {
    if (Load(_path)) return;
    std::error_code ignored;
    std::filesystem::rename(_path, _path + ".damaged", ignored);
    _isChanged = Load(CopyOf(_path));
}

/// False for a damaged file; one that doesn't exist yet is none.
bool Preferences::Load(const std::string& path) try {
    const auto text = ReadFile(path);
    const boost::json::value document = boost::json::parse(text.value_or("{}"));
    std::map<std::string, Value> values;
    for (const auto& [key, value] : document.as_object()) {
        if (value.is_string())
            values[key] = std::string(value.as_string());
        else
            values[key] = value.to_number<int>();
    }
    _values = std::move(values);
    return true;
} catch (const std::exception& error) {
    LogError("The preferences in " + path + " are damaged: " + error.what());
    return false;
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
    if (!isNew && place->second == value) return;
    place->second = std::move(value);
    _isChanged = true;
}

void Preferences::DeleteKey(const std::string& key) { _isChanged |= _values.erase(key) > 0; }

void Preferences::Save() {
    if (!std::exchange(_isChanged, false)) return;
    boost::json::object document;
    for (const auto& [key, value] : _values)
        std::visit([&](const auto& content) { document[key] = boost::json::value_from(content); }, value);
    try {
        WriteFile(_path, boost::json::serialize(document));
        std::filesystem::copy_file(_path, CopyOf(_path), std::filesystem::copy_options::overwrite_existing);
    } catch (const std::exception& error) {
        LogError(std::string("The preferences can't be saved: ") + error.what());
    }
}

}  // namespace engine
