/*
 * Plays a sign-in service with a list of people from the practice server and a page to choose
 * from. The chosen person's id and name are kept in the player preferences, under separate keys
 * for each login type, and Current reads them back. Signing in and inviting share the same page,
 * while Recall compares the stored id with a fresh list.
 */
#include "platform/identity/PracticeAccounts.h"

#include "app/BuildSettings.h"
#include "app/EngineServices.h"
#include "backend/Ask.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "engine/scene/View.h"
#include "multiplayer/social/Share.h"
#include "platform/identity/PracticePeopleRequest.h"
#include "platform/identity/PracticePeopleView.h"
#include "platform/identity/PracticePostRequest.h"
#include "popups/Bubbles.h"
#include "popups/CommonPopups.h"
#include "util/Enum.h"

namespace game {

using People = std::vector<PracticePerson>;

/// Null when the service doesn't answer.
static void FindPeople(Contexts& contexts, std::function<void(const People* people)> use) {
    AskAndWait(
        contexts, PracticePeopleRequest(), [use](const auto* answer) { use(answer ? &answer->People : nullptr); },
        SecondsToWait);
}

/// The page may be long on its way: nobody sits down meanwhile.
static void Choose(Contexts& contexts, const std::string& question, const std::string& self,
                   PracticePeopleView::OnChoice onChoice) {
    ShowWaiting(contexts.popup(), true);
    FindPeople(contexts, [=, &contexts](const People* people) {
        ShowWaiting(contexts.popup(), false);
        // Callers get the same null as when the player cancels, so they have one case to handle;
        // the bubble makes the difference for the player.
        if (!people) {
            ShowFailureBubble(contexts.popup());
            return onChoice(nullptr);
        }
        // A copy, because the list is const and belongs to the answer, while the player's own
        // entry has to come out of it.
        People others = *people;
        std::erase_if(others, [&](const PracticePerson& person) { return person.Id == self; });
        engine::LoadView("popups/PracticePeople").GetComponent<PracticePeopleView>()->Ask(question, others, onChoice);
    });
}

/// Only some devices have each of them.
bool PracticeAccounts::isAvailable() const {
    const BuildPlatform platform = BuildSettings::CurrentPlatform();
    // Apple's sign-in is offered on iOS alone and Google's game services on Android alone; the
    // other types are available everywhere.
    if (_type == LoginType::AppleSignIn) return platform == BuildPlatform::iOS;
    return _type != LoginType::GoogleGameServices || platform == BuildPlatform::Android;
}

std::string PracticeAccounts::Key(const char* what) const { return "Practice" + ToText(_type) + what; }

std::optional<Identity> PracticeAccounts::Current() const {
    const IPlayerPrefsService& preferences = *_contexts.dI().playerPrefs();
    // The key of the id alone decides whether somebody is signed in.
    if (!preferences.HasKey(Key("Id"))) return {};
    return Identity{preferences.GetString(Key("Id")), preferences.GetString(Key("Name"))};
}

/// Without an answer the player is still who they were: otherwise the game would begin with the guest's purse.
void PracticeAccounts::Recall(Callback callback) {
    // With nobody signed in the callback is called at once, without a request.
    if (!Current()) return callback({});
    FindPeople(_contexts, [this, callback](const People* people) {
        // Read again, because the player may have signed out or changed while the request ran.
        // With "7" stored, a list of 3 and 7 keeps the player, a list of 3 and 4 signs them out,
        // and no list at all keeps them.
        const std::optional<Identity> known = Current();
        if (!known || !people || std::ranges::count(*people, known->Token, &PracticePerson::Id)) return callback(known);
        SignOut();
        callback({});
    });
}

void PracticeAccounts::SignIn(Callback callback) {
    const auto onChoice = [this, callback](const PracticePerson* person) {
        // Declining leaves whatever identity was stored before untouched.
        if (!person) return callback({});
        IPlayerPrefsService& preferences = *_contexts.dI().playerPrefs();
        preferences.SetString(Key("Id"), person->Id);
        preferences.SetString(Key("Name"), person->Name);
        callback(Current());
    };
    Choose(_contexts, "Who are you here? Nobody needs a password.", "", onChoice);
}

void PracticeAccounts::SignOut() {
    // These must be the same keys that SignIn writes, or a part of the old identity would stay
    // behind.
    for (const char* what : {"Id", "Name"}) _contexts.dI().playerPrefs()->DeleteKey(Key(what));
}

void PracticeAccounts::Invite(const Invitation& invitation, std::function<void(const std::string& friends)> callback) {
    const std::optional<Identity> self = Current();
    // The page yields one person, so at most one friend is reported. The player's own id goes
    // along to keep them out of the choice.
    Choose(_contexts, invitation.Title, self ? self->Token : "",
           [callback](const PracticePerson* person) { callback(person ? person->Id : ""); });
}

void PracticeAccounts::Post(const Share& share) { Tell(_contexts, PracticePostRequest{share.Event, share.Details}); }

}  // namespace game
