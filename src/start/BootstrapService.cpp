/*
 * Spreads the bootstrap answer over the game: consent data to the GDPR service, login choices to
 * its own fields, the asset address to the preferences. Then it raises the Plugins flag that other
 * systems wait for and reports the event to the anonymous analytics.
 */
#include "start/BootstrapService.h"

#include "app/EngineServices.h"
#include "backend/records/GdprData.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/Plugins.h"
#include "platform/plugins/GdprService.h"
#include "start/AppManagerUtils.h"
#include "util/Enum.h"

namespace game {

BootstrapService::BootstrapService(Contexts& contexts, AppManagerUtils& appUtils)
    : _contexts(contexts), _appUtils(appUtils), _networkChecker(contexts, appUtils.Bootstrap.Request()) {}

void BootstrapService::Initialize() {
    _networkChecker.StartConnectionCheck();
    // Listens first, because Initialize() may hand over a stored answer before it returns.
    _answer = _appUtils.Bootstrap.BootstrapLoaded([this](const BootstrapConfig& config) { OnBootstrapLoaded(config); });
    _appUtils.Bootstrap.Initialize();
}

void BootstrapService::OnBootstrapLoaded(const BootstrapConfig& config) {
    GdprService& consent = *_contexts.plugins().gdprService();
    consent.GdprData = config.Gdpr;
    SilentLoginEnabled = config.SilentLoginEnabled;
    // An empty list from the server means all login types, not none.
    LoginProviders = config.LoginProviders.empty() ? ValuesOf<LoginType>() : config.LoginProviders;
    _contexts.dI().playerPrefs()->SetString("assetBundle_url_key", config.AssetsUrl);
    // Comes after the data above, so that systems that wake on this flag find it in place.
    _contexts.plugins().isBootstrapInitialized(true);
    _networkChecker.OnServerReached();
    const FbPermissionsPopupType asked =
        consent.isDue() ? consent.GetFbPermissionsPopupType() : FbPermissionsPopupType::None;
    _appUtils.AnonymousAnalytics.SendAnonymousBi("bootstrap_response", ToText(asked));
}

}  // namespace game
