/*
 * Signs a game without screens in to a practice server and checks that its contexts then hold what
 * play needs. The game's own request and hub managers talk to the server, pictures are left out,
 * and Play carries what the network brings into the systems frame by frame.
 */
#include "Guest.h"
#include "app/EngineServices.h"
#include "backend/http/RequestManager.h"
#include "backend/hubs/SignalrManager.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/PlayerData.h"
#include "engine/platform/Preferences.h"
#include "engine/render/Sprite.h"
#include "gameinfo/GameInfoFeatures.h"
#include "gameinfo/LevelInfos.h"
#include "gameinfo/Profiles.h"
#include "resources/IResourceLoader.h"

namespace game::practice {
namespace {

// Fills the three sprite loader holders and fetches nothing, so signing in doesn't depend on
// pictures.
class NoPictures : public IResourceLoader<engine::SpritePtr> {
public:
    engine::Observable<engine::SpritePtr> LoadFromUrl(const std::string&, Progress) override { return {}; }
    engine::Observable<engine::SpritePtr> LoadFromUrl(const std::string&, std::function<void(std::exception_ptr)>, int,
                                                      TimeSpan, Progress) override {
        return {};
    }
    void UnloadFromUrl(const std::string&) override {}
    void ClearAll() override {}
};

/// The game after signing in, without its screens.
class SignedInTests : public Guest {
protected:
    SignedInTests() {
        contexts.dI().ReplaceRequestManagerHolder(&requests);
        contexts.dI().ReplaceSignalRManagerHolder(&hubs);
        contexts.dI().ReplaceSpriteLoaderHolder(&pictures);
        contexts.dI().ReplaceSpriteLoaderDirectLinksHolder(&pictures);
        contexts.dI().ReplaceNativeSpriteLoaderHolder(&pictures);
        contexts.gameFlow().ReplaceGameTimeMilliseconds(0);
        // Comes last, so that the systems already find the managers, the loaders and a game time
        // when they start.
        systems.Initialize();
    }

    void Play(int frames) {
        while (frames-- > 0) {
            // The network runs first, so that Execute can work on what has arrived in the same
            // frame.
            network.RunFrame();
            Frame();
            systems.Execute();
            systems.Cleanup();
        }
    }

    NoPictures pictures;
    Contexts contexts;
    TemporaryFolder folder;
    engine::Preferences preferences{folder / "preferences"};
    EngineServices services{contexts, preferences, nullptr, folder.path()};
    // The order of these members matters: requests needs core, both need contexts, and systems
    // comes last so that it is destroyed before what it uses.
    WebRequestCore core{contexts};
    RequestManager requests{contexts, core, server->http.url()};
    SignalrManager hubs{server->http.url()};
    GameInfoFeatures systems{contexts};
};

}  // namespace

TEST_F(SignedInTests, TheServerTellsTheGameAllItNeeds) {
    contexts.gameInfo().isInitialized(true);
    contexts.gameFlow().ReplaceGameState(GameState::Preloader);
    Play(30);
    PlayerDataContext& player = contexts.playerData();
    ASSERT_TRUE(IsPlayerProfileExist(player));
    EXPECT_EQ(PlayerProfile(player).id().Value, userId);
    // Qualified to get the game's function and not the Coins() without arguments that the fixtures
    // use.
    EXPECT_GT(game::Coins(player), 0);
    EXPECT_GE(GetDefaultBoardsAmount(contexts.gameInfo()), 4);
    EXPECT_GT(contexts.gameInfo().GetGroup(GameInfoMatcher::UserXpRule()).count(), 0);
    EXPECT_FALSE(contexts.gameFlow().settingsContactUs().URL.empty());
    EXPECT_TRUE(contexts.gameInfo().isSrApiConnect());
    EXPECT_THAT(complaints, testing::IsEmpty());
}

}  // namespace game::practice
