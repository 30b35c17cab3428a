#include "match/DoubleOrNothingFeature.h"

#include <random>

#include "contexts/Cleanup.h"
#include "contexts/GameFlow.h"
#include "contexts/Input.h"
#include "gameflow/GameStates.h"
#include "match/MatchSystem.h"
#include "popups/PopupNoticeSystem.h"
#include "popups/PopupRequests.h"

namespace game {
namespace {

class DoubleOrNothingResponseHandleSystem final : public MatchSystem<InputEntity> {
public:
    explicit DoubleOrNothingResponseHandleSystem(Contexts& contexts)
        : MatchSystem(contexts, contexts.input(), {InputMatcher::WebDoubleOrNothing()}) {}

private:
    static constexpr int MinDoubleOrNothingValue = 2, MaxDoubleOrNothingValue = 12, MinDiceValue = 1, MaxDiceValue = 6;

    bool Filter(InputEntity& answer) override { return answer.hasWebDoubleOrNothing(); }

    void Execute(const Entities& answers) override {
        for (const InputEntity& answer : answers) {
            const bool isWin = answer.webDoubleOrNothing().Result;
            const int winner = Draw(MinDoubleOrNothingValue + 1, MaxDoubleOrNothingValue);
            const int loser = Draw(MinDoubleOrNothingValue, winner - 1);
            const int player = isWin ? winner : loser, dealer = isWin ? loser : winner;
            _gameplay.ReplaceDoubleOrNothingResult(player, dealer, SplitValueToDices(player), SplitValueToDices(dealer),
                                                   isWin);
            OpenPopup(_contexts.popup(), PopupAlias::DoubleOrNothingDice, *this);
        }
    }

    std::array<int, 2> SplitValueToDices(int value) {
        const int first =
            value > MaxDiceValue ? Draw(value - MaxDiceValue, MaxDiceValue) : Draw(MinDiceValue, value - 1);
        return {first, value - first};
    }

    int Draw(int from, int to) { return std::uniform_int_distribution(from, to)(_random); }

    std::mt19937 _random{std::random_device()()};
};

class DoubleOrNothingCompleteSystem final : public PopupClosedSystem {
public:
    using PopupClosedSystem::PopupClosedSystem;

private:
    bool Concerns(PopupAlias alias) override {
        return _contexts.gameplay().isDoubleOrNothingComplete() &&
               AreEquals(alias, {PopupAlias::DoubleOrNothingOffer, PopupAlias::DoubleOrNothingResult});
    }

    void OnNotice() override { ReturnToLobby(_contexts.gameFlow()); }
};

}  // namespace

DoubleOrNothingFeature::DoubleOrNothingFeature(Contexts& contexts) {
    Add<DoubleOrNothingResponseHandleSystem>(contexts);
    Add<DoubleOrNothingCompleteSystem>(contexts);
}

}  // namespace game
