#include "engine/Views.h"
#include "engine/animation/Animator.h"
#include "engine/platform/Files.h"

using namespace engine;

namespace {

/// The animators that the game's screens share, on objects of the names that they move.
class KitTests : public Views {
protected:
    Animator& Load(const std::string& animator) {
        const std::string path = "animators/" + animator + ".xml";
        files[path] = ReadFile("assets/" + path).value_or("");
        return *Views::Load("<View animator='" + animator + R"('>
            <Image name="Dim"/><Object name="Panel"><CanvasGroup/></Object><Image name="On"/><Object name="Knob"/></View>)")
                    .GetComponent<Animator>();
    }

    /// The states that it is in from now on, for so many tenths of a second.
    std::string Watch(Animator& animator, int frames) {
        std::string states, last;
        while (frames-- > 0) {
            Frame();
            // A popup that is hidden may switch itself off.
            const std::string state = animator.object().activeSelf() ? animator.currentState() : "Hidden";
            if (state == last) continue;
            states += (last.empty() ? "" : " ") + state;
            last = state;
        }
        return states;
    }
};

}  // namespace

TEST_F(KitTests, PopupsAlwaysGetBackToHidden) {
    Animator& popup = Load("popup");
    popup.SetBool("Show", true);
    Frames(2);
    popup.SetBool("Show", false);  // while it is still coming
    EXPECT_EQ(Watch(popup, 20), "Initial Show Hidden");
}

TEST_F(KitTests, SwitchesDoNotFlipBackWhenToldTwice) {
    Animator& toggle = Load("toggle");
    Frame();
    for (const char* trigger : {"ForceOn", "SwitchToOn", "ForceOn"}) {
        toggle.SetTrigger(trigger);
        Watch(toggle, 5);
        EXPECT_EQ(toggle.currentState(), "On");
    }
    toggle.SetTrigger("SwitchToOff");
    Watch(toggle, 10);
    EXPECT_EQ(toggle.currentState(), "Off");
}
