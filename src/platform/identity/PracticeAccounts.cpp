#include "platform/identity/PracticeAccounts.h"

#include "app/BuildSettings.h"
#include "app/EngineServices.h"
#include "backend/http/IRequestManager.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "engine/scene/View.h"
#include "platform/identity/PracticePeopleRequest.h"
#include "platform/identity/PracticeSignInView.h"
#include "util/Enum.h"

namespace game {

/// Only some devices have each of them.
bool PracticeAccounts::isAvailable() const {
    const BuildPlatform platform = BuildSettings::CurrentPlatform();
    if (_type == LoginType::AppleSignIn) return platform == BuildPlatform::iOS;
    return _type != LoginType::GoogleGameServices || platform == BuildPlatform::Android;
}

std::string PracticeAccounts::Key(const char* what) const { return "Practice" + ToText(_type) + what; }

std::optional<Identity> PracticeAccounts::Current() const {
    const IPlayerPrefsService& preferences = *_contexts.dI().playerPrefs();
    if (!preferences.HasKey(Key("Id"))) return {};
    return Identity{preferences.GetString(Key("Id")), preferences.GetString(Key("Name"))};
}

void PracticeAccounts::SignIn(Callback callback) {
    const auto onChoice = [this, callback](const PracticePerson* person) {
        if (!person) return callback({});
        IPlayerPrefsService& preferences = *_contexts.dI().playerPrefs();
        preferences.SetString(Key("Id"), person->Id);
        preferences.SetString(Key("Name"), person->Name);
        callback(Current());
    };
    const auto onAnswer = [onChoice](const Request<PracticePeopleRequest>& answered) {
        if (answered.isRefused()) return onChoice(nullptr);
        engine::LoadView("popups/PracticeSignIn")
            .GetComponent<PracticeSignInView>()
            ->Ask(answered.Response.People, onChoice);
    };
    const auto onFailure = [onChoice](std::exception_ptr) { onChoice(nullptr); };
    _people = _contexts.dI().requestManager()->Send(PracticePeopleRequest())(onAnswer, onFailure);
}

void PracticeAccounts::SignOut() {
    for (const char* what : {"Id", "Name"}) _contexts.dI().playerPrefs()->DeleteKey(Key(what));
}

}  // namespace game
