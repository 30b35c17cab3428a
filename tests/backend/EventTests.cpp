/*
 * Server answers can carry news beside what was asked for, and these tests check what that news
 * does to the contexts. The fixture puts a piece of JSON into the events of a tips answer and then
 * lists the component names left in the contexts. Comparing two such listings shows whether an
 * answer had an effect, but not whether a value changed. The last test leaves the fixture's
 * helpers aside and lets the ping feature run over stepped time, counting the calls it makes.
 */
#include "Requests.h"
#include "app/Features.h"
#include "backend/records/AdsConfig.h"
#include "backend/records/ConfigSignature.h"
#include "backend/records/Ftrs.h"
#include "backend/records/UpdSpecialsale.h"
#include "backend/records/UpdateBtbPromotionEndData.h"
#include "backend/requests/GetLoadingTipsRequest.h"
#include "contexts/Achievements.h"
#include "contexts/Backend.h"
#include "contexts/BreakTheBoard.h"
#include "contexts/Challenge.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/Input.h"
#include "contexts/PlayerData.h"
#include "contexts/Quests.h"

namespace game {

// FeatureRules is a function type, so this declares a function and not a variable.
FeatureRules PingBackendFeature;

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::SizeIs;

/// What answers tell besides what was asked for.
class EventTests : public RequestTests {
protected:
    // The text is the inside of a JSON object without its braces, so an empty string gives an
    // answer with no events at all. The request has to go out first, because the answer is given
    // to the newest call.
    void Receive(const std::string& events) {
        requests.Send(GetLoadingTipsRequest());
        core.calls.back().Answer(R"({"tips":[],"events":{)" + events + "}}");
    }

    /// The components of all contexts, apart from the services and analytics of the test itself.
    std::string Components() {
        // Each entity adds an entry of its own, so a component held by two entities stands in the
        // text twice. Values are left out, and the order of contexts and entities counts when two
        // texts are compared.
        std::string text;
        for (ecs::Context* context : contexts.allContexts()) {
            const std::string name = context->name();
            if (name == "DI" || name == "BI") continue;
            for (const ecs::Entity* entity : context->entities())
                for (int i = 0; i < context->componentCount(); ++i)
                    if (entity->has(i)) text += name + "." + context->componentName(i) + " ";
        }
        return text;
    }
};

TEST_F(EventTests, EachTakesEffectOnce) {
    QuestsEntity& card = contexts.quests().CreateEntity();
    card.AddCard(TimedQuestSection::Daily, "t1", "", "", TimedQuestType::Unknown, 0, "", 10, 0, 0);
    // This 2 comes back below as the start of the progress action, whose end is the 6 from the
    // answer.
    card.AddProgress(2);
    // The capital True isn't standard JSON, yet it has to be read as true for isXpProgress to hold
    // below. The quest q1 comes twice, with 3 and then 5, and no card exists for t9.
    Receive(R"("upd_xp":True,"upd_challenge":{"id":3,"isEnded":true,"status":"Won","benchmarkId":4,
               "benchmarkStatus":"Passed"},"upd_coins":{"wallet":7},"upd_vi_store":true,"upd_rateus":{"event":3},
               "upd_specialsale":{"id":"s1"},"upd_challenge_ended":true,"mini_games_unlocked":true,"upd_store":true,
               "upd_l":true,"quests_progress":[{"quest_id":"q1","progress":3},{"quest_id":"q2","progress":1},
               {"quest_id":"q1","progress":5}],"timed_quests_progress":[{"quest_id":"t1","progress":6},
               {"quest_id":"t9","progress":1}],"quests_unlocked":true,"switch_session":true,"first_n_quests":true,
               "fb_connection_popup_low_balance":true,"blackjack_ten":true,"upd_ads_config":{"id":8})");
    Receive(R"("upd_break_the_board_score":{"current_score":1,"total_score":2,"benchmark_id":"b1","status":3},
               "upd_achievement_score":{"current_score":4,"total_score":5,"benchmark_id":"a1","status":1},
               "upd_break_the_board_finish":{"total_count":2,"benchmarks":[{"id":"b1"}]})");

    GameInfoContext& info = contexts.gameInfo();
    GameFlowContext& flow = contexts.gameFlow();
    EXPECT_TRUE(info.isXpProgress() && info.isCoinsUpdate() && info.isVirtualItemsStoreUpdateRequired() &&
                info.isMiniGamesUnlocked() && info.isStoreUpdateRequired() && info.isUpdateLevelInfos() &&
                info.isPlayerGotTenBj() && contexts.challenge().isChallengeTimeIsOver());
    EXPECT_TRUE(flow.isQuestUnlockedEvent() && flow.isSwitchSessionEvent() && flow.isFirstNQuests() &&
                flow.isShowFbConnectionPopup());
    EXPECT_EQ(contexts.breakTheBoard().updateBtbPromotionEndData().UpdateBtbPromotionEnd->Benchmarks.size(), 1);
    const std::string components = Components();
    for (const char* component : {"ChallengeUpdate", "RateUsEvent", "PendingSpecialSale", "ProgressAction",
                                  "UpdateBreakTheBoardData", "AchievementsScoreProgress", "AdsConfig"}) {
        EXPECT_THAT(components, HasSubstr(component));
        // The first and the last place where the name is found are the same only if it occurs
        // exactly once, so an event that was applied twice would fail here.
        EXPECT_EQ(components.find(component), components.rfind(component)) << component;
    }
    // A request alone leaves no such entity, or the listing would grow with the last answer of
    // this test. These two therefore come from the events.
    EXPECT_EQ(contexts.backend().GetGroup(BackendMatcher::ReadyToDestroy()).count(), 2);

    std::vector<std::string> progress;
    // The two entries for q1 end in one entity with the later value, 5, rather than in two
    // entities.
    for (const PlayerDataEntity& quest : contexts.playerData().entities())
        progress.push_back(Format("{0}:{1}", quest.questProgress().QuestKey, quest.questProgress().To));
    EXPECT_THAT(progress, ElementsAre("q1:5", "q2:1"));
    const ProgressActionComponent& action = contexts.quests().entities()[1].progressAction();
    EXPECT_THAT((std::vector{action.From, action.To}), ElementsAre(2, 6));
    // The unknown t9 gives one complaint and no action, since ProgressAction was found only once
    // above.
    EXPECT_THAT(complaints, ElementsAre(HasSubstr("questKey:\"t9\" - was received")));

    // A false neither adds the component again nor takes away the one that the earlier true has
    // left.
    Receive(R"("upd_xp":false)");
    EXPECT_EQ(Components(), components);
}

TEST_F(EventTests, WhatSaysNothingNewHasNoEffect) {
    auto config = std::make_shared<ConfigSignature>();
    config->Ftrs = std::make_shared<Ftrs>();
    // With E already true, "quests_unlocked" changes nothing. In the test above, which has no
    // configuration, the same event takes effect.
    config->Ftrs->QuestsWeekly.E = true;
    contexts.gameInfo().ReplaceConfig(config);
    QuestsEntity& card = contexts.quests().CreateEntity();
    card.AddCard(TimedQuestSection::Daily, "t1", "", "", TimedQuestType::Unknown, 0, "", 10, 0, 0);
    card.AddProgress(2);
    // An answer without events comes before the listing is taken, so whatever a tips answer leaves
    // by itself is already in it and can't be mistaken for an effect of the cases below.
    Receive("");
    const std::string components = Components();
    // The cases are ids of zero, empty or missing, a total of -1, a null, a finish without
    // content, and news that is already known: t1 stands at 2 before its progress of 2 arrives.
    // All are held against the same listing, so a leftover of one case would also fail those after
    // it.
    for (const char* nothing :
         {R"("upd_challenge":{"id":0})", R"("upd_specialsale":{"id":""})", R"("upd_ads_config":{})",
          R"("upd_break_the_board_score":{"total_score":-1,"benchmark_id":"b"})", R"("upd_coins":null)",
          R"("upd_achievement_score":{"total_score":1,"benchmark_id":""})", R"("upd_break_the_board_finish":{})",
          R"("quests_unlocked":true)", R"("timed_quests_progress":[{"quest_id":"t1","progress":2}])"}) {
        Receive(nothing);
        EXPECT_EQ(Components(), components) << nothing;
    }
}

TEST_F(EventTests, AskedForEveryTwentySecondsWhileTheGameRuns) {
    ecs::Feature system;
    system.Add(PingBackendFeature, contexts);
    system.Initialize();
    // Ten frames make a second, so pass(30) runs 300 of them. The clock moves before the system
    // looks at it.
    const auto pass = [&](int seconds) {
        for (int frame = 0; frame < seconds * 10; ++frame) {
            Frame();
            system.Execute();
        }
    };
    pass(30);
    EXPECT_THAT(core.calls, IsEmpty()) << "without a configuration";
    contexts.gameInfo().ReplaceConfig(std::make_shared<ConfigSignature>());
    contexts.gameInfo().isApiConnectionEstablished(true);
    // The first question doesn't wait for a full interval: eleven seconds with a configuration and
    // a connection are enough.
    pass(11);
    ASSERT_THAT(core.calls, SizeIs(1));
    EXPECT_THAT(core.calls[0].request.url, HasSubstr("/getEventMessages?"));
    // Three intervals go by, but no new question is asked while one is still unanswered.
    pass(60);
    ASSERT_THAT(core.calls, SizeIs(1)) << "without an answer";
    core.calls[0].Fail(500);
    // After a failure the question is repeated within three seconds instead of at the next
    // interval.
    pass(3);
    ASSERT_THAT(core.calls, SizeIs(2)) << "the player waits for the connection";
    EXPECT_EQ(core.calls[1].request.body, core.calls[0].request.body) << "the lost answer has news that come only once";
    core.calls[1].Answer("{}");
    pass(19);
    EXPECT_THAT(core.calls, SizeIs(2));

    InputEntity& pause = contexts.input().CreateEntity();
    pause.AddApplicationPause(true, 0, 0);
    pass(60);
    EXPECT_THAT(core.calls, SizeIs(2)) << "while paused";
    pause.ReplaceApplicationPause(false, 0, 60);
    // The interval starts afresh when the pause ends. Nineteen seconds had passed before the
    // pause, so if they counted, the call would come during these nineteen. It comes only in the
    // two seconds after them, when 21 have gone by.
    pass(19);
    EXPECT_THAT(core.calls, SizeIs(2));
    pass(2);
    ASSERT_THAT(core.calls, SizeIs(3));
    // A different body shows that this is a new question and not the last one sent again.
    EXPECT_NE(core.calls[2].request.body, core.calls[1].request.body);
    core.calls[2].Answer("{}");
    contexts.gameFlow().ReplaceSessionExpired(SessionExpiredType::IdleTime);
    pass(60);
    EXPECT_THAT(core.calls, SizeIs(3)) << "without a session";
}

}  // namespace game
