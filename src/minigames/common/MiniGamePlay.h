#pragma once

#include "backend/Ask.h"
#include "backend/http/WebRequestCore.h"
#include "gameflow/MiniGamesEnum.h"
#include "gameinfo/WalletHolder.h"

namespace game {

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

    bool isRunning() const { return _isRunning; }

    /// Ends the play before. A refused answer and one that isn't whole end this one: the player hears of it and may try
    /// again. What would be refused for ever has a way out of its own.
    ///
    /// While the server is silent, it may have played all the same. So it is asked in the same words until it says how
    /// that went, for ten minutes at least: nothing is done twice, and nothing else can be chosen meanwhile.
    template <class TRequest>
    void Start(TRequest request, std::function<bool(const typename TRequest::Answer&)> isWhole,
               std::function<void(const typename TRequest::Answer&)> use, std::function<void()> tryAgain,
               std::function<void()> onRefusal = {}) {
        Begin();
        const auto fail = [=, this] {
            End();
            TellFailure();
            tryAgain();
        };
        const auto onAnswer = [=, this](const Request<TRequest>& answered) {
            _question.End();
            _patience.End();
            if (answered.isRefused() && onRefusal) {
                End();
                onRefusal();
            } else if (answered.isRefused() || !isWhole(answered.Response)) {
                fail();
            } else {
                use(answered.Response);
            }
        };
        const auto onFailure = [=](std::exception_ptr failure) {
            if (!IsUnanswered(failure)) fail();
        };
        _question = SendPatiently(_contexts, std::move(request), onFailure)(onAnswer, engine::LogFailure, fail);
    }

    /// Also when the player goes elsewhere: an answer that comes later is nobody's, but the purse knows of it.
    void End();

private:
    void Begin();
    bool isSeen() const;
    /// Whoever waits longer than a moment sees that something runs.
    void AskForPatience();
    void TellFailure() const;

    Contexts& _contexts;
    const WalletHolder _game;
    const MiniGamesEnum _tab;
    bool _isRunning = false;
    engine::Subscription _question, _patience;
};

}  // namespace game
