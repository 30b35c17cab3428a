/*
 * Checks how marked-up text is parsed into blocks and spans, how shouted words become sentences,
 * and how a layout measures, fits, hit-tests and draws text. The parsing tests compare the plain
 * text and a short notation of the spans. The layout tests share one style and often compare sizes
 * with ones measured from the same text, so that less hangs on exact letter widths. Positions in a
 * text count its UTF-8 bytes.
 */
#include <gmock/gmock.h>

#include "engine/text/Sentence.h"
#include "engine/text/TextLayout.h"

using namespace engine;
using testing::ElementsAre;

namespace {

const TextStyle& Body() { return *TextStyle::Find("body-dark"); }

/// "bold 4-8; link=tos 4-8"
std::string Spans(const RichText::Block& block) {
    // Stands in the order of the span kinds, because the kind's number picks the word; a new kind
    // needs its word at the same place.
    static constexpr const char* names[] = {"bold", "italic", "underline", "color", "size",
                                            "rise", "style",  "link",      "sprite"};
    std::string spans;
    for (const TextSpan& span : block.spans) {
        spans += (spans.empty() ? "" : "; ") + std::string(names[static_cast<int>(span.kind)]) +
                 (span.name.empty() ? "" : "=" + span.name) + " " + std::to_string(span.start) + "-" +
                 std::to_string(span.end);
    }
    return spans;
}

// Counts the pixels whose top eight bits exceed 128, from fromRow up to but without toRow.
int InkIn(const Picture& picture, int fromRow, int toRow) {
    int count = 0;
    for (int y = fromRow; y < toRow; ++y)
        for (int x = 0; x < picture.width; ++x) count += picture.at(x, y) >> 24 > 128;
    return count;
}

}  // namespace

TEST(TextTests, TagsBecomeSpansAndAllElseStaysText) {
    // A sprite is replaced by U+FFFC, which has three bytes: behind "1 " the first covers 2-5, a
    // space follows, and the second covers 6-9. An unknown tag or colour stays as text, a closing
    // tag without its opening vanishes, and an open tag lasts to the end of the text.
    struct Case {
        const char *text, *plain, *spans;
    } const cases[] = {
        {"You <b>win</b>!", "You win!", "bold 4-7"},
        {"<b><i>a</b>b</i>", "ab", "bold 0-1; italic 0-2"},
        {"<link=\"tos\"><color=#005bcc><u>here</u></color></link>", "here", "link=tos 0-4; color 0-4; underline 0-4"},
        {"1 <sprite name=coin> <sprite=0>", "1 \uFFFC \uFFFC", "sprite=coin 2-5; sprite=0 6-9"},
        {"<size=90%>5<voffset=0.6em>0</voffset>", "50", "size 0-2; rise 1-2"},
        {"3 < 4 <what> <color=nothing> </b> a<", "3 < 4 <what> <color=nothing>  a<", ""},
        {"<b>open", "open", "bold 0-4"},
    };
    for (const Case& each : cases) {
        const RichText text = RichText::Parse(each.text);
        ASSERT_EQ(text.blocks.size(), 1u) << each.text;
        EXPECT_EQ(text.blocks[0].text, each.plain);
        EXPECT_EQ(Spans(text.blocks[0]), each.spans) << each.text;
    }
}

TEST(TextTests, AnotherAlignmentStartsLinesOfItsOwn) {
    const RichText text = RichText::Parse("<b><align=\"center\">Title</align>\n\nBody</b>");
    ASSERT_EQ(text.blocks.size(), 2u);
    EXPECT_EQ(text.blocks[0].align, TextAlign::Center);
    EXPECT_EQ(text.blocks[1].align, std::nullopt);
    EXPECT_EQ(RichText::Parse("<align=left>Alone</align>").blocks.size(), 1u);
    EXPECT_EQ(text.blocks[0].text + "|" + text.blocks[1].text, "Title|\n\nBody");
    // The bold tag runs through both blocks, but spans count from the start of their own block:
    // two line breaks and four letters make 0-6.
    EXPECT_EQ(Spans(text.blocks[1]), "bold 0-6");
}

TEST(TextTests, WordsAreWrittenAsSentences) {
    // A point starts a new sentence neither within 4.99 nor after "sec", and some words, such as
    // XP, EUR and OK, keep their capitals.
    const std::pair<const char*, const char*> cases[] = {
        {"DOUBLE 2 BET", "Double 2 bet"},
        {"use", "Use"},
        {"...and more", "...and more"},
        {"sec. per move", "Sec. per move"},
        {"THAT'S A TIE! OK?", "That's a tie! OK?"},
        {"+20 XP", "+20 XP"},
        {"OPEN FOR 4.99 EUR", "Open for 4.99 EUR"},
        {"US$5 OR 1.5M", "US$5 or 1.5M"},
        {"USE FACEBOOK\n PROGRESS", "Use Facebook\n progress"},
        {"Marlow has a VIP table", "Marlow has a VIP table"},
        {"Get a FREE bonus. FREE!", "Get a free bonus. Free!"},
        {"ÜBER ΨΑΡΙ", "Über ψαρι"},
        {"K", "K"},
        {"", ""},
    };
    for (const auto& [text, sentence] : cases) EXPECT_EQ(AsSentence(text), sentence);
}

TEST(TextTests, NamesFromEverywhereCanBeRead) {
    // Letters that no font has are drawn as boxes, which are much narrower.
    for (const char* name : {"山田太郎", "さくらこ", "김민수양"})
        EXPECT_GT(TextLayout(RichText::Plain(name), Body()).size().x, 3.4f * Body().size) << name;
}

TEST(TextTests, ALabelShrinksThenWrapsThenIsCut) {
    const RichText text = RichText::Plain("Invite a friend to play");
    const float width = TextLayout(text, Body()).size().x, line = TextLayout(text, Body()).size().y;
    const auto fitted = [&](float share, float lines) {
        return TextLayout(text, Body(), TextFit::Shrink, width * share, line * lines);
    };
    // Shrinking comes first: for a slightly narrow line the letters get smaller. With .6 of the
    // width and 2.5 lines of height the text wraps; with .4 and a single line neither is enough,
    // and it is cut.
    EXPECT_NEAR(fitted(.85f, 1).size().x, width * .85f, 8);
    EXPECT_LT(fitted(.85f, 1).size().y, line);
    EXPECT_GT(fitted(.6f, 2.5f).size().y, line * 1.3f);
    EXPECT_FALSE(fitted(.6f, 2.5f).isCut());
    EXPECT_TRUE(fitted(.4f, 1).isCut());
    EXPECT_LE(fitted(.4f, 1).size().x, width * .4f + 1);
    EXPECT_FALSE(TextLayout(text, Body(), TextFit::Line, width * .5f, line).isCut());

    const RichText amount = RichText::Plain("+1,444,269,024");
    // Half the width, but three lines of height: there is room to wrap, yet the number must stay
    // on one line with smaller letters.
    const float room = TextLayout(amount, Body()).size().x / 2;
    EXPECT_LT(TextLayout(amount, Body(), TextFit::Shrink, room, 3 * line).size().y, line) << "nobody reads half a sum";
}

TEST(TextTests, LinksAreFoundWhereTheyAreDrawn) {
    const TextLayout text(RichText::Parse("<align=center>Read</align>\nthe <link=\"tos\">terms</link>"), Body(),
                          TextFit::Wrap, 400);
    // Heights run down from the top, so this is within the second line; there 70 is in the link,
    // 10 in the word before it and 300 behind it.
    const float y = text.size().y - 10;
    EXPECT_EQ(text.LinkAt({70, y}), "tos");
    EXPECT_EQ(text.LinkAt({10, y}), std::nullopt);
    EXPECT_EQ(text.LinkAt({300, y}), std::nullopt);
    EXPECT_EQ(text.LinkAt({70, 10}), std::nullopt);
}

TEST(TextTests, EveryScriptHasItsLetters) {
    // Missing letters would all be the same empty box.
    for (const char* text : {"Play", "مساء الخير", "ערב טוב", "😀🏆"}) {
        const auto drawing = TextLayout(RichText::Plain(text), Body()).Draw(1);
        EXPECT_GT(InkIn(drawing.picture, 0, drawing.picture.height), 60) << text;
    }
    const TextLayout arabic(RichText::Plain("مساء الخير"), Body(), TextFit::Free, 600);
    EXPECT_GT(arabic.Draw(1).origin.x, 400) << "text that runs to the left starts at the right";
}

TEST(TextTests, TheCaretStandsBetweenWholeCharacters) {
    const TextLayout text(RichText::Plain("aé😀b"), Body());
    float last = -1;
    // The bytes between which the characters lie: one for a, two for é, four for the emoji, one
    // for b.
    for (const std::size_t index : {0, 1, 3, 7, 8}) {
        const Rectangle caret = text.CaretAt(index);
        EXPECT_GT(caret.x, last);
        EXPECT_EQ(text.IndexAt({caret.x + 1, 5}), index);
        last = caret.x;
    }
}

TEST(TextTests, StripsOfALongTextFitTogether) {
    const TextLayout text(RichText::Parse("One\ntwo <u>three</u>\nfour 😀"), Body(), TextFit::Wrap, 300);
    const auto whole = text.Draw(1), upper = text.Draw(1, -1000, 50), lower = text.Draw(1, 50, 5000);
    ASSERT_EQ(upper.picture.height + lower.picture.height, whole.picture.height);
    EXPECT_EQ(upper.origin, whole.origin);
    EXPECT_EQ(lower.origin.y, 50);
    // Puts the rows of the lower strip behind those of the upper. They equal the whole only if
    // both strips have its full width and letters cut at 50 continue without a seam.
    std::vector<std::uint32_t> together = upper.picture.pixels;
    together.insert(together.end(), lower.picture.pixels.begin(), lower.picture.pixels.end());
    EXPECT_EQ(together, whole.picture.pixels);
}
