// Plays an event without the game and without a server, to try its levels: "build/alone tools/alone/portal.json".

#include <boost/json.hpp>
#include <cstdio>
#include <filesystem>
#include <functional>
#include <memory>
#include <optional>

#include "backend/records/Json.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "engine/FrameLoop.h"
#include "engine/animation/Tween.h"
#include "engine/audio/AudioMixer.h"
#include "engine/audio/SoundClip.h"
#include "engine/platform/Files.h"
#include "engine/render/Sprite.h"
#include "engine/scene/View.h"
#include "engine/scene/ViewNode.h"
#include "engine/text/TextLayout.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "events/MockServer.h"
#include "events/MockService.h"
#include "events/lucky_heist/module/FlowManager.h"
#include "events/treasure_portal/module/GameplayScreen.h"
#include "resources/SoundManager.h"

using namespace game;
using engine::SceneObject;

/// Begins a visit in that place, and tells when it is over. What was played stays played.
using Event = std::function<void(SceneObject& place, std::function<void()> leave)>;

// Reads the data once and returns a function that starts a visit. The service is shared by the
// visits through the captured pointer, so its state carries over from one to the next.
static Event Portal(const boost::json::value& data) {
    using namespace treasureportal;
    const auto service = std::make_shared<MockService>();
    service->Configuration = ReadJson<TreasurePortalConfigurationResponse>(data);
    service->Levels = ReadJson<std::vector<TreasurePortalLevelConfigurationResponse>>(data.at("levels"));
    // Each visit puts a new configuration into this slot, which destroys the one before. It lies
    // on the heap because the visits and their callbacks have to reach the same slot after this
    // function has returned.
    const auto portal = std::make_shared<std::optional<FeatureConfiguration>>();
    return [=](SceneObject& place, const std::function<void()>& leave) {
        auto& screen = *engine::LoadView("gallery/Dig", &place).GetComponentInChildren<GameplayScreen>();
        portal->emplace(*service, [=, &screen](MinigameExitReason) {
            // The view remains until the fade is over, so the screen is switched off before
            // leaving begins.
            screen.enabled(false);
            leave();
        });
        (*portal)->Initialize([=, &screen] { screen.Init(**portal); });
    };
}

static Event Heist(const boost::json::value& data) {
    using namespace luckyheist;
    const auto server = std::make_shared<MockServer>();
    // The end is counted from the reading of the file, not from a visit, so the time also runs
    // while no visit is open.
    server->End = UtcNow() + TimeSpan::FromSeconds(data.at("duration").to_number<double>());
    server->PlayerResourceAmount = data.at("collected_items").to_number<int>();
    for (const boost::json::value& level : data.at("levels").as_array())
        server->Levels.push_back(
            {ReadJson<LuckyHeistLevelConfigurationResponse>(level), level.at("cost").to_number<int>()});
    return [=](SceneObject& place, const std::function<void()>& leave) {
        // The flow manager gets a plain reference; the pointer captured by the returned function
        // keeps the server alive.
        engine::LoadView("gallery/Heist", &place)
            .GetComponentInChildren<FlowManager>()
            ->Init(*server, [=](MinigameExitReason) { leave(); });
    };
}

// The start is taken as 1 - to, whatever the alpha is at the moment: to = 1 runs from clear to
// covered, to = 0 the other way. Tweens still running on the screen are cancelled first, so that
// two fades do not set the alpha in turn.
static void Fade(SceneObject& screen, float to, float seconds, std::function<void()> then) {
    auto& fader = *screen.Find("Fader")->GetComponent<engine::Image>();
    fader.object().SetActive(true);
    engine::CancelTweens(screen);
    const auto change = [&fader, to](float share) { fader.alpha(engine::Lerp(1 - to, to, share)); };
    engine::StartTween(screen, {{seconds, change}}, std::move(then));
}

// The visit is removed when the fader covers it fully. The Enter button returns at that same
// point, so it cannot start a new visit while the old one is still fading out.
static void Leave(SceneObject& screen) {
    Fade(screen, 1, .5f, [&screen] {
        for (SceneObject* visit : screen.Find("Event")->children()) visit->Destroy();
        screen.Find("Enter")->SetActive(true);
    });
}

// The button is hidden first, so a second click cannot open another visit beside this one. After
// the fade the fader is switched off and no longer lies over the event, even transparent.
static void Enter(SceneObject& screen, const Event& event) {
    screen.Find("Enter")->SetActive(false);
    event(*screen.Find("Event"), [&screen] { Leave(screen); });
    Fade(screen, 0, .7f, [&screen] { screen.Find("Fader")->SetActive(false); });
}

int main(int argc, char** argv) {
    // A wrong number of arguments and a file that cannot be read end alike, in the usage line and
    // exit code 2.
    const std::optional<std::string> data = argc == 2 ? engine::ReadFile(argv[1]) : std::nullopt;
    if (!data) {
        std::fputs("usage: alone EVENT.json\n", stderr);
        return 2;
    }
    // Assets are looked up beside the program, so it can be started from any working directory.
    // The path through /proc ties this to Linux.
    const std::string assets = std::filesystem::canonical("/proc/self/exe").parent_path() / "assets";
    engine::ReadAssetTextsFrom(engine::AssetTextsOfFolder(assets));
    engine::Sprite::AddFolder(assets + "/art");
    engine::SoundClip::AddFolder(assets + "/sounds");
    engine::UseFonts(assets + "/fonts");
    engine::AudioMixer::current().Open();

    engine::FrameLoop loop({.title = "An event alone"});
    Contexts::sharedInstance().dI().ReplaceSoundManagerHolder(
        &SceneObject::Create("Sounds").AddComponent<SoundManager>());
    SceneObject& canvas = SceneObject::Create("Screen");
    canvas.AddComponent<engine::Canvas>();
    SceneObject& screen = engine::LoadView("gallery/Alone", &canvas);
    const boost::json::value event = boost::json::parse(*data);
    // A "theme" key marks a portal event; an object without one is read as a heist.
    const Event visit = event.as_object().contains("theme") ? Portal(event) : Heist(event);
    // The handler refers to screen and visit by reference. Both are declared earlier, so they
    // outlive the subscription, which is held until the loop has ended.
    const engine::Subscription click =
        screen.Find("Enter")->GetComponent<engine::Button>()->clicked([&](auto) { Enter(screen, visit); });
    Enter(screen, visit);
    loop.Run();
}
