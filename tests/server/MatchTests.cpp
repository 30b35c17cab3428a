#include "Guest.h"
#include "Visitor.h"
#include "backend/requests/DoubleOrNothingRequest.h"

using testing::ElementsAre;
using testing::Each;
using testing::IsEmpty;

namespace game::practice {
namespace {

class MatchTests : public Guest {
protected:
    /// Until a match has ended.
    MatchEndInfo Play(Visitor& visitor) {
        const std::size_t ended = visitor.ends.size();
        for (int frame = 0; frame < 20'000 && visitor.ends.size() == ended; ++frame) {
            if (trouble && frame % 301 == 300) server->hubs.Cut(*server->players.Find(userId));
            Run(visitor);
        }
        EXPECT_GT(visitor.ends.size(), ended);
        return visitor.ends.size() > ended ? visitor.ends.back() : MatchEndInfo();
    }
    void Run(Visitor& visitor) {
        network.RunFrame();
        Frame();
        visitor.Run();
    }

    bool trouble = false;
};

}  // namespace

TEST_F(MatchTests, EveryMatchEndsAndTheCoinsAddUp) {
    Guest::Run("xp 1000000");
    Guest::Run("coins 1000000");
    Visitor visitor(userId, server->http.url());
    visitor.repeats = 30;
    visitor.offers = 30;
    trouble = true;
    for (int i = 0; i < 5; ++i) Run(visitor);
    for (const int board : {1, 4, 9, 10}) {
        visitor.Search(board);
        for (int i = 0; i < 5; ++i) {
            const std::int64_t before = Coins();
            const MatchEndInfo end = Play(visitor);
            printf("%d coins %ld winner %ld type %d reason %d frames %.0f\n", board, end.Coins, end.WinnerId, (int)end.WinType, (int)end.EndReason, stage.clock().realTime()*10);
            EXPECT_EQ(Coins() - before, end.WinnerId == userId ? end.Coins : -end.Coins);
            if (!end.CanRematch) break;
            if (i < 4) visitor.Call(gameplayhub::Method::Rematch, visitor.match.MatchingId);
        }
        visitor.Call(gameplayhub::Method::FinishMatching, visitor.match.MatchingId);
        for (int i = 0; i < 5; ++i) Run(visitor);
    }
    for (auto& c : complaints) std::cout << c << "\n";
}

}  // namespace game::practice
