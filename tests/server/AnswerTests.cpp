/*
 * Puts the practice server through the requests of a client and checks its answers, the events
 * that come with them, the refusals and the purse. Guest supplies the signed-in player; Ask sends
 * a request, Run gives the server a command, and Stake and Finish stand in for matches that nobody
 * plays here. A new account holds 5'000 coins, from which many of the expected sums follow. Within
 * a test each step builds on the state that the earlier ones left, so their order matters.
 */
#include <array>
#include <numeric>

#include "Guest.h"
#include "backend/records/CoinsUpdateData.h"
#include "backend/records/ConfigSignature.h"
#include "backend/records/ExtraArgs.h"
#include "backend/records/FlowSection.h"
#include "backend/records/FocusData.h"
#include "backend/records/Ftrs.h"
#include "backend/records/Profile.h"
#include "backend/records/ProfileData.h"
#include "backend/records/ResponceRoot.h"
#include "backend/records/ResponceStoreData.h"
#include "backend/records/ResponseSignature.h"
#include "backend/records/RootObject.h"
#include "backend/records/UserInfo.h"
#include "backend/records/UserTemplate.h"
#include "backend/records/Wb.h"
#include "backend/records/XPData.h"
#include "backend/requests/DeleteAccountRequest.h"
#include "backend/requests/GetConfigRequest.h"
#include "backend/requests/GetFeaturedQueueRequest.h"
#include "backend/requests/GetLocationFocusRequest.h"
#include "backend/requests/GetSegmentedXpRules.h"
#include "backend/requests/GetStoreItemsRequest.h"
#include "backend/requests/GetUserDetailsRequest.h"
#include "backend/requests/GetVirtualItemsStoreRequest.h"
#include "backend/requests/GetXPMessages.h"
#include "backend/requests/GetXPRequest.h"
#include "backend/requests/MobileLoginApiRequest.h"
#include "backend/requests/MobilePaymentReportRequest.h"
#include "backend/requests/PurchaseVirtualItemRequest.h"
#include "backend/requests/RevokePermissionsRequest.h"
#include "backend/requests/SelectVirtualItemRequest.h"
#include "backend/requests/SessionContinueRequest.h"
#include "backend/requests/Signatures.h"
#include "backend/requests/TryGetStoreRequest.h"
#include "backend/requests/XpActionRequest.h"
#include "engine/platform/Files.h"
#include "platform/store/PracticePaymentRequest.h"
#include "server/answers/Results.h"
#include "server/answers/Wallet.h"

using testing::ElementsAre;

namespace game::practice {
namespace {

using AnswerTests = Guest;

PurchaseVirtualItemRequest Purchase(int item) {
    PurchaseVirtualItemRequest request;
    request.ItemID = item;
    return request;
}

}  // namespace

TEST_F(AnswerTests, TheConfigurationShowsTheLobbyWhatThereIs) {
    Run("switch cardroom on");
    const RootObject root = Ask(GetConfigRequest());
    ASSERT_TRUE(root.Config && root.Config->UserInfo);
    EXPECT_EQ(root.Config->ExtraArgs->UserId, userId);
    EXPECT_EQ(root.Config->UserInfo->Template->Tokens, ":5000:");
    EXPECT_EQ(root.Config->UserInfo->Wb->Amount, 5'000);
    // A single stake is enough to change the next configuration: the amount that was in the first
    // answer is gone. The boards below are still read from that first answer.
    Stake(*server->players.Find(userId), 100);
    EXPECT_FALSE(Ask(GetConfigRequest()).Config->UserInfo->Wb) << "the purse has been opened";

    // Each flag or comparison adds 0 or 1, so the four sums tell how many boards have each
    // peculiarity.
    int invitations = 0, cards = 0, clocks = 0, specials = 0;
    for (const Level& board : root.Config->Levels) {
        EXPECT_LT(board.MinBet, board.MaxBet);
        invitations += board.Invite;
        cards += board.Type == LocationTypeEnum::BlackJack;
        clocks += board.AgainstTheClock;
        specials += board.IsSpecial;
    }
    EXPECT_EQ(root.Config->Levels.size(), 12);
    EXPECT_THAT((std::vector{invitations, cards, clocks, specials}), ElementsAre(1, 1, 1, 1));

    EXPECT_EQ(Ask(TryGetStoreRequest()).Data->Items.size(), 7);
    EXPECT_TRUE(root.Config->Ftrs->Newlobbylayout.E);
    EXPECT_TRUE(root.Config->Ftrs->LuckyHeist.E);
    Run("switch luckyheist off");
    EXPECT_FALSE(Ask(GetConfigRequest()).Config->Ftrs->LuckyHeist.E);
    GetFeaturedQueueRequest flow;
    flow.Type = FlowType::BackToLobby;
    EXPECT_THAT(Ask(flow).FlowItems, Contains(testing::Field(&FlowItem::Type, "UnlockLocation")));
}

TEST_F(AnswerTests, TheInnWishesOneThingAtATimeAndLeavesPlayersInPeace) {
    // Only these count as wishes. Other items of the flow, such as UnlockLocation, are passed
    // over.
    constexpr std::array wishes = {"ConsentPopup", "RateUs",      "FbConnection",          "StoreDropPotential",
                                   "Announcement", "SpecialSale", "EventDrivenSpecialSale"};
    const auto wishesOf = [&](FlowType type) {
        GetFeaturedQueueRequest flow;
        flow.Type = type;
        // The names are strung together, so two wishes at once make a text that equals neither,
        // and an empty text means that there was none.
        std::string told;
        for (const FlowItem& item : Ask(flow).FlowItems)
            if (std::ranges::count(wishes, item.Type)) told += item.Type;
        return told;
    };
    std::vector<std::string> told;
    const auto play = [&](int matches, const MatchResult& result) {
        // Cleared first, so an expectation sees one entry for each match of the latest call and
        // none from before.
        told.clear();
        for (; matches > 0; --matches) {
            Finish(*server, *server->players.Find(userId), result);
            told.push_back(wishesOf(FlowType::BackToLobby));
        }
    };

    play(4, {.boardId = 1, .isWon = true});
    EXPECT_THAT(told, testing::Each("")) << "the first evening";
    Run("later 1d");
    // The first of the five matches brings a wish, the next three are left in peace, and the fifth
    // brings another.
    play(5, {.boardId = 1, .coins = 100, .isWon = true});
    EXPECT_THAT(told, ElementsAre("ConsentPopup", "", "", "", "RateUs"));
    Ask(GetConfigRequest());
    EXPECT_EQ(wishesOf(FlowType::AppLaunch), "") << "there was a wish a moment ago";
    Run("coins 50");
    // With 50 coins the pause between wishes no longer holds: two lost matches bring two offers in
    // a row.
    play(2, {.boardId = 1, .coins = 100});
    EXPECT_THAT(told, ElementsAre("EventDrivenSpecialSale", "StoreDropPotential")) << "who can't play needs an offer";
}

TEST_F(AnswerTests, TheLobbyBeginsWithTheBoardThatWasPlayedLast) {
    // Asked anew on each use, since the answer follows the purse and the last match.
    const auto front = [&] { return Ask(GetLocationFocusRequest()).Key; };
    const auto frontAfter = [&](const MatchResult& result) {
        Finish(*server, *server->players.Find(userId), result);
        return front();
    };
    EXPECT_EQ(front(), "1");
    // Experience comes first, as boards also open by level. With no match played yet, the purse
    // alone then moves the front from board 1 to board 4.
    Run("xp 9000");
    Run("coins 20000");
    EXPECT_EQ(front(), "4") << "for a tenth of the purse";
    EXPECT_EQ(frontAfter({.boardId = 2}), "2");
    EXPECT_EQ(frontAfter({.boardId = 11}), "2") << "a friend's table doesn't stand in the lobby's row";
    EXPECT_EQ(frontAfter({.boardId = 3, .benchmarkId = 1}), "2") << "nor does the challenge";
    EXPECT_EQ(frontAfter({.boardId = 10}), "10");
    Run("coins 700");
    EXPECT_EQ(front(), "1") << "it can't be paid any more";
}

TEST_F(AnswerTests, AGuestComesBackToTheSameAccount) {
    const std::int64_t first = userId;
    // The purchase marks the account. 200 coins are missing at the end, which shows that its
    // contents came back and not only its number.
    Ask(Purchase(1));
    Start();
    SignIn("device-2");
    EXPECT_NE(userId, first);
    SignIn("device-1");
    EXPECT_EQ(userId, first);
    EXPECT_EQ(Coins(), 4'800);
}

TEST_F(AnswerTests, WhoeverComesBackFromAnotherDeviceHearsWhatWasToldThere) {
    // The old session is kept while the same account signs in a second time. The news is fetched
    // in the new session, yet the old one must still be told when it continues.
    const std::string here = SessionGuid();
    SignIn("device-1");
    Run("xp 200");
    Ask(GetXPMessages());
    SessionGuid(here);
    Ask(SessionContinueRequest());
    EXPECT_TRUE(events.UpdXp);
}

TEST_F(AnswerTests, ADeletedAccountLeavesNothing) {
    const std::int64_t first = userId;
    Ask(Purchase(1));
    Ask(DeleteAccountRequest());
    EXPECT_EQ(refusal, 0);
    Ask(DeleteAccountRequest());
    EXPECT_EQ(refusal, 401) << "the session has ended";
    // Looked up before the device signs in again, because that would make a new account for it.
    EXPECT_EQ(engine::ReadFile(PlayersFile())->find("device-1"), std::string::npos);
    SignIn("device-1");
    EXPECT_NE(userId, first);
    // The full sum, not 4'800, so nothing of the earlier purchase has survived.
    EXPECT_EQ(Coins(), 5'000);
}

TEST_F(AnswerTests, AProviderLeadsToItsAccountsAndToNoOther) {
    const std::int64_t first = userId;
    MobileLoginApiRequest login;
    login.DeviceId = "device-1";
    // The same token is used from here on. Once it has joined the first account, it leads there
    // from any device.
    login.Profiles = {{"secret", LoginType::Facebook, {}}};
    EXPECT_EQ(Ask(login).UserId, first) << "it joins the guest's account";

    SignIn("device-2");
    const std::int64_t second = userId;
    SignIn("device-3");
    login.DeviceId = "device-2";
    // First nobody is chosen, then the account of device-3, which belongs to neither the token nor
    // device-2. Both get the same question back, with the two accounts that may be chosen.
    for (const std::optional<std::int64_t> chosen : {std::optional<std::int64_t>(), std::optional(userId)}) {
        login.SelectedProfile = chosen;
        const Login choice = Ask(login);
        EXPECT_EQ(choice.Guid, "00000000-0000-0000-0000-000000000000");
        ASSERT_EQ(choice.Profiles.size(), 2);
        // The sum is compared because the order of the two doesn't matter.
        EXPECT_EQ(choice.Profiles[0].UserId + choice.Profiles[1].UserId, first + second);
    }
    login.SelectedProfile = first;
    EXPECT_EQ(Ask(login).UserId, first);
    // Without a choice the earlier one must still hold, so the answer is an account and no longer
    // a question.
    login.SelectedProfile.reset();
    EXPECT_EQ(Ask(login).UserId, first) << "nobody is asked at every start";
    login.Profiles.push_back({"another", LoginType::GoogleGameServices, {}});
    EXPECT_EQ(Ask(login).Profiles.size(), 2) << "that is another question";
    login.Profiles.pop_back();
    // Signing in as a guest withdraws the remembered choice, and the same login asks again.
    SignIn("device-2");
    EXPECT_EQ(Ask(login).Profiles.size(), 2) << "a guest may choose anew";
    // A token that no account has joined opens nothing of its own, so the device's account is what
    // remains.
    login.Profiles[0].AccessToken = "guessed";
    EXPECT_EQ(Ask(login).UserId, second);
    // The token must not be readable in the file of players.
    EXPECT_EQ(engine::ReadFile(PlayersFile())->find("secret"), std::string::npos);

    Run("switch practiceaccounts off");
    login.Profiles[0].AccessToken = "clover";
    Ask(login);
    EXPECT_EQ(refusal, 403) << "anybody could say so";
}

TEST_F(AnswerTests, AnAccountThatOnlyAProviderKnowsOutlivesItsRevocation) {
    MobileLoginApiRequest login;
    login.DeviceId = "device-1";
    login.Profiles = {{"basil", LoginType::Facebook, {}}};
    // This token already has an account, so the first login is a question and its last profile is
    // that older account. The second login chooses it.
    const std::int64_t older = Ask(login).Profiles.back().UserId;
    login.SelectedProfile = older;
    // The revocation applies to whoever holds the current session, so the session of the older
    // account has to be taken up first.
    SessionGuid(Ask(login).Guid);
    Ask(RevokePermissionsRequest());
    EXPECT_EQ(Ask(login).UserId, older) << "its coins would be out of reach";
    GuestLoginRequest nobody;
    Ask(nobody);
    EXPECT_EQ(refusal, 400) << "no device leads there";
}

TEST_F(AnswerTests, ItemsArePaidOnceAndOnlyWhenThereAreCoins) {
    const PurchaseVirtualItemRequest clover = Purchase(31);
    EXPECT_TRUE(Ask(clover).Success);
    // The item costs 250: 5'000 less 250 is 4'750. The second request succeeds as well but takes
    // nothing.
    EXPECT_EQ(events.UpdCoins->Wallet, 4'750);
    EXPECT_TRUE(Ask(clover).Success);
    EXPECT_EQ(Coins(), 4'750) << "the client has only asked again";

    SelectVirtualItemRequest select;
    select.ItemID = 31;
    select.Use = true;
    Ask(select);
    const auto stock = Ask(GetStoreItemsRequest()).StoreItems;
    const auto found = std::ranges::find(stock, 31, &itemstore::StoreItem::ID);
    EXPECT_EQ(found->UsesLeft, 5);
    EXPECT_EQ(found->State, ItemState::Equipped);

    Run("coins 100");
    // Each of these has to be refused for a purse of 100, and the sum after the loop shows that no
    // refusal took a coin.
    for (const int item : {1, 5, 6, 99, -1}) {
        Ask(Purchase(item));
        EXPECT_NE(refusal, 0) << item;
    }
    EXPECT_EQ(Coins(), 100);
}

TEST_F(AnswerTests, NobodyStaysWithAnEmptyPurse) {
    // The command sets the purse and doesn't add to it. Help comes with the request for the flow,
    // so the coins are counted after that.
    const auto comeBackWith = [this](const std::string& coins) {
        Run("coins " + coins);
        Ask(GetFeaturedQueueRequest());
        return Coins();
    };
    Run("switch coinstore off");
    EXPECT_EQ(comeBackWith("100"), 100);
    // The limit lies at 100. One coin less brings 1'000, which makes 1'099.
    EXPECT_EQ(comeBackWith("99"), 1'099);
    // 1'099 less 1'050 leaves 49, far below the limit, but the coins at stake count as the
    // player's own.
    Stake(*server->players.Find(userId), 1'050);
    Ask(GetFeaturedQueueRequest());
    EXPECT_EQ(Coins(), 49) << "the rest lies on a table";
    Run("switch coinstore on");
    EXPECT_EQ(comeBackWith("99"), 99) << "coins can be bought";
}

TEST_F(AnswerTests, ATransactionIsDeliveredOnce) {
    MobilePaymentReportRequest report;
    report.ItemId = "coins.1200000";
    report.TransactionId = "1";
    report.Receipt = R"({\"productId\":\"coins.1200000\",\"orderId\":\"1\"})";
    report.Test = true;
    EXPECT_FALSE(Ask(report).Success) << "the shop knows nothing of it";

    PracticePaymentRequest payment;
    // What is bought is the second item of the store, while the report goes on naming another. The
    // coins must follow the payment and not the report.
    payment.ProductId = Ask(TryGetStoreRequest()).Data->Items[1].ItemProductId;
    report.TransactionId = Ask(payment).Payments.at(0).TransactionId;
    SignIn("device-2");
    EXPECT_FALSE(Ask(report).Success) << "somebody else has paid";
    // The refused report has given device-2 nothing, and the transaction can still be used by the
    // account that paid.
    EXPECT_EQ(Coins(), 5'000);
    SignIn("device-1");
    EXPECT_TRUE(Ask(report).IsFirst);
    // Another time makes this a different request, so only the transaction's number can tell that
    // it was settled before. It succeeds but adds nothing: 5'000 and 18'000 make 23'000.
    report.Time += "0";
    EXPECT_TRUE(Ask(report).Success);
    EXPECT_EQ(Coins(), 23'000) << "what was paid for, once, whatever the client says";
}

TEST_F(AnswerTests, WhileASaleRunsTheStoreGivesAsMuchForThePrice) {
    const auto cheapest = [this] { return Ask(TryGetStoreRequest()).Data->Items[0]; };
    // The purse has to be nearly empty before the store is asked, as that is what starts the sale.
    Run("coins 99");
    PracticePaymentRequest payment;
    payment.ProductId = cheapest().ItemProductId;
    MobilePaymentReportRequest report;
    report.TransactionId = Ask(payment).Payments.at(0).TransactionId;
    EXPECT_TRUE(Ask(report).Success);
    // 99 and 9'000. After this payment the cheapest item shows its usual 5'000 again.
    EXPECT_EQ(Coins(), 9'099) << "as in the sale for empty purses";
    EXPECT_EQ(cheapest().Amount, 5'000) << "that one is over";
}

TEST_F(AnswerTests, ExperienceBringsLevelsCoinsAndBoards) {
    XpActionRequest action;
    action.ActionId = Ask(GetSegmentedXpRules()).at(0).Id;
    action.Count = 100;
    Ask(action);
    EXPECT_EQ(refusal, 403) << "without its key anybody could ask";
    // Made last, because the key is worked out from the action as it stands, with its id and count
    // filled in.
    action.ActionKey = ActionKey(action);
    Ask(action);
    EXPECT_TRUE(events.UpdXp);
    const auto messages = Ask(GetXPMessages()).Messages;
    ASSERT_FALSE(messages.empty());
    EXPECT_EQ(messages[0].Type, "LevelUp");
    EXPECT_EQ(messages.back().Type, "LevelUnlock");
    EXPECT_EQ(messages.back().LevelId, "2") << "not the card room, which opens with it";
    EXPECT_EQ(Ask(GetXPRequest()).PlayerLevel, messages[0].Level);
    // One level was gained, and its bonus is paid once, on top of the first 5'000.
    EXPECT_EQ(Coins(), 5'000 + messages[0].Bonus);
}

TEST_F(AnswerTests, TheMatchThatBringsALevelOpensWhatComesWithIt) {
    // Just short of the next level, so that a single won match reaches it.
    Run("xp 590");
    Ask(GetXPRequest());
    EXPECT_TRUE(events.QuestsUnlocked && !events.MiniGamesUnlocked);
    Finish(*server, *server->players.Find(userId), {.boardId = 1, .isWon = true});
    // The news travels with an answer, so something has to be asked after the match before the
    // event can be seen.
    Ask(GetXPRequest());
    EXPECT_TRUE(events.MiniGamesUnlocked);
}

}  // namespace game::practice
