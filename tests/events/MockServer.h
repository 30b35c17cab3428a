#pragma once

#include "backend/records/LuckyHeistLevelConfigurationResponse.h"
#include "events/lucky_heist/module/ILuckyHeistService.h"
#include "util/DateTime.h"

namespace game {
struct LuckyHeistConfigurationResponse;
}

namespace game::luckyheist {

/// Plays the server's part where there is none.
class MockServer final : public ILuckyHeistService {
public:
    int FeatureUnlockLevel = 1, PlayerLevel = 1;
    /// Of the event.
    DateTime End;
    int PlayerResourceAmount = 0;
    struct PricedLevel : LuckyHeistLevelConfigurationResponse {
        int EntryCost = 0;
    };
    std::vector<PricedLevel> Levels;
    /// Among the levels. After the last one it begins again.
    int CurrentLevel = 0;

    /// Seconds until it answers; at the soonest it does in the next frame. Nobody waits longer than the timeout.
    double Delay = .2, ClientTimeout = 8;

    std::shared_ptr<const LuckyHeistResponse> GetConfig() override;
    void SendOpenLevel(Callback<LuckyHeistOpenLevelResponse> callback) override;
    void SendClick(std::vector<LuckyHeistCardState> currentLevelMap,
                   Callback<LuckyHeistOpenedCardResponse> callback) override;
    void SendBI(const std::string& name, const std::string& type, const std::string& subtype, int amount,
                BIAttributes attributes) override;

private:
    template <class TResponse>
    void Answer(const Callback<TResponse>& callback, TResponse response) const;
    std::shared_ptr<LuckyHeistConfigurationResponse> Configuration() const;
    LuckyHeistOpenedCardResponse Click(const std::vector<LuckyHeistCardState>& claimed);
};

}  // namespace game::luckyheist
