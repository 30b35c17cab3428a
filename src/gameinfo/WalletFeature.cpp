#include "app/Features.h"
#include "backend/Ask.h"
#include "backend/hubs/OnMessage.h"
#include "backend/records/WalletData.h"
#include "backend/requests/GetUserWalletRequest.h"
#include "contexts/GameInfo.h"
#include "contexts/HighOrLow.h"
#include "contexts/Input.h"
#include "contexts/PlayerData.h"
#include "contexts/Slots.h"
#include "engine/scene/Stage.h"
#include "gameinfo/Profiles.h"
#include "gameinfo/WalletHolds.h"
#include "util/Logger.h"

namespace game {

/// Takes over what the server says about the coins of the player and the opponent.
void WalletFeature(ecs::Feature& wallet, Contexts& contexts) {
    OnMessage<WalletData>(wallet, contexts, "UpdateWallet", [&](const WalletData& update) {
        contexts.input().CreateEntity().AddSrWalletUpdate(update.Uid, update.Coins);
    });
    wallet.On("WalletUpdateSystem", contexts.input(), {InputMatcher::SrWalletUpdate()}, [&](const InputEntity& entity) {
        const auto [userId, coins] = entity.srWalletUpdate();
        if (ecs::Entity* profile = FindProfile(contexts, userId)) UpdateWallet(contexts, *profile, coins);
    });
    wallet.On("PlayerBalanceUpdateSystem", contexts.playerData(), {PlayerDataMatcher::Wallet()},
              [&](const PlayerDataEntity& profile) {
                  const std::int64_t coins = profile.wallet().Coins;
                  contexts.gameInfo().ReplacePlayerBalance(coins);
                  contexts.highOrLow().ReplacePlayerBalance(coins);
                  contexts.slots().ReplacePlayerBalance(coins);
              });
}

namespace {

/// Asks for the player's coins, until there is an answer that is still true.
class CoinsQuestion {
public:
    explicit CoinsQuestion(Contexts& contexts)
        : _contexts(contexts), _news(contexts.playerData().Triggers({PlayerDataMatcher::Wallet()})) {}

    void Ask() {
        // What changes from here on may be too late for this answer, and has to be asked for again.
        _contexts.gameInfo().isCoinsUpdate(false);
        _news.Clear();
        const auto onAnswer = [this](const Request<GetUserWalletRequest>& request) {
            request.isRefused() ? OnFailure() : Update(request.Response.Coins);
        };
        const auto onFailure = [this](std::exception_ptr) { OnFailure(); };
        _answer = _contexts.dI().requestManager()->Send(GetUserWalletRequest())(onAnswer, onFailure);
    }

private:
    void Update(std::int64_t coins) {
        if (!IsPlayerProfileExist(_contexts.playerData())) return;
        if (!_news.isEmpty()) return _contexts.gameInfo().isCoinsUpdate(true);
        _logger.Info("Performing wallet update");
        UpdateWallet(_contexts, PlayerProfile(_contexts.playerData()), coins);
    }

    void OnFailure() {
        _logger.Warning("UpdateUserCoinsSystem.Execute: get user wallet request failed");
        _nextAttempt =
            engine::Stage::current().After(SecondsToNextTry, [this] { _contexts.gameInfo().isCoinsUpdate(true); });
    }

    const Logger _logger{"game::UpdateUserCoinsSystem"};
    Contexts& _contexts;
    /// What came since the request: its answer may be older.
    ecs::Collector _news;
    engine::Subscription _answer, _nextAttempt;
};

}  // namespace

/// Asks the server for the player's coins when they have changed.
void UserCoinsFeature(ecs::Feature& coins, Contexts& contexts) {
    GameInfoContext& gameInfo = contexts.gameInfo();
    auto& question = coins.Keep<CoinsQuestion>(contexts);
    coins.On("UpdateUserCoinsSystem", gameInfo,
             {GameInfoMatcher::CoinsUpdate(), Removed(GameInfoMatcher::BlockCoinsUpdate())}, [&] {
                 if (gameInfo.isCoinsUpdate() && !IsWalletHeld(gameInfo)) question.Ask();
             });
}

}  // namespace game
