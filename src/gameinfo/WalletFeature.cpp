#include "gameinfo/WalletFeature.h"

#include "backend/http/IRequestManager.h"
#include "backend/requests/GetUserWalletRequest.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"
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
namespace {

class WalletUpdateSystem final : public ecs::ReactiveSystem<InputEntity> {
public:
    explicit WalletUpdateSystem(Contexts& contexts)
        : ReactiveSystem(contexts.input(), {InputMatcher::SrWalletUpdate()}), _contexts(contexts) {}

private:
    bool Filter(InputEntity& entity) override { return entity.hasSrWalletUpdate(); }

    void Execute(const Entities& entities) override {
        for (const InputEntity& entity : entities) {
            const auto [userId, coins] = entity.srWalletUpdate();
            if (ecs::Entity* profile = FindProfile(_contexts, userId)) UpdateWallet(_contexts, *profile, coins);
        }
    }

    Contexts& _contexts;
};

class PlayerBalanceUpdateSystem final : public ecs::ReactiveSystem<PlayerDataEntity> {
public:
    explicit PlayerBalanceUpdateSystem(Contexts& contexts)
        : ReactiveSystem(contexts.playerData(), {PlayerDataMatcher::Wallet()}), _contexts(contexts) {}

private:
    bool Filter(PlayerDataEntity& entity) override { return entity.hasWallet(); }

    void Execute(const Entities& entities) override {
        const std::int64_t coins = entities[0].wallet().Coins;
        _contexts.gameInfo().ReplacePlayerBalance(coins);
        _contexts.highOrLow().ReplacePlayerBalance(coins);
        _contexts.slots().ReplacePlayerBalance(coins);
    }

    Contexts& _contexts;
};

class UpdateUserCoinsSystem final : public ecs::ReactiveSystem<GameInfoEntity> {
public:
    explicit UpdateUserCoinsSystem(Contexts& contexts)
        : ReactiveSystem(contexts.gameInfo(),
                         {GameInfoMatcher::CoinsUpdate(), Removed(GameInfoMatcher::BlockCoinsUpdate())}),
          _contexts(contexts),
          _news(contexts.playerData().Triggers({PlayerDataMatcher::Wallet()})) {}

private:
    static constexpr double SecondsBetweenAttempts = 10;

    bool Filter(GameInfoEntity&) override {
        return _contexts.gameInfo().isCoinsUpdate() && !IsWalletHeld(_contexts.gameInfo());
    }

    void Execute(const Entities&) override {
        // What changes from here on may be too late for this answer, and has to be asked for again.
        _contexts.gameInfo().isCoinsUpdate(false);
        _news.Clear();
        const auto onAnswer = [this](const Request<GetUserWalletRequest>& request) {
            request.isRefused() ? OnFailure() : Update(request.Response.Coins);
        };
        const auto onFailure = [this](std::exception_ptr) { OnFailure(); };
        _answer = _contexts.dI().requestManager()->Send(GetUserWalletRequest())(onAnswer, onFailure);
    }

    void Update(std::int64_t coins) {
        if (!IsPlayerProfileExist(_contexts.playerData())) return;
        if (!_news.isEmpty()) return _contexts.gameInfo().isCoinsUpdate(true);
        _logger.Info("Performing wallet update");
        UpdateWallet(_contexts, PlayerProfile(_contexts.playerData()), coins);
    }

    void OnFailure() {
        _logger.Warning("UpdateUserCoinsSystem.Execute: get user wallet request failed");
        _nextAttempt = engine::Stage::current().After(SecondsBetweenAttempts,
                                                      [this] { _contexts.gameInfo().isCoinsUpdate(true); });
    }

    const Logger _logger{typeid(UpdateUserCoinsSystem)};
    Contexts& _contexts;
    /// What came since the request: its answer may be older.
    ecs::Collector _news;
    engine::Subscription _answer, _nextAttempt;
};

}  // namespace

WalletFeature::WalletFeature(Contexts& contexts) {
    Add<WalletUpdateSystem>(contexts);
    Add<PlayerBalanceUpdateSystem>(contexts);
}

UserCoinsFeature::UserCoinsFeature(Contexts& contexts) { Add<UpdateUserCoinsSystem>(contexts); }

}  // namespace game
