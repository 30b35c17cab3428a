#pragma once

#include "events/lucky_heist/module/ILuckyHeistService.h"

namespace game {

class Contexts;

/// Answers the heist from what the game knows of the event, and from the server.
class LuckyHeistService final : public luckyheist::ILuckyHeistService {
public:
    explicit LuckyHeistService(Contexts& contexts) : _contexts(contexts) {}

    std::shared_ptr<const LuckyHeistResponse> GetConfig() override;
    void SendOpenLevel(Callback<LuckyHeistOpenLevelResponse> callback) override;
    void SendClick(std::vector<LuckyHeistCardState> currentLevelMap,
                   Callback<LuckyHeistOpenedCardResponse> callback) override;
    void SendBI(const std::string& name, const std::string& type, const std::string& subtype, int amount,
                BIAttributes attributes) override;

private:
    Contexts& _contexts;
};

}  // namespace game
