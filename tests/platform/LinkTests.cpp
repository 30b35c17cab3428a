/*
 * Checks what the rules of LinksFeature make of a link that opens the game. Open() hands the link
 * to ReceiveLink() and runs the systems once; the tests then read the pending coupon, the deep
 * link attribution or the request to open another address from the contexts.
 */
#include "app/Features.h"
#include "backend/Requests.h"
#include "contexts/GameFlow.h"
#include "contexts/Input.h"
#include "contexts/Mobile.h"
#include "contexts/PlayerData.h"
#include "contexts/Plugins.h"
#include "gameinfo/Profiles.h"
#include "platform/links/Links.h"

namespace game {

FeatureRules LinksFeature;

class LinkTests : public RequestTests {
protected:
    LinkTests() { systems.Add(LinksFeature, contexts); }

    void Open(const std::string& link) {
        ReceiveLink(link);
        systems.Execute();
    }

    std::string Coupon() {
        // "none" keeps a missing coupon apart from an empty one, which the last link of the table
        // brings.
        return contexts.gameFlow().hasPendingCoupon() ? contexts.gameFlow().pendingCoupon().CouponId : "none";
    }

    ecs::Feature systems;
};

TEST_F(LinkTests, OnlyALinkWithACouponBringsOne) {
    // A coupon needs a real link, a parameter of exactly that name and a place before the "#".
    // Values are decoded after the split at "&", so "A%26B" becomes "A&B".
    for (const auto& [link, coupon] :
         std::initializer_list<std::pair<const char*, const char*>>{{"coupon=ABC", "none"},
                                                                    {"https://vale/?notacoupon=ABC", "none"},
                                                                    {"https://vale/#?coupon=ABC", "none"},
                                                                    {"vale:open?from=mail&coupon=A%26B#top", "A&B"},
                                                                    {"https://vale/coupon?coupon", ""}}) {
        // A coupon left from the link before would hide that this one brings none.
        if (contexts.gameFlow().hasPendingCoupon()) contexts.gameFlow().RemovePendingCoupon();
        Open(link);
        EXPECT_EQ(Coupon(), coupon) << link;
    }
    EXPECT_EQ(contexts.mobile().deepLinkAttribution().Value, "https://vale/?notacoupon=ABC")
        << "the first of the others";
    EXPECT_EQ(contexts.plugins().GetGroup(PluginsMatcher::MarketingSource()).count(), 2);
}

TEST_F(LinkTests, ThePartnerIsCalledOnceWhenThePlayerIsKnown) {
    const auto calls = contexts.input().GetGroup(InputMatcher::ApplicationOpenUrl());
    Open("https://vale/?to=PartnerRedirect_111122");
    EXPECT_EQ(calls.count(), 0);
    CreatePlayerProfileEntity(contexts.playerData(), 1007);
    // The link came before the player was known, so it has to be kept until now; more frames must
    // not repeat the call.
    for (int frame = 0; frame < 3; ++frame) systems.Execute();
    ASSERT_EQ(calls.count(), 1);
    EXPECT_EQ(calls.entities()[0].applicationOpenUrl().Url, "partnerapp://app/user/pipvale/1007");
}

}  // namespace game
