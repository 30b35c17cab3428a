/*
 * Checks the text helpers, the engine's codecs and the reading of Guids against fixed pairs of
 * input and output. Compressed text is unpacked with zlib itself and not with the project's own
 * code, so the test covers the format as well as the content.
 */
#include "util/Texts.h"

#include <gtest/gtest.h>
#include <zlib.h>

#include "engine/platform/Codecs.h"
#include "util/Guid.h"

namespace game {

TEST(Texts, NamesBundlesAfterWhatPlayersRead) {
    // An underscore goes before a capital and between letters and digits, but not a second one
    // after a blank, which already turns into one. The name ends at its first underscore or
    // bracket, and the blank before a bracket goes too, while a blank at the very end stays as an
    // underscore.
    const std::pair<const char*, const char*> cases[] = {
        {"Royal Palace", "royal_palace"},
        {"NewYork", "new_york"},
        {"Level2Boss", "level_2_boss"},
        {"ABC", "a_b_c"},
        {"2Fast", "2_fast"},
        {"Cairo (night)", "cairo"},
        {"Dice_Gold", "dice"},
        {"a  b", "a__b"},
        {"Monte Carlo ", "monte_carlo_"},
        {"Zürich Öl", "zürich_öl"},
        {"", ""},
    };
    for (const auto& [name, bundle] : cases) EXPECT_EQ(ToBundleAcceptableName(name), bundle);
}

TEST(Texts, ShortensNamesWithoutTearingCharacters) {
    // A name over the limit keeps two characters fewer than the limit and gets three dots: 8 of 12
    // here, 2 of 5 dice below. Characters are counted, not bytes; a die takes four bytes in UTF-8,
    // and keeping two bytes would tear it.
    EXPECT_EQ(EllipsisOverflow("abcdefghijkl", 10), "abcdefgh...");
    EXPECT_EQ(EllipsisOverflow("abcdefghij", 10), "abcdefghij");
    EXPECT_EQ(EllipsisOverflow("🎲🎲🎲🎲🎲", 4), "🎲🎲...");
    EXPECT_EQ(EllipsisOverflow("אבגדה", 4), "אב...");
}

TEST(Texts, CompressesWhatAnyoneCanUnpack) {
    std::string text;
    for (int i = 0; i < 1000; i++) text += "line " + std::to_string(i) + " é\n";
    const std::string packed = engine::FromBase64(CompressString(text)).value();
    EXPECT_LT(packed.size(), text.size() / 3);

    std::string unpacked(text.size() + 10, '\0');
    z_stream stream{};
    // Negative window bits tell zlib to expect raw deflate data without a header or checksum.
    ASSERT_EQ(inflateInit2(&stream, -MAX_WBITS), Z_OK);
    stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(packed.data()));
    stream.avail_in = packed.size();
    stream.next_out = reinterpret_cast<Bytef*>(unpacked.data());
    stream.avail_out = unpacked.size();
    EXPECT_EQ(inflate(&stream, Z_FINISH), Z_STREAM_END);
    unpacked.resize(stream.total_out);
    inflateEnd(&stream);
    EXPECT_EQ(unpacked, text);
}

TEST(Codecs, FollowTheirStandards) {
    EXPECT_EQ(engine::Md5("abc"), "900150983cd24fb0d6963f7d28e17f72");
    for (const auto& [plain, base64] : std::map<std::string, std::string>{
             {"", ""}, {"f", "Zg=="}, {"fo", "Zm8="}, {"foo", "Zm9v"}, {"\xff\xfe", "//4="}}) {
        EXPECT_EQ(engine::ToBase64(plain), base64);
        EXPECT_EQ(engine::FromBase64(base64), plain);
    }
    // Wrong padding, blanks and line breaks make the whole text invalid; they are not skipped.
    for (const char* wrong : {"Zg=", "Z g=", "====", "Zm9v\n"})
        EXPECT_EQ(engine::FromBase64(wrong), std::nullopt) << wrong;

    EXPECT_EQ(engine::UrlEncode("a b&ü/1.png"), "a+b%26%C3%BC%2F1.png");
    EXPECT_EQ(engine::UrlDecode("a+b%26%c3%bc%2F1.png"), "a b&ü/1.png");
    // A percent sign without two hex digits behind it stays as it is.
    EXPECT_EQ(engine::UrlDecode("100% of %4 %"), "100% of %4 %");
}

TEST(Guid, ReadsEveryCommonForm) {
    const std::string text = "0f8fad5b-d9cb-469f-a165-70867728950e";
    for (const char* form : {"0f8fad5b-d9cb-469f-a165-70867728950e", "0F8FAD5BD9CB469FA16570867728950E",
                             "{0f8fad5b-d9cb-469f-a165-70867728950e}", "(0f8fad5b-d9cb-469f-a165-70867728950e)"})
        EXPECT_EQ(ToText(Guid::Parse(form).value()), text) << form;
    // The last two have the right length but a letter that is no hex digit, and a hyphen one place
    // too late.
    for (const char* wrong :
         {"", "{}", "0f8fad5b", "0f8fad5b-d9cb-469f-a165-70867728950g", "0f8fad5bd-9cb-469f-a165-70867728950e"})
        EXPECT_EQ(Guid::Parse(wrong), std::nullopt) << wrong;
    EXPECT_NE(Guid::New(), Guid::New());
}

}  // namespace game
