#include "economy/vault/Vault.h"

#include "contexts/PlayerData.h"
#include "util/TimeSpan.h"

namespace game {

float VaultFill(const VaultInfoComponent& vault) {
    return vault.Capacity > 0 ? static_cast<float>(vault.Progress) / static_cast<float>(vault.Capacity) : 0;
}

bool IsFull(const VaultInfoComponent& vault) { return vault.Progress >= vault.Capacity; }

std::string VaultTime(const TimeToVaultExpireComponent& time) {
    return FormatTimeSpan(TimeSpan::FromSeconds(std::max(0., static_cast<double>(time.TimeLeft))));
}

}  // namespace game
