/*
 * Plays whole matches by hand against the practice server while the line is cut and delayed at
 * random. Each one must reach a result within an hour of game time, and its log must stay free of
 * two signs of trouble. The log is also what a failure prints.
 */
#include "backend/Requests.h"
#include "match/Table.h"
#include "server/Command.h"

namespace game {

class WholeMatchTests : public Stepped {
protected:
    // The table is built before this body runs, so what it logs while connecting isn't in lines.
    WholeMatchTests() { Logger::Targets() = {lines}; }
    ~WholeMatchTests() override { Logger::Targets().clear(); }

    const std::shared_ptr<Lines> lines = std::make_shared<Lines>();
    Table table{stage};
};

/// However slow, forgetful or cut off the line is.
TEST_F(WholeMatchTests, EveryMatchEndsWithAResultThatBothSidesAgreeOn) {
    table.hand.refusals = 20;
    table.hand.offers = 10;
    table.hand.doubts = 1;
    practice::Command::Run(table.server, "xp 100000000");
    const std::vector<std::string> boards = table.Boards();
    // MATCHES sets how many are played, ten without it. Text that isn't a number gives 0, and then
    // none is.
    const char* const count = std::getenv("MATCHES");
    // A fixed seed, so boards and troubles are drawn in the same order every time.
    std::mt19937 random(7);
    for (int match = count ? std::atoi(count) : 10; match > 0; --match) {
        practice::Command::Run(table.server, "coins 10000000");
        const double start = stage.clock().realTime();
        ASSERT_TRUE(table.Sit(boards[random() % boards.size()])) << lines->text;
        // Seven seconds at a time; after each stretch without a result there is one chance in four
        // of new trouble.
        while (!table.Play(7)) {
            ASSERT_LT(stage.clock().realTime() - start, 3600) << lines->text;
            static const char* const troubles[] = {"cut 3",
                                                   "cut 8",
                                                   "delay GameplayHub.Roll 7",
                                                   "delay GameplayHub.Move 6",
                                                   "delay GameplayHub.Ready 2",
                                                   "delay GameplayHub.DoubleRequest 6"};
            if (random() % 4 == 0) practice::Command::Run(table.server, troubles[random() % std::size(troubles)]);
        }
        ASSERT_THAT(lines->text, Not(testing::HasSubstr("another board")));
        ASSERT_THAT(lines->text, Not(testing::HasSubstr(R"("end_reason":26)")));
        table.Leave();
        // The next match is judged by its own log alone.
        lines->text.clear();
    }
}

}  // namespace game
