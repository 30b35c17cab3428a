#pragma once

#include <string>

/// What all views of the vault tell about it.
namespace game {

struct TimeToVaultExpireComponent;
struct VaultInfoComponent;

/// From 0 to 1.
float VaultFill(const VaultInfoComponent& vault);
bool IsFull(const VaultInfoComponent& vault);
/// "1d 2h 3m" until its end, or "1d 2h"; "0s" when its time is up.
std::string VaultTime(const TimeToVaultExpireComponent& time, bool isShort = false);

}  // namespace game
