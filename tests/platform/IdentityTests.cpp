/*
 * Checks what the game remembers about a device, a player's consent and where the player came
 * from. The device tests call DeviceId() on temporary folders and read back the file it leaves
 * there. The consent tests build a new GdprService for nearly every question, so that an answer
 * must come from what an earlier service stored through the contexts. The tests of origins fill a
 * PluginsContext by hand and look at which marketing source wins and when the list of profiles is
 * handed over.
 */
#include "Providers.h"
#include "TemporaryFolder.h"
#include "app/EngineServices.h"
#include "backend/records/GdprData.h"
#include "backend/records/MtcInfo.h"
#include "backend/records/Profile.h"
#include "contexts/Contexts.h"
#include "contexts/Plugins.h"
#include "engine/Stepped.h"
#include "engine/platform/Files.h"
#include "engine/platform/Preferences.h"
#include "platform/login/DeviceAssistant.h"
#include "platform/plugins/GdprService.h"
#include "platform/plugins/PlayerOrigins.h"

namespace game {

using testing::ElementsAre;
using testing::FieldsAre;

TEST(DeviceAssistantTest, NamesTheDeviceForEver) {
    const TemporaryFolder device, other;
    const std::string id = DeviceAssistant::DeviceId(device.path());
    EXPECT_FALSE(id.empty());
    EXPECT_NE(DeviceAssistant::DeviceId(other.path()), id);

    EXPECT_EQ(engine::Preferences(device / "bg.dat").GetString("deviceId"), id);

    const TemporaryFolder older;
    // The id is taken from a file that already exists, even with other keys in it, and no new one
    // is made.
    engine::WriteFile(older / "bg.dat", R"({"model":"B2","deviceId":"an older one"})");
    EXPECT_EQ(DeviceAssistant::DeviceId(older.path()), "an older one");
}

TEST(DeviceAssistantTest, KeepsTheNameAsSoonAsTheDiskHasRoom) {
    const TemporaryFolder folder;
    const std::string device = folder / "full";
    // A plain file stands where the folder should be, so nothing can be saved below it. The id
    // given out now must still be the answer once the file is gone, and the second call must also
    // write it to disk.
    engine::WriteFile(device, "no folder");
    const std::string id = DeviceAssistant::DeviceId(device);
    std::filesystem::remove(device);
    EXPECT_EQ(DeviceAssistant::DeviceId(device), id);
    EXPECT_EQ(engine::Preferences(device + "/bg.dat").GetString("deviceId"), id);
}

// The services are built from the members above them, so these have to be declared first; they are
// also destroyed after the services.
struct GdprServiceTest : Stepped {
    TemporaryFolder folder;
    engine::Preferences preferences{folder / "preferences"};
    Contexts contexts;
    EngineServices services{contexts, preferences, nullptr, folder.path()};
};

TEST_F(GdprServiceTest, AsksAgainForEachNewVersion) {
    const auto isAccepted = [&](const GdprData& data) {
        GdprService service(contexts);
        service.GdprData = std::make_shared<GdprData>(data);
        return service.isAccepted();
    };
    const auto accept = [&](const GdprData& data) {
        GdprService service(contexts);
        service.GdprData = std::make_shared<GdprData>(data);
        // The check below asks the same service that accepted, which is weaker than isAccepted()
        // above: consent without a version passes here but is unknown to the next service.
        service.ApplyCurrentVersionAsAccepted();
        EXPECT_TRUE(service.isAccepted());
    };
    GdprData consent{.Show = true, .V = "3", .TosV = "2", .Type = FbPermissionsPopupType::Gdpr};
    EXPECT_FALSE(isAccepted(consent));
    accept(consent);
    EXPECT_TRUE(contexts.plugins().isGdprAccepted());
    EXPECT_TRUE(isAccepted(consent));
    // Version 3 was accepted, so 4 has to be asked for again although nothing else has changed.
    consent.V = "4";
    EXPECT_FALSE(isAccepted(consent));

    // The type decides which version counts. Accepting these terms stores TosV 5 but not V 4, so
    // the consent with V 4 stays open afterwards.
    GdprData terms{.Show = true, .V = "4", .TosV = "5", .Type = FbPermissionsPopupType::ToS};
    EXPECT_FALSE(isAccepted(terms));
    accept(terms);
    EXPECT_TRUE(isAccepted(terms));
    EXPECT_FALSE(isAccepted(consent)) << "the terms say nothing about personal data";

    accept({.Show = true});
    EXPECT_FALSE(isAccepted({.Show = true})) << "without a version it can't be remembered";
    // Nothing has to be shown, or the data itself says it was accepted: either is enough without a
    // stored version.
    EXPECT_TRUE(isAccepted({.Show = false}));
    EXPECT_TRUE(isAccepted({.Show = true, .Accepted = true}));
    GdprService withoutTexts(contexts);
    EXPECT_FALSE(withoutTexts.isAccepted());
    EXPECT_FALSE(withoutTexts.isDue()) << "there is nothing to read";
    withoutTexts.ApplyCurrentVersionAsAccepted();
    EXPECT_TRUE(withoutTexts.isAccepted()) << "nobody could get in";
    // With false as the second argument the service counts as accepted even without data.
    EXPECT_TRUE(GdprService(contexts, false).isAccepted());
}

TEST(PlayerOriginsTest, CouponsComeBeforeNotificationsAndAdvertisements) {
    PluginsContext plugins;
    EXPECT_FALSE(GetMarketingSource(plugins));
    // The attribution is created first and still loses, so the priority decides before the order.
    // Between the two coupons the order does: "17" was there before "18".
    plugins.CreateEntity().AddMarketingSource(MarketingSourcePriorityEnum::Attribution, "summer", "banner");
    plugins.CreateEntity().AddMarketingSource(MarketingSourcePriorityEnum::Coupon, "Coupon", "17");
    plugins.CreateEntity().AddMarketingSource(MarketingSourcePriorityEnum::Coupon, "Coupon", "18");
    plugins.CreateEntity().AddMarketingSource(MarketingSourcePriorityEnum::PushNotification, "sale", "push");
    EXPECT_THAT(*GetMarketingSource(plugins), FieldsAre("Coupon", "17", false));
}

TEST(PlayerOriginsTest, ProfilesAreCompleteWhenGooglesTokenHasCome) {
    PluginsContext plugins;
    Providers providers(plugins);
    std::vector<std::string> told;
    const auto ask = [&] {
        GetProfilesData(plugins, [&](const std::vector<Profile>& profiles) {
            // Each answer replaces the one before, so told holds the latest list and not a sum of
            // them.
            told.clear();
            for (const Profile& profile : profiles)
                told.push_back(ToText(profile.ProfileType) + ' ' + profile.AccessToken + profile.ProfileData.Nickname);
        });
    };
    ask();
    EXPECT_THAT(told, ElementsAre());
    providers.facebook.LogIn();
    providers.apple.SignInWithApple();
    ask();
    // The nickname follows the token without a space, and only Apple's service here has one:
    // "a-token" and "Ann" give "a-tokenAnn".
    EXPECT_THAT(told, ElementsAre("Facebook f-token", "AppleSignIn a-tokenAnn"));
    providers.google.LogIn();
    // From now on Google keeps the callback instead of answering. The list stays at two profiles
    // until the test calls waiting with the token, which brings the third.
    providers.google.isSlow = true;
    ask();
    EXPECT_EQ(told.size(), 2);
    providers.google.waiting("g-token");
    EXPECT_THAT(told, ElementsAre("Facebook f-token", "AppleSignIn a-tokenAnn", "GoogleGameServices g-token"));
}

}  // namespace game
