/*
 * Compares the version of the terms that the server names with the one the player last agreed to,
 * kept in the player preferences. GdprData decides which of two versions counts: the ToS one for a
 * popup of type ToS, the GDPR one otherwise. Agreeing writes the preferences first and then raises
 * the flag in the Plugins context.
 */
#include "platform/plugins/GdprService.h"

#include "app/EngineServices.h"
#include "backend/records/GdprData.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/Plugins.h"
#include "util/Format.h"
#include "util/PlayerPrefsEnum.h"

namespace game {

bool GdprService::isAccepted() const {
    if (!_useAcceptanceRules) return true;
    // The server's own verdict comes first: Accepted, or Show being false, settles it before
    // versions are compared.
    if (GdprData && (GdprData->Accepted || !GdprData->Show)) return true;
    const std::string version = CurrentVersion();
    // With no version to compare, consent counts for this run alone. Otherwise having agreed to
    // version 3 doesn't cover version 4.
    return version.empty() ? _isAcceptedInThisRun : version == AcceptedVersion();
}

void GdprService::ApplyCurrentVersionAsAccepted() {
    if (GdprData) {
        IPlayerPrefsService& preferences = *_contexts.dI().playerPrefs();
        // A terms-only popup leaves the stored GDPR version as it was, so agreeing to the terms
        // doesn't pass for the wider consent.
        if (!isTermsOnly()) preferences.SetString(PlayerPrefsEnum::GdprVersionKey, GdprData->V);
        preferences.SetString(PlayerPrefsEnum::ToSVersionKey, GdprData->TosV);
    }
    _isAcceptedInThisRun = true;
    _contexts.plugins().isGdprAccepted(true);
}

FbPermissionsPopupType GdprService::GetFbPermissionsPopupType() const {
    return GdprData ? GdprData->Type : FbPermissionsPopupType::None;
}

std::string GdprService::GetTitleText() const { return GdprData ? GdprData->Title : ""; }
std::string GdprService::GetDescriptionText() const { return GdprData ? GdprData->Description : ""; }
std::string GdprService::GetPolicyText() const { return GdprData ? GdprData->Policy : ""; }
std::string GdprService::GetButtonText() const { return GdprData ? GdprData->Button : ""; }

void GdprService::SetDescriptionText(const std::string& text) {
    if (GdprData) GdprData->Description = text;
}

std::string GdprService::toString() const {
    return Format("AcceptedVersion: {0}, CurrentVersion: {1}, IsAcceptRequiredToContinue: {2}, IsAccepted: {3}",
                  AcceptedVersion(), CurrentVersion(), _useAcceptanceRules && (!GdprData || GdprData->Show),
                  isAccepted());
}

std::string GdprService::CurrentVersion() const {
    if (!GdprData) return "";
    return isTermsOnly() ? GdprData->TosV : GdprData->V;
}

std::string GdprService::AcceptedVersion() const {
    return _contexts.dI().playerPrefs()->GetString(isTermsOnly() ? PlayerPrefsEnum::ToSVersionKey
                                                                 : PlayerPrefsEnum::GdprVersionKey);
}

}  // namespace game
