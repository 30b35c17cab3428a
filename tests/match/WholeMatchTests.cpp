#include "backend/Requests.h"
#include "match/Table.h"
#include "server/Command.h"

namespace game {

class WholeMatchTests : public Stepped {
protected:
    WholeMatchTests() { Logger::Targets() = {lines}; }
    ~WholeMatchTests() override { Logger::Targets().clear(); }

    const std::shared_ptr<Lines> lines = std::make_shared<Lines>();
    Table table{stage};
};

/// However slow, forgetful or cut off the line is.
TEST_F(WholeMatchTests, EveryMatchEndsWithAResultThatBothSidesAgreeOn) {
    for (int match = 0; match < 10; ++match) {
        ASSERT_TRUE(table.Sit("1")) << lines->text;
        ASSERT_TRUE(table.Play(3600)) << lines->text;
        EXPECT_THAT(lines->text, Not(testing::HasSubstr("another board")));
        table.Leave();
        lines->text.clear();
    }
}

}  // namespace game
