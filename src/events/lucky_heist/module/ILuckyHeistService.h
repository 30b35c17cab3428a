#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace game {
class BIAttributes;
struct LuckyHeistCardState;
struct LuckyHeistOpenLevelResponse;
struct LuckyHeistOpenedCardResponse;
struct LuckyHeistResponse;
}  // namespace game

namespace game::luckyheist {

/// The heist's way to the server. Each call is answered once, on the main thread; with null if it has failed.
class ILuckyHeistService {
public:
    template <class TResponse>
    using Callback = std::function<void(std::shared_ptr<const TResponse> response)>;

    /// How the event stands, with the time that is left now. Null when nobody has told yet.
    virtual std::shared_ptr<const LuckyHeistResponse> GetConfig() = 0;
    /// Pays for the level and goes in.
    virtual void SendOpenLevel(Callback<LuckyHeistOpenLevelResponse> callback) = 0;
    /// All cards of the level, with the safe of the one that has just been seen.
    virtual void SendClick(std::vector<LuckyHeistCardState> currentLevelMap,
                           Callback<LuckyHeistOpenedCardResponse> callback) = 0;
    virtual void SendBI(const std::string& name, const std::string& type, const std::string& subtype, int amount,
                        BIAttributes attributes) = 0;

protected:
    ~ILuckyHeistService() = default;
};

}  // namespace game::luckyheist
