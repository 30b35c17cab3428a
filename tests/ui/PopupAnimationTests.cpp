/*
 * Checks how the popup animators drive a popup component and the contexts around it. Setting Show
 * starts the animation, whose states call the component back, mark the popup in the input context
 * while it is open, and leave a notice in the cleanup context when it has gone. The component
 * records its calls, so the tests can check their order as well.
 */
#include "contexts/Cleanup.h"
#include "contexts/Contexts.h"
#include "contexts/GameFlow.h"
#include "contexts/Input.h"
#include "contexts/Popup.h"
#include "engine/Views.h"
#include "engine/animation/Animator.h"
#include "engine/platform/Files.h"
#include "popups/MatchPopup.h"
#include "popups/PopupRequests.h"
#include "ui/animators/IAnimatedPopup.h"

namespace game {

// Writes a word for each call, with separate words for the start and the end of an animation, and
// keeps the last interactivity it was told.
class AnimatedPopup final : public engine::Component, public IAnimatedPopup {
public:
    static const engine::ComponentClass type;

    PopupAlias GetPopupAlias() const override { return MatchPopup::Resign; }
    PopupLayer GetPopupLayer() const override { return PopupLayer::Top; }
    void SetInteractAvailability(bool canInteract) override { isInteractive = canInteract; }
    void OnPopupShowAnimation(bool ended) override { calls += ended ? "shown " : "show "; }
    void OnPopupHideAnimation(bool ended) override { calls += ended ? "hidden " : "hide "; }

    bool isInteractive = false;
    std::string calls;
};

const engine::ComponentClass AnimatedPopup::type = engine::Describe<AnimatedPopup>("AnimatedPopup");

class PopupAnimationTests : public Views {
protected:
    PopupAnimationTests() {
        contexts.Reset();
        for (const char* name : {"animators/popup.xml", "animators/popup-brief.xml"})
            files[name] = engine::ReadFile("assets/" + std::string(name)).value_or("");
    }
    ~PopupAnimationTests() override { contexts.Reset(); }

    std::size_t Marks() { return contexts.input().GetGroup(InputMatcher::UiPopupPlayAnimation()).count(); }

    Contexts& contexts = Contexts::sharedInstance();
};

TEST_F(PopupAnimationTests, NewsGoByThemselves) {
    OpenPopup(contexts.popup(), MatchPopup::Resign);
    engine::SceneObject& news = Load(R"(
        <View animator="popup-brief"><AnimatedPopup/><Object name="Panel"><CanvasGroup/></Object></View>)");
    const auto isAskedFor = [&] { return GetPopupEntity(contexts.popup(), MatchPopup::Resign)->popupRequest().Show; };
    // Show is never set to false here: the brief animator withdraws the request itself, after more
    // than 30 frames and within 50.
    news.GetComponent<engine::Animator>()->SetBool("Show", true);
    Frames(30);
    EXPECT_TRUE(isAskedFor());
    Frames(20);
    EXPECT_FALSE(isAskedFor());
}

TEST_F(PopupAnimationTests, APopupCountsAsOpenUntilItHasGone) {
    engine::SceneObject& object = Load(R"(
        <View animator="popup"><AnimatedPopup/><Image name="Dim"/><Object name="Panel"><CanvasGroup/></Object></View>)");
    auto& popup = *object.GetComponent<AnimatedPopup>();
    auto& animator = *object.GetComponent<engine::Animator>();
    // The second round shows that a popup which has switched itself off can be activated and used
    // again.
    for (int times = 0; times < 2; ++times) {
        object.SetActive(true);
        Frame();
        EXPECT_EQ(Marks(), 0u);

        popup.calls.clear();
        animator.SetBool("Show", true);
        Frames(2);
        // After two frames the animation has begun but not ended, so there is no "shown " yet.
        EXPECT_EQ(popup.calls, "show ");
        EXPECT_EQ(Marks(), 1u);
        Frames(5);
        EXPECT_TRUE(popup.isInteractive);

        // It changes its mind: it goes, comes back before it has gone, and goes.
        animator.SetBool("Show", false);
        Frame();
        EXPECT_FALSE(popup.isInteractive);
        // It comes back after one frame of hiding. Ten frames are twice what a full hide needs
        // below, so the object would be off by now if the hide had gone on. The mark must neither
        // vanish nor double.
        animator.SetBool("Show", true);
        Frames(10);
        EXPECT_TRUE(object.activeSelf());
        EXPECT_EQ(Marks(), 1u);

        // Cleared so that single finds only the notice of the hide that follows.
        contexts.cleanup().Reset();
        animator.SetBool("Show", false);
        Frames(5);
        EXPECT_FALSE(object.activeSelf());
        EXPECT_EQ(Marks(), 0u);
        const CleanupEntity* notice = contexts.cleanup().GetGroup(CleanupMatcher::UiPopupPlayAnimation()).single();
        ASSERT_TRUE(notice);
        EXPECT_EQ(notice->uiPopupPlayAnimation().Alias, MatchPopup::Resign);
        EXPECT_EQ(notice->uiPopupPlayAnimation().Layer, PopupLayer::Top);
    }

    contexts.cleanup().Reset();
    object.SetActive(true);
    // Both are set before a frame runs, so the animator sees only the last value. The popup
    // switches itself off without a mark or a notice, since it never opened.
    animator.SetBool("Show", true);
    animator.SetBool("Show", false);
    Frames(2);
    EXPECT_FALSE(object.activeSelf()) << "closed before it has begun to come";
    EXPECT_EQ(Marks() + contexts.cleanup().count(), 0u);
}

}  // namespace game
