#include <algorithm>

#include "backend/records/ChatConfigSection.h"
#include "backend/records/ChatSettingTO.h"
#include "backend/records/ContactUsUrl.h"
#include "backend/requests/GetChatConfig.h"
#include "backend/requests/GetChatSettingsRequest.h"
#include "backend/requests/GetContactUsURL.h"
#include "backend/requests/SetChatSoundEffectsSettings.h"
#include "backend/requests/SetMusicSettings.h"
#include "backend/requests/SetSoundEffectsSettings.h"
#include "backend/requests/SwitchEmojiChatRequest.h"
#include "practice/Preferences.h"
#include "server/Answer.h"
#include "server/PracticeServer.h"
#include "server/answers/Messages.h"

namespace game::practice {

static const Answer<SetMusicSettings> music([](Call& call, const SetMusicSettings& request) {
    call.player->Get<Preferences>().Music = request.Enabled;
});

static const Answer<SetSoundEffectsSettings> sounds([](Call& call, const SetSoundEffectsSettings& request) {
    call.player->Get<Preferences>().Sounds = request.Enabled;
});

static const Answer<SetChatSoundEffectsSettings> chatSound([](Call& call, const SetChatSoundEffectsSettings& request) {
    call.player->Get<Preferences>().ChatSound = request.Enabled;
});

static const Answer<SwitchEmojiChatRequest> chat([](Call& call, const SwitchEmojiChatRequest& request) {
    call.player->Get<Preferences>().Chat = request.Enabled;
});

static const Answer<GetChatConfig> chatConfig([](Call& call, const GetChatConfig&) {
    return ChatConfigSection{120, call.player->Get<Preferences>().ChatSound, longestMessage};
});

static const Answer<GetChatSettingsRequest> emojis([](Call& call, const GetChatSettingsRequest&) {
    ChatSettingTO settings;
    for (const ChatEmojiType emoji : ValuesOf<ChatEmojiType>()) {
        if (emoji == ChatEmojiType::None) continue;
        std::string name = ToText(emoji);
        std::ranges::transform(name, name.begin(), [](unsigned char letter) { return std::tolower(letter); });
        settings.Emojis.push_back({emoji, call.server.http.url() + "/art/emoji/" + name + ".png"});
    }
    settings.Status = "ok";
    return settings;
});

static const Answer<GetContactUsURL> contact([](Call&, const GetContactUsURL&) {
    return ContactUsUrl{"mailto:innkeeper@pipvale.example", "ok"};
});

}  // namespace game::practice
