/*
 * Turns the vault's raw numbers into what its views show: a share, a full flag and a time text.
 */
#include "economy/vault/Vault.h"

#include "contexts/PlayerData.h"
#include "util/TimeSpan.h"

namespace game {

float VaultFill(const VaultInfoComponent& vault) {
    // The casts keep the fraction, so 150 of 200 gives 0.75. A capacity of 0 gives 0 instead of a
    // division by zero.
    return vault.Capacity > 0 ? static_cast<float>(vault.Progress) / static_cast<float>(vault.Capacity) : 0;
}

bool IsFull(const VaultInfoComponent& vault) { return vault.Capacity > 0 && vault.Progress >= vault.Capacity; }

std::string VaultTime(const TimeToVaultExpireComponent& time, bool isShort) {
    if (time.TimeLeft <= 0) return "0s";
    const TimeSpan left = TimeSpan::FromSeconds(static_cast<double>(time.TimeLeft));
    return isShort ? FormatTimeSpanShortDHMS(left) : FormatTimeSpanDHMS(left);
}

}  // namespace game
