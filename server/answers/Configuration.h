#pragma once

#include <functional>

namespace game {
struct ConfigSignature;
}

namespace game::practice {

struct Call;

/// For each move, until a player has finished the first match.
constexpr int secondsOfFirstMoves = 90;

/// What a feature tells the client after the login. It stands beside the feature's answers; only UserInfo and Popups,
/// which several features fill, are there before.
///
///     static const ConfigPart vault([](Call& call, ConfigSignature& config) {
///         config.VaultData = std::make_shared<VaultData>(VaultOf(*call.player));
///     });
class ConfigPart {
public:
    explicit ConfigPart(std::function<void(Call&, ConfigSignature&)> fill);
};

}  // namespace game::practice
