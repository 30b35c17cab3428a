#include <algorithm>
#include <boost/algorithm/string/join.hpp>

#include "backend/records/ConfigSignature.h"
#include "backend/records/EventsUpdate.h"
#include "backend/records/Login.h"
#include "backend/records/Profile.h"
#include "backend/records/ProfileData.h"
#include "backend/records/UserInfo.h"
#include "backend/records/WalletData.h"
#include "backend/requests/DeleteAccountRequest.h"
#include "backend/requests/GuestLoginRequest.h"
#include "backend/requests/MobileLoginApiRequest.h"
#include "backend/requests/MobileRecentRecipientChunkRequest.h"
#include "backend/requests/RevokePermissionsRequest.h"
#include "backend/requests/SessionCloseRequest.h"
#include "backend/requests/SessionContinueRequest.h"
#include "engine/platform/Codecs.h"
#include "platform/identity/PracticePeopleRequest.h"
#include "practice/Account.h"
#include "practice/Experience.h"
#include "practice/Profile.h"
#include "practice/Session.h"
#include "practice/Wallet.h"
#include "server/Answer.h"
#include "server/Command.h"
#include "server/PracticeServer.h"
#include "server/answers/Configuration.h"
#include "server/answers/Messages.h"
#include "server/answers/Profile.h"
#include "server/answers/Switches.h"
#include "server/answers/Wallet.h"
#include "util/Enum.h"
#include "util/Guid.h"

namespace game::practice {

/// Gives the player a new session. Where the old one was, the player is asked where to go on.
static Login SignIn(PracticeServer& server, Player& player, std::vector<LoginType> types) {
    server.hubs.Cut(player);
    // The game was closed. Only a running match can be taken up again, and nobody waits in vain for another. Whoever
    // has asked for that may not even know that it has been granted.
    if (const Room* room = server.rooms.Find(player); room && !room->hasBegun()) server.rooms.Leave(player);
    auto& session = player.Get<Session>();
    session.Former = std::exchange(session.Guid, ToText(Guid::New()));
    Login login;
    login.Guid = session.Guid;
    login.UserId = player.id();
    login.ActiveProfiles = std::move(types);
    return login;
}

static Player& Create(PracticeServer& server, const std::string& deviceId) {
    if (deviceId.empty()) throw Refusal(400);
    Player& player = server.players.Create();
    player.Get<Account>().DeviceId = deviceId;
    Introduce(player);
    return player;
}

static Player* WithDevice(PracticeServer& server, const std::string& deviceId) {
    for (Player* player : server.players.All())
        if (player->Get<Account>().DeviceId == deviceId) return player;
    return nullptr;
}

static const Answer<GuestLoginRequest> guestLogin([](Call& call, const GuestLoginRequest& request) {
    if (request.DeviceId.empty()) throw Refusal(400);
    // Guests are asked anew when they sign in with a provider.
    for (Player* player : call.server.players.All()) {
        std::string& question = player->Get<Account>().ChosenBy;
        if (question.starts_with(request.DeviceId + ' ')) question.clear();
    }
    Player* player = WithDevice(call.server, request.DeviceId);
    return SignIn(call.server, player ? *player : Create(call.server, request.DeviceId), {LoginType::Guest});
});

namespace {

struct Person {
    const char *id, *name, *portrait;
};

}  // namespace

/// They have accounts at other services, as far as those are played here. The last has been at the inn before. Anybody
/// may say to be one of them, so they are at home only where nobody else comes.
constexpr Person people[] = {{"clover", "Clover", "hare"},
                             {"alder", "Alder", "owl"},
                             {"juniper", "Juniper", "squirrel"},
                             {"basil", "Basil", "bear"}};

static const Answer<PracticePeopleRequest> practicePeople([](Call& call, const PracticePeopleRequest&) {
    PracticePeople answer;
    if (!IsOn(call.server, "practiceaccounts")) return answer;
    for (const Person& person : people)
        answer.People.push_back(
            {person.id, person.name, call.server.http.url() + "/art/portraits/" + person.portrait + ".png"});
    return answer;
});

/// They come as soon as they are asked, and the inn thanks whoever has brought them.
static const Answer<MobileRecentRecipientChunkRequest> invited([](Call& call,
                                                                  const MobileRecentRecipientChunkRequest& request) {
    constexpr std::int64_t thanks = 500;
    auto& gifts = call.player->Get<practice::Wallet>().Gifts;
    for (const Person& person : people) {
        const std::string gift = std::string("friend ") + person.id;
        if (!std::ranges::count(request.Chunk, person.id) || std::ranges::count(gifts, gift)) continue;
        gifts.push_back(gift);
        SendReward(call.server, *call.player, {CoinsToCollect(call.server, thanks)}, CollectMessageType::Push,
                   std::string(person.name) + " has come", "friend");
    }
});

/// How an account remembers a provider's token, which is a secret.
static std::string KeyOf(const game::Profile& profile) {
    return ToText(profile.ProfileType) + ' ' + engine::Md5(profile.AccessToken);
}

static const ConfigPart facebook([](Call& call, ConfigSignature& config) {
    const std::vector<std::string>& logins = call.player->Get<Account>().Logins;
    for (const Person& person : people)
        if (std::ranges::count(logins, KeyOf({.AccessToken = person.id, .ProfileType = LoginType::Facebook})))
            config.UserInfo->FbId = person.id;
});

/// Whoever joins an account gives it a name and a face.
static void Introduce(Player& player, const game::Profile& login) {
    const auto person = std::ranges::find(people, login.AccessToken, &Person::id);
    if (person == std::end(people)) return;
    player.Get<practice::Profile>().Name = person->name;
    player.Get<practice::Profile>().Portrait = person->portrait;
}

static void WelcomeBack(PracticeServer& server, const game::Profile& login) {
    const Person& guest = std::end(people)[-1];
    const auto knows = [&](Player* player) { return std::ranges::count(player->Get<Account>().Logins, KeyOf(login)); };
    if (login.AccessToken != guest.id || std::ranges::any_of(server.players.All(), knows)) return;
    Player& player = server.players.Create();
    Introduce(player);
    Introduce(player, login);
    player.Get<Account>().Logins = {KeyOf(login)};
    player.Get<practice::Experience>().Level = 6;
    player.Get<practice::Wallet>().Coins = 18'000;
}

static ProfileData ToChoose(PracticeServer& server, Player& player, const MobileLoginApiRequest& request) {
    const UserDetails details = DetailsOf(server, player.id());
    const auto& account = player.Get<Account>();
    ProfileData choice{player.id(), details.AvatarUrl, details.Xp_level, details.Name, WalletOf(player).Coins, {}};
    if (account.DeviceId == request.DeviceId) choice.Types.push_back(LoginType::Guest);
    for (const game::Profile& profile : request.Profiles)
        if (std::ranges::count(account.Logins, KeyOf(profile))) choice.Types.push_back(profile.ProfileType);
    return choice;
}

/// A device and its providers may know several accounts; then the player chooses. Otherwise the providers join the
/// device's own account. There are no providers to ask here: a token is as good as its holder.
static const Answer<MobileLoginApiRequest> login([](Call& call, const MobileLoginApiRequest& request) {
    std::vector<std::string> logins;
    std::vector<LoginType> types{LoginType::Guest};
    for (const game::Profile& profile : request.Profiles) {
        if (profile.ProfileType == LoginType::Guest) continue;
        if (profile.AccessToken.empty()) throw Refusal(400);
        if (!IsOn(call.server, "practiceaccounts") && std::ranges::count(people, profile.AccessToken, &Person::id))
            throw Refusal(403);
        WelcomeBack(call.server, profile);
        logins.push_back(KeyOf(profile));
        types.push_back(profile.ProfileType);
    }

    std::vector<Player*> accounts;
    for (Player* player : call.server.players.All()) {
        const auto& account = player->Get<Account>();
        if ((!request.DeviceId.empty() && account.DeviceId == request.DeviceId) ||
            std::ranges::find_first_of(account.Logins, logins) != account.Logins.end())
            accounts.push_back(player);
    }
    if (accounts.empty()) accounts.push_back(&Create(call.server, request.DeviceId));
    if (accounts.size() == 1) {
        auto& known = accounts[0]->Get<Account>().Logins;
        for (const game::Profile& profile : request.Profiles) {
            if (profile.ProfileType == LoginType::Guest || std::ranges::count(known, KeyOf(profile))) continue;
            known.push_back(KeyOf(profile));
            Introduce(*accounts[0], profile);
        }
        return SignIn(call.server, *accounts[0], types);
    }
    // Nobody is asked the same at every start.
    const std::string question = request.DeviceId + ' ' + boost::algorithm::join(logins, " ");
    const auto chosen = std::ranges::find_if(accounts, [&](Player* player) {
        return request.SelectedProfile ? player->id() == *request.SelectedProfile
                                       : player->Get<Account>().ChosenBy == question;
    });
    if (chosen != accounts.end()) {
        for (Player* player : accounts) player->Get<Account>().ChosenBy = player == *chosen ? question : "";
        return SignIn(call.server, **chosen, types);
    }

    Login choice;
    choice.Guid = ToText(Guid());
    for (Player* player : accounts) choice.Profiles.push_back(ToChoose(call.server, *player, request));
    return choice;
});

static const Command elsewhere("elsewhere", "the player signs in on another device",
                               [](PracticeServer& server, Player& player, const Command::Words&) {
                                   SignIn(server, player, {});
                               });

/// Nobody loses what they have: an account that no device knows would be out of reach.
static const Answer<RevokePermissionsRequest> revoke([](Call& call, const RevokePermissionsRequest&) {
    auto& account = call.player->Get<Account>();
    const auto isRevoked = [](const std::string& login) { return login.starts_with(ToText(LoginType::Facebook)); };
    if (!account.DeviceId.empty() || !std::ranges::all_of(account.Logins, isRevoked))
        std::erase_if(account.Logins, isRevoked);
});

/// Nothing is kept of the player, who may come back as a new one.
static const Answer<DeleteAccountRequest> forget([](Call& call, const DeleteAccountRequest&) {
    call.server.rooms.Leave(*call.player);
    call.server.hubs.Cut(*call.player);
    *call.player = Player(StoredPlayer{call.player->id(), {}});
});

/// The player goes on where the request comes from, and hears what has happened meanwhile.
static const Answer<SessionContinueRequest> goOn([](Call& call, const SessionContinueRequest&) {
    auto& session = call.player->Get<Session>();
    if (session.Guid == call.session) return;
    std::swap(session.Guid, session.Former);
    call.server.hubs.Cut(*call.player);
    // Only the other device was told.
    ShowWallet(call.server, *call.player);
    auto& events = call.player->Get<EventsUpdate>();
    events.UpdXp = events.UpdStore = events.UpdViStore = true;
});

static const Answer<SessionCloseRequest> close([](Call& call, const SessionCloseRequest&) {
    auto& session = call.player->Get<Session>();
    (session.Guid == call.session ? session.Guid : session.Former).clear();
});

}  // namespace game::practice
