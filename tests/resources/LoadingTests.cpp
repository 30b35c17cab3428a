/*
 * Tests how boards, lobby cards, sounds and pictures get from a server, the device or the game
 * itself into the contexts. Bundles are packed once into a temporary folder, and a server within
 * the process answers each request with a file of that folder or with 404. A test sets components,
 * usually through Choose, and Step then moves network, scene and systems forward frame by frame.
 * Results are read from the resource entities, from the list of requested addresses and from the
 * logged complaints. The folder outlives the single test, so whoever replaces a packed file has to
 * put it back.
 */
#include "PackBundles.h"
#include "Pvr.h"
#include "Sounds.h"
#include "app/EngineServices.h"
#include "app/Features.h"
#include "backend/records/ConfigSignature.h"
#include "backend/records/CustomInitInfo.h"
#include "backend/records/Ftrs.h"
#include "backend/reports/BIAttributes.h"
#include "contexts/BI.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/GameResources.h"
#include "contexts/Input.h"
#include "contexts/Plugins.h"
#include "contexts/Popup.h"
#include "engine/assets/AssetBundle.h"
#include "engine/net/Network.h"
#include "engine/net/Server.h"
#include "engine/platform/Preferences.h"
#include "engine/render/Picture.h"
#include "engine/render/Sprite.h"
#include "engine/render/Texture.h"
#include "engine/scene/ViewNode.h"
#include "popups/MinigamesPopup.h"
#include "resources/Downloads.h"
#include "resources/IAssetBundleLoader.h"
#include "resources/LevelResources.h"
#include "resources/MobileAssetStorage.h"
#include "util/LogTargets.h"

namespace game {

FeatureRules ResourceLoadingFeature, LoadLevelFeature, CleanupLevelFeature, LoadResourcesFeature, LoadingBIFeature;

using testing::ElementsAre;
using testing::HasSubstr;

/// Two boards as the build packs them, the second without a picture, on a server that can fail.
class LoadingTests : public Stepped {
protected:
    static void SetUpTestSuite() {
        folder = std::make_unique<TemporaryFolder>();
        // The picture is 4 x 2 pixels of one colour; tests recognise it by this size and colour.
        const std::vector<std::byte> picture = engine::EncodePng(engine::Picture(4, 2, 0xFF102030));
        png = {reinterpret_cast<const char*>(picture.data()), picture.size()};
        engine::WriteFile(*folder / "assets/art/index.tsv", "picture\t4\t2\t0\t0\t0\t0\t1\t0\t0\t0\t0\t0\n");
        engine::WriteFile(*folder / "assets/art/picture.png", png);
        engine::WriteFile(*folder / "assets/sounds/song.ogg", SoundFile());
        // Eight names share one picture: room, board and three pieces in each of two colours.
        // Saltmere has everything, hill lacks the sound, and ruin has a board but neither room nor
        // pieces, so it can't be opened.
        PackBundles(*folder, R"(
names = ['room', 'board', *(f'{color}-piece{top}' for color in ('white', 'black') for top in ('', '-top-1', '-top-2'))]
pictures = {name: 'art/picture' for name in names}
def bundles():
    return {'locations/saltmere': {**pictures, 'sound': 'sounds/song'}, 'locations/hill': pictures,
            'locations/ruin': {'board': 'art/picture'}}
)",
                    "bundles/Android");
    }
    // The folder is static, so it has to be released here rather than at the end of the program.
    static void TearDownTestSuite() { folder.reset(); }

    LoadingTests() {
        Logger::Targets() = {std::make_shared<EngineEditorTarget>(LogLevel::Warning, std::vector<std::string>())};
        // Requests reach the handler below only after the network knows the server.
        network.server = &server;
        server.onRequest = [this](const engine::HttpRequest& request, const engine::Server::Answer& answer) {
            requests.push_back(request.url);
            // The query is cut off before the file is looked up, so "hill?rnd=..." and
            // "picture.png?badge" find the plain file, while the list of requests keeps the full
            // address.
            const auto file = engine::ReadFile(folder->path() + request.url.substr(0, request.url.find('?')));
            if (isFailing || !file) return answer({.status = 404, .message = "Not Found"});
            answer({.body = *file});
        };
        // The bundles are looked for under this address, followed by the platform:
        // "/bundles/Android/...".
        preferences.SetString("assetBundle_url_key", server.url() + "/bundles");
        systems.Add(ResourceLoadingFeature, contexts);
        systems.Add(CleanupLevelFeature, contexts);
        systems.Add(LoadLevelFeature, contexts);
        systems.Add(LoadResourcesFeature, contexts);
        contexts.plugins().isBootstrapInitialized(true);
    }

    // The targets are shared by the whole program and would otherwise stay for the next test.
    ~LoadingTests() override { Logger::Targets().clear(); }

    // Counts frames, not seconds. The network runs first, so that the systems can already work in
    // the same frame with what has arrived, and Cleanup closes each frame.
    void Step(int frames = 5) {
        while (frames-- > 0) {
            network.RunFrame();
            Frame();
            systems.Execute();
            systems.Cleanup();
        }
    }

    // Boards are numbered from "1" in the order they are chosen within a test, and the tests ask
    // for them by that number. Without an address the bundle is found by the name, as "Saltmere"
    // leads to locations/saltmere.
    void Choose(const std::string& name, const std::string& address = "") {
        LevelInfoComponent level;
        level.Index = std::to_string(++boards);
        level.Name = name;
        level.ResourcesAtlasUrl = address;
        contexts.gameInfo().CreateEntity().Put(level);
        contexts.gameFlow().ReplaceStartLevel(level.Index, false, "", false, false, 0, 0);
        // Set last, when the level entity and the start level that the loading refers to are in
        // place.
        contexts.gameFlow().isStartLoadLevel(true);
    }
    float Progress() {
        return resources.GetGroup(GameResourcesMatcher::BoardResourcesDownloadProgress())
            .single()
            ->boardResourcesDownloadProgress()
            .Value;
    }
    /// What the log said about the board that couldn't be opened.
    std::string Fault() {
        // A board that failed must leave nothing behind: no location, no start level and a clean
        // state, or the next one couldn't be opened.
        EXPECT_EQ(resources.GetGroup(GameResourcesMatcher::ResourcesLocationIndex()).count(), 0u);
        EXPECT_EQ(contexts.gameFlow().gameplayResourcesState().State, ResourceState::Clean);
        EXPECT_FALSE(contexts.gameFlow().hasStartLevel());
        EXPECT_EQ(contexts.popup().GetGroup(PopupMatcher::InfoMessage()).single()->infoMessage().Message,
                  "Error on loading board");
        // Only the latest complaint is returned, since those of earlier boards of the same test
        // may still be in the list.
        return complaints.empty() ? "" : complaints.back();
    }

    // Shared by all tests of the suite; files that a test adds stay until TearDownTestSuite.
    static inline std::unique_ptr<TemporaryFolder> folder;
    static inline std::string png;

    engine::Network network{stage.clock()};
    engine::Server server{{}};
    std::vector<std::string> requests;
    bool isFailing = false;
    int boards = 0;

    // The order of these members matters. Preferences need the data folder, services need
    // contexts, preferences and folder, and the systems come last so that they are destroyed
    // before what they work on.
    TemporaryFolder data;
    engine::Preferences preferences{data / "preferences"};
    Contexts contexts;
    EngineServices services{contexts, preferences, nullptr, data.path()};
    GameResourcesContext& resources = contexts.gameResources();
    ecs::Feature systems;
};

TEST_F(LoadingTests, ABoardBringsItsPicturesAndMusic) {
    Choose("Saltmere");
    Step();
    // The list of all bundles comes first, then the one bundle of the board, each asked for once.
    EXPECT_THAT(requests, ElementsAre("/bundles/Android/Android", "/bundles/Android/locations/saltmere"));
    EXPECT_TRUE(BoardResourcesAvailable(resources, "1"));
    // The index is compared as text, not as a number.
    EXPECT_FALSE(BoardResourcesAvailable(resources, "01"));
    const GameResourcesEntity& board = *resources.GetGroup(GameResourcesMatcher::BoardResources()).single();
    EXPECT_EQ(board.boardResources().Board->texture->picture().at(3, 1), 0xFF102030);
    EXPECT_TRUE(board.boardRoom().Room);
    // Six pictures of pieces end up in two entities.
    EXPECT_EQ(resources.GetGroup(GameResourcesMatcher::CheckersResources()).count(), 2u);
    const auto music = resources.GetGroup(GameResourcesMatcher::LevelMusicResources());
    EXPECT_NEAR(music.single()->levelMusicResources().AudioClip->length(), 1, .01);
    EXPECT_EQ(Progress(), 1);
}

TEST_F(LoadingTests, ABoardMayBorrowPicturesAndDoWithoutMusic) {
    // There is no bundle for this name, so the address has to decide, and it points to the one of
    // another board.
    Choose("The Snug", server.url() + "/bundles/Android/locations/hill");
    Step();
    const auto music = resources.GetGroup(GameResourcesMatcher::LevelMusicResources());
    // The entity for the music is made even without a sound, holding a null clip. The lack is
    // logged once, with the name of the bundle.
    ASSERT_EQ(music.count(), 1u);
    EXPECT_EQ(music.single()->levelMusicResources().AudioClip, nullptr);
    EXPECT_THAT(complaints, ElementsAre(HasSubstr("locations/hill")));
}

TEST_F(LoadingTests, ABoardThatCannotBeShownIsNamedAndTheNextOneOpens) {
    Choose("Ruin");
    Step();
    EXPECT_THAT(Fault(), HasSubstr("Check 'Ruin' location"));
    Choose("Saltmere");
    Step();
    EXPECT_TRUE(BoardResourcesAvailable(resources, "2"));
}

/// Seven frames of a picture of 4 x 2, the last one is its upper right corner.
std::string Atlas(const std::string& png, const std::string& lastFrame = R"("x":3,"y":0,"width":1,"height":1)") {
    // The table is JSON with one frame for each of the six pieces and one for the board, which
    // closes the braces.
    std::string table = "{";
    for (const char* name : {"white-piece", "white-piece-top-1", "white-piece-top-2", "black-piece",
                             "black-piece-top-1", "black-piece-top-2"})
        table += R"("./Boards/)" + std::string(name) + R"(":{"frame":{"x":0,"y":0,"width":2,"height":2}},)";
    table += R"("./BOARD":{"frame":{)" + lastFrame + "}}}";

    // A PNG ends with an IEND chunk of 12 bytes: length, type and checksum of 4 bytes each. The
    // texts go in before it, because nothing may follow the end.
    std::string atlas = png.substr(0, png.size() - 12);
    const auto add = [&](const std::string& text) {
        // PNG wants the length with the highest byte first, counting the text alone without type
        // and checksum.
        for (const int shift : {24, 16, 8, 0}) atlas += static_cast<char>(text.size() >> shift);
        // The last four characters fill the place of the checksum and aren't computed from the
        // text.
        atlas += "tEXt" + text + "sum!";
    };
    using namespace std::string_literals;
    // The table is split after 20 characters, and its second part comes first in the file. The
    // reader must therefore order the parts by their number: neither the order in the file nor
    // that of the names as text would do, since "dat10" sorts before "dat2". The "date" in between
    // starts alike but doesn't belong to the table. The suffix s keeps the zero after the keyword,
    // which would otherwise end the string.
    add("dat10\0"s + table.substr(20));
    add("date\0today"s);
    add("dat2\0"s + table.substr(0, 20));
    return atlas + png.substr(png.size() - 12);
}

TEST_F(LoadingTests, ABoardWithoutABundleComesFromItsAtlas) {
    engine::WriteFile(*folder / "atlas.png", Atlas(png));
    // This frame starts at 3 and is 2 wide, so it would end at 5 in a picture of width 4.
    engine::WriteFile(*folder / "wrong.png", Atlas(png, R"("x":3,"y":0,"width":2,"height":1)"));
    Choose("Old Mill", server.url() + "/atlas.png");
    Step(20);
    const GameResourcesEntity* board = resources.GetGroup(GameResourcesMatcher::BoardResources()).single();
    ASSERT_TRUE(board);
    // The table counts y from the top and the rectangle from the bottom: 2 high, minus y 0, minus
    // height 1, gives 1.
    EXPECT_EQ(board->boardResources().Board->rectangle, (engine::Rectangle{3, 1, 1, 1}));
    EXPECT_EQ(resources.GetGroup(GameResourcesMatcher::LevelMusicResources()).count(), 1u) << "but it is silent";

    // The first board has to be given back before another is chosen.
    contexts.gameFlow().ReplaceGameplayResourcesState(ResourceState::Clean);
    Step();
    Choose("Old Mill", server.url() + "/wrong.png");
    Step(20);
    EXPECT_THAT(Fault(), HasSubstr("'BOARD' isn't within the atlas"));
}

TEST_F(LoadingTests, OnlyTheBoardThatWillBePlayedIsKept) {
    Choose("Saltmere");
    // Two frames are enough to start the download but not to finish it, so the player leaves in
    // the middle.
    Step(2);
    contexts.gameFlow().ReplaceGameplayResourcesState(ResourceState::Clean);
    Step();
    EXPECT_FALSE(BoardResourcesAvailable(resources, "1")) << "the player has left while it was on its way";
    Choose("Hill");
    Step();
    EXPECT_TRUE(BoardResourcesAvailable(resources, "2"));
    contexts.gameFlow().ReplaceGameplayResourcesState(ResourceState::Clean);
    Step();
    EXPECT_EQ(resources.GetGroup(GameResourcesMatcher::ResourcesLocationIndex()).count(), 0u);
}

TEST_F(LoadingTests, TheLobbyGetsItsCardsAndAsksAgainForThoseThatFailed) {
    const TemporaryFolder packed;
    // The index alone makes these sprites known. The first one stands for a card that the game
    // brings along, the second for the background that is shown where a card is missing.
    engine::WriteFile(packed / "index.tsv",
                      "places/mossford-card\t4\t2\t0\t0\t0\t0\t1\t0\t0\t0\t0\t0\n"
                      "backgrounds/lobby\t4\t2\t0\t0\t0\t0\t1\t0\t0\t0\t0\t0\n");
    engine::Sprite::AddFolder(packed.path());
    const auto add = [&](const std::string& index, const std::string& icon, const std::string& badge) {
        LevelInfoComponent level;
        level.Index = index;
        level.IconUrl = server.url() + icon;
        if (!badge.empty()) level.SpecialBageUrl = server.url() + badge;
        contexts.gameInfo().CreateEntity().Put(level);
    };
    add("1", "/art/places/mossford-card.png", "");
    // The query makes the badge an address of its own, though the server returns the same file for
    // both.
    add("2", "/assets/art/picture.png", "/assets/art/picture.png?badge");
    const auto card = [&](const std::string& index) {
        for (const GameResourcesEntity& entity :
             resources.GetGroup(GameResourcesMatcher::LevelIconResource()).entities())
            if (entity.levelIconResource().LevelIndex == index) return entity.levelIconResource();
        // An empty component stands for a card that doesn't exist yet.
        return LevelIconResourceComponent();
    };
    // The list of bundles is fetched while the server still answers, so it is not among the
    // requests counted later.
    Step();
    isFailing = true;
    contexts.gameFlow().ReplaceGameState(GameState::Lobby);
    Step(20);
    EXPECT_EQ(card("1").Icon, engine::Sprite::Find("places/mossford-card"));
    EXPECT_EQ(card("2").Icon, engine::Sprite::Find("backgrounds/lobby"));

    isFailing = false;
    requests.clear();
    // The restored connection is the signal to try again what failed before.
    contexts.gameInfo().CreateEntity().isConnectionRestored(true);
    Step(20);
    EXPECT_EQ(card("2").Icon->size(), engine::Vector2(4, 2));
    EXPECT_TRUE(card("2").SpecialBage);
    // One for the icon and one for the badge of card 2. Card 1 isn't asked for, as the game has
    // its picture.
    EXPECT_EQ(requests.size(), 2u);
    EXPECT_EQ(resources.GetGroup(GameResourcesMatcher::ReadyToDestroy()).count(), 0u);
}

TEST_F(LoadingTests, ADeadServerIsAskedAgainButThePlayerNeedNotWait) {
    isFailing = true;
    Choose("Saltmere");
    // After 200 frames the loading still goes on, whereas 260 frames further below are enough to
    // give the board up.
    Step(200);
    EXPECT_TRUE(contexts.gameFlow().hasStartLevel());
    EXPECT_EQ(Progress(), 0) << "seen on the board's card";
    isFailing = false;
    Step(40);
    EXPECT_EQ(Progress(), 1);
    EXPECT_TRUE(BoardResourcesAvailable(resources, "1")) << "even the list of all bundles was missing";

    // Forgets the first board, so that the second half begins without resources.
    resources.Reset();
    isFailing = true;
    requests.clear();
    Choose("Hill");
    Step(260);
    EXPECT_THAT(Fault(), HasSubstr("Hill can't be loaded: nothing arrives"));
    // The player has been told by now, but the requests go on in the background. After 600 frames
    // there are 16 of them, and repeated ones carry a "rnd" query that makes each address new.
    Step(340);
    EXPECT_EQ(requests.size(), 16u);
    EXPECT_THAT(requests.back(), HasSubstr("hill?rnd="));
}

TEST_F(LoadingTests, ABoardGivenUpSaysNothingAboutTheNextOne) {
    // Fetches the list before the handler is replaced, so that what is held back below are
    // requests for the bundle.
    Step();
    std::vector<engine::Server::Answer> held;
    server.onRequest = [&](const engine::HttpRequest&, const engine::Server::Answer& answer) {
        // Nothing is answered, neither with a file nor with an error, so the loading can only run
        // out of time.
        held.push_back(answer);
    };
    Choose("Saltmere");
    Step(260);
    EXPECT_THAT(Fault(), HasSubstr("nothing arrives"));
    // Copied before the next board is chosen, because its requests are added to the same list.
    const engine::Server::Answer late = held.back();
    Choose("Hill");
    Step(10);
    EXPECT_EQ(Progress(), 0);
    // The bundle of the board given up arrives while the next one loads. It must not count as
    // progress of Hill.
    late({.body = *engine::ReadFile(*folder / "bundles/Android/locations/saltmere")});
    Step();
    EXPECT_EQ(Progress(), 0);
}

TEST_F(LoadingTests, ABoardThatIsNewerThanTheListOpensToo) {
    Step();
    const std::string path = *folder / "bundles/Android/locations/saltmere", before = *engine::ReadFile(path);
    // The list read in the first Step describes the old file, while the server now has other
    // contents under the same name.
    engine::WriteFile(path, *engine::ReadFile(*folder / "bundles/Android/locations/hill"));
    Choose("Saltmere");
    // Far more than the usual 5 frames, as the first attempt doesn't fit the list.
    Step(140);
    EXPECT_TRUE(BoardResourcesAvailable(resources, "1"));
    // The folder is shared with the other tests. The check above is an EXPECT, because an ASSERT
    // would leave the test before the file is put back.
    engine::WriteFile(path, before);
}

/// Not of what is kept on the device.
TEST_F(LoadingTests, TheServerHearsOfEachBoardThatIsFetched) {
    systems.Add(LoadingBIFeature, contexts);
    Step();
    for (const char* name : {"saltmere", "saltmere", "hill"}) {
        // Wrapped in a string, so that the letters are compared and not the pointers.
        isFailing = name == std::string("hill");
        contexts.dI()
            .assetBundleLoader()
            ->LoadFromBundleName("locations/" + std::string(name))([](const engine::AssetBundlePtr&) {},
                                                                   [](std::exception_ptr) {})
            .Forget();
        // A failure is only reported after the attempts are used up, hence the 600 frames.
        Step(isFailing ? 600 : 5);
        // Unloaded each time, so that the second "saltmere" is really loaded again, now from the
        // device and without an event.
        contexts.dI().assetBundleLoader()->UnloadFromBundleName("locations/" + std::string(name));
    }
    std::vector<std::string> told;
    for (const BIEntity& event : contexts.bI().GetGroup(BIMatcher::BIEvent()).entities())
        told.push_back(event.bIEventSubType().Value + " " +
                       *event.bIEventAttributes().Attributes->entries().back().second.text());
    EXPECT_THAT(told, ElementsAre("start saltmere", "success saltmere", "start hill", "failed hill"));
}

TEST_F(LoadingTests, WhatComesWithTheGameNeedsNoServer) {
    engine::WriteFile(*folder / "assets/views/popups/Hello.xml", "<Popup/>");
    PackBundles(*folder, R"(def bundles():
    return {'popups/hello_mobile': {'view': 'views/popups/Hello'}, 'locations/hill': {'board': 'art/picture'}})",
                "game/bundles");
    engine::ReadAssetTextsFrom(engine::AssetTextsOfFolder(*folder / "game"));
    // Set before the first Step, so that not even the list of the server can arrive.
    isFailing = true;
    Step();
    IAssetBundleLoader& loader = *contexts.dI().assetBundleLoader();
    EXPECT_THAT(loader.ManifestBundlesNames(), testing::Contains("popups/hello_mobile"));
    for (const char* name : {"popups/hello_mobile", "locations/hill"}) {
        std::string opened;
        // The subscription is held in a variable until the frames have run.
        const auto loading =
            loader.LoadFromBundleName(name, {})([&](const engine::AssetBundlePtr& bundle) { opened = bundle->name(); });
        Step();
        EXPECT_EQ(opened, name);
    }
    // The source of asset texts is shared by the whole program, so later tests need the usual one
    // back.
    engine::ReadAssetTextsFrom(engine::AssetTextsOfFolder("assets"));
}

/// Sounds of the server come before those of the same name that the game brings.
TEST_F(LoadingTests, TheGamesMaySoundAsTheServerWants) {
    auto config = std::make_shared<ConfigSignature>();
    config->CdnUrl = server.url();
    contexts.gameInfo().ReplaceConfig(config);
    // The server maps addresses onto this folder, so the file answers for
    // "/client/sounds/minigame_win.mp3".
    engine::WriteFile(*folder / "client/sounds/minigame_win.mp3", SoundFile());
    contexts.gameFlow().ReplaceGameState(GameState::Lobby);
    Step();
    requests.clear();
    const auto open = [&] {
        contexts.input().CreateEntity().AddUiPopupPlayAnimation(MinigamesPopup::MiniGames, PopupLayer::DefaultPopup);
        Step(20);
        // Counts all requests since the list was cleared, so an unchanged 1 after the second
        // opening means that nothing was fetched again.
        return std::ranges::count(requests, "/client/sounds/minigame_win.mp3");
    };
    EXPECT_EQ(open(), 1);
    EXPECT_EQ(open(), 1) << "it is there";
    EXPECT_EQ(resources.GetGroup(GameResourcesMatcher::SoundResource()).single()->soundResource().Id, "minigame_win");
}

TEST_F(LoadingTests, PicturesComeAsThePhoneKeepsThemIfTheServerHasThemSo) {
    auto config = std::make_shared<ConfigSignature>();
    config->Ftrs = std::make_shared<Ftrs>();
    config->Ftrs->NativeTextures.E = true;
    contexts.gameInfo().ReplaceConfig(config);
    // The native picture is 4 x 4 and the PNG 4 x 2, so the size tells which one was taken. "inn"
    // has both, the native file of "damaged" can't be read, and "plain" has none; the last two
    // must fall back to the PNG.
    engine::WriteFile(*folder / "boards/etc2/inn.pvr", PvrFile(pvr::PixelFormat::ETC1));
    engine::WriteFile(*folder / "boards/etc2/damaged.pvr", "PVR");
    for (const char* name : {"inn", "damaged", "plain"}) engine::WriteFile(*folder / "boards/" + name + ".png", png);
    Step();
    const auto size = [&](const std::string& name) {
        engine::Vector2 size;
        const auto loading = LoadNativePicture(contexts, server.url() + "/boards/" + name + ".png")(
            [&](const engine::SpritePtr& sprite) { size = sprite->size(); });
        Step();
        return size;
    };
    EXPECT_EQ(size("inn"), engine::Vector2(4, 4));
    EXPECT_EQ(size("damaged"), engine::Vector2(4, 2));
    EXPECT_EQ(size("plain"), engine::Vector2(4, 2));
}

TEST_F(LoadingTests, WhatIsDownloadedOnceIsThereForAll) {
    Step();
    requests.clear();
    auto& loader = *contexts.dI().spriteLoader();
    std::vector<engine::SpritePtr> loaded;
    std::vector<float> progress;
    engine::Subscriptions subscriptions;
    const auto load = [&] {
        subscriptions += loader.LoadFromUrl(server.url() + "/assets/art/picture.png", [&](float value) {
            progress.push_back(value);
        })([&](const engine::SpritePtr& sprite) { loaded.push_back(sprite); });
    };
    load();
    // Asked for again before the first answer is there: both wait for the same download.
    load();
    Step();
    // No Step follows before the check, so the third one has to be served at once from what is
    // kept.
    load();
    ASSERT_EQ(loaded.size(), 3u);
    EXPECT_EQ(loaded[0], loaded[2]);
    EXPECT_EQ(loaded[0]->size(), engine::Vector2(4, 2));
    EXPECT_EQ(progress.back(), 1);
    EXPECT_EQ(requests.size(), 1u);
    // After this the picture has to be fetched anew, which makes the second request.
    loader.ClearAll();
    load();
    Step();
    EXPECT_EQ(requests.size(), 2u);
}

TEST_F(LoadingTests, ADamagedFileIsAFailureAndForgotten) {
    Step();
    int told = 0;
    std::string fault;
    engine::Subscriptions subscriptions;
    const auto load = [&](const std::string& path) {
        // Emptied first, so that a result of the previous call isn't taken for this one. It
        // receives the name of the clip on success and the message on failure.
        fault.clear();
        subscriptions += contexts.dI().soundLoader()->LoadFromUrl(
            server.url() + path, [&](std::exception_ptr) { ++told; }, 3, TimeSpan::FromSeconds(1), {})(
            [&](const engine::SoundClipPtr& clip) { fault = clip->name(); },
            [&](std::exception_ptr failure) { fault = engine::WhatOf(failure); });
        Step(40);
        return fault;
    };
    EXPECT_NE(load("/assets/art/picture.png"), "");
    // Each of the 3 attempts is reported: the file arrives, but a picture can't be read as a
    // sound.
    EXPECT_EQ(told, 3);
    auto info = std::make_shared<CustomInitInfo>();
    info->MainStaticDomain = server.url();
    info->SecondaryStaticDomain = server.url() + "/second";
    contexts.gameInfo().ReplaceCustomInitInfo(info);
    requests.clear();
    EXPECT_THAT(load("/nothing.ogg"), HasSubstr("/nothing.ogg.\nStatus Code: 404\nMessage: Not Found\nHeaders: ["));
    // The first attempt goes to the main domain, the other two to the secondary one.
    EXPECT_THAT(requests, ElementsAre("/nothing.ogg", "/second/nothing.ogg", "/second/nothing.ogg"));
    EXPECT_THAT(load("/assets/sounds/song.ogg"), HasSubstr("song.ogg"));
}

TEST_F(LoadingTests, KeptFilesAreToldApartByTheirWholeAddress) {
    MobileAssetStorage storage(data.path());
    // Both addresses end in the same file name, and the second contains "..", which must not lead
    // to the place of another file.
    const std::string first = "http://a/icon.png", second = "http://b/../icon.png";
    storage.SaveAsset({png.begin(), png.end()}, first);
    storage.SaveAsset({1, 2, 3}, second);
    EXPECT_EQ(storage.GetSprite(first)->size(), engine::Vector2(4, 2));
    // Three bytes are no picture, so there is no sprite, yet the bytes themselves are kept.
    EXPECT_EQ(storage.GetSprite(second), nullptr);
    EXPECT_EQ(storage.GetBytes(second).size(), 3u);
    storage.DeleteAsset(first);
    EXPECT_FALSE(storage.AssetExists(first));
    EXPECT_EQ(storage.GetSprite(first), nullptr);
    EXPECT_TRUE(storage.AssetExists(second));
}

TEST_F(LoadingTests, WhatTheDeviceHasNoRoomForIsNotKept) {
    // A file stands where the storage would need a folder, so nothing can be written below it.
    // Saving has to bear that without an exception.
    engine::WriteFile(data / "full", "");
    MobileAssetStorage storage(data / "full");
    storage.SaveAsset({1, 2, 3}, "http://a/icon.png");
    EXPECT_FALSE(storage.AssetExists("http://a/icon.png"));
}

}  // namespace game
