/*
 * Answers the client's request for its configuration by letting registered functions fill one
 * shared record. Each ConfigPart adds its function to a list as it is constructed, and the answer
 * runs that list for the calling player. The general part here sets the addresses, preferences and
 * timings that belong to no feature. Data for the wheel and the static domains is added last,
 * beside the filled record.
 */
#include "server/answers/Configuration.h"

#include "backend/records/ConfigSignature.h"
#include "backend/records/Custom.h"
#include "backend/records/CustomInitInfo.h"
#include "backend/records/ExtraArgs.h"
#include "backend/records/FPSMeasurement.h"
#include "backend/records/GameplayConfig.h"
#include "backend/records/Opponent.h"
#include "backend/records/Popups.h"
#include "backend/records/Promotion.h"
#include "backend/records/RateUs.h"
#include "backend/records/RootObject.h"
#include "backend/records/Settings.h"
#include "backend/records/UserInfo.h"
#include "backend/requests/GetConfigRequest.h"
#include "practice/Preferences.h"
#include "practice/Session.h"
#include "server/Answer.h"
#include "server/PracticeServer.h"
#include "server/answers/SpinWheel.h"

namespace game::practice {

static auto& Parts() {
    // Being local, the list is built on first use, so a static ConfigPart in another source file
    // can register before this file's own statics are ready.
    static std::vector<std::function<void(Call&, ConfigSignature&)>> parts;
    return parts;
}

// The object keeps nothing itself: the function stays in the list, so whatever it captures must
// live as long as the program.
ConfigPart::ConfigPart(std::function<void(Call&, ConfigSignature&)> fill) { Parts().push_back(std::move(fill)); }

static const ConfigPart general([](Call& call, ConfigSignature& config) {
    const auto& preferences = call.player->Get<practice::Preferences>();
    const std::string url = call.server.http.url();
    config.CdnUrl = url;
    config.ExtraArgs = std::make_shared<ExtraArgs>();
    config.ExtraArgs->UserId = call.player->id();
    config.ExtraArgs->FPSMeasurement = std::make_shared<FPSMeasurement>(FPSMeasurement{
        .FrameRateMinValue = 25, .EmergencyReportTimeout = 3, .LimitPerPeriod = 1, .PeriodDuration = 60});
    config.Gameplay = std::make_shared<GameplayConfig>(GameplayConfig{secondsOfFirstMoves, preferences.Chat});
    config.Opponent = std::make_shared<Opponent>();
    config.Opponent->TimerDelay = 10000;
    config.Settings = std::make_shared<Settings>();
    config.Settings->MusicEnabled = preferences.Music;
    config.Settings->SoundsEnabled = preferences.Sounds;
    config.Settings->LogSettings = "(Exception Full)";
    config.Settings->PrivacyPolicy = url + "/pages/privacy.html";
    config.Settings->DeleteAccountUrl =
        url + "/pages/delete-account.html?api_token=" + call.player->Get<practice::Session>().Guid;
});

static const Answer<GetConfigRequest> configuration([](Call& call, const GetConfigRequest&) {
    RootObject root;
    root.Config = std::make_shared<ConfigSignature>();
    root.Config->UserInfo = std::make_shared<UserInfo>();
    root.Config->Popups = std::make_shared<Popups>();
    // UserInfo and Popups must exist by now, since parts write into them unchecked. The order
    // across source files isn't fixed, so no part may count on what another has filled.
    for (const auto& fill : Parts()) fill(call, *root.Config);
    root.CustomInitInfo = std::make_shared<CustomInitInfo>();
    root.CustomInitInfo->Custom = std::make_shared<Custom>();
    root.CustomInitInfo->Custom->OpenWheel = HasFreeSpin(*call.player);
    root.CustomInitInfo->Custom->AppUrl = call.server.http.url() + "/pages/update.html";
    root.CustomInitInfo->MainStaticDomain = call.server.http.url();
    root.CustomInitInfo->SecondaryStaticDomain = call.server.http.url();
    return root;
});

}  // namespace game::practice
