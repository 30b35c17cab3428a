#include "app/Features.h"
#include "app/Timers.h"
#include "backend/Ask.h"
#include "backend/records/ConfigSignature.h"
#include "backend/records/QuestMultiplierSectionData.h"
#include "backend/records/QuestsData.h"
#include "backend/records/QuestsPopupConfig.h"
#include "backend/requests/GetQuestsMultiplierRequest.h"
#include "backend/requests/GetQuestsRequest.h"
#include "contexts/GameInfo.h"
#include "engine/scene/Stage.h"
#include "gameinfo/OnConfig.h"
#include "gameinfo/Quests.h"
#include "progression/quests/ClassicQuests.h"

namespace game {

FeatureRules QuestUnlockFeature, QuestReplaceFeature, QuestProgressFeature;

/// None is no larger than usual.
static void UpdateMultiplier(Contexts& contexts) {
    Ask(contexts, GetQuestsMultiplierRequest(), [&](const QuestMultiplierSectionData& answer) {
        if (answer.Value > 1)
            contexts.gameInfo().ReplaceQuestsMultiplier(answer.Value, UtcNow() + TimeSpan::FromSeconds(answer.Timeout));
    });
}

/// For a while quests bring more. Then the board is as it was.
static void SupersizedQuestsFeature(ecs::Feature& supersized, Contexts& contexts) {
    GameInfoContext& gameInfo = contexts.gameInfo();
    auto& end = supersized.Keep<engine::Subscription>();
    supersized.On("CheckQuestMultiplierSystem", gameInfo, {GameInfoMatcher::QuestsMultiplier()}, [&] {
        if (!gameInfo.hasQuestsMultiplier()) return;
        const double left = (gameInfo.questsMultiplier().End - UtcNow()).totalSeconds();
        end = engine::Stage::current().After(std::max(left, 5.), [&] {
            gameInfo.RemoveQuestsMultiplier();
            UpdateQuests(contexts, false);
        });
    });
}

/// A board with a few tasks for matches, each with a reward.
void QuestFeature(ecs::Feature& quests, Contexts& contexts) {
    GameInfoContext& gameInfo = contexts.gameInfo();

    AddFeatures(quests, contexts, {QuestUnlockFeature, SupersizedQuestsFeature});
    OnConfig(quests, "InitQuestInfoSystem", contexts, [&](const ConfigSignature& config) {
        if (!AreClassicQuestsOn(gameInfo)) return;
        if (const auto& popup = config.QuestsPopupConfig)
            gameInfo.ReplaceQuestsConfig(popup->IsQuestsEnabled, popup->LevelUnlock);
        UpdateQuests(contexts, false);
    });
    // Its time is up, even if the server is slow to say what follows. What is done may still be collected.
    OnTimer(quests, "TopQuestTimerCompleteSystem", contexts, TimerName::TopQuest, [&] {
        for (GameInfoEntity* quest : SortedQuests(gameInfo))
            if (quest->questInfo().IsTop && !IsReadyToCollect(quest->questInfo())) quest->Destroy();
        UpdateQuests(contexts, false);
    });
    AddFeatures(quests, contexts, {QuestReplaceFeature, QuestProgressFeature});
    // Of several questions only the last one's answer counts: an older list would bring back what has been collected.
    auto& question = quests.Keep<engine::Subscription>();
    quests.On("QuestUpdateExecuteSystem", gameInfo, {GameInfoMatcher::MakeQuestsUpdate()}, [&] {
        UpdateMultiplier(contexts);
        question = AskPatiently(contexts, GetQuestsRequest{.Ack = gameInfo.makeQuestsUpdate().AreSeen},
                                [&](const QuestsData& answer) { TakeQuests(contexts, answer); });
    });
}

}  // namespace game
