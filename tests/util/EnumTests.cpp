/*
 * Checks how enums turn into text and back: by name, by number, by the texts the server uses and
 * as combined flags. ToEnum and FromWire return the given fallback for a text they don't know,
 * while ParseEnum returns no value.
 */
#include "util/Enum.h"

#include <gmock/gmock.h>

#include "backend/CouponType.h"
#include "backend/EndGameReason.h"
#include "multiplayer/ChatEmojiType.h"
#include "progression/QuestSeenStatus.h"

namespace game {

using testing::ElementsAre;

TEST(Enum, TurnsIntoItsNameAndBack) {
    EXPECT_EQ(ToText(EndGameReason::SavedGame), "SavedGame");
    EXPECT_EQ(static_cast<int>(EndGameReason::SavedGame), 6);
    // A value without a name is written as its number.
    EXPECT_EQ(ToText(static_cast<EndGameReason>(4)), "4");
    EXPECT_EQ(ToText(QuestSeenStatus::Acknowledged), "None") << "the first of two names for one value";

    EXPECT_EQ(ToEnum("HackerInSetTurn", EndGameReason::Disconnected), EndGameReason::HackerInSetTurn);
    // ToEnum wants the exact name; other letter case, a number or an empty text gives the
    // fallback. ParseEnum below accepts both of the former, but no space after the number.
    for (const char* unknown : {"hackerinsetturn", "26", ""})
        EXPECT_EQ(ToEnum(unknown, EndGameReason::Disconnected), EndGameReason::Disconnected) << unknown;

    EXPECT_EQ(ParseEnum<EndGameReason>("hackerInSETturn"), EndGameReason::HackerInSetTurn);
    EXPECT_EQ(ParseEnum<EndGameReason>("26"), EndGameReason::HackerInSetTurn);
    EXPECT_EQ(ParseEnum<EndGameReason>("26 "), std::nullopt);
}

TEST(Enum, KnowsTheServersTexts) {
    EXPECT_EQ(ToWire(CouponType::CoinsItem), "item");
    EXPECT_EQ(FromWire("location", CouponType::None), CouponType::Location);
    // The name used in the code is not a text of the server, so it is unknown here.
    EXPECT_EQ(FromWire("CoinsItem", CouponType::None), CouponType::None);
    EXPECT_THAT(ValuesOf<CouponType>(), ElementsAre(CouponType::None, CouponType::CoinsItem, CouponType::Location));
}

TEST(Enum, FlagsCombine) {
    const ChatEmojiType both = ChatEmojiType::Happy | ChatEmojiType::Angry;
    EXPECT_EQ(ToText(both), "Happy, Angry");
    EXPECT_EQ(both & ~ChatEmojiType::Happy, ChatEmojiType::Angry);
    // If the bits can't all be named, the whole value is written as a number: 4096 + 4.
    EXPECT_EQ(ToText(static_cast<ChatEmojiType>(4096 | 4)), "4100");
}

}  // namespace game
