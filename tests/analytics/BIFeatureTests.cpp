
#include "analytics/BIAttributes.h"
#include "app/Features.h"
#include "backend/Requests.h"
#include "contexts/BI.h"

namespace game {

FeatureRules BIFeature;

using testing::ElementsAre;

TEST_F(RequestTests, EventsAreToldOnceAndLeaveNothingBehind) {
    ecs::Feature feature;
    BIFeature(feature, contexts);
    const auto runFrame = [&] {
        feature.Execute();
        feature.Cleanup();
    };
    contexts.bI().CreateEntity().AddBIEvent("lobby");
    BIEntity& purchase = contexts.bI().CreateEntity();
    purchase.AddBIEventType("show");
    purchase.AddBIEventAmount(0);
    purchase.AddBIEventAttributes(std::make_shared<BIAttributes>(BIAttributes{{"item_id", 12}}));
    runFrame();
    EXPECT_TRUE(purchase.isAlive()) << "it waits for its name";
    purchase.AddBIEvent("vi_purchased");
    for (int i = 0; i < 3; ++i) runFrame();

    std::vector<std::string> told;
    for (const auto& call : core.calls) told.push_back(call.request.body);
    EXPECT_THAT(told,
                ElementsAre(R"({"evt": "lobby","t": "","st": "","n": "1","attr": ""})",
                            R"({"evt": "vi_purchased","t": "show","st": "","n": "0","attr": {"item_id": "12"}})"));
    EXPECT_EQ(contexts.bI().count(), 0u) << "the requests' own events go as well";
}

}  // namespace game
