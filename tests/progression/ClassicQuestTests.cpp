/*
 * Runs the classic quests through their systems: lists from the server fill the board, progress
 * comes as entities in the player data, and a popup tells it one quest at a time. Quests are
 * entities found by their key, and a new list updates, refills or removes them. No views are
 * loaded, so the tests end the popups and report them closed themselves. Most effects need a Step,
 * though taking a list or replacing a quest also acts at once.
 */
#include "backend/records/QuestInfo.h"
#include "backend/records/QuestsData.h"
#include "contexts/Achievements.h"
#include "contexts/Gameplay.h"
#include "contexts/Input.h"
#include "contexts/PlayerData.h"
#include "contexts/Timers.h"
#include "gameflow/GameFlow.h"
#include "gameinfo/Notifications.h"
#include "popups/ProgressionPopup.h"
#include "progression/QuestType.h"
#include "progression/quests/ClassicQuests.h"

namespace game {

FeatureRules QuestFeature;

class ClassicQuestTests : public GameFlowTests {
protected:
    ClassicQuestTests() {
        systems.Add(QuestFeature, contexts);
        systems.Initialize();
        ConfigSignature config{.Ftrs = std::make_shared<Ftrs>()};
        config.Ftrs->Questsfeature.E = true;
        Configure(config);
        Step();
        // The first value says whether the quests are open; a test sets it to false to lock them.
        gameInfo.ReplaceQuestsConfig(true, 3);
    }

    static QuestInfo Quest(const std::string& key, int progress, int order, QuestType type = QuestType::PlayXTimes) {
        QuestInfo quest;
        quest.Key = key;
        quest.Type = static_cast<int>(type);
        quest.Progress = progress;
        // The cap is 3 throughout, so a quest with progress 3 is ready to be collected.
        quest.ProgressCap = 3;
        quest.Order = order;
        return quest;
    }
    // The second argument names the quest whose place the first newcomer takes.
    void Take(std::vector<QuestInfo> quests, std::string_view replaced = {}) {
        QuestsData data;
        data.Quests = std::move(quests);
        TakeQuests(contexts, data, replaced);
        Step();
    }

    /// "a1 b3": with their progress.
    std::string Board() {
        std::string board;
        for (const GameInfoEntity* quest : SortedQuests(gameInfo))
            board += quest->questInfo().Key + std::to_string(quest->questInfo().Progress) + " ";
        return board;
    }
    // The progress is the new total and not a gain: 2 for a quest that stands at 1 is told as
    // "1-2".
    void Advance(const std::string& quest, int progress) {
        contexts.playerData().CreateEntity().AddQuestProgress(quest, progress, false);
    }
    /// "a 1-2", as the popup tells it.
    std::string Told() {
        const PopupEntity* popup = GetPopupEntity(contexts.popup(), ProgressionPopup::QuestProgress);
        // An empty result means that no progress popup exists, which the tests use to check that
        // nothing is told.
        if (!popup) return "";
        const auto& [key, from, to] = popup->progressAction();
        return Format("{0} {1}-{2}", key, from, to);
    }
    /// As when its view is gone; then the next one waits for a moment.
    void EndPopup() {
        // A progress popup must exist, as the lookup isn't checked. Destroying it isn't enough:
        // the closing has to be told too, and even then the next popup doesn't come in the same
        // step.
        GetPopupEntity(contexts.popup(), ProgressionPopup::QuestProgress)->Destroy();
        TellClosed(ProgressionPopup::QuestProgress);
        Step();
        EXPECT_EQ(Told(), "");
        Step(1);
    }

    GameInfoContext& gameInfo = contexts.gameInfo();
};

TEST_F(ClassicQuestTests, AQuestKeepsItsPlaceUntilItIsOffTheListOrReplaced) {
    // "c" stands at 3 of 3 and so goes ahead of the others despite its order of 3. The rest follow
    // by order: "b" with 1, then "a" with 2.
    Take({Quest("a", 0, 2), Quest("b", 1, 1), Quest("c", 3, 3)});
    EXPECT_EQ(Board(), "c3 b1 a0 ") << "what can be collected comes first";

    const GameInfoEntity *a = FindQuest(gameInfo, "a"), *b = FindQuest(gameInfo, "b");
    // "b" is on both lists and only gets new progress, while "c" is missing and goes. Both "d" and
    // "e" are new; "e" counts as the first of them because its order 2 is below 4, although it's
    // listed later.
    Take({Quest("b", 2, 1), Quest("d", 0, 4), Quest("e", 0, 2)}, "a");
    EXPECT_EQ(Board(), "b2 e0 d0 ");
    EXPECT_EQ(FindQuest(gameInfo, "b"), b);
    // The pointers are compared because the entity itself must live on: the one that was "a" now
    // carries "e".
    EXPECT_EQ(FindQuest(gameInfo, "e"), a) << "the first of the new ones takes the place";

    // A missing list is not an empty one: the first leaves the board alone, the second clears it.
    TakeQuests(contexts, QuestsData());
    EXPECT_EQ(Board(), "b2 e0 d0 ") << "no list";
    Take({});
    EXPECT_EQ(Board(), "");
}

TEST_F(ClassicQuestTests, AnOlderListBringsNothingBack) {
    // Makes room for several requests, so that the second ask is sent while the first is still
    // unanswered.
    contexts.dI().requestManager()->SetQueueSize(9);
    const auto ask = [&] {
        UpdateQuests(contexts, true);
        Step();
        return core.calls.size() - 1;
    };
    const std::size_t older = ask(), newer = ask();
    QuestsData list{.Quests = std::vector{Quest("a", 0, 1)}};
    core.calls[newer].Answer(WriteJson(list));
    list.Quests->push_back(Quest("collected", 3, 2));
    // The older call is answered last and still holds a quest that the newer list no longer has.
    // Taking it would bring back something already collected.
    core.calls[older].Answer(WriteJson(list));
    Step();
    EXPECT_EQ(Board(), "a0 ");
}

TEST_F(ClassicQuestTests, ProgressIsToldOneByOneAndVictoriesNotBeforeTheMatch) {
    contexts.gameplay().ReplaceMatch(7, MatchStatus::Started, {}, false);
    Enter(GameState::Gameplay);
    Take({Quest("play", 0, 1), Quest("win", 1, 2, QuestType::WinXGames), Quest("score", 0, 3)});
    // Reported first but held back, since a victory would give away the result of a match still
    // being played. "play" is told in its stead.
    Advance("win", 2);
    Advance("play", 1);
    // No quest has this key yet, so the progress is kept until a list brings one.
    Advance("later", 1);
    Step();
    EXPECT_EQ(Told(), "play 0-1");
    Step(3);
    EXPECT_FALSE(IsShowingNow(contexts.popup(), ProgressionPopup::QuestProgress));
    EndPopup();
    EXPECT_EQ(Told(), "") << "the match isn't over yet";

    Enter(GameState::Lobby);
    EXPECT_EQ(Told(), "win 1-2");
    EndPopup();
    Take({Quest("later", 0, 1), Quest("score", 0, 2)});
    EXPECT_EQ(Told(), "later 0-1") << "it waited for its quest";
    EndPopup();

    // A waiting achievement report keeps the quest popup from opening, but the progress itself
    // still counts: "score" reaches 3 and moves to the front.
    contexts.achievements().CreateEntity().AddAchievementsScoreProgress(1, 1, "a", AchievementStatus::SameStage);
    Advance("score", 3);
    Step();
    EXPECT_EQ(Told(), "") << "other news are shown";
    EXPECT_EQ(Board(), "score3 later1 ");

    gameInfo.ReplaceQuestsConfig(false, 3);
    Advance("later", 2);
    Step();
    EXPECT_EQ(Told(), "") << "the quests are locked";
}

TEST_F(ClassicQuestTests, WhatAMatchHasFinishedIsHandedOutTogether) {
    Take({Quest("a", 0, 1), Quest("b", 0, 2), Quest("c", 0, 3)});
    Advance("a", 3);
    Advance("c", 1);
    Advance("b", 3);
    Step();
    EXPECT_EQ(Told(), "a 0-3");
    OpenPopup(contexts.popup(), ProgressionPopup::QuestsCollectPopup)->isPopupShowing(true);
    // Handing out the finished quests takes "b" to 3 at once, although "c" was reported before it.
    // "c" has only 1 of 3, so it stays at 0 and waits until the popup for "a" has ended.
    contexts.input().CreateEntity().AddUiPopupPlayAnimation(ProgressionPopup::QuestsCollectPopup,
                                                            PopupLayer::DefaultPopup);
    Step();
    EXPECT_EQ(Board(), "a3 b3 c0 ");
    Step();
    EndPopup();
    EXPECT_EQ(Told(), "c 0-1") << "nobody hands it out";
}

TEST_F(ClassicQuestTests, TheQuestThatWasTappedLastIsReplaced) {
    PlayerDataContext& player = contexts.playerData();
    // A failure is told to the player in a bubble, so counting bubbles counts the failures.
    const auto failures = [&] { return contexts.popup().GetGroup(PopupMatcher::ShowBubble()).count(); };
    Take({Quest("a", 0, 1), Quest("b", 0, 2)});
    // Earlier steps may have sent calls of their own, so only the difference is checked.
    const std::size_t calls = core.calls.size();
    for (const char* quest : {"a", "b"}) {
        // Both taps come before an answer. The first sends the question, and the second only
        // changes which quest is meant, hence "b" below.
        AskToReplaceQuest(contexts, quest);
        Step();
    }
    ASSERT_EQ(core.calls.size(), calls + 1) << "one question at a time";
    core.calls.back().Answer(R"({"status":"ok","success":true,"free_replacements":1,"free_replacements_left":1})");
    Step();
    ASSERT_TRUE(player.hasCanReplaceQuest());
    EXPECT_EQ(player.replaceQuestPressed().QuestKey, "b");

    ReplaceQuest(contexts, "b");
    // The tapped quest is forgotten at once, without a step and before the server has answered.
    EXPECT_FALSE(player.hasReplaceQuestPressed());
    EXPECT_EQ(failures(), 0);
    core.calls.back().Answer(R"({"status":"error"})");
    Step();
    EXPECT_EQ(failures(), 1) << "the player is told";
}

}  // namespace game
