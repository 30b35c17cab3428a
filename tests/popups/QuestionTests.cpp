/*
 * Checks that a question put to the player runs the callback of the chosen button, once, and only
 * while its popup is on the screen. Taps are input entities handled by the systems of
 * InputFeature. The callbacks append their words to one list, so its content and order show which
 * of them ran.
 */
#include <gmock/gmock.h>

#include "app/Features.h"
#include "contexts/Contexts.h"
#include "contexts/Input.h"
#include "contexts/Popup.h"
#include "engine/Stepped.h"
#include "popups/GamePopup.h"
#include "popups/PopupRequests.h"
#include "popups/Questions.h"
#include "views/OneButtonPopupView.h"
#include "views/TwoButtonsPopupView.h"

namespace game {

FeatureRules InputFeature;

using testing::ElementsAre;

struct QuestionTests : Stepped {
    QuestionTests() { InputFeature(inputs, contexts); }

    void Tap(int view, int element) {
        contexts.input().CreateEntity().AddInputEvent(view, "", element, InputEventType::PointerClick, nullptr);
        inputs.Execute();
    }
    // The callback keeps this fixture and the bare pointer to the word, so it suits string
    // literals and must not outlive the test.
    auto Say(const char* word) {
        return [this, word] { said.emplace_back(word); };
    }

    Contexts contexts;
    ecs::Feature inputs;
    std::vector<std::string> said;
};

TEST_F(QuestionTests, EachButtonDoesOnceWhatTheAskerSays) {
    using namespace ViewsLookup::TwoButtonsPopupView;
    // Each round taps three times: before the popup shows, while it shows, and after it was
    // answered. Only the middle tap counts, so three rounds give three words, and the close button
    // answers "no" like the right one.
    for (const int element : {LeftButton, RightButton, CloseButton}) {
        PopupEntity& popup = AskPlayer(contexts.popup(), {.HeaderText = "SURE?"}, Say("yes"), Say("no"));
        Tap(ViewsLookup::TwoButtonsPopupViewName, element);
        EXPECT_TRUE(popup.popupRequest().Show) << "it isn't on the screen yet";
        popup.isPopupShowing(true);
        Tap(ViewsLookup::TwoButtonsPopupViewName, element);
        Tap(ViewsLookup::TwoButtonsPopupViewName, element);
        EXPECT_FALSE(popup.popupRequest().Show);
        // Nothing else removes the closed popup here, and the next round asks with the same kind
        // of popup.
        popup.Destroy();
    }
    EXPECT_THAT(said, ElementsAre("yes", "no", "no"));
}

TEST_F(QuestionTests, AnAnswerMayLeadToTheNextQuestion) {
    PopupEntity& first = AskPlayer(contexts.popup(), {.HeaderText = "SURE?"},
                                   [&] { TellPlayer(contexts.popup(), {.TitleText = "DONE"}, Say("seen")); });
    first.isPopupShowing(true);
    Tap(ViewsLookup::TwoButtonsPopupViewName, ViewsLookup::TwoButtonsPopupView::LeftButton);
    // The second popup was opened from within the first one's callback, during the same tap. It
    // too has to be on the screen before it takes an answer.
    GetPopupEntity(contexts.popup(), GamePopup::OneButtonPopup)->isPopupShowing(true);
    Tap(ViewsLookup::OneButtonPopupViewName, ViewsLookup::OneButtonPopupView::CloseButton);
    EXPECT_THAT(said, ElementsAre("seen"));
}

}  // namespace game
