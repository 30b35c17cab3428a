#include "match/StartMatchFlowFeature.h"

#include <algorithm>

#include "app/Features.h"
#include "backend/hubs/HubCalls.h"
#include "backend/hubs/SignalrManager.h"
#include "backend/records/CollectAttributes.h"
#include "backend/records/CollectMessageData.h"
#include "backend/records/ConfigSignature.h"
#include "backend/records/GameplayConfig.h"
#include "backend/records/UserInfo.h"
#include "backend/records/Wb.h"
#include "contexts/Cleanup.h"
#include "contexts/DI.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/GameResources.h"
#include "contexts/PlayerData.h"
#include "contexts/Popup.h"
#include "engine/scene/Stage.h"
#include "ftue/FtueItems.h"
#include "gameinfo/FeatureSwitches.h"
#include "gameinfo/PlayerInfos.h"
#include "match/Board.h"
#include "match/GameplayUtils.h"
#include "match/MatchLevel.h"
#include "match/MatchSystem.h"
#include "match/Turns.h"
#include "popups/AfterPopupsSystem.h"
#include "popups/PopupNoticeSystem.h"
#include "popups/PopupRequests.h"

namespace game {
namespace {

void RequestNextStep(GameplayContext& gameplay) { gameplay.CreateEntity().isReadyToNextStepOfStartMatchFlow(true); }

class StartMatchFlowSystem final : public MatchSystem<GameplayEntity> {
public:
    explicit StartMatchFlowSystem(Contexts& contexts) : MatchSystem(contexts, {GameplayMatcher::Matching()}) {}

private:
    bool Filter(GameplayEntity& entity) override { return entity.hasMatching(); }
    void Execute(const Entities&) override { RequestNextStep(_gameplay); }
};

class StartMatchFlowControlSystem final : public MatchSystem<GameplayEntity> {
public:
    explicit StartMatchFlowControlSystem(Contexts& contexts)
        : MatchSystem(contexts, {GameplayMatcher::ReadyToNextStepOfStartMatchFlow()}) {}

private:
    bool Filter(GameplayEntity& request) override { return request.isReadyToNextStepOfStartMatchFlow(); }

    void Execute(const Entities& requests) override {
        for (GameplayEntity& request : requests) request.Destroy();
        if (!_gameplay.hasStartMatchFlow()) return Enter(StartMatchState::Init);
        const StartMatchState state = _gameplay.startMatchFlow().State;
        if (state != StartMatchState::Ready) Enter(static_cast<StartMatchState>(static_cast<int>(state) + 1));
    }

    void Enter(StartMatchState state) {
        _gameplay.ReplaceStartMatchFlow(state);
        Log().Info("StartMatchFlow state: {0}", state);
    }
};

/// A step of the flow.
class StartMatchStepSystem : public MatchSystem<GameplayEntity> {
protected:
    StartMatchStepSystem(Contexts& contexts, StartMatchState state)
        : MatchSystem(contexts, {GameplayMatcher::StartMatchFlow()}), _state(state) {}

private:
    bool Filter(GameplayEntity& flow) final {
        return flow.hasStartMatchFlow() && flow.startMatchFlow().State == _state;
    }

    StartMatchState _state;
};

class InitStartMatchFlowSystem final : public StartMatchStepSystem {
public:
    explicit InitStartMatchFlowSystem(Contexts& contexts) : StartMatchStepSystem(contexts, StartMatchState::Init) {}

private:
    void Execute(const Entities&) override { RequestNextStep(_gameplay); }
};

class RiseCollectWelcomeBonusSystem final : public StartMatchStepSystem {
public:
    explicit RiseCollectWelcomeBonusSystem(Contexts& contexts)
        : StartMatchStepSystem(contexts, StartMatchState::ShowWelcomeBonus) {}

private:
    void Execute(const Entities&) override {
        GameInfoContext& gameInfo = _contexts.gameInfo();
        const GameInfoEntity* player = PlayerEntity(gameInfo);
        if (!player || !player->playerInfo().IsNew || !HasValidWelcomeConfig(gameInfo) ||
            !IsBackgammonTutorialFeatureOn(gameInfo))
            return RequestNextStep(_gameplay);
        const std::int64_t amount = FindConfig(gameInfo)->UserInfo->Wb->Amount;
        _contexts.gameFlow().ReplaceUpdateCollectMessageData(std::make_shared<CollectMessageData>(Welcome(amount)));
        ClosePopup(_contexts.popup(), PopupAlias::Waiting, *this);
    }

    static CollectMessageData Welcome(std::int64_t amount) {
        return {{CollectAttachmentData{
            .MessageType = CollectMessageType::WelcomeBonus,
            .CollectType = CollectType::Instant,
            .CollectBehavior = CollectBehavior::OneByOne,
            .Title = "Welcome!",
            .Description = "Your Welcome Bonus is ready for you!",
            .Items = {{.Amount = amount, .Type = ItemType::Coins, .Title = "coins"}},
            .Attributes = std::make_shared<CollectAttributes>(CollectAttributes{.SourceId = "welcome bonus"}),
        }}};
    }
};

class CompleteWelcomeBonusSystem final : public AfterPopupsSystem {
public:
    using AfterPopupsSystem::AfterPopupsSystem;

private:
    bool IsWaiting() override {
        GameplayContext& gameplay = _contexts.gameplay();
        return gameplay.hasStartMatchFlow() && gameplay.startMatchFlow().State == StartMatchState::ShowWelcomeBonus;
    }
    void GoOn() override { RequestNextStep(_contexts.gameplay()); }
};

void CallStart(Contexts& contexts) {
    MakeSimpleCall(contexts.backend(), gameplayhub::Method::Start,
                   contexts.dI().signalRManager()->matchingHub.MatchingId());
}

class MatchStarterSystem final : public StartMatchStepSystem {
public:
    explicit MatchStarterSystem(Contexts& contexts) : StartMatchStepSystem(contexts, StartMatchState::Ready) {}

private:
    void Execute(const Entities&) override {
        if (_gameplay.hasMatching()) CallStart(_contexts);
    }
};

/// Without certain messages a match would stand still. If one can't be read, the server tells where the match stands.
class AskForMatchSystem final : public ecs::System, public ecs::InitializePhase {
public:
    explicit AskForMatchSystem(Contexts& contexts) : _contexts(contexts) {}

    void Initialize() override {
        _nonsense = _contexts.dI().signalRManager()->gameplayHub.OnNonsense([this](const std::string& method) {
            if (std::ranges::count(Needed, method)) _question = engine::Stage::current().After(1, [this] { Ask(); });
        });
    }

private:
    static constexpr std::string_view Needed[] = {"Started", "TurnStarted", "OpponentMove", "DoubleRequest"};

    void Ask() {
        if (_contexts.gameplay().hasMatching() && !_contexts.gameplay().hasMatchResult()) CallStart(_contexts);
    }

    Contexts& _contexts;
    engine::Subscription _nonsense, _question;
};

class MatchStartHandleSystem final : public MatchSystem<BackendEntity> {
public:
    explicit MatchStartHandleSystem(Contexts& contexts)
        : MatchSystem(contexts, contexts.backend(), {BackendMatcher::OnMatchStart()}) {}

private:
    bool Filter(BackendEntity& event) override {
        return event.hasOnMatchStart() && _gameplay.hasMatching() && !HasPlayerLeft(_contexts);
    }

    void Execute(const Entities& events) override {
        const OnMatchStartComponent& match = events[0].onMatchStart();
        const BoardState state{match.BarPlayer, match.OffPlayer, match.BarOpponent, match.OffOpponent, match.Points};
        if (!IsValid(state)) return Log().Error("Match {0} starts with an impossible board.", match.MatchId);

        const bool isSameMatch = _gameplay.hasMatch() && _gameplay.match().Id == match.MatchId;
        const DoubleInfoComponent cube = isSameMatch ? _gameplay.doubleInfo() : DoubleInfoComponent();
        SweepOut();
        InitLevel(Board(state));
        _gameplay.ReplaceDoubleInfo(cube.Step, cube.Owner, cube.CurrBet, cube.Status);
        AssignCheckers(match.Color);
        const bool isFirst = match.Color == CheckerColor::White;
        _gameplay.ReplaceMoveOrder(isFirst ? GameplayPlayerType::Player : GameplayPlayerType::Opponent,
                                   MoveOrderComponent::StartValue);
        _gameplay.ReplaceMatch(match.MatchId, MatchStatus::Started, match.Color, match.IsFree);
        _contexts.playerData().isMakeOpponentRankUpdate(true);
        ClosePopup(_contexts.popup(), PopupAlias::Waiting, *this);
        if (!isFirst || !IsAgainstTheClockTutorial()) SendReady(_contexts.backend());
    }

    void SweepOut() {
        for (GameplayEntity& entity : _gameplay.entities())
            if (entity.isAlive() && !entity.isNotDestroyableDuringGameplay()) entity.Destroy();
    }

    void AddPlace(int index, GameplayPlayerType owner) {
        GameplayEntity& place = _gameplay.CreateEntity();
        place.AddIndex(index);
        // Before the point: that is when the views look at the place.
        place.isBar(index == Board::AllyBarIndex || index == Board::EnemyBarIndex);
        place.isOut(index == Board::AllyOutIndex || index == Board::EnemyOutIndex);
        place.AddPoint(owner, 0);
    }

    void InitLevel(const Board& board) {
        using enum GameplayPlayerType;
        for (int i = 0; i < Board::TotalPoints; ++i) AddPlace(i, None);
        AddPlace(Board::AllyBarIndex, Player);
        AddPlace(Board::EnemyBarIndex, Opponent);
        AddPlace(Board::AllyOutIndex, Player);
        AddPlace(Board::EnemyOutIndex, Opponent);
        SetBoard(_gameplay, board);
        for (const GameplayPlayerType side : {Opponent, Player})
            _gameplay.CreateEntity().AddPipCounter(side, CountPips(board, side));
        _gameplay.ReplacePointHover(Board::AllyBarIndex, false);
        _gameplay.ReplaceCanDouble(false, false);
        _gameplay.ReplaceGameMenu(false);
        _gameplay.ReplaceAutoRollSettings(0, AutoRollStatus::None);
    }

    void AssignCheckers(CheckerColor playerColor) {
        for (GameResourcesEntity& set :
             _contexts.gameResources().GetGroup(GameResourcesMatcher::CheckersResources()).entities()) {
            CheckersResourcesComponent checkers = set.checkersResources();
            checkers.GameplayPlayerType =
                checkers.CheckerColor == playerColor ? GameplayPlayerType::Player : GameplayPlayerType::Opponent;
            set.Put(checkers);
        }
    }

    /// The first turn waits until the player knows the rules of such boards.
    bool IsAgainstTheClockTutorial() {
        return IsAgainstTheClockLocation(_gameplay) && NeedToShow(_contexts.ftue(), FtueActionType::AgainstTheClock);
    }
};

class SendReadyWhenAgainstTheClockFtueClosed final : public PopupClosedSystem {
public:
    using PopupClosedSystem::PopupClosedSystem;

private:
    bool Concerns(PopupAlias alias) override { return alias == PopupAlias::FtueAgainstTheClock; }
    void OnNotice() override { SendReady(_contexts.backend()); }
};

class ShowStarterGenericPopupSystem final : public MatchSystem<GameplayEntity> {
public:
    explicit ShowStarterGenericPopupSystem(Contexts& contexts) : MatchSystem(contexts, {GameplayMatcher::Match()}) {}

private:
    bool Filter(GameplayEntity& entity) override {
        return entity.hasMatch() && entity.match().Status == MatchStatus::Started && _gameplay.hasMoveOrder();
    }

    void Execute(const Entities&) override {
        const GameplayPlayerType starter = _gameplay.moveOrder().Player;
        for (const GameResourcesEntity& set :
             _contexts.gameResources().GetGroup(GameResourcesMatcher::CheckersResources()).entities()) {
            if (set.checkersResources().GameplayPlayerType != starter) continue;
            PopupEntity& popup = _contexts.popup().CreateEntity();
            popup.AddGenericPopup(set.checkersResources().CheckerSprite,
                                  starter == GameplayPlayerType::Player ? "YOU START" : "OPPONENT STARTS");
            popup.AddPopupRequest(PopupAlias::Generic, true);
            return;
        }
    }
};

class MockMatchTimeForNewPlayerSystem final : public MatchSystem<GameplayEntity> {
public:
    MockMatchTimeForNewPlayerSystem(Contexts& contexts, TimeSpan& timeForMove)
        : MatchSystem(contexts, {GameplayMatcher::LevelInfo()}), _timeForMove(timeForMove) {}

private:
    bool Filter(GameplayEntity& entity) override {
        const GameInfoEntity* player = PlayerEntity(_contexts.gameInfo());
        const ConfigSignature* config = FindConfig(_contexts.gameInfo());
        return entity.hasLevelInfo() && !_contexts.gameFlow().isLevelTimeMovesMocked() && player &&
               player->playerInfo().IsNew && config && config->Gameplay;
    }

    void Execute(const Entities& entities) override {
        _contexts.gameFlow().isLevelTimeMovesMocked(true);
        LevelInfoComponent level = entities[0].levelInfo();
        _timeForMove = level.TimeForMove;
        level.TimeForMove = TimeSpan::FromSeconds(FindConfig(_contexts.gameInfo())->Gameplay->FirstMatchTimeToMove);
        entities[0].Put(level);
    }

    TimeSpan& _timeForMove;
};

class UnmockMatchTimeForNewPlayerSystem final : public MatchSystem<GameplayEntity> {
public:
    UnmockMatchTimeForNewPlayerSystem(Contexts& contexts, TimeSpan& timeForMove)
        : MatchSystem(contexts, {GameplayMatcher::ReadyToShowMatchResult()}), _timeForMove(timeForMove) {}

private:
    bool Filter(GameplayEntity&) override {
        return _contexts.gameFlow().isLevelTimeMovesMocked() && LevelEntity(_gameplay);
    }

    void Execute(const Entities&) override {
        LevelInfoComponent level = *LevelInfo(_gameplay);
        level.TimeForMove = _timeForMove;
        LevelEntity(_gameplay)->Put(level);
        _contexts.gameFlow().isLevelTimeMovesMocked(false);
    }

    TimeSpan& _timeForMove;
};

}  // namespace

FeatureRules NecessaryPopupsFeature;

StartMatchFlowFeature::StartMatchFlowFeature(Contexts& contexts) {
    Add<StartMatchFlowSystem>(contexts);
    Add<StartMatchFlowControlSystem>(contexts);
    Add<InitStartMatchFlowSystem>(contexts);
    Add(NecessaryPopupsFeature, contexts);
    Add<RiseCollectWelcomeBonusSystem>(contexts);
    Add<CompleteWelcomeBonusSystem>(contexts);
    Add<MatchStarterSystem>(contexts);
    Add<AskForMatchSystem>(contexts);
    Add<MatchStartHandleSystem>(contexts);
    Add<SendReadyWhenAgainstTheClockFtueClosed>(contexts);
}

StarterPopupFeature::StarterPopupFeature(Contexts& contexts) { Add<ShowStarterGenericPopupSystem>(contexts); }

FirstTimeUxFeature::FirstTimeUxFeature(Contexts& contexts) {
    Add<MockMatchTimeForNewPlayerSystem>(contexts, _timeForMove);
    Add<UnmockMatchTimeForNewPlayerSystem>(contexts, _timeForMove);
}

}  // namespace game
