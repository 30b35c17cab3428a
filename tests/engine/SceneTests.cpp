/*
 * Checks the life of scene objects and components, how they are found, and how place and order
 * follow from the tree. The life is checked with Tellers, which write each hook they get into one
 * list shared by the whole file; a test acts, runs frames and takes the list, which empties it for
 * the next check. The tests of place and order read the tree directly, without running a frame.
 */
#include "Stepped.h"
#include "engine/scene/Fields.h"

using namespace engine;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

std::vector<std::string> told;

/// Tells its hooks with its object's name, and fails in one of them when asked to.
class Teller : public Component, public FrameHook, public LateFrameHook {
public:
    static const ComponentClass type;

    std::string failing;
    std::function<void()> onCreated, onFrame;

protected:
    // The hook is noted first; if Tell throws, onCreated isn't run.
    void OnCreated() override { Tell("created"), onCreated ? onCreated() : void(); }
    void OnEnabled() override { Tell("enabled"); }
    void OnStarted() override { Tell("started"); }
    void OnFrame() override { Tell("frame"), onFrame ? onFrame() : void(); }
    void OnLateFrame() override { Tell("late"); }
    void OnDisabled() override { Tell("disabled"); }
    void OnDestroyed() override { Tell("destroyed"); }

private:
    void Tell(const std::string& hook) {
        told.push_back(object().name() + " " + hook);
        if (failing == hook) throw std::runtime_error("no luck");
    }
};

const ComponentClass Teller::type = Describe<Teller>("Teller");

std::vector<std::string> TakeTold() { return std::exchange(told, {}); }

class SceneTests : public Stepped {
protected:
    SceneTests() { told.clear(); }

    static Teller& MakeTeller(std::string name, SceneObject* parent = nullptr) {
        return SceneObject::Create(std::move(name), parent).AddComponent<Teller>();
    }
};

}  // namespace

TEST_F(SceneTests, HooksRunInOrderThroughALife) {
    Teller& a = MakeTeller("a");
    MakeTeller("b", &a.object());
    EXPECT_THAT(TakeTold(), ElementsAre("a created", "a enabled", "b created", "b enabled"));
    Frame();
    // All objects finish one kind of hook before the next kind begins, and started waits for the
    // first frame.
    EXPECT_THAT(TakeTold(), ElementsAre("a started", "b started", "a frame", "b frame", "a late", "b late"));

    a.object().SetActive(false);
    a.object().SetActive(false);
    Frame();
    EXPECT_THAT(TakeTold(), ElementsAre("a disabled", "b disabled"));

    // Switched off while its object is inactive, so activating the object reaches just b.
    a.enabled(false);
    a.object().SetActive(true);
    EXPECT_THAT(TakeTold(), ElementsAre("b enabled"));

    a.object().Destroy();
    EXPECT_THAT(TakeTold(), IsEmpty());
    Frame();
    // Destroy waits for the end of the frame, so b still gets its frame and late hooks. The
    // parent's Teller was disabled already and isn't told again; it is destroyed before its
    // child's.
    EXPECT_THAT(TakeTold(), ElementsAre("b frame", "b late", "b disabled", "a destroyed", "b destroyed"));
}

TEST_F(SceneTests, WhatWasNeverActiveHasNoHooks) {
    SceneObject& hidden = SceneObject::Create("hidden");
    hidden.SetActive(false);
    MakeTeller("a", &hidden);
    EXPECT_EQ(stage.FindAll<Teller>(true).size(), 1u);
    EXPECT_THAT(stage.FindAll<Teller>(), IsEmpty());
    // A component that was never told of its creation isn't told of its end either.
    hidden.DestroyNow();
    EXPECT_THAT(told, IsEmpty());
}

TEST_F(SceneTests, AnExceptionIsLoggedAndTheRestRuns) {
    for (const char* hook : {"created", "enabled", "started", "frame", "late", "disabled", "destroyed"}) {
        complaints.clear();
        Teller& a = MakeTeller("a");
        MakeTeller("b");
        SceneObject& broken = SceneObject::Create("broken");
        // Kept inactive until failing is set, since adding a Teller to an active object would run
        // its created hook too early.
        broken.SetActive(false);
        broken.AddComponent<Teller>().failing = hook;
        broken.SetActive(true);
        Frame();
        // Without this, the last two hooks, disabled and destroyed, would not be reached.
        broken.DestroyNow();
        EXPECT_THAT(complaints, ElementsAre("runtime_error: no luck")) << hook;
        TakeTold();
        Frame();
        EXPECT_THAT(TakeTold(), ElementsAre("a frame", "b frame", "a late", "b late"));
        for (SceneObject* root : a.object().scene()->roots()) root->DestroyNow();
    }
}

TEST_F(SceneTests, AHookMayDestroyItsOwnObjectAndChangeTheTree) {
    SceneObject& parent = SceneObject::Create("parent");
    parent.SetActive(false);
    Teller& first = MakeTeller("first", &parent);
    Teller& second = MakeTeller("second", &parent);
    MakeTeller("third", &parent);
    const Ref<SceneObject> gone = second.object();
    // Runs while the parent is still activating its children: second is gone before its turn, and
    // new, made in an active tree, gets both hooks at once, before first is even enabled.
    first.onCreated = [&] {
        second.object().DestroyNow();
        MakeTeller("new", &parent);
    };
    first.onFrame = [&] {
        first.object().DestroyNow();
        EXPECT_EQ(first.object().name(), "first");  // usable until its own code has returned
    };
    parent.SetActive(true);
    EXPECT_FALSE(gone);
    EXPECT_THAT(TakeTold(), ElementsAre("first created", "new created", "new enabled", "first enabled", "third created",
                                        "third enabled"));
    Frame();
    EXPECT_THAT(complaints, IsEmpty());
    EXPECT_EQ(parent.childCount(), 2);
}

TEST_F(SceneTests, ReferencesEndWithDestruction) {
    Teller& teller = MakeTeller("a");
    const Ref<Teller> component = teller;
    const Ref<SceneObject> object = teller.object();
    const Ref<Transform> transform = object->transform();
    // References stay good until the frame has run, as the object is not destroyed at once.
    object->Destroy();
    EXPECT_TRUE(component && object && transform);
    Frame();
    EXPECT_FALSE(component || object || transform);
}

TEST_F(SceneTests, ComponentsAreFoundByClassOrInterfaceInOrder) {
    Teller& a = MakeTeller("a");
    Teller& b = MakeTeller("b", &a.object());
    b.object().SetActive(false);
    // Its own object is active but lies below the inactive b, so the search down from a skips it
    // unless inactive ones are asked for. The search upwards begins at the object itself.
    Teller& c = MakeTeller("c", &b.object());
    EXPECT_THAT(a.object().GetComponentsInChildren<FrameHook>(true), ElementsAre(&a, &b, &c));
    EXPECT_THAT(a.object().GetComponentsInChildren<Teller>(), ElementsAre(&a));
    EXPECT_EQ(c.object().GetComponentInParent<LateFrameHook>(), &c);
    EXPECT_EQ(a.object().Find("b/c"), &c.object());
    EXPECT_EQ(c.object().path(), "a/b/c");
}

TEST_F(SceneTests, MovingBelowAnotherKeepsThePlaceThatIsAskedFor) {
    SceneObject& outer = SceneObject::Create("outer");
    outer.transform().localPosition({100, 50});
    outer.transform().localAngles({0, 0, 90});
    outer.transform().localScale({2, 2, 2});
    SceneObject& object = SceneObject::Create("object");
    object.transform().localPosition({10, 20});
    object.transform().localAngles({0, 0, 30});

    object.parent(&outer, true);
    EXPECT_NEAR(object.transform().position().x, 10, .01);
    EXPECT_NEAR(object.transform().position().y, 20, .01);
    EXPECT_NEAR(object.transform().angles().z, 30, .01);
    // 30 - 90 is -60, told as 300. The outer scale of 2 is likewise undone by .5.
    EXPECT_NEAR(object.transform().localAngles().z, 300, .01);
    EXPECT_NEAR(object.transform().localScale().x, .5, .001);

    object.transform().localPosition({10, 0});
    // 10 is doubled to 20 and turned by 90 degrees to point up, so (100, 50) becomes (100, 70).
    EXPECT_NEAR(object.transform().position().x, 100, .01);
    EXPECT_NEAR(object.transform().position().y, 70, .01);
    EXPECT_THROW(outer.parent(&object), std::logic_error);
}

TEST_F(SceneTests, StretchedRectanglesFollowTheirParent) {
    SceneObject& panel = SceneObject::Create("panel");
    panel.transform().size({400, 200});
    SceneObject& filling = SceneObject::Create("filling", &panel);
    filling.transform().anchors({0, 0}, {1, 1});
    filling.transform().offsets({10, 20}, {-30, -40});
    SceneObject& corner = SceneObject::Create("corner", &panel);
    corner.transform().anchors({1, 1}, {1, 1});
    corner.transform().anchoredPosition({-5, -5});
    // 400 - 10 - 30 = 360 and 200 - 20 - 40 = 140. The panel's origin is its centre, so its upper
    // right corner is at (200, 100), and 5 less each way gives (195, 95).
    EXPECT_EQ(filling.transform().size(), (Vector2{360, 140}));
    EXPECT_EQ(corner.transform().position(), Vector3(195, 95));

    panel.transform().size({600, 300});
    // No frame runs in between, so the new size has to count at once: -300 + 10 = -290 and -150 +
    // 20 = -130.
    EXPECT_EQ(filling.transform().worldRectangle(), (Rectangle{-290, -130, 560, 240}));
    EXPECT_EQ(corner.transform().position(), Vector3(295, 145));
}

TEST_F(SceneTests, SiblingsKeepAndChangeTheirOrder) {
    SceneObject& parent = SceneObject::Create("parent");
    for (const char* name : {"a", "b", "c", "d"}) SceneObject::Create(name, &parent);
    const auto names = [&] {
        std::string all;
        for (SceneObject* child : parent.children()) all += child->name();
        return all;
    };
    // The index is the place after the move: a is taken out first and then ends up third.
    parent.Find("a")->siblingIndex(2);
    EXPECT_EQ(names(), "bcad");
    parent.Find("d")->siblingIndex(0);
    EXPECT_EQ(names(), "dbca");
    // An index beyond the end means the last place.
    parent.Find("d")->siblingIndex(99);
    EXPECT_EQ(names(), "bcad");
}
