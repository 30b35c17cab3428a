/*
 * Sends messages as a web page would and checks what JsActionsCatcher makes of them. The tests
 * push a name and a text into engine::PageMessages(), and the catcher, which they never call
 * directly, turns them into flags, pictures, a token or a session in the contexts. The fixture
 * starts in the SignIn state with one known player, because the session and the profile picture
 * depend on these.
 */
#include <gmock/gmock.h>

#include "backend/Requests.h"
#include "backend/records/Login.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/GameResources.h"
#include "contexts/Input.h"
#include "contexts/PlayerData.h"
#include "contexts/Plugins.h"
#include "contexts/Social.h"
#include "engine/platform/HostPage.h"
#include "engine/render/Sprite.h"
#include "gameinfo/Profiles.h"
#include "match/GameplayPlayerType.h"
#include "platform/page/JsActionsCatcher.h"

namespace game {
namespace {

// It has to be a picture that can be decoded, since a background and an avatar are expected to
// come of it.
constexpr char dot[] =
    "iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNkYPhfDwAChwGA60e6kgAAAABJRU5ErkJggg==";

class PageTests : public RequestTests {
protected:
    PageTests() {
        contexts.gameFlow().ReplaceGameState(GameState::SignIn);
        // The FbId is what a profile picture is matched by: "clover" is this player, "basil" in
        // the nonsense below is nobody here.
        contexts.gameInfo().CreateEntity().Put(
            PlayerInfoComponent{.Id = 1007, .FbId = "clover", .Type = GameplayPlayerType::Player});
        CreatePlayerProfileEntity(contexts.playerData(), 1007);
    }

    // It must exist before the first message is sent, as it hears them through the shared stream.
    JsActionsCatcher catcher{contexts};
};

}  // namespace

/// Whatever else a page says has no effect.
TEST_F(PageTests, ThePageGetsWhatItMayAskForAndNothingElse) {
    const auto flagged = [this](const ecs::Matcher& matcher) {
        // Exactly one entity may carry the flag, so a message handled twice fails as well.
        return contexts.input().Context::GetGroup(matcher).count() == 1;
    };
    const std::string picture = dot, session = "0f8fad5b-d9cb-469f-a165-70867728950e";
    const struct {
        const char* name;
        std::string text;
        std::function<bool()> hasEffect;
    } cases[] = {
        {"CatchJsAction", "purchaseSuccess", [=] { return flagged(InputMatcher::JsPurchaseSuccess()); }},
        {"CatchJsAction", "purchaseCancel", [=] { return flagged(InputMatcher::JsPurchaseCancel()); }},
        {"CatchJsAction", "showStoreMessage", [=] { return flagged(InputMatcher::JsShowStoreMessage()); }},
        {"HandleJsEvents", R"({"status": "ok", "events": {"upd_coins": {}}})",
         [this] { return contexts.gameInfo().isCoinsUpdate(); }},
        {"CatchPreloaderPicture", R"({"base64Image": ")" + picture + R"("})",
         [this] { return contexts.gameResources().hasPreloaderBackground(); }},
        {"CatchProfilePicture", R"({"profileId": "clover", "data": ")" + picture + R"("})",
         [this] { return PlayerProfile(contexts.playerData()).hasAvatar(); }},
        {"SaveSessionId", session, [this] { return contexts.plugins().hasAuthResponse(); }},
    };
    for (const auto& [name, text, hasEffect] : cases) {
        SCOPED_TRACE(name);
        // Nonsense goes first, under the same name, while the effect can still be missing. After
        // the proper message it would prove nothing, since the effect is there by then.
        for (const char* nonsense : {"", "{", "[1]", "win", R"({"profileId": "basil", "data": "####"})"})
            engine::PageMessages().Next({name, nonsense});
        EXPECT_FALSE(hasEffect());
        engine::PageMessages().Next({name, text});
        EXPECT_TRUE(hasEffect());
    }
    engine::PageMessages().Next({"CatchFbToken", "token"});
    EXPECT_EQ(contexts.social().accessToken().Value, "token");
    EXPECT_EQ(contexts.plugins().authResponse().Value->Guid, session);
    // The three entities come from the three CatchJsAction cases; "win" and the rest of the
    // nonsense have left none behind.
    EXPECT_EQ(contexts.input().entities().size(), 3u);
}

TEST_F(PageTests, APageCannotChangeWhoPlays) {
    // The same session was accepted in the SignIn state above; in the lobby it must be ignored.
    contexts.gameFlow().ReplaceGameState(GameState::Lobby);
    engine::PageMessages().Next({"SaveSessionId", "0f8fad5b-d9cb-469f-a165-70867728950e"});
    EXPECT_FALSE(contexts.plugins().hasAuthResponse());
}

}  // namespace game
