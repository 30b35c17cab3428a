#include "engine/platform/Preferences.h"

#include <boost/json.hpp>
#include <filesystem>

#include "engine/Log.h"
#include "engine/platform/Files.h"

namespace engine {

Preferences::Preferences(std::string path) : _path(std::move(path)) {
    try {
        Load();
    } catch (const std::exception&) {
        _values.clear();
        std::error_code ignored;
        std::filesystem::rename(_path, _path + ".damaged", ignored);
        LogError("The preferences can't be read and start anew; the old ones are in " + _path + ".damaged.");
    }
}

void Preferences::Load() {
    const auto text = ReadFile(_path);
    if (!text) return;
    const boost::json::value document = boost::json::parse(*text);
    for (const auto& [key, value] : document.as_object()) {
        if (value.is_string())
            _values[key] = std::string(value.as_string());
        else
            _values[key] = value.to_number<int>();
    }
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
    if (!_isChanged) return;
    boost::json::object document;
    for (const auto& [key, value] : _values)
        std::visit([&](const auto& content) { document[key] = boost::json::value_from(content); }, value);
    try {
        WriteFile(_path, boost::json::serialize(document));
        _isChanged = false;
    } catch (const std::exception& error) {
        LogError(std::string("The preferences can't be saved: ") + error.what());
    }
}

}  // namespace engine
