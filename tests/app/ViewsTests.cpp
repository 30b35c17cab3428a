/*
 * Checks the game's real view files for mistakes that a player would notice: controls that nothing
 * reacts to, and popups whose file name doesn't fit their alias. The fixture loads every popup and
 * the main scene once for each test. The first test then sets up the input systems and asks them
 * about each control, while the second compares names only.
 */
#include <filesystem>
#include <set>

#include "app/Features.h"
#include "app/ViewsLookup.h"
#include "contexts/Contexts.h"
#include "engine/Stepped.h"
#include "engine/audio/SoundClip.h"
#include "engine/render/Sprite.h"
#include "engine/scene/View.h"
#include "engine/scene/ViewBuilder.h"
#include "popups/views/PopupView.h"
#include "ui/input/HandleViewInputSystem.h"
#include "ui/input/InputBase.h"

namespace game {

FeatureRules InputFeature;

/// All that players can get to see, as its files have it.
class ViewsTests : public Stepped {
protected:
    ViewsTests() {
        // The folders are added before any view is loaded, so that the pictures and sounds named
        // in the views can be found.
        engine::Sprite::AddFolder("assets/art");
        engine::SoundClip::AddFolder("assets/sounds");
        for (const auto& file : std::filesystem::directory_iterator("assets/views/popups")) {
            const std::string name = file.path().stem();
            // The key is the file name without its extension, which the last test reads as a popup
            // alias.
            popups[name] = &engine::LoadView("popups/" + name, nullptr, false);
        }
        engine::ViewBuilder builder(stage.activeScene());
        scene = &builder.Build(engine::ReadView("views/scenes/Main.xml"), nullptr);
        builder.Finish();
    }

    std::map<std::string, engine::SceneObject*> popups;
    engine::SceneObject* scene;
};

// Gives names such as TopBarPanelView.CheckersWidget. The lookup returns an empty name for an
// unknown view, so a control outside the known ones begins with a dot, as in .HeistButton.
static std::string NameOf(const InputBase& control) {
    return std::string(ViewsLookup::GetElementNameById(control.ViewAlias())) + "." + control.ElementAlias;
}

// One event type with a handler is enough. The call inside goes to the overload with three
// arguments, so this doesn't call itself.
static bool IsHandled(const InputBase& control) {
    const int element = ViewsLookup::GetIdByElement(control.ElementAlias);
    return std::ranges::any_of(ValuesOf<InputEventType>(),
                               [&](InputEventType event) { return IsHandled(control.ViewAlias(), element, event); });
}

TEST_F(ViewsTests, WhateverCanBePressedDoesSomething) {
    // Heard without a ViewInput.
    std::set<std::string> known{"AnnouncementPopupView.OpenUrlButton", "JackpotInfoPopupView.CloseButton",
                                "RateUsCollectPopupView.CollectButton"};
    // Never seen yet: what they belong to is still to come.
    known.merge(std::set<std::string>{"TopBarPanelView.CheckersWidget", ".HeistButton", ".HeistWidget",
                                      ".TreasurePortalButton"});

    Contexts& contexts = Contexts::sharedInstance();
    ecs::Feature inputs;
    // Has to come before the search, as it sets up the input handling that IsHandled asks about.
    InputFeature(inputs, contexts);
    std::vector<engine::SceneObject*> views{scene};
    for (const auto& [name, view] : popups)
        if (view->GetComponent<ViewBase>()) views.push_back(view);
    // Collects instead of stopping at the first, so a failure lists every idle control, and each
    // name once.
    std::set<std::string> idle;
    for (const engine::SceneObject* view : views)
        for (const InputBase* control : view->GetComponentsInChildren<InputBase>(true))
            if (!IsHandled(*control) && !known.contains(NameOf(*control))) idle.insert(NameOf(*control));
    EXPECT_THAT(idle, testing::IsEmpty());
    // The check above doesn't end the test when it fails, so the shared contexts are emptied in
    // either case.
    contexts.Reset();
}

TEST_F(ViewsTests, PopupsAreNamedByTheirAlias) {
    for (const auto& [name, view] : popups) {
        const auto* popup = view->GetComponent<PopupView>();
        // The practice shop and the practice accounts open their sheets themselves.
        if (!popup && view->GetComponent<ViewBase>()) continue;
        const std::optional<PopupAlias> alias = ParseEnum<PopupAlias>(name);
        // The file name must be an alias even for a popup without a PopupView. Where there is one,
        // its own alias has to agree, and it is compared only if the name could be parsed.
        EXPECT_TRUE(alias && (!popup || popup->GetPopupAlias() == *alias)) << name;
    }
}

}  // namespace game
