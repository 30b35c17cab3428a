/*
 * Packs a small set of assets with the build's own packer, then reads the bundles back directly
 * and through a cache that downloads them. The fixture's server answers requests with whatever
 * "served" holds and counts them, so a test can swap the answer and see whether the cache asked at
 * all. Answers arrive only while the network and the frames are run, which Load does before it
 * returns what it heard.
 */
#include "PackBundles.h"
#include "Stepped.h"
#include "engine/assets/AssetBundle.h"
#include "engine/assets/BundleCache.h"
#include "engine/net/Network.h"
#include "engine/net/Server.h"
#include "engine/platform/Codecs.h"
#include "engine/platform/Files.h"
#include "engine/render/Picture.h"
#include "engine/render/Sprite.h"
#include "engine/render/Texture.h"

using namespace engine;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

/// Bundles as the build packs them: one with a picture and a view, and the list of all.
class BundleTests : public Stepped {
protected:
    BundleTests() {
        WriteFile(_folder / "assets/art/index.tsv", "boards/felt\t2\t1\t0\t0\t0\t0\t2\t0\t0\t0\t0\t0\n");
        const std::vector<std::byte> felt = EncodePng(Picture(4, 2, 0xFF102030));
        WriteFile(_folder / "assets/art/boards/felt.png", {reinterpret_cast<const char*>(felt.data()), felt.size()});
        WriteFile(_folder / "assets/views/Tray.xml", "<View/>");
        // Writes the list of bundles to a file named Android and each bundle to a file under its
        // own name. The second argument is Python source that says what goes into which bundle.
        PackBundles(_folder,
                    "def bundles(): return {'locations/mossford': {'board': 'art/boards/felt', 'tray': 'views/Tray'}}",
                    "bundles");
        list = *ReadFile(_folder / "bundles/Android");
        served = board = *ReadFile(_folder / "bundles/locations/mossford");
        network.server = &server;
        server.onRequest = [this](const HttpRequest&, const Server::Answer& answer) {
            ++requests;
            answer({.body = served});
        };
    }

    /// What becomes of an attempt: the bundle's name or the fault.
    std::string Load(const std::string& name, const std::string& hash) {
        std::string heard;
        const Subscription subscription = cache.Load(name, server.url() + '/' + name, hash)(
            [&](const AssetBundlePtr& bundle) { heard += bundle->name(); },
            [&](std::exception_ptr exception) {
                try {
                    std::rethrow_exception(exception);
                } catch (const std::exception& fault) {
                    heard += fault.what();
                }
            });
        // Neither callback may run before the caller holds its subscription; the outcome comes
        // with the rounds below.
        EXPECT_EQ(heard, "") << "told inside the call";
        for (int i = 0; i < 3; ++i) {
            network.RunFrame();
            Frame();
        }
        return heard;
    }

private:
    // Declared before the cache, whose initializer uses it: members are initialized in the order
    // of their declaration.
    TemporaryFolder _folder;

protected:
    Network network{stage.clock()};
    Server server{{}};
    BundleCache cache{_folder / "cache"};
    std::string list, board, served;
    int requests = 0;
};

}  // namespace

TEST_F(BundleTests, WhatWasPackedComesOutAgain) {
    const AssetBundle bundle("mossford", board);
    EXPECT_THAT(bundle.names(AssetBundle::Type::Sprite), ElementsAre("board"));
    EXPECT_THAT(bundle.names(AssetBundle::Type::View), ElementsAre("tray"));
    const SpritePtr sprite = bundle.LoadSprite("board");
    // The same pointer, not just an equal sprite: a second call shares what the first one loaded.
    EXPECT_EQ(sprite, bundle.LoadSprite("board"));
    EXPECT_EQ(sprite->density, 2);
    EXPECT_EQ(sprite->texture->picture().at(3, 1), 0xFF102030);
    EXPECT_THROW(bundle.LoadSprite("tray"), std::runtime_error);
}

TEST_F(BundleTests, ABundleIsDownloadedOnceForEachHash) {
    const std::vector<BundleInfo> bundles = ReadBundleList(AssetBundle("Android", list));
    ASSERT_EQ(bundles.size(), 1);
    const auto& [name, hash, dependencies] = bundles[0];

    EXPECT_EQ(Load(name, ""), "locations/mossford");
    // Answered by the copy that the first load left in the cache, so the count of requests stays
    // at one.
    EXPECT_EQ(Load(name, hash), "locations/mossford");
    EXPECT_EQ(requests, 1);
    EXPECT_THAT(Load(name, Md5("newer")), HasSubstr("locations/mossford. It is not the one"));
    // The hash fits these bytes, so the comparison lets them through and it is the reading of the
    // bundle that fails. With the mismatch above, that makes three requests.
    served = "<html>";
    EXPECT_THAT(Load(name, Md5(served)), HasSubstr("'locations/mossford' is damaged"));
    EXPECT_EQ(requests, 3);
    server.isReachable(false);
    EXPECT_THAT(Load(name, ""), HasSubstr("Can't load the bundle http"));
}

TEST_F(BundleTests, DamageIsNoticedWhereverItIs) {
    int refused = 0;
    for (std::size_t i = 0; i < board.size(); ++i) {
        std::string damaged = board;
        damaged[i] = static_cast<char>(~damaged[i]);
        // Two attempts for each position: one byte inverted, and the file cut off before it.
        // Either the picture comes out right or a runtime_error names the bundle; another kind of
        // exception fails the test.
        for (const std::string& file : {damaged, board.substr(0, i)}) {
            try {
                const AssetBundle bundle("mossford", file);
                EXPECT_EQ(bundle.LoadSprite("board")->texture->picture().at(3, 1), 0xFF102030);
            } catch (const std::runtime_error& fault) {
                EXPECT_THAT(fault.what(), HasSubstr("'mossford'"));
                ++refused;
            }
        }
    }
    // The cut files are as many as the bytes, so even if they are all refused, an inverted byte
    // must have been noticed as well.
    EXPECT_GT(refused, board.size());
}
