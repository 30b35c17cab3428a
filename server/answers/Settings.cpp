/*
 * Stores a player's choice for music and for sound effects in Preferences, where the changed field
 * is the whole effect of the request, and answers the question for a contact address with a fixed
 * mail link.
 */
#include "backend/records/ContactUsUrl.h"
#include "backend/requests/GetContactUsURL.h"
#include "backend/requests/SetMusicSettings.h"
#include "backend/requests/SetSoundEffectsSettings.h"
#include "practice/Preferences.h"
#include "server/Answer.h"
#include "server/PracticeServer.h"

namespace game::practice {

static const Answer<SetMusicSettings> music([](Call& call, const SetMusicSettings& request) {
    call.player->Get<Preferences>().Music = request.Enabled;
});

static const Answer<SetSoundEffectsSettings> sounds([](Call& call, const SetSoundEffectsSettings& request) {
    call.player->Get<Preferences>().Sounds = request.Enabled;
});

static const Answer<GetContactUsURL> contact([](Call&, const GetContactUsURL&) {
    return ContactUsUrl{"mailto:innkeeper@pipvale.example", "ok"};
});

}  // namespace game::practice
