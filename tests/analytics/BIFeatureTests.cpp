#include "analytics/ReportEvent.h"
#include "app/Features.h"
#include "app/ViewsLookup.h"
#include "backend/Requests.h"
#include "backend/records/CollectAttributes.h"
#include "backend/records/ConfigSignature.h"
#include "backend/records/Ftrs.h"
#include "contexts/BI.h"
#include "contexts/Chat.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/Gameplay.h"
#include "contexts/Input.h"
#include "contexts/OpponentData.h"
#include "contexts/PlayWithFriends.h"
#include "contexts/PlayerData.h"
#include "contexts/Popup.h"

namespace game {

FeatureRules BIFeature;

using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

class BIFeatureTests : public RequestTests {
protected:
    BIFeatureTests() { BIFeature(feature, contexts); }

    void RunFrame() {
        feature.Execute();
        feature.Cleanup();
    }
    /// One goes out when the last has its answer.
    std::vector<std::string> Told() {
        std::vector<std::string> told;
        while (!core.calls.empty()) {
            const auto call = std::exchange(core.calls, {}).at(0);
            told.push_back(call.request.body);
            call.Answer("{}");
        }
        return told;
    }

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
    ReportEvent(contexts.bI(), "vi_purchased", "show", "", {{"item_id", 12}, {"price", 0.5}, {"used", false}})
        .AddBIEventAmount(0);
    for (int i = 0; i < 3; ++i) RunFrame();

    EXPECT_THAT(Told(), ElementsAre(R"({"evt": "lobby","t": "","st": "","n": "1","attr": ""})",
                                    R"({"evt": "vi_purchased","t": "show","st": "","n": "0",)"
                                    R"("attr": {"item_id": "12","price": "0.5","used": "False"}})"));
    for (int i = 0; i < 2; ++i) RunFrame();
    EXPECT_EQ(contexts.bI().count(), 0u) << "the requests' own events go as well";
}

/// Only the server's list decides, and a name in another form isn't on it.
TEST_F(BIFeatureTests, TheServerChoosesTechnicalEvents) {
    Configure("ScreenShow , ButtonClicked,popupshown");
    RunFrame();
    contexts.gameFlow().ReplaceGameState(GameState::Lobby);
    contexts.popup().CreateEntity().AddPopupRequest(PopupAlias::Settings, false);
    Touch(ViewsLookup::SettingsPopupViewName, ViewsLookup::SettingsPopupView::MusicToggle,
          InputEventType::PointerClick);
    RunFrame();
    std::vector<std::string> noted;
    for (const BIEntity& event : contexts.bI().GetGroup(BIMatcher::GameEvent()).entities())
        noted.push_back(ToText(event.gameEvent().EventType) + " " + event.gameEventItem().ItemName);
    EXPECT_THAT(noted, ElementsAre("ScreenShow Lobby", "ButtonClicked MusicToggle"));
    EXPECT_THAT(lines->text, HasSubstr("ServiceCall.SendSimplifiedEvent (Name: 'LobbyShown')"));
    Told();
    RunFrame();
    EXPECT_EQ(contexts.bI().GetGroup(BIMatcher::GameEvent()).count(), 0u);
}

/// Whatever could name somebody or open an account is called a secret here.
class EveryEventTests : public BIFeatureTests {
protected:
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
        GameFlowEntity& reward = contexts.gameFlow().CreateEntity();
        reward.isCurrentlyShownReward(true);
        reward.Put(CollectRewardComponent{.Type = CollectMessageType::Partner});
    }

    /// With all that any popup has to say.
    PopupEntity& Open(PopupAlias alias) {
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

    void Close(PopupEntity& popup) {
        popup.ReplacePopupRequest(popup.popupRequest().Alias, false);
        popup.isReadyToDestroy(true);
        RunFrame();
        popup.Destroy();
    }

    /// Every control that there is, in whatever view.
    void TouchAll() {
        for (int view = 0; !ViewsLookup::GetElementNameById(view).empty(); ++view) {
            for (int element = 0; !ViewsLookup::GetElementNameById(element).empty(); ++element)
                for (const auto type : {InputEventType::PointerClick, InputEventType::PointerDown})
                    Touch(view, element, type);
            RunFrame();
            contexts.input().Reset();
        }
    }
};

TEST_F(EveryEventTests, NoneNamesAnybodyOrOpensAnAccount) {
    for (const PopupAlias alias : ValuesOf<PopupAlias>()) Close(Open(alias));
    PopupEntity& sale = Open(PopupAlias::SpecialSale);
    TouchAll();
    Close(sale);
    RunFrame();

    const std::vector<std::string> told = Told();
    EXPECT_GT(told.size(), 50u);
    EXPECT_THAT(told, testing::Each(Not(HasSubstr("secret"))));
    EXPECT_THAT(lines->text, Not(HasSubstr("secret")));
}

}  // namespace game
