/*
 * Feeds literal JSON to ReadJson and compares the record that comes back, then checks the text
 * that WriteRequestBody and WriteJson produce, and at last joins both directions in a round trip.
 * The reading tests need no set-up: text goes in, and a value or an exception comes out. Tests
 * that write request bodies run on RequestTest, because such a body carries the session guid,
 * which is shared state, and a time stamp has to come from a clock with a fixed start.
 */
#include <gmock/gmock.h>

#include "backend/records/BootstrapConfig.h"
#include "backend/records/ChatMessageTO.h"
#include "backend/records/ConfigSignature.h"
#include "backend/records/CustomSetting.h"
#include "backend/records/EmojiTO.h"
#include "backend/records/ExtraArgs.h"
#include "backend/records/Json.h"
#include "backend/records/LuckyHeistCardState.h"
#include "backend/records/MatchEndInfo.h"
#include "backend/records/MiniGamesPopupConfig.h"
#include "backend/records/RateUsUpdateData.h"
#include "backend/records/RecordValues.h"
#include "backend/records/ResponseSignature.h"
#include "backend/records/RootObject.h"
#include "backend/records/VaultData.h"
#include "backend/records/WalletData.h"
#include "backend/records/levelinfos/Response.h"
#include "backend/reports/BIAttributes.h"
#include "backend/requests/GetConfigRequest.h"
#include "backend/requests/LuckyHeistClickBackendRequest.h"
#include "backend/requests/RequestDefaults.h"
#include "backend/requests/RevokePermissionsRequest.h"
#include "backend/requests/TrackBIEventRequest.h"
#include "engine/Math.h"
#include "engine/scene/Stage.h"

namespace game {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::SizeIs;

TEST(ReadJson, KeepsDefaultsLargeNumbersAndWhatIsAbsent) {
    // The id is 2^53 + 1, the first whole number that a double can't hold. Read through a double
    // it would become 9007199254740992, so integers have to be parsed as integers. The capital
    // True isn't standard JSON, but the reader has to take it. Absent keys leave a null pointer or
    // the default of the field, such as 180.
    const auto root = ReadJson<RootObject>(
        R"({"status":"ok","unknown":[1],"config":{"extra_args":{"user_id":9007199254740993,"d":True},"levels":[]}})");
    EXPECT_EQ(root.Status, "ok");
    EXPECT_EQ(root.CustomInitInfo, nullptr);
    EXPECT_EQ(root.Config->Popups, nullptr);
    EXPECT_EQ(root.Config->ExtraArgs->UserId, 9007199254740993);
    EXPECT_TRUE(root.Config->ExtraArgs->IsDeveloper);
    EXPECT_EQ(root.Config->ExtraArgs->PvFMatchingTimeOut, 180);
    EXPECT_EQ(root.Config->MinCoinsValueToShowFbConnection, 100);
}

TEST(ReadJson, ReadsWhatTravelsInItsOwnWay) {
    EXPECT_EQ(ReadJson<RateUsUpdateData>(R"({"m_event":6})").Event, RateUsEvent::WinsGamesInARow);
    // A number is taken into the enum as it stands, so code that switches on Event must cope with
    // values it has no case for. The word in the next line, in contrast, ends up as None.
    EXPECT_EQ(ReadJson<RateUsUpdateData>(R"({"event":42})").Event, static_cast<RateUsEvent>(42));
    EXPECT_EQ(ReadJson<EmojiTO>(R"({"type":"happy"})").Type, ChatEmojiType::None);
    EXPECT_EQ(ReadJson<MatchEndInfo>(R"({"win_type":"gammon"})").WinType, MatchWinType::Gammon);
    EXPECT_EQ(ReadJson<ChatMessageTO>(R"({"type":1,"sender_id":"12"})").SenderId, 12);
    EXPECT_EQ(ReadJson<WalletData>(R"({"user_id":"guest"})").Uid, 0);
    EXPECT_EQ(ReadJson<LuckyHeistCardState>(R"({"position":""})").Position, std::nullopt);
    EXPECT_EQ(ReadJson<LuckyHeistCardState>(R"({"position":"3"})").Position, 3);
    // The pairs of digits are red, green, blue and alpha: ff is 255 and gives 1, 80 is 128 and
    // gives 128/255. Text that isn't a colour leaves the optional empty and doesn't fail the
    // record.
    EXPECT_EQ(ReadJson<VaultData>(R"({"animation_color":"#ff000080"})").AttractionParticlesColour,
              (engine::Color{1, 0, 0, 128 / 255.f}));
    EXPECT_EQ(ReadJson<VaultData>(R"({"animation_color":"sunny"})").AttractionParticlesColour, std::nullopt);
    // Percent-encoded text is decoded before it is parsed. This one is {"wallet":"15"}, and its
    // quoted number is still read as 15.
    EXPECT_EQ(ReadJson<WalletData>("%7B%22wallet%22%3A%2215%22%7D").Coins, 15);
}

TEST(ReadJson, RefusesWhatDoesNotFitAndNamesIt) {
    // Gives an empty string when the record is accepted. That matches none of the expected
    // messages, so a missing exception fails the test too.
    const auto errorOf = [](const char* json) -> std::string {
        try {
            ReadJson<ChatMessageTO>(json);
        } catch (const std::exception& error) {
            return error.what();
        }
        return "";
    };
    EXPECT_THAT(errorOf(R"({"type":"Shout"})"), HasSubstr("ChatMessageTO.type: there is no \"Shout\""));
    EXPECT_THAT(errorOf(R"({"sender_id":1,"receiver_id":{}})"), HasSubstr("ChatMessageTO.receiver_id"));
    // The third text starts with a complete value, so the reader has to look past the end of the
    // first object before it accepts anything.
    for (const char* broken : {"", "{", "{} {}", R"({"type":tru})", "<html>"})
        EXPECT_THAT(errorOf(broken), HasSubstr("This isn't JSON")) << broken;
}

TEST(ReadJson, LeavesOutWhatIsBrokenAndKeepsTheOtherBoards) {
    const std::string points =
        "eyJiYXIiOnsiYmxhY2siOjJ9LCJwb2ludHMiOlsxLC0yXX0=";  // {"bar":{"black":2},"points":[1,-2]}
    const auto answer = ReadJson<levelinfos::Response>(
        R"({"l":[{"level_id":[]},{"level_id":2,"custom_settings":")" + points +
        R"("},{"level_id":3,"custom_settings":"%%%"},{"level_id":4,"custom_settings":""}]})");
    // Four entries come in and three remain, since an array can't be a level_id. That shifts the
    // indices: Levels[0] is board 2 and Levels[2] is board 4. Settings that can't be decoded cost
    // board 3 its settings but not its place.
    ASSERT_THAT(answer.Levels, SizeIs(3));
    EXPECT_THAT(answer.Levels[0].CustomSettingsData->Points, ElementsAre(1, -2));
    EXPECT_EQ(answer.Levels[0].CustomSettingsData->Bar.Black, 2);
    EXPECT_EQ(answer.Levels[1].CustomSettingsData, nullptr);
    EXPECT_EQ(answer.Levels[2].LevelId, 4);
}

TEST(ReadJson, LeavesOutWhatThisClientDoesntKnow) {
    EXPECT_THAT(ReadJson<BootstrapConfig>(R"({"login_providers":["Guest","Owl","Facebook"]})").LoginProviders,
                ElementsAre(LoginType::Guest, LoginType::Facebook));
}

TEST(RecordValues, AreReadOutOfWhatTheServerPacks) {
    // The amount is the first number that has a colon on both sides: "a:x:120:b:7:" gives 120, not
    // 7, while a bare "120" gives 0. A negative amount counts as 0 too, and 5000000000 needs more
    // than 32 bits.
    for (const auto& [tokens, coins] : std::initializer_list<std::pair<const char*, std::int64_t>>{
             {":1500:", 1500}, {"a:x:120:b:7:", 120}, {":5000000000:", 5000000000}, {"120", 0}, {":-4:", 0}, {"", 0}})
        EXPECT_EQ(ReadTokens(tokens), coins) << tokens;
    for (const auto& [stats, wins, loses] : std::initializer_list<std::tuple<const char*, int, int>>{
             {"12,5", 12, 5}, {"12", 12, 0}, {"", 0, 0}, {"many,few", 0, 0}})
        EXPECT_EQ(std::pair(ReadStats(stats).Wins, ReadStats(stats).Loses), std::pair(wins, loses)) << stats;

    const auto offer =
        ReadJson<MiniGamesPopupConfig>(R"({"item_id_web":"web","item_id_mobile":"mobile","item_product_id":"unique"})");
    // The flag outranks the platform: with true even WebGL gets the product id, and only with
    // false does the platform choose between the web and the mobile id.
    EXPECT_EQ(ItemId(offer, true, BuildPlatform::WebGL), "unique");
    EXPECT_EQ(ItemId(offer, false, BuildPlatform::WebGL), "web");
    EXPECT_EQ(ItemId(offer, false, BuildPlatform::iOS), "mobile");

    const auto messages = ReadJson<ResponseSignature>(
        R"({"messages":[{"category":"XPMessage","type":"LevelUp","level":3},{"category":"XPMessage","type":"LevelUp",
            "level":4},{"category":"Other","type":"LevelUp","level":5}]})");
    // Two messages match and the later one wins, hence 4. Level 5 comes later still but is of
    // another category, so the type alone isn't enough for a match.
    EXPECT_EQ(FindXpMessage(messages, "LevelUp")->Level, 4);
    EXPECT_EQ(FindXpMessage(messages, "LevelUnlock"), nullptr);
}

// The guid outlives a single test, so the destructor empties it again; otherwise later tests in
// the same process would write it into their bodies.
struct RequestTest : testing::Test {
    RequestTest() { SessionGuid("8d7f"); }
    ~RequestTest() override { SessionGuid(""); }

    // The start is given in milliseconds and falls on 14 November 2023, 22:13:20.250 UTC.
    // UtcTimeStamp turns it into 20231114221320 followed by 2500, the fraction in four digits.
    engine::Stage stage{engine::Clock(.1, 1'700'000'000'250)};
};

TEST_F(RequestTest, BodyQuotesEveryValueExceptInArrays) {
    GetConfigRequest config;
    config.Tz = -120;
    EXPECT_EQ(WriteRequestBody(config),
              R"({"offer": {},"guid": "8d7f","method": "getConfig","_no": "1","tz": "-120"})");

    TrackBIEventRequest event{.EventName = "vi_purchased", .Type = "show", .Amount = 1};
    // Attributes that aren't set are written as an empty string, not as null or {}. Once set, they
    // become a nested object whose numbers and booleans are quoted as well, with true spelled
    // "True".
    EXPECT_THAT(WriteRequestBody(event), HasSubstr(R"("n": "1","attr": "")"));
    event.Attributes = std::make_shared<BIAttributes>(
        BIAttributes{{"item_id", 12}, {"new", true}, {"of", BIAttributes{{"name", "a \"b\""}}}});
    EXPECT_THAT(WriteRequestBody(event),
                HasSubstr(R"("attr": {"item_id": "12","new": "True","of": {"name": "a \"b\""}})"));

    LuckyHeistClickBackendRequest click;
    // The second card is left at its defaults to show that an empty position is written as null.
    // Within the array the card stays a bare number, while a position is quoted.
    click.CurrentLevelMap = {{LuckyHeistCardType::Huge, 3}, {}};
    EXPECT_EQ(WriteRequestBody(click),
              R"({"guid": "8d7f","current_level_map": [{"card":2,"position":"3"},{"card":0,"position":null}]})");

    EXPECT_EQ(UtcTimeStamp(), "202311142213202500");
    EXPECT_STREQ(GetConfigRequest::target.path, "/getConfig?api_token=");
}

TEST_F(RequestTest, ServerReadsWhatTheClientWrites) {
    RevokePermissionsRequest sent;
    const auto received = ReadJson<RevokePermissionsRequest>(WriteRequestBody(sent));
    EXPECT_EQ(received.Platforms, sent.Platforms);
    EXPECT_EQ(received.Time, sent.Time);

    levelinfos::Response answer;
    answer.Levels.resize(1);
    answer.Levels[0].CustomSettingsData = std::make_shared<CustomSetting>(CustomSetting{.Points = {1, -2}});
    // 0.1f has no exact decimal form, so the comparison below holds only if enough digits are
    // written to get the same float back.
    answer.Levels[0].ExtraVaultPercentage = 0.1f;
    const auto read = ReadJson<levelinfos::Response>(WriteJson(answer));
    EXPECT_THAT(read.Levels[0].CustomSettingsData->Points, ElementsAre(1, -2));
    EXPECT_EQ(read.Levels[0].ExtraVaultPercentage, 0.1f);
}

}  // namespace game
