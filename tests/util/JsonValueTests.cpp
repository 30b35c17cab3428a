/*
 * Converts small JSON texts through ConvertToType and compares the value, or the error, for
 * several target types. Numbers, texts, flags and null turn into one another, while arrays,
 * unreadable texts and numbers out of range throw std::runtime_error.
 */
#include "util/JsonValue.h"

#include <gtest/gtest.h>

#include <boost/json.hpp>

namespace game {

template <class T>
static T Read(const char* json) {
    return ConvertToType<T>(boost::json::parse(json));
}

TEST(JsonValue, TurnsNumbersTextsAndFlagsIntoEachOther) {
    // Halves go to the even neighbour: 2.5 gives 2, but 3.5 gives 4. Blanks around a quoted number
    // and a leading plus are accepted.
    const std::pair<const char*, int> numbers[] = {
        {"2.5", 2},    {"3.5", 4},  {"-2.5", -2}, {"\" 42 \"", 42},
        {"\"+7\"", 7}, {"true", 1}, {"null", 0},  {"-2147483648", -2147483648},
    };
    for (const auto& [json, number] : numbers) EXPECT_EQ(Read<int>(json), number) << json;
    const std::pair<const char*, bool> flags[] = {{"0", false}, {"0.5", true}, {"\" TRUE \"", true}, {"null", false}};
    for (const auto& [json, flag] : flags) EXPECT_EQ(Read<bool>(json), flag) << json;
    const std::pair<const char*, const char*> texts[] = {
        {"123456789012", "123456789012"}, {"1.5", "1.5"}, {"false", "False"}, {"null", ""}, {"\"a\"", "a"}};
    for (const auto& [json, text] : texts) EXPECT_EQ(Read<std::string>(json), text) << json;
    EXPECT_EQ(Read<double>("\"1,234.5\""), 1234.5);
}

TEST(JsonValue, KeepsEveryDigitOfLargeNumbers) {
    // This is 2^53 + 1, which a double cannot hold: a detour through double would give
    // 9007199254740992.
    EXPECT_EQ(Read<std::int64_t>("9007199254740993"), 9007199254740993);
    EXPECT_EQ(Read<std::int64_t>("\"9007199254740993\""), 9007199254740993);
    EXPECT_EQ(Read<std::string>("18446744073709551615"), "18446744073709551615");
}

TEST(JsonValue, RefusesWhatIsNoNumberOrTooLarge) {
    // The quoted "4.2" is refused although a bare 2.5 is rounded.
    for (const char* json :
         {"10000000000", "1e10", "-1e300", "\"10000000000\"", "\"4.2\"", "\"\"", "\"x\"", "[]", "{}"})
        EXPECT_THROW(Read<int>(json), std::runtime_error) << json;
    EXPECT_THROW(Read<unsigned>("-1"), std::runtime_error);
    // 2^63 is one past the largest int64, but equals that maximum once it is rounded to double, so
    // a range check in double has to refuse equality too.
    EXPECT_THROW(Read<std::int64_t>("9223372036854775808.0"), std::runtime_error);
    EXPECT_THROW(Read<bool>("\"yes\""), std::runtime_error);
    EXPECT_THROW(Read<std::string>("[]"), std::runtime_error);
}

}  // namespace game
