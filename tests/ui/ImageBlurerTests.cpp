/*
 * Follows the blurred picture behind popups from the first request to the last close. Requests go
 * through the popup context, the camera's rendered signal counts the pictures taken, and the view
 * context tells whether the screen counts as blurred.
 */
#include "contexts/Cleanup.h"
#include "contexts/Contexts.h"
#include "contexts/Popup.h"
#include "contexts/View.h"
#include "engine/Views.h"
#include "engine/ui/Camera.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "popups/EconomyPopup.h"
#include "popups/MatchPopup.h"
#include "popups/MinigamesPopup.h"
#include "popups/PopupRequests.h"

namespace game {

class ImageBlurerTests : public Views {
protected:
    ~ImageBlurerTests() override { contexts.Reset(); }

    void Close(PopupAlias alias) {
        // Withdrawing the request is not all: the cleanup entity also gives the notice that a
        // popup's animation leaves once it has gone.
        ClosePopup(contexts.popup(), alias);
        contexts.cleanup().CreateEntity().AddUiPopupPlayAnimation(alias, PopupLayer::DefaultPopup);
    }

    Contexts& contexts = Contexts::sharedInstance();
};

TEST_F(ImageBlurerTests, OnePictureStandsBehindAllPopupsThatBlur) {
    contexts.Reset();
    engine::SceneObject& view =
        Load("<View><Canvas/><Camera/><ImageBlurerView camera='.' canvas='.' image='.'/><RawImage/></View>");
    auto& screens = *Load("<View><Canvas/><ForegroundCameraView/></View>").GetComponent<engine::Canvas>();
    auto& camera = *view.GetComponent<engine::Camera>();
    auto& image = *view.GetComponent<engine::RawImage>();
    int pictures = 0;
    const auto counting = camera.rendered([&](engine::Unit) { ++pictures; });

    // This popup does not blur, so no picture is taken for it.
    OpenPopup(contexts.popup(), MatchPopup::Resign);
    EXPECT_EQ(pictures, 0);
    OpenPopup(contexts.popup(), EconomyPopup::VaultPopup);
    OpenPopup(contexts.popup(), MinigamesPopup::MiniGames);
    // The second blurring popup uses the picture taken for the first.
    EXPECT_EQ(pictures, 1);
    EXPECT_FALSE(contexts.view().isBlured());
    Frames(25);
    EXPECT_TRUE(contexts.view().isBlured());
    EXPECT_FALSE(screens.enabled()) << "nobody sees them";
    EXPECT_NEAR(image.alpha(), 1, .01);

    // One blurring popup is still open, so the blur stays. After the last one the flag falls at
    // once, while the image gets some frames to go.
    Close(EconomyPopup::VaultPopup);
    EXPECT_TRUE(contexts.view().isBlured());
    Close(MinigamesPopup::MiniGames);
    EXPECT_FALSE(contexts.view().isBlured());
    EXPECT_TRUE(screens.enabled());
    Frames(25);
    EXPECT_FALSE(image.enabled());

    // One that closes at once leaves nothing.
    OpenPopup(contexts.popup(), EconomyPopup::VaultPopup);
    // No frame has run since the opening, so the blur must be called off before it was ever
    // reported.
    Close(EconomyPopup::VaultPopup);
    Frames(25);
    EXPECT_FALSE(contexts.view().isBlured());
}

}  // namespace game
