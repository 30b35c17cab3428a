#pragma once

#include <memory>
#include <string>

#include "app/FbPermissionsPopupType.h"

namespace game {

class Contexts;
struct GdprData;

/// Whether the player has agreed to how the server treats personal data, and to what exactly. A new version of the text
/// needs a new consent.
class GdprService {
public:
    /// Without the rules nobody is asked.
    explicit GdprService(Contexts& contexts, bool useAcceptanceRules = true)
        : _contexts(contexts), _useAcceptanceRules(useAcceptanceRules) {}

    /// The server's texts and versions; null until it has answered.
    std::shared_ptr<game::GdprData> GdprData;

    bool isAccepted() const;
    /// Whether the player is to be asked. A server without texts has nothing to ask.
    bool isDue() const { return !GetDescriptionText().empty() && !isAccepted(); }
    /// Remembers that the player has agreed to the versions of now. Sets the flag GdprAccepted of the Plugins context,
    /// which lets a waiting login go on.
    void ApplyCurrentVersionAsAccepted();

    /// Which popup asks.
    FbPermissionsPopupType GetFbPermissionsPopupType() const;
    std::string GetTitleText() const;
    std::string GetDescriptionText() const;
    void SetDescriptionText(const std::string& text);
    std::string GetPolicyText() const;
    std::string GetButtonText() const;

    /// For the log.
    std::string toString() const;

private:
    bool isTermsOnly() const { return GetFbPermissionsPopupType() == FbPermissionsPopupType::ToS; }
    std::string CurrentVersion() const;
    std::string AcceptedVersion() const;

    Contexts& _contexts;
    bool _useAcceptanceRules;
    /// Counts when the server names no version that could be remembered.
    bool _isAcceptedInThisRun = false;
};

}  // namespace game
