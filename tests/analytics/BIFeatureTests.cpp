/*
 * Checks which analytics events the game sends, in what words, and that they give away nothing
 * private. A test changes the contexts, runs frames of the feature and then calls Told, which
 * answers the waiting requests one by one and returns their bodies. A change has to be followed by
 * RunFrame before Told can show its event. EveryEventTests puts the word "secret" where private
 * data would stand, drives popups, controls, a match and a purchase, and then searches both the
 * bodies and the log for that word.
 */
#include "analytics/AnonymousAnalyticsService.h"
#include "app/Features.h"
#include "app/ViewsLookup.h"
#include "backend/Requests.h"
#include "backend/records/CollectAttributes.h"
#include "backend/records/ConfigSignature.h"
#include "backend/records/Ftrs.h"
#include "backend/records/LuckyHeistConfigurationResponse.h"
#include "backend/records/LuckyHeistResponse.h"
#include "backend/reports/ReportEvent.h"
#include "contexts/Ads.h"
#include "contexts/BI.h"
#include "contexts/Backend.h"
#include "contexts/BreakTheBoard.h"
#include "contexts/Chat.h"
#include "contexts/Cleanup.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/Gameplay.h"
#include "contexts/Heist.h"
#include "contexts/Input.h"
#include "contexts/Matching.h"
#include "contexts/OpponentData.h"
#include "contexts/PlayWithFriends.h"
#include "contexts/PlayerData.h"
#include "contexts/Plugins.h"
#include "contexts/Popup.h"
#include "contexts/Purchases.h"
#include "contexts/Quests.h"
#include "contexts/TreasurePortal.h"
#include "engine/net/Network.h"
#include "gameinfo/Profiles.h"
#include "match/GameplayPlayerType.h"
#include "popups/LobbyPopup.h"
#include "popups/PlatformPopup.h"
#include "views/SettingsPopupView.h"

namespace game {

FeatureRules BIFeature, AdsBIFeature;

using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

class BIFeatureTests : public RequestTests {
protected:
    BIFeatureTests() {
        contexts.gameFlow().ReplaceSoundSettings(true, false);
        BIFeature(feature, contexts);
    }

    // Runs only this feature, so inputs and popups that a test creates stay until the test itself
    // removes them.
    void RunFrame() {
        feature.Execute();
        feature.Cleanup();
    }
    /// One goes out when the last has its answer.
    std::vector<std::string> Told() {
        std::vector<std::string> told;
        while (!core.calls.empty()) {
            // The list is emptied before the answer, because the answer can put the next request
            // into it at once. The loop ends when an answer brings no new call. Only the first
            // call is taken, which relies on there being one at a time.
            const auto call = std::exchange(core.calls, {}).at(0);
            told.push_back(call.request.body);
            call.Answer("{}");
        }
        return told;
    }

    // The list goes in as one text, unsplit, so spaces and letter case reach the code under test
    // as the server would send them.
    void Configure(const std::string& events) {
        const auto config = std::make_shared<ConfigSignature>();
        config->Ftrs = std::make_shared<Ftrs>();
        config->Ftrs->TrackingGameEvents = {.E = true, .EventsFilter = events};
        config->Ftrs->OpponentGameStats.E = true;
        contexts.gameInfo().ReplaceConfig(config);
    }

    void Touch(int view, int element, InputEventType type) {
        contexts.input().CreateEntity().AddInputEvent(view, "12", element, type, nullptr);
    }

    ecs::Feature feature;
};

TEST_F(BIFeatureTests, EventsAreToldOnceAndLeaveNothingBehind) {
    contexts.bI().CreateEntity().AddBIEvent("lobby");
    // The amount is given as 0 to tell it from the first event, which has none and is told with 1.
    // The attributes cover a whole number, a fraction and a truth value, which go out as the texts
    // "12", "0.5" and "False".
    ReportEvent(contexts.bI(), "vi_purchased", "show", "", {{"item_id", 12}, {"price", 0.5}, {"used", false}})
        .AddBIEventAmount(0);
    // More frames than events, so that an event which stayed would be told twice and fail the
    // comparison below.
    for (int i = 0; i < 3; ++i) RunFrame();

    EXPECT_THAT(Told(), ElementsAre(R"({"evt": "lobby","t": "","st": "","n": "1","attr": ""})",
                                    R"({"evt": "vi_purchased","t": "show","st": "","n": "0",)"
                                    R"("attr": {"item_id": "12","price": "0.5","used": "False"}})"));
    for (int i = 0; i < 2; ++i) RunFrame();
    EXPECT_EQ(contexts.bI().count(), 0u) << "the requests' own events go as well";
}

/// Only the server's list decides, and a name in another form isn't on it.
TEST_F(BIFeatureTests, TheServerChoosesTechnicalEvents) {
    // The space before the first comma does no harm, as ScreenShow is noted below. The last name
    // is in small letters and matches nothing, so the popup opened here adds no third event.
    Configure("ScreenShow , ButtonClicked,popupshown");
    RunFrame();
    contexts.gameFlow().ReplaceGameState(GameState::Lobby);
    contexts.popup().CreateEntity().AddPopupRequest(PlatformPopup::Settings, false);
    Touch(ViewsLookup::SettingsPopupViewName, ViewsLookup::SettingsPopupView::MusicToggle,
          InputEventType::PointerClick);
    RunFrame();
    std::vector<std::string> noted;
    for (const BIEntity& event : contexts.bI().GetGroup(BIMatcher::GameEvent()).entities())
        noted.push_back(ToText(event.gameEvent().EventType) + " " + event.gameEventItem().ItemName);
    EXPECT_THAT(noted, ElementsAre("ScreenShow Lobby", "ButtonClicked MusicToggle"));
    EXPECT_THAT(lines->text, HasSubstr("ServiceCall.SendSimplifiedEvent (Name: 'LobbyShown')"));
    // The noted events outlive the frame that made them. Once the requests have their answers, one
    // more frame removes them.
    Told();
    RunFrame();
    EXPECT_EQ(contexts.bI().GetGroup(BIMatcher::GameEvent()).count(), 0u);
}

/// Whatever could name somebody or open an account is called a secret here.
class EveryEventTests : public BIFeatureTests {
protected:
    // Fills the contexts with what events may draw on. Ids and numbers are harmless values, while
    // names, the chat text and other private fields hold the word that the tests look for.
    EveryEventTests() {
        Configure("");
        GameInfoContext& gameInfo = contexts.gameInfo();
        for (const auto side : {GameplayPlayerType::Player, GameplayPlayerType::Opponent})
            gameInfo.CreateEntity().AddPlayerInfo(side == GameplayPlayerType::Player ? 12 : 34, "secret", side,
                                                  "secret", nullptr, nullptr, false);
        gameInfo.Put(StoreComponent{.Id = 3});
        gameInfo.ReplaceCoinsStoreSource("Bankroll");
        contexts.chat().ReplaceChatInputText("secret");
        contexts.gameplay().ReplaceMatch(77, MatchStatus::Started, CheckerColor::White, false);
        contexts.gameFlow().ReplaceGameState(GameState::Lobby);
        // The funnel is declared further down, but members are built before this body runs, so its
        // address can be handed out here.
        contexts.plugins().ReplaceAnonymousAnalyticsServiceHolder(&funnel);
        contexts.breakTheBoard().ReplaceBoardId("1");
        gameInfo.ReplaceQuestsConfig(true, 3);
        contexts.quests().CreateEntity().Put(CardComponent{.Type = TimedQuestSection::Daily, .Key = "12"});
        contexts.treasurePortal().CreateEntity().AddTreasurePortalConfig("7");
        const auto heist = std::make_shared<LuckyHeistResponse>();
        heist->Configuration = std::make_shared<LuckyHeistConfigurationResponse>();
        contexts.heist().ReplaceConfigResponse(heist);
        GameFlowEntity& reward = contexts.gameFlow().CreateEntity();
        reward.isCurrentlyShownReward(true);
        reward.Put(CollectRewardComponent{.Type = CollectMessageType::Partner});
    }

    /// With all that any popup has to say.
    PopupEntity& Open(PopupAlias alias) {
        // Each popup gets the same full set of components whatever its alias, so an event finds
        // what it reads without a case for each popup. The invitation and the purchase result
        // carry the secret. The popup stays open after its frame, until Close.
        PopupEntity& popup = contexts.popup().CreateEntity();
        popup.AddPopupRequest(alias, true);
        popup.isPopupShowing(true);
        popup.AddInfoMessage("Your purchase is in progress");
        popup.AddInvitationPopupSettings("secret", "https://secret", 100, 30, 5);
        popup.AddPurchaseResultPopup(false, StoreFailureReason::UserCancelled, "secret");
        popup.AddSpecialSaleBiData("8");
        popup.Put(StoreItemComponent{.Id = 9});
        popup.AddOOCCallPoint("Rematch");
        popup.AddUseViPopupInfo(5, false, false, 1, "Clover");
        contexts.input().CreateEntity().AddUiPopupPlayAnimation(alias, PopupLayer::DefaultPopup);
        RunFrame();
        return popup;
    }

    // The frame has to run between the marking and Destroy, since the systems can only tell of a
    // closing popup while its entity lives. The reference mustn't be used afterwards.
    void Close(PopupEntity& popup) {
        popup.ReplacePopupRequest(popup.popupRequest().Alias, false);
        popup.isReadyToDestroy(true);
        RunFrame();
        popup.Destroy();
    }

    /// What no popup and no control tells of.
    void PlayAndBuy() {
        // Only sets things up: the purchase, the matching, the chat message, the dice and the end
        // of the match wait for the caller's next frames.
        contexts.gameInfo().CreateEntity().AddPurchaseInProgress("coins", "5", "Bankroll", "9", 4.99f, false);
        contexts.purchases().Put(PurchasedProductComponent{.Id = "coins", .Receipt = "secret", .IsSuccessful = true});
        contexts.matching().ReplaceMatching(Guid(), "1");
        CreateOpponentProfileEntity(contexts.opponentData(), 34).ReplaceName("secret");
        contexts.input().CreateEntity().AddChatSendMessage(SendByEnum::SendButton);
        GameplayEntity& dice = contexts.gameplay().CreateEntity();
        dice.AddDiceDrop(DiceDropState::Dropped, 4, 4);
        // A double is played four times, so the roll of 4 and 4 becomes four fours.
        dice.AddAction(GameplayPlayerType::Player, {4, 4, 4, 4}, {}, 0, 1);
        contexts.gameplay().ReplaceMoveOrder(GameplayPlayerType::Player, 1);
        contexts.cleanup().CreateEntity().AddPass(1, 5, {4}, {}, false);
        contexts.backend().CreateEntity().Put(MatchEndedComponent{.EndReason = EndGameReason::MoveTimeOut});
    }

    /// Every control that there is, in whatever view.
    void TouchAll() {
        // Views and elements share one numbering from 0, and the first id without a name ends
        // either loop. Each view is paired with each element, even those it doesn't have: 3 names
        // would give 3 × 3 × 2 = 18 touches, 6 in a frame.
        for (int view = 0; !ViewsLookup::GetElementNameById(view).empty(); ++view) {
            for (int element = 0; !ViewsLookup::GetElementNameById(element).empty(); ++element)
                for (const auto type : {InputEventType::PointerClick, InputEventType::PointerDown})
                    Touch(view, element, type);
            // The touches need their frame before Reset clears them; without Reset, those of
            // earlier views would be there again in the next frame.
            RunFrame();
            contexts.input().Reset();
        }
    }

    /// Nothing goes out: the test doesn't run its frames.
    engine::Network network{stage.clock()};
    AnonymousAnalyticsService funnel{contexts, "https://vale", "secret"};
};

TEST_F(EveryEventTests, NoneNamesAnybodyOrOpensAnAccount) {
    std::vector<PopupEntity*> popups;
    // The popups are all open together while the controls are touched, and are closed only after
    // that.
    for (const PopupAlias alias : ValuesOf<PopupAlias>()) popups.push_back(&Open(alias));
    TouchAll();
    for (PopupEntity* popup : popups) Close(*popup);
    PlayAndBuy();
    for (int i = 0; i < 2; ++i) RunFrame();

    const std::vector<std::string> told = Told();
    std::set<std::string> names;
    // A body begins with {"evt": " which is 9 characters, so the name starts at 9. For "lobby" the
    // closing quote is at 14, and 14 - 9 gives its 5 letters.
    for (const std::string& event : told) names.insert(event.substr(9, event.find('"', 9) - 9));
    // The lower bounds give the search below its worth: Each also holds for an empty list, so
    // silence would pass as discretion.
    EXPECT_GT(names.size(), 40u) << "a screen has fallen silent";
    EXPECT_GT(told.size(), 140u);
    EXPECT_THAT(told, testing::Each(Not(HasSubstr("secret"))));
    EXPECT_THAT(lines->text, Not(HasSubstr("secret")));
}

/// The next film may have come before its reward is collected.
TEST_F(EveryEventTests, ARewardIsToldWithItsOwnFilm) {
    AdsBIFeature(feature, contexts);
    contexts.ads().Put(InfoComponent{.AuctionId = "first film"});
    PopupEntity& popup = Open(LobbyPopup::AdsCollectRewardPopup);
    // Takes the first film's place while its popup is still open, so the popup closes with the
    // wrong film in the context.
    contexts.ads().Put(InfoComponent{.AuctionId = "second film"});
    Close(popup);
    RunFrame();
    std::vector<std::string> told = Told();
    // Leaves just the events of collecting. Two are expected, and both must name the film that was
    // there when the popup opened.
    std::erase_if(told, [](const std::string& event) { return event.find("rv_collect") == event.npos; });
    EXPECT_THAT(told, ElementsAre(HasSubstr("first film"), HasSubstr("first film")));
}

}  // namespace game
