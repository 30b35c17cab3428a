/*
 * Checks how numbers, amounts, moments and spans of time are written for players and files. Format
 * puts each value where the text names its index, with an optional format after a colon, and
 * throws if text and values don't fit together. The other functions have fixed shapes of their
 * own, checked here against tables of values and expected texts.
 */
#include "util/Format.h"

#include <gtest/gtest.h>

#include <limits>

#include "util/DateTime.h"
#include "util/Numbers.h"

namespace game {

TEST(Format, PutsValuesWhereTheTextNamesThem) {
    // An index may come in any order and more than once; doubled braces stand for single ones.
    EXPECT_EQ(Format("{1} of {0}, {1} again, {{0}}", 3, std::string("two")), "two of 3, two again, {0}");
    EXPECT_EQ(Format("{0} {1} {2}", true, "text", -7), "True text -7");
}

TEST(Format, RefusesATextThatDoesNotFitItsValues) {
    // Only one value is given, so index 1 is out of range. The others have an open or stray brace,
    // no proper index or a malformed format.
    for (const char* text : {"{0", "0}", "{}", "{1}", "{-1}", "{0 }", "{0:Q}", "{0:D2x}", "{0:0.0.0}"})
        EXPECT_THROW(Format(text, 5), std::runtime_error) << text;
}

TEST(Format, WritesNumbers) {
    // This number has 19 digits, more than a double holds exactly, so a detour through floating
    // point would show.
    const auto highest = std::numeric_limits<std::int64_t>::max();
    // D2 is a least width, so 123 keeps its three digits. 2.675 is stored slightly below that
    // value and still has to give 2.68; 999.995 carries over into the thousands, and -0.001 loses
    // its sign along with its digits. In day|days the first form is for 1, the second for 0.
    const std::pair<std::string, std::string> cases[] = {
        {Format("{0:D2} {1:D2}", 5, 123), "05 123"},
        {Format("{0:0000000000}", 12), "0000000012"},
        {Format("{0:n0} {0:0,0} {0:##,##0}", 1234567), "1,234,567 1,234,567 1,234,567"},
        {Format("{0:N0} {1}", highest, highest), "9,223,372,036,854,775,807 9223372036854775807"},
        {Format("{0:N0} {1:N0} {2:N0}", -1234, 999, 0), "-1,234 999 0"},
        {Format("{0:N2} {1:N2} {2:N2}", 4.99f, 1234.5, 17), "4.99 1,234.50 17.00"},
        {Format("{0:N2} {1:N2} {2:N2}", 2.675, 999.995, -0.001), "2.68 1,000.00 0.00"},
        {Format("{0:#,0.##} {1:#,0.##} {2:#,0.##}", 1.5, 12.0, 1234.567), "1.5 12 1,234.57"},
        {Format("{0} {0:day|days}, {1} {1:day|days}", 1, 0), "1 day, 0 days"},
        {Format("{0} {1} {2}", 0.1f, 1.5, 100000.0), "0.1 1.5 100000"},
    };
    for (const auto& [text, expected] : cases) EXPECT_EQ(text, expected);
}

TEST(Format, WritesAmountsForPlayers) {
    EXPECT_EQ(ToXpFormat(999), "999");
    EXPECT_EQ(ToXpFormat(1234567), "1,234,567");
    EXPECT_EQ(ToBalanceFormat(12'345'678'901, true), "$12,345,678,901");

    // Amounts below 100000 are written out. With three digits before the point one decimal is
    // kept, ties going to the even digit: 120.05, 120.15 and 120.25 give 120, 120.2 and 120.2.
    // With fewer digits before it decimals are cut, so 1.234567 gives 1.234. Rounding can lift the
    // unit, as in 1B, and above T there is none.
    const std::pair<std::int64_t, const char*> prices[] = {
        {99999, "99,999"},
        {-5000, "-5,000"},
        {100000, "100K"},
        {-123456, "-123.5K"},
        {120050, "120K"},
        {120150, "120.2K"},
        {120250, "120.2K"},
        {1000000, "1M"},
        {1234567, "1.234M"},
        {1500000, "1.500M"},
        {2005000, "2.005M"},
        {12345678, "12.34M"},
        {999999999, "1B"},
        {2170000000, "2.170B"},
        {123456789012, "123.5B"},
        {999'000'000'000'000, "999T"},
        {1'234'000'000'000'000, "1,234T"},
    };
    for (const auto& [amount, text] : prices) EXPECT_EQ(ToPriceFormat(amount), text) << amount;
    // The second argument is the amount from which the short form begins; with 0 even nothing gets
    // its K.
    EXPECT_EQ(ToPriceFormat(1500, 1000), "1.500K");
    EXPECT_EQ(ToPriceFormat(0, 0), "0K");
    // The lowest 64-bit number has no positive counterpart, so its sign can't simply be turned.
    EXPECT_EQ(ToPriceFormat(std::numeric_limits<std::int64_t>::min()), "-9,223,372T");
}

TEST(Format, WritesMoments) {
    const DateTime moment = TimestampToDateTime(1'700'000'000.1234);
    EXPECT_EQ(Format("{0:yyyy.MM.dd HH:mm:ss}", moment), "2023.11.14 22:13:20");
    EXPECT_EQ(Format("{0:hh:mm:ss.ff tt}", moment), "10:13:20.12 PM");
    // Moments made from a timestamp keep whole milliseconds: .1234 becomes .123, written as 1230
    // with four digits.
    EXPECT_EQ(ToText(moment, "yyyyMMddHHmmssffff"), "202311142213201230");
    // A moment just before 1970 has to fall into the last hour of 1969, so its parts must be
    // rounded down, not towards zero.
    EXPECT_EQ(ToText(DateTime{-1}, "yyyy-MM-dd hh tt"), "1969-12-31 11 PM");
    EXPECT_DOUBLE_EQ(ToUnixTimestamp(moment), 1'700'000'000.123);
    EXPECT_THROW(TimestampToDateTime(1e15), std::out_of_range);
}

TEST(Format, WritesSpansOfTime) {
    struct Case {
        int days, hours, minutes, seconds;
        const char *full, *minutesOnly, *long_, *short_;
    };
    // The full form folds days into hours, 4 * 24 + 4 = 100, while minutesOnly drops the hours
    // altogether. The long form leaves out seconds once there are days. The short one shows two
    // units and, from an hour up, ends in a space.
    const Case cases[] = {
        {0, 0, 0, 0, "00:00:00", "00:00", "0s", "00:00"},
        {0, 0, 4, 5, "00:04:05", "04:05", "4m 5s", "04:05"},
        {0, 3, 0, 5, "03:00:05", "00:05", "3h 0m 5s", "3h 0m "},
        {1, 0, 0, 0, "24:00:00", "00:00", "1d 0h 0m", "1d 0h "},
        {4, 4, 2, 3, "100:02:03", "02:03", "4d 4h 2m", "4d 4h "},
    };
    for (const Case& c : cases) {
        const auto span = TimeSpan::FromSeconds(((c.days * 24 + c.hours) * 60 + c.minutes) * 60 + c.seconds);
        EXPECT_EQ(FormatTimeSpan(span), c.full);
        EXPECT_EQ(FormatTimeSpanMSOnly(span), c.minutesOnly);
        EXPECT_EQ(FormatTimeSpanDHMS(span), c.long_);
        EXPECT_EQ(FormatTimeSpanShortDHMS(span), c.short_);
    }
}

}  // namespace game
