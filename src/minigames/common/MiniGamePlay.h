#pragma once

#include <functional>
#include <memory>
#include <utility>

#include "backend/http/IRequestManager.h"
#include "backend/http/WebRequestCore.h"
#include "gameflow/MiniGamesEnum.h"
#include "gameinfo/WalletHolder.h"

namespace game {

class Contexts;

/// One play of a small game, from the stake until the player has seen how it went. Until then the purse stands still.
///
///     play.Start(HolPlayRequest{.Bet = bet}, HasTwoDice, [&](const HolPlayResponse& answer) { Throw(answer.Dices); },
///                [&] { WakeButtons(); });
///     …
///     play.End();
class MiniGamePlay {
public:
    /// A game of the chest has a tab there.
    MiniGamePlay(Contexts& contexts, WalletHolder game, MiniGamesEnum tab = MiniGamesEnum::None)
        : _contexts(contexts), _game(game), _tab(tab) {}
    MiniGamePlay(const MiniGamePlay&) = delete;

    bool isRunning() const { return _play != nullptr; }

    /// Ends the play before. A refused answer, one that isn't whole and none at all end this one: the player hears of
    /// it and may try again. What would be refused for ever has a way out of its own.
    ///
    /// What a player did with a hand and had no answer may have been done: before anything else, the server is asked
    /// for it in the same words. Then it says how it went, and does nothing twice.
    template <class TRequest>
    void Start(TRequest request, std::function<bool(const typename TRequest::Answer&)> isWhole,
               std::function<void(const typename TRequest::Answer&)> use, std::function<void()> tryAgain,
               std::function<void()> onRefusal = {}) {
        if (const auto askAgain = std::exchange(_askAgain, nullptr)) return askAgain();
        const std::weak_ptr<const int> play = Begin();
        AskForPatience();
        const auto endWith = [this, play](const std::function<void()>& goOn) {
            if (play.expired()) return;
            End();
            goOn();
        };
        const auto fail = [this, endWith, tryAgain] {
            endWith([&] {
                TellFailure();
                tryAgain();
            });
        };
        const auto onAnswer = [=, this](const Request<TRequest>& answered) {
            if (!play.expired()) _patience.End();
            if (answered.isRefused() && onRefusal)
                endWith(onRefusal);
            else if (answered.isRefused() || !isWhole(answered.Response))
                fail();
            else if (!play.expired())
                use(answered.Response);
        };
        std::function<void()> askAgain;
        if constexpr (requires { request.MatchId; })
            askAgain = [=, this] { Start(request, isWhole, use, tryAgain, onRefusal); };
        const auto onFailure = [=, this](std::exception_ptr failure) {
            if (play.expired()) return;
            fail();
            if (IsUnanswered(failure)) _askAgain = askAgain;
        };
        requests().Send(request)(onAnswer, onFailure).Forget();
    }

    /// Also when the player goes elsewhere: an answer that comes later is nobody's, but the purse knows of it.
    void End();

private:
    std::weak_ptr<const int> Begin();
    bool isSeen() const;
    /// Whoever waits longer than a moment sees that something runs.
    void AskForPatience();
    void TellFailure() const;
    IRequestManager& requests() const;

    Contexts& _contexts;
    const WalletHolder _game;
    const MiniGamesEnum _tab;
    std::shared_ptr<const int> _play;
    std::function<void()> _askAgain;
    engine::Subscription _patience;
};

}  // namespace game
