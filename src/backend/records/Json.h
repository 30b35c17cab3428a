#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "backend/records/RecordType.h"

namespace boost::json {
class storage_ptr;
class value;
}  // namespace boost::json

namespace game {

/// What the server sent, also if it is percent-encoded or writes True and False. Throws where it isn't JSON.
boost::json::value ParseJson(std::string_view text, boost::json::storage_ptr memory);

void ReadJson(const boost::json::value& json, void* target, const ValueType& type);
void ReadJson(std::string_view text, void* target, const ValueType& type);
void ReadAnswer(const boost::json::value& json, void* target, const ValueType& type);
std::string WriteJson(const void* value, const ValueType& type);
std::string WriteRequestBody(const void* record, const RecordType& type);
/// The fields of a request that is sent as a form.
std::vector<std::pair<std::string, std::string>> WriteForm(const void* record, const RecordType& type);

/// Reads a record or a list of records as the server sends it. Optional records and elements of a list that can't be
/// read are left out, with a line in the log; anything else that doesn't fit throws.
template <class T>
T ReadJson(std::string_view text) {
    T value{};
    ReadJson(text, &value, valueType<T>);
    return value;
}

template <class T>
T ReadJson(const boost::json::value& json) {
    T value{};
    ReadJson(json, &value, valueType<T>);
    return value;
}

/// The same for what a request is answered with: there, a member that can't be read keeps its default and leaves a line
/// in the log. One odd value takes nothing else with it, unless the table calls it needed.
template <class T>
T ReadAnswer(const boost::json::value& json) {
    T value{};
    ReadAnswer(json, &value, valueType<T>);
    return value;
}

/// Plain JSON: the arguments of hub calls, and what the server answers.
template <class T>
std::string WriteJson(const T& value) {
    return WriteJson(&value, valueType<T>);
}

/// The body of a request: each value is a quoted text, except in arrays.
template <class TRequest>
std::string WriteRequestBody(const TRequest& request) {
    return WriteRequestBody(&request, TRequest::type);
}

}  // namespace game
