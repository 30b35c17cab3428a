/*
 * Checks widgets of the interface: a filling bar, countdowns, a picture loaded by URL, a tooltip
 * and a reward panel. Each test loads a small view from text, acts on it and lets frames pass, ten
 * of them to a second. Timers and the picture loader live in the shared contexts, so the fixture
 * resets these before and after each test.
 */
#include "app/Timers.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/Timers.h"
#include "engine/Views.h"
#include "engine/rx/Observable.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Particles.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "resources/IResourceLoader.h"
#include "ui/widgets/CountdownView.h"
#include "ui/widgets/UIView_InfoPanel.h"
#include "ui/widgets/UIView_Tooltip.h"
#include "ui/widgets/UrlImage.h"

namespace game {

using testing::ElementsAre;

class WidgetTests : public Views {
protected:
    WidgetTests() { contexts.Reset(); }
    ~WidgetTests() override { contexts.Reset(); }

    Contexts& contexts = Contexts::sharedInstance();
};

TEST_F(WidgetTests, ABarCatchesUpWithWhatItHasGained) {
    engine::SceneObject& bar = Load(R"(
<View>
  <Slider value="0.2" fill="Gain"/>
  <Object name="Gain"/>
  <Object name="Rod"><SmoothFiller goal="Gain"/></Object>
</View>)");
    const auto shownAfter = [&](int frames) {
        Frames(frames);
        // The filler moves the right anchor of the rod, so its x is the share of the bar that is
        // shown.
        return bar.Find("Rod")->transform().anchorMax().x;
    };
    EXPECT_FLOAT_EQ(shownAfter(1), .2f);
    bar.GetComponent<engine::Slider>()->value(.8f);
    // One frame after the rise from 0.2 to 0.8 the rod has to be on its way, neither still at the
    // start nor already at the goal. Twenty frames more are enough to arrive.
    EXPECT_THAT(shownAfter(1), testing::AllOf(testing::Gt(.3f), testing::Lt(.7f)));
    EXPECT_FLOAT_EQ(shownAfter(20), .8f);
    bar.GetComponent<engine::Slider>()->value(.5f);
    EXPECT_FLOAT_EQ(shownAfter(1), .5f) << "what is lost is lost at once";
}

TEST_F(WidgetTests, ACountdownIsThereUntilItsEnd) {
    engine::SceneObject& object = Load(R"(
<View><Object name="Time">
  <CountdownView label="Label" urgent="Soon" format="minutes" alert-from="60"/>
  <Text name="Label"/>
  <Object name="Soon"/>
</Object></View>)");
    engine::SceneObject& time = *object.Find("Time");
    const auto shown = [&]() -> std::string {
        // A hidden object counts as nothing, whatever its label still says.
        if (!time.activeSelf()) return "nothing";
        const bool isUrgent = time.Find("Soon")->activeSelf();
        return time.Find("Label")->GetComponent<engine::Text>()->text() + (isUrgent ? " urgent" : "");
    };
    EXPECT_EQ(shown(), "nothing");
    time.GetComponent<CountdownView>()->CountTo(UtcNow() + TimeSpan::FromSeconds(61));
    std::vector<std::string> seen{shown()};
    // In total 1, 2, 60, 61 and 62 seconds pass, so 61 seconds become 60, 59, 1 and then none. At
    // 60 the countdown is not yet urgent, at 59 it is: the alert begins below its limit. At zero
    // the object hides itself and stays hidden.
    for (const int seconds : {1, 1, 58, 1, 1}) {
        Frames(seconds * 10);
        seen.push_back(shown());
    }
    EXPECT_THAT(seen, ElementsAre("01:01", "01:00", "00:59 urgent", "00:01 urgent", "nothing", "nothing"));
    // A countdown that has ended can be started again; it shows its object and is urgent from the
    // first look, with 5 seconds left.
    time.GetComponent<CountdownView>()->CountTo(UtcNow() + TimeSpan::FromSeconds(5));
    EXPECT_EQ(shown(), "00:05 urgent");
}

TEST_F(WidgetTests, ACountdownFollowsItsTimer) {
    engine::SceneObject& object = Load(R"(
<View><Text name="Time"><CountdownView label="." timer="Megabonus" format="short"/></Text></View>)");
    // The label is given as a dot, the object itself, so the text is read from the same object
    // that the countdown shows and hides.
    engine::SceneObject& time = *object.Find("Time");
    EXPECT_FALSE(time.activeSelf());
    // 26 hours are one day and two hours. The short format leaves out the smaller units and ends
    // in a space.
    StartTimer(contexts.timers(), TimerName::Megabonus, TimeSpan::FromSeconds(26 * 3600));
    Frame();
    EXPECT_TRUE(time.activeSelf());
    EXPECT_EQ(time.GetComponent<engine::Text>()->text(), "1d 2h ");
    // Completing the timer early hides the view just as running out would; a frame has to pass
    // before it shows.
    CompleteTimer(contexts.timers(), TimerName::Megabonus);
    Frame();
    EXPECT_FALSE(time.activeSelf());
}

/// Pictures come when the test says so.
class SlowPictures final : public IResourceLoader<engine::SpritePtr> {
public:
    engine::Observable<engine::SpritePtr> LoadFromUrl(const std::string& url, Progress) override { return Ask(url); }
    engine::Observable<engine::SpritePtr> LoadFromUrl(const std::string& url, std::function<void(std::exception_ptr)>,
                                                      int, TimeSpan, Progress) override {
        return Ask(url);
    }
    void UnloadFromUrl(const std::string&) override {}
    void ClearAll() override {}

    std::vector<std::string> asked;
    // The map makes a subject when a URL is first asked for and finds the same one afterwards, so
    // a test can answer or fail a request long after it was made.
    std::map<std::string, engine::Subject<engine::SpritePtr>> pictures;

private:
    engine::Observable<engine::SpritePtr> Ask(const std::string& url) {
        // Repeated requests are noted too, which lets a test tell a new request from a picture
        // that is already there.
        asked.push_back(url);
        return pictures[url];
    }
};

TEST_F(WidgetTests, AStandInIsShownUntilThePictureIsThere) {
    SlowPictures loader;
    contexts.dI().ReplaceSpriteLoaderHolder(&loader);
    engine::SceneObject& object = Load("<View><Image name='Portrait'><UrlImage/></Image></View>");
    auto& image = *object.Find("Portrait")->GetComponent<engine::Image>();
    auto& portrait = *object.Find("Portrait")->GetComponent<UrlImage>();
    const auto standIn = std::make_shared<engine::Sprite>(), fox = std::make_shared<engine::Sprite>(),
               owl = std::make_shared<engine::Sprite>();
    // The sprite the image has before the first Show is the one that must come back whenever there
    // is no picture to show.
    image.sprite(standIn);
    portrait.Show("fox");
    EXPECT_EQ(image.sprite(), standIn);
    // The second request is made before the first is answered, and the answers come in the
    // opposite order. Only the picture asked for last may reach the image.
    portrait.Show("owl");
    loader.pictures["owl"].Next(owl);
    loader.pictures["fox"].Next(fox);
    EXPECT_EQ(image.sprite(), owl) << "the fox comes too late";
    // Showing the URL that is already shown asks for nothing, so the list still has two entries.
    portrait.Show("owl");
    EXPECT_THAT(loader.asked, ElementsAre("fox", "owl"));
    portrait.Show("hare");
    loader.pictures["hare"].Fail(std::make_exception_ptr(std::runtime_error("no such picture")));
    EXPECT_EQ(image.sprite(), standIn);
    // A failed URL is not remembered as done: fox, owl, hare and hare again make four requests.
    portrait.Show("hare");
    EXPECT_EQ(loader.asked.size(), 4u) << "it may be there now";
}

TEST_F(WidgetTests, ATooltipStaysForItsSeconds) {
    files["animators/appear.xml"] =
        "<Animator name='appear' start='A'><Parameter name='Show' type='bool'/><State name='A'/></Animator>";
    engine::SceneObject& view = Load(R"(
<View><Object name="Template" active="false" animator="appear">
  <UIView_Tooltip info="Text"/><Text name="Text" text="Dig here"/>
</Object></View>)");
    const auto show = [&](int seconds, const std::string& text) {
        // Each tooltip is a copy, so the template stays inactive and keeps its own text for the
        // next one.
        engine::SceneObject& tooltip = view.Find("Template")->Copy(&view);
        tooltip.GetComponent<UIView_Tooltip>()->Show(seconds, text);
        EXPECT_TRUE(tooltip.activeSelf());
        return tooltip.Find("Text")->GetComponent<engine::Text>()->text();
    };
    EXPECT_EQ(show(2, "You need more pickaxes"), "You need more pickaxes");
    // An empty text leaves the words of the template, and 0 seconds mean that the tooltip stays.
    EXPECT_EQ(show(0, ""), "Dig here");
    Frames(19);
    // The three children are the template and two copies. The first copy lasts 2 seconds, twenty
    // frames, so it is there after 19 and gone after 24.
    EXPECT_EQ(view.childCount(), 3);
    Frames(5);
    EXPECT_EQ(view.childCount(), 2) << "one has no end";
}

TEST_F(WidgetTests, WhatWasWonFliesToItsCounter) {
    engine::SceneObject& view = Load(R"(
<View><Canvas/>
  <Object name="Counter" at="300 0" size="0 0"/>
  <Object name="Panel">
    <UIView_InfoPanel header="Header" confirm="Button" confirm-text="Text" resource="Resource" particles="Flight"/>
    <Image name="Header"/><Object name="Button"><Button/></Object><Text name="Text"/><Image name="Resource"/>
    <Object name="Flight" active="false" size="0 0">
      <ParticleMagnet radius="5000" disappear-distance="40"/><Particles rate="0" lifetime="3 3" speed="500 500"/>
    </Object>
  </Object></View>)");
    engine::SceneObject& panel = *view.Find("Panel");
    std::string told;
    // The reward of 25 is written into the confirm text, and the last argument is called when the
    // button is clicked.
    panel.GetComponent<UIView_InfoPanel>()->InitAsReward(25, view.Find("Counter")->transform(), nullptr,
                                                         [&] { told += "confirmed"; });
    EXPECT_EQ(panel.Find("Text")->GetComponent<engine::Text>()->text(), "Collect 25X");
    panel.Find("Button")->GetComponent<engine::Button>()->Click();
    EXPECT_EQ(told, "confirmed");
    Frame();
    EXPECT_EQ(view.Find("Panel"), nullptr);
    // The flight begins as an inactive part of the panel but has to outlive it. A null here ends
    // the test, because the next check reads through the pointer.
    ASSERT_NE(view.Find("Flight"), nullptr);
    // The view sets the emission rate to 0, so these ten particles do not come from steady
    // emission.
    EXPECT_EQ(view.Find("Flight")->GetComponent<engine::Particles>()->count(), 10);
    // Thirty frames are the 3 seconds a particle lives; by then the flight must have removed
    // itself.
    Frames(30);
    EXPECT_EQ(view.Find("Flight"), nullptr);
}

}  // namespace game
