/*
 * Checks which events the rules of AttributionFeature send to the attribution service. A test
 * changes the contexts, then calls Told(), which runs the systems once and hands over what the
 * recording service has noted since the call before. Each event is noted as one line of text: its
 * name, the values of its parameters in their order and, if there is one, the transaction.
 */
#include "app/Features.h"
#include "backend/Requests.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/PlayerData.h"
#include "contexts/Plugins.h"
#include "contexts/Popup.h"
#include "contexts/Purchases.h"
#include "gameinfo/Profiles.h"
#include "platform/mobile/IAttributionService.h"
#include "util/Enum.h"

namespace game {

using testing::ElementsAre;

FeatureRules AttributionFeature;

class AttributionTests : public RequestTests {
protected:
    AttributionTests() {
        systems.Add(AttributionFeature, contexts);
        // The context gets the address of a member of this fixture, so the systems may run only
        // while the fixture lives.
        contexts.plugins().ReplaceAttributionServiceHolder(&service);
        // Id, level and wallet come back in the expected texts as "1007 3 500".
        PlayerDataEntity& player = CreatePlayerProfileEntity(contexts.playerData(), 1007);
        player.ReplaceLevel(3);
        player.ReplaceWallet(500);
    }

    std::vector<std::string> Told() {
        systems.Execute();
        // Reading empties the list, so events of an earlier step can't slip into a later
        // expectation.
        return std::exchange(service.told, {});
    }

    struct Service : IAttributionService {
        void Initialize(std::int64_t) override {}
        void SetSessionParameter(const std::string&, const std::string&) override {}
        void Track(const AttributionEvent& event) override {
            std::string text = ToText(event.Name);
            // Parameter names are dropped: the tests notice a changed value or order, but not a
            // renamed parameter.
            for (const auto& [name, value] : event.Parameters) text += ' ' + value;
            told.push_back(event.TransactionId.empty() ? text : text + ' ' + event.TransactionId);
        }
        std::vector<std::string> told;
    } service;
    ecs::Feature systems;
};

TEST_F(AttributionTests, AdvertisersHearOfMilestones) {
    // Level 7 has an event of its own beside the general one, level 8 has not. The 3 in both texts
    // is the profile's level, which this entity doesn't change.
    contexts.gameFlow().CreateEntity().AddShowLevelUp(7, 0);
    EXPECT_THAT(Told(), ElementsAre("LevelUp 1007 3 500", "ReachedLevel7 1007 3 500"));
    contexts.gameFlow().CreateEntity().AddShowLevelUp(8, 0);
    EXPECT_THAT(Told(), ElementsAre("LevelUp 1007 3 500"));

    contexts.popup().CreateEntity().isSpinWheelCollectInProgress(true);
    EXPECT_THAT(Told(), ElementsAre("DailyBonusCollected 1007 3 500"));
    PopupEntity& paidSpin = contexts.popup().CreateEntity();
    // Set before the collecting flag and before the systems run, so that they never see this spin
    // as a free one.
    paidSpin.isUseExtraSpinWheel(true);
    paidSpin.isSpinWheelCollectInProgress(true);
    EXPECT_THAT(Told(), ElementsAre());
}

TEST_F(AttributionTests, OnlyTheFirstPurchaseCountsAsSuch) {
    contexts.gameInfo().ReplaceFirstPurchaseMade(false);
    contexts.gameInfo().CreateEntity().AddPurchaseInProgress("purse", "store", "lobby", "3", 4.99f, false);
    const auto buy = [&](const char* transaction, bool isPaid) {
        contexts.purchases().ReplacePurchasedProduct("purse", "", transaction, isPaid, StoreFailureReason::Unknown);
        return Told();
    };
    // A purchase that isn't paid sends nothing and doesn't use up the first one: "b" still counts
    // as FirstPurchase. The test never raises the flag itself, so "c" shows that the rules do.
    EXPECT_THAT(buy("a", false), ElementsAre());
    EXPECT_THAT(buy("b", true), ElementsAre("FirstPurchase 1007 3 500 lobby b"));
    EXPECT_THAT(buy("c", true), ElementsAre("Purchase 1007 3 500 lobby c"));
}

}  // namespace game
