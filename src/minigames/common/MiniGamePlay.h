#pragma once

#include <any>
#include <functional>
#include <memory>
#include <utility>

#include "backend/http/IRequestManager.h"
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
    template <class TRequest>
    void Start(TRequest request, std::function<bool(const typename TRequest::Answer&)> isWhole,
               std::function<void(const typename TRequest::Answer&)> use, std::function<void()> tryAgain,
               std::function<void()> onRefusal = {}) {
        const std::weak_ptr<const int> play = Begin();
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
            _unanswered.reset();
            const auto askAgain = std::exchange(_askAgain, nullptr);
            if (answered.isRefused() && onRefusal)
                endWith(askAgain ? askAgain : onRefusal);
            else if (answered.isRefused() || !isWhole(answered.Response))
                fail();
            else if (!play.expired())
                use(answered.Response);
        };
        const auto onFailure = [=, this](std::exception_ptr) {
            _unanswered = request;
            _askAgain = [=, this] { Start(request, isWhole, use, tryAgain, onRefusal); };
            fail();
        };
        requests().Send(request)(onAnswer, onFailure).Forget();
    }

    /// What had no answer may have been done. Asked for in the same words, the server says how it went and does nothing
    /// twice.
    template <class TRequest>
    TRequest Again(TRequest request) const {
        const auto* unanswered = std::any_cast<TRequest>(&_unanswered);
        if (unanswered && unanswered->MatchId == request.MatchId) request.Time = unanswered->Time;
        return request;
    }

    /// Also when the player goes elsewhere: an answer that comes later is nobody's, but the purse knows of it.
    void End();

private:
    std::weak_ptr<const int> Begin();
    void TellFailure() const;
    IRequestManager& requests() const;

    Contexts& _contexts;
    const WalletHolder _game;
    const MiniGamesEnum _tab;
    std::shared_ptr<const int> _play;
    std::any _unanswered;
    /// If that was the end, all else is refused: then the player hears how it went.
    std::function<void()> _askAgain;
};

}  // namespace game
