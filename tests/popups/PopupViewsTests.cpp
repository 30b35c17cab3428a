/*
 * Checks what the popup views write on the screen and what their buttons lead to. Open makes the
 * request, marks it as showing and loads the matching view, and Update then lets the view fill
 * itself in without waiting for a frame. Presses go as input entities through the systems of
 * InputFeature, while a tap on a link goes through the event system to the text itself. The
 * contexts are shared by the whole process, so the fixture resets them before and after each test.
 */
#include "app/Features.h"
#include "backend/Requests.h"
#include "backend/records/GdprData.h"
#include "backend/records/Level.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/Input.h"
#include "contexts/Plugins.h"
#include "contexts/Popup.h"
#include "engine/render/Sprite.h"
#include "engine/scene/View.h"
#include "engine/text/TextLayout.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Screen.h"
#include "engine/ui/Text.h"
#include "gameinfo/LevelInfos.h"
#include "platform/plugins/GdprService.h"
#include "popups/LobbyPopup.h"
#include "popups/PlatformPopup.h"
#include "popups/PopupRequests.h"
#include "popups/views/PopupView.h"
#include "views/ConnectionLostPopupView.h"
#include "views/ConsentPopupView.h"
#include "views/SwitchSessionPopupView.h"
#include "views/WelcomePopupView.h"

namespace game {

FeatureRules InputFeature;

/// The popups as the player gets them, each shown and updated by hand.
class PopupViewsTests : public Stepped {
protected:
    // Art and fonts are registered once for the suite, before a view is loaded. The paths are
    // relative, so the tests must run from the folder that holds assets.
    static void SetUpTestSuite() {
        engine::Sprite::AddFolder("assets/art");
        engine::UseFonts("assets/fonts");
    }

    PopupViewsTests() {
        // Clears what an earlier test may have left in the shared contexts. It has to come first,
        // or it would also wipe the request manager set below.
        contexts.Reset();
        screen.AddComponent<engine::Canvas>();
        SessionGuid("8d7f-secret");
        // The contexts get a plain pointer to a member of this fixture, which is why the
        // destructor resets them before the members die.
        contexts.dI().ReplaceRequestManagerHolder(&requests);
        inputs = std::make_unique<ecs::Feature>();
        InputFeature(*inputs, contexts);
    }
    ~PopupViewsTests() override {
        // The screen with its views and then the input systems go first, while the contexts that
        // they work on are still filled.
        screen.DestroyNow();
        inputs.reset();
        contexts.Reset();
        SessionGuid("");
    }

    /// As if it were its turn.
    PopupEntity& Open(PopupAlias alias) {
        PopupEntity& popup = *OpenPopup(popups, alias);
        popup.isPopupShowing(true);
        // The asset name is built from the text of the alias, so a popup and its view must go by
        // the same name.
        view = &engine::LoadView("popups/" + ToText(alias), &screen, false);
        return popup;
    }
    // Needs Open first, since the view pointer is null until then.
    void Update(PopupEntity& popup) { view->GetComponent<PopupView>()->Updated(popup.popupRequest(), popup); }

    // The name may be a path, such as "ReloadButton/Label/Text". The object must exist and carry a
    // text, as neither step is checked.
    std::string TextOf(const char* name) { return view->Find(name)->GetComponent<engine::Text>()->text(); }

    void Press(int viewAlias, int element) {
        // The two numbers stand for the view and its element, so a press works even when no view
        // is loaded. Executing the systems right away makes the effect visible as soon as Press
        // returns.
        contexts.input().CreateEntity().AddInputEvent(viewAlias, "", element, InputEventType::PointerClick, nullptr);
        inputs->Execute();
    }

    /// With a finger, when the popup stands still.
    void TapLink(const char* name) {
        using Kind = engine::WindowEvent::Kind;
        Frames(20);
        engine::Text& text = *view->Find(name)->GetComponent<engine::Text>();
        const engine::Rectangle area = text.transform().worldRectangle();
        // Walks along the first line, 10 units below the upper edge, in steps of 5 until a link is
        // hit. A link narrower than a step could be passed over.
        for (engine::Vector2 point(area.x, area.top() - 10); point.x < area.right(); point.x += 5) {
            if (!text.LinkAt(point)) continue;
            // Links are looked up in world coordinates but window events come in pixels, hence the
            // conversion. Down and up at the same place within one update make a tap.
            const engine::Vector2 place = engine::Screen::current().ToPixels(point);
            return engine::EventSystem::current().Update(
                {{.kind = Kind::PointerDown, .position = place}, {.kind = Kind::PointerUp, .position = place}});
        }
        ADD_FAILURE() << "No link in the first line of " << name;
    }

    // The members below use this reference in their initializers, so it must be declared before
    // them. In the same way core has to stand before the request manager that is built on it.
    Contexts& contexts = Contexts::sharedInstance();
    engine::SceneObject& screen = engine::SceneObject::Create("Screen");
    PopupContext& popups = contexts.popup();
    DebugWebRequestCore core;
    RequestManager requests{contexts, core, "https://vale"};
    std::unique_ptr<ecs::Feature> inputs;
    engine::SceneObject* view = nullptr;
};

TEST_F(PopupViewsTests, ConsentLeadsToThePolicyAndBack) {
    GdprService gdpr(contexts);
    gdpr.GdprData = std::make_shared<GdprData>();
    gdpr.GdprData->Title = "Your data";
    gdpr.GdprData->Description = "See <link=\"gdpr\">more</link>";
    gdpr.GdprData->Policy = "<ul><li>games</li></ul>";
    contexts.plugins().ReplaceGdprServiceHolder(&gdpr);

    PopupEntity& popup = Open(PlatformPopup::ConsentPopup);
    Update(popup);
    EXPECT_EQ(TextOf("Title"), "Your data");
    // The view puts colour and underline in front of the link but keeps the link tag, which the
    // tap below depends on.
    EXPECT_EQ(TextOf("Description"), "See <color=#005bcc><u><link=\"gdpr\">more</link>");
    EXPECT_FALSE(view->Find("BackButton")->activeSelf());

    TapLink("Description");
    Update(popup);
    // The policy takes the place of the description in the same text object. The list tags are
    // turned into line breaks and an indent: one item "games" becomes one indented line.
    EXPECT_EQ(TextOf("Description"), "\n<line-indent=2%>games\n");
    EXPECT_TRUE(view->Find("BackButton")->activeSelf());

    Press(ViewsLookup::ConsentPopupViewName, ViewsLookup::ConsentPopupView::BackButton);
    // The press only changes what is to be shown; the view follows at its next update.
    Update(popup);
    EXPECT_FALSE(view->Find("BackButton")->activeSelf());
    Press(ViewsLookup::ConsentPopupViewName, ViewsLookup::ConsentPopupView::Accept);
    EXPECT_FALSE(IsShowingNow(popups, PlatformPopup::ConsentPopup));
}

TEST_F(PopupViewsTests, LostConnectionSaysWhatIsKnownOfIt) {
    PopupEntity& popup = Open(PlatformPopup::ConnectionLost);
    popup.AddTextsInPopup("RELOAD", "Something is wrong", "OH NO");
    Update(popup);
    // The texts are given as button, body, title, but are read back here as title, body, button.
    EXPECT_EQ(TextOf("Title") + TextOf("Body") + TextOf("ReloadButton/Label/Text"), "OH NOSomething is wrongRELOAD");
    popup.RemoveTextsInPopup();
    Update(popup);
    // With no texts of its own the popup falls back to its default title and button label.
    EXPECT_EQ(TextOf("Title") + TextOf("ReloadButton/Label/Text"), "CONNECTION FAILEDOK");

    Press(ViewsLookup::ConnectionLostPopupViewName, ViewsLookup::ConnectionLostPopupView::ReloadButton);
    EXPECT_TRUE(contexts.gameFlow().isReloadApplication());
    EXPECT_FALSE(IsShowingNow(popups, PlatformPopup::ConnectionLost));
}

TEST_F(PopupViewsTests, EndOfTheSessionHasItsReason) {
    // The reason is kept in the game flow and not in the popup, so it must be there before the
    // view updates.
    contexts.gameFlow().ReplaceSessionExpired(SessionExpiredType::IdleTime);
    Update(Open(PlatformPopup::SessionExpired));
    EXPECT_EQ(TextOf("Title"), "LONG TIME NO SEE...");
}

TEST_F(PopupViewsTests, WelcomeLeadsToTheFirstOrdinaryBoard) {
    Level invitation, first;
    invitation.LevelId = 5;
    first.LevelId = 7;
    UpdateLevelInfos(contexts.gameInfo(), {invitation, first});
    GameInfoEntity& board = *GetLevelInfo(contexts.gameInfo(), "5");
    LevelInfoComponent info = board.levelInfo();
    // Board 5 comes first in the list, so without this mark the button would have no reason to
    // pass it over for board 7. The component is copied, changed and put back whole.
    info.Invite = true;
    board.Put(info);

    PopupEntity& popup = Open(LobbyPopup::Welcome);
    popup.AddWelcomBonusInfo(1000);
    Update(popup);
    EXPECT_EQ(TextOf("Amount"), "1000");
    Press(ViewsLookup::WelcomePopupViewName, ViewsLookup::WelcomePopupView::GetWelcomeBonus);
    EXPECT_EQ(contexts.gameFlow().playBoardAction().Id, 7);
}

TEST_F(PopupViewsTests, SessionGoesOnHereWhenTheServerAgrees) {
    const auto press = [this] {
        Press(ViewsLookup::SwitchSessionPopupViewName, ViewsLookup::SwitchSessionPopupView::ContinueAnyway);
        // The press itself is handled at once; the frames give the request time to reach the core.
        Frames(3);
    };
    // Opened without the helper, because this popup must first be tried while it still waits. No
    // view is loaded, as presses don't need one.
    OpenPopup(popups, PlatformPopup::SwitchSessionPopup);
    press();
    EXPECT_EQ(core.calls.size(), 0u) << "it doesn't show yet";
    GetPopupEntity(popups, PlatformPopup::SwitchSessionPopup)->isPopupShowing(true);
    press();
    // The first call is still unanswered, so this press must not send another.
    press();
    ASSERT_EQ(core.calls.size(), 1u) << "one tap is enough";
    // An error leaves the popup open and lets the next press send a new call, so the count goes
    // from 1 to 2.
    core.calls[0].Answer(R"({"status":"error","code":500})");
    Frames(3);
    EXPECT_TRUE(IsShowingNow(popups, PlatformPopup::SwitchSessionPopup));
    press();
    ASSERT_EQ(core.calls.size(), 2u) << "the player can try again";
    core.calls[1].Answer(R"({"status":"ok"})");
    Frames(3);
    EXPECT_FALSE(IsShowingNow(popups, PlatformPopup::SwitchSessionPopup));
    // Success not only closes the popup but also asks for fresh level infos.
    EXPECT_TRUE(contexts.gameInfo().isUpdateLevelInfos());
}

}  // namespace game
