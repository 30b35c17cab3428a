/*
 * Sends requests through a RequestManager whose network is a recording double, then plays the
 * server by answering or failing the recorded calls in whatever order a test needs. From there the
 * tests follow the effects: what listeners receive, which entities and flags appear in the
 * contexts, and what is logged or reported as a complaint. Calls are addressed by their index in
 * core.calls, so the order of sending matters within a test. A few tests at the end check helpers
 * for proxy settings, error reports and signatures without sending anything.
 */
#include "Requests.h"
#include "TemporaryFolder.h"
#include "app/Features.h"
#include "backend/records/ConfigSignature.h"
#include "backend/records/EventsUpdate.h"
#include "backend/records/Ftrs.h"
#include "backend/requests/BlackJackCasinoDoubleRequest.h"
#include "backend/requests/BlackJackCasinoHitRequest.h"
#include "backend/requests/CollectMegaBonusRequest.h"
#include "backend/requests/ErrorReport.h"
#include "backend/requests/GetConfigRequest.h"
#include "backend/requests/GetEventMessagesRequest.h"
#include "backend/requests/GetLoadingTipsRequest.h"
#include "backend/requests/GetMegaBonusStage.h"
#include "backend/requests/GetUserWalletRequest.h"
#include "backend/requests/GetXPRequest.h"
#include "backend/requests/GetXpRules.h"
#include "backend/requests/GuestLoginRequest.h"
#include "backend/requests/MobileLoginApiRequest.h"
#include "backend/requests/SetMusicSettings.h"
#include "backend/requests/Signatures.h"
#include "backend/requests/SpinSlotsRequest.h"
#include "backend/requests/XpActionRequest.h"
#include "contexts/BI.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/WebService.h"
#include "diagnostics/LogFeatures.h"
#include "engine/net/Network.h"
#include "engine/platform/Codecs.h"
#include "engine/platform/Preferences.h"
#include "gameinfo/WalletHolds.h"

namespace game {

FeatureRules WebServiceFeature;

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;
using testing::SizeIs;
using testing::StartsWith;

TEST_F(RequestTests, EachKindOfRequestTakesItsRoad) {
    // Sends one request and flattens what went out into "method url content-type body". The call
    // is copied out of the vector, because a reference would dangle if handling the failure sent
    // something else. Failing it with a timeout leaves no request waiting when the next one is
    // sent.
    const auto sent = [this](auto request, const auto&... values) {
        requests.Send(request, values...);
        const auto [http, answer] = core.calls.back();
        answer.Fail(std::make_exception_ptr(engine::TimeoutError()));
        return http.method + " " + http.url + " " + http.headers.at(0).second + " " + http.body;
    };
    EXPECT_THAT(sent(GetXPRequest()), StartsWith("POST https://vale/api/getXp?api_token=8d7f-secret application/json "
                                                 R"({"method": "getXp","time": ")"));
    EXPECT_THAT(sent(GetLoadingTipsRequest()),
                StartsWith("POST https://vale/api/preloadsettings/get application/json"));
    // The address comes from the caller here, so neither the host nor the api_token of the other
    // requests is added.
    EXPECT_THAT(sent(GetXpRules(), "https://cdn/rules?v=2"),
                StartsWith("GET https://cdn/rules?v=2 application/x-www-form-urlencoded "));
    // The report is a form, not JSON, so its values have to be escaped: a bare + would be read as
    // a space, and "a+b" therefore travels as a%2Bb.
    EXPECT_THAT(sent(MakeErrorReport({"a+b", "at x", false}, contexts, UserDevice::IPad)),
                AllOf(StartsWith("POST https://vale/Services/FlexErrorHandler.ashx application/x-www-form-urlencoded "
                                 "v=1.2&game=Backgammon&bug_id="),
                      HasSubstr("&user_id=0&screenshot=&err_message=a%2Bb&"), HasSubstr("&device=IPad&domain=&")));
    EXPECT_THAT(sent(GuestLoginRequest(), "??from=ad"), StartsWith("POST https://vale/api/mobile/login?from=ad "));
    EXPECT_EQ(SessionGuid(), "") << "the session of another player";
}

TEST_F(RequestTests, AnOddValueInAnAnswerTakesNothingElseWithIt) {
    Request<GetConfigRequest> request{GetConfigRequest()};
    // Each odd value costs as little as possible. Minutes given as an object fall back to 30, and
    // board 2 keeps its min_bet of 100 although its type and free_match are unusable. Only the
    // board without a usable number is left out, which makes board 2 the first in the list.
    request.OnReceive(R"({"config":{"game_name":"","taunts_inc":[],"cdn_url":"there",
        "ftrs":{"unitycups":true,"double":{"e":1},"idletime":{"minutes":{}}},
        "levels":[{"level_id":[]},{"level_id":2,"type":{},"free_match":"x","min_bet":100}]}})",
                      contexts);
    const ConfigSignature& config = *request.Response.Config;
    EXPECT_EQ(config.CdnUrl, "there");
    EXPECT_TRUE(config.Ftrs->Double.E);
    EXPECT_EQ(config.Ftrs->Idletime.Minutes, 30) << "nobody is sent away at once";
    ASSERT_THAT(config.Levels, SizeIs(1)) << "a board needs its number";
    EXPECT_EQ(config.Levels[0].Type, LocationTypeEnum::Backgammon);
    EXPECT_EQ(config.Levels[0].MinBet, 100);

    Request<GetUserWalletRequest> wallet{GetUserWalletRequest()};
    // A wrong wallet must fail the whole answer, unlike the odd values above: falling back to a
    // default would show the player a balance of nothing.
    EXPECT_ANY_THROW(wallet.OnReceive(R"({"wallet":[]})", contexts)) << "that isn't an empty purse";
}

TEST_F(RequestTests, TheAnswerIsReadOnceHoweverManyListen) {
    std::vector<int> heard;
    const auto answered = requests.Send(GetXPRequest());
    const auto listen = [&](const Request<GetXPRequest>& request) { heard.push_back(request.Response.XPAmount); };
    const engine::Subscription first = answered(listen), second = answered(listen);
    // Nobody subscribes to this one, yet it becomes calls[1] below: sending doesn't wait for a
    // listener. Its answer "fine" isn't JSON and still mustn't raise a complaint.
    requests.Send(SetMusicSettings{.Enabled = true});
    EXPECT_THAT(heard, IsEmpty());
    core.calls[0].Answer(R"({"xp":"120","status":"ok","events":{"upd_rateus":{"event":3}}})");
    core.calls[1].Answer("fine");
    EXPECT_THAT(heard, ElementsAre(120, 120));
    // The event in the answer is applied once per answer, not once per listener. With two
    // listeners, reading it for each would leave two entities here.
    EXPECT_EQ(contexts.gameFlow().entities().size(), 1);
    EXPECT_TRUE(contexts.gameInfo().isApiConnectionEstablished());
    EXPECT_THAT(complaints, IsEmpty());
}

TEST_F(RequestTests, RefusedRequestsHaveNoEventsAndOnlyACertainOneEndsTheSession) {
    bool isRefused = false;
    const auto ask = [&] {
        return requests.Send(GetXPRequest())([&](const auto& request) { isRefused = request.isRefused(); });
    };
    const engine::Subscription first = ask();
    // A refusal still carries events, but they are ignored, so the wallet of 5 isn't announced.
    // Code 500 leaves the session alone; it takes the 401 further down to end it.
    core.calls[0].Answer(R"({"status":"error","code":500,"message":"closed","events":{"upd_coins":{"wallet":5}}})");
    EXPECT_TRUE(isRefused);
    EXPECT_FALSE(contexts.gameInfo().isCoinsUpdate());
    EXPECT_FALSE(contexts.gameFlow().hasSessionExpired());
    EXPECT_THAT(lines->text, HasSubstr("GetXp request error! Message: closed"));

    const engine::Subscription second = ask();
    core.calls[1].Answer(R"({"status":"error","code":401})");
    EXPECT_EQ(contexts.gameFlow().sessionExpired().ExpirationType, SessionExpiredType::NotAutorized);
    // After the session has expired the request is stopped before it reaches the core, so the
    // count stays at 2 and the attempt is visible in the log only.
    const engine::Subscription third = ask();
    EXPECT_THAT(core.calls, SizeIs(2));
    EXPECT_THAT(lines->text, HasSubstr("Can't send request cause session expired. Expiration type: NotAutorized"));
}

TEST_F(RequestTests, NonsenseAndFailuresReachWhoeverAsked) {
    int failures = 0;
    const auto ask = [&] {
        return requests.Send(GetXPRequest())([](const auto&) { FAIL() << "a failure told as an answer"; },
                                             [&](std::exception_ptr) { ++failures; });
    };
    // These fail at different stages: broken percent escapes while decoding, markup and cut-off
    // text while parsing, and "[]" or an object for xp while filling the record. Each has to reach
    // the error handler exactly once. The connection still counts as established, because
    // something did answer.
    for (const char* nonsense : {"", "<html>", "%", "%zz", "[]", R"({"xp":{}})", R"({"status":"ok")"}) {
        failures = 0;
        const engine::Subscription answer = ask();
        core.calls.back().Answer(nonsense);
        EXPECT_EQ(failures, 1) << nonsense;
        EXPECT_TRUE(contexts.gameInfo().isApiConnectionEstablished());
    }
    const engine::Subscription answer = ask();
    core.calls.back().Fail(500);
    // The counter was last reset for the final nonsense text and stood at 1 after it, so this
    // failure makes 2.
    EXPECT_EQ(failures, 2);
    EXPECT_FALSE(contexts.gameInfo().isApiConnectionEstablished());
    // The list holds this one entry although seven unreadable answers came before it: only the
    // HTTP failure is complained about.
    EXPECT_THAT(complaints, ElementsAre("[Engine report] API call error: httpStatus: 500, url: https://vale/api/x"));
}

TEST_F(RequestTests, ReportsThatGetLostSayNothingOfTheConnection) {
    // Set beforehand, so that the check below would notice if the lost report cleared it.
    contexts.gameInfo().isApiConnectionEstablished(true);
    requests.Send(FlexErrorHandler()).SwallowError()([](const auto&) {}).Forget();
    core.calls.back().Fail(500);
    EXPECT_TRUE(contexts.gameInfo().isApiConnectionEstablished());
    EXPECT_THAT(complaints, IsEmpty());
}

TEST_F(RequestTests, NoSecretIsLoggedOrCounted) {
    requests.Send(GetXPRequest());
    requests.Send(GetXpRules(), "https://graph/me?access_token=tok-secret");
    requests.Send(MobileLoginApiRequest{.DeviceId = "dev-secret"}, "");
    // The text breaks off inside the last string, so hiding values can't depend on parsing it. It
    // also has "guid" once as a key and once as a value: what follows the key is hidden, while
    // "name":"guid" must survive.
    core.calls[0].Answer(
        R"({"guid" : "8d7f-secret", "vendor_id":"ven-secret", "xp":7, "name":"guid", "hash":"h-secret)");
    core.calls[2].Answer(R"({"guid":"no-secret", "delete_account_url":"https://vale/delete?api_token=8d7f-secret"})");
    // Counted items and complaints are added to the logged lines, so one search covers all three
    // outlets. The counted address must appear without its query, since the token is in there.
    for (const BIEntity& entity : contexts.bI().entities()) lines->text += entity.gameEventItem().ItemName + "\n";
    for (const std::string& complaint : complaints) lines->text += complaint;
    EXPECT_THAT(lines->text, Not(HasSubstr("secret")));
    EXPECT_THAT(lines->text, AllOf(HasSubstr(R"("xp":7, "name":"guid")"), HasSubstr("\nhttps://vale/api/getXp\n")));
}

TEST_F(RequestTests, SomeAnswersTakeEffectByThemselves) {
    requests.Send(MobileLoginApiRequest(), "from=ad&");
    EXPECT_THAT(core.calls[0].request.url, testing::EndsWith("/general?from=ad&ignore_key=8d7f-secret"));
    core.calls[0].Answer(R"({"guid":"00000000-0000-0000-0000-000000000000"})");
    EXPECT_EQ(SessionGuid(), "8d7f-secret");
    requests.Send(MobileLoginApiRequest(), "");
    // Nobody listens to this answer, and still the guid in it becomes that of the session.
    core.calls[1].Answer(R"({"guid":"0F8FAD5B-D9CB-469F-A165-70867728950E"})");
    EXPECT_EQ(SessionGuid(), "0F8FAD5B-D9CB-469F-A165-70867728950E");

    std::vector<int> points;
    const auto deal = [&](const auto& request) {
        for (const CardData& card : request.Response.Dealer.Cards) points.push_back(static_cast<int>(card.Rank));
    };
    const engine::Subscription hit = requests.Send(BlackJackCasinoHitRequest())(deal);
    const engine::Subscription twice = requests.Send(BlackJackCasinoDoubleRequest())(deal);
    // Both calls get the same two cards, once with the rank as a word and once as a number. The
    // hit yields 9, 2 and the double 2, 9, so the hit turns the order of the dealer's cards round
    // and the double keeps it.
    for (int call : {2, 3}) core.calls[call].Answer(R"({"dealer":{"cards":[{"rank":"Two"},{"rank":"9"}]}})");
    EXPECT_THAT(points, ElementsAre(9, 2, 2, 9));

    // Starts at -1, so that the 0 expected below proves that the listener ran. The refused spin
    // mentions a sum of 500, which must not count as won.
    std::int64_t won = -1;
    const engine::Subscription spin =
        requests.Send(SpinSlotsRequest())([&](const auto& request) { won = request.Response.WinAmount; });
    core.calls[4].Answer(R"({"status":"error","winSum":500})");
    EXPECT_EQ(won, 0);
}

TEST_F(RequestTests, EntitiesOfRequestsBecomeEntitiesOfAnswers) {
    ecs::Feature systems;
    WebServiceFeature(systems, contexts);
    WebServiceContext& service = contexts.webService();
    service.CreateEntity().AddRequest(std::make_shared<Request<CollectMegaBonusRequest>>(CollectMegaBonusRequest()));
    service.CreateEntity().AddRequest(std::make_shared<Request<GetMegaBonusStage>>(GetMegaBonusStage()));
    service.CreateEntity().AddRequest(std::make_shared<Request<GetXPRequest>>(GetXPRequest()));
    systems.Execute();
    // The second round shows that a request entity is sent once: there are still three calls after
    // it.
    systems.Execute();
    ASSERT_THAT(core.calls, SizeIs(3));
    core.calls[0].Answer(R"({"success":true})");
    core.calls[1].Answer(R"({"stage":4,"delay":2.5})");
    core.calls[2].Fail(500);
    // Collecting the bonus succeeded, and that answer alone puts a hold on the wallet. The entity
    // whose request failed is removed, which leaves two, in the order in which they were asked.
    EXPECT_TRUE(IsWalletHeld(contexts.gameInfo()));
    const auto entities = service.entities();
    ASSERT_EQ(entities.size(), 2) << "what has failed is over too";
    EXPECT_TRUE(entities[0].megaBonusCollectResponse().Success);
    EXPECT_EQ(entities[1].megaBonusResponse().megaBonusData->Stage, 4);
}

TEST_F(RequestTests, GoThroughAProxyOnlyWhenAskedTo) {
    // Declared before the preferences, so it is destroyed after them and the folder is still there
    // as long as they exist.
    const TemporaryFolder folder;
    engine::Preferences preferences(folder / "preferences");
    // An address alone changes nothing; it takes the switch as well. With the switch on and no
    // address stored, a local default is used.
    preferences.SetString("cm_api_url", "http://10.0.0.2:8080");
    EXPECT_EQ(ReadNetworkSettings(preferences).proxy, "");
    preferences.SetInt("cm_use_proxy_key", 1);
    EXPECT_EQ(ReadNetworkSettings(preferences).proxy, "http://10.0.0.2:8080");
    preferences.DeleteKey("cm_api_url");
    EXPECT_EQ(ReadNetworkSettings(preferences).proxy, "http://127.0.0.1:8888");
}

TEST_F(RequestTests, ReportsOfErrorsAreShortAndThoseOfCrashesAlike) {
    std::string message;
    // Each é takes two bytes in UTF-8, so the message has 602 bytes. The 600 that are kept are 300
    // whole characters, and the cut doesn't split one.
    for (int i = 0; i < 301; ++i) message += "é";
    const FlexErrorHandler error = MakeErrorReport({message, "at x", false}, contexts, UserDevice::Web);
    EXPECT_EQ(error.ErrMessage, message.substr(0, 600));
    const FlexErrorHandler crash = MakeErrorReport({message, "at x", true}, contexts, UserDevice::Web);
    // Joining both fields shows that neither the message nor the place of the crash is passed on,
    // whichever field holds the fixed text.
    EXPECT_EQ(crash.ErrMessage + crash.Stacktrace, "Application crash!");
}

TEST_F(RequestTests, SignsWhatThePlayerGainsFrom) {
    setenv("PIPVALE_ITEM_SALT", "abc", 1);
    setenv("PIPVALE_XP_SALT", "abc", 1);
    // The two numbers are added, not strung together: 1000 + 7 gives "1007", and the salt follows.
    // The action key does string its parts together: salt, id, count, "xpAction", time and session
    // guid.
    EXPECT_EQ(ItemHash(1000, 7), engine::Md5("1007abc"));
    EXPECT_EQ(ActionKey(XpActionRequest{.ActionId = "r1", .Count = 2, .Time = "2026"}),
              engine::Md5("abcr12xpAction20268d7f-secret"));
    // The environment belongs to the whole process, so the salts are removed again for the tests
    // that follow.
    unsetenv("PIPVALE_ITEM_SALT");
    unsetenv("PIPVALE_XP_SALT");
}

}  // namespace game
