#pragma once

#include "platform/mobile/IAttributionService.h"

namespace game {

class Contexts;

/// Stands for a company that can't be reached here. The practice server says what has led the player to the game; what
/// is counted goes into the log.
class PracticeAttribution final : public IAttributionService {
public:
    explicit PracticeAttribution(Contexts& contexts) : _contexts(contexts) {}

    void Initialize(std::int64_t playerId) override;
    void SetSessionParameter(const std::string& name, const std::string& value) override;
    void Track(const AttributionEvent& event) override;

private:
    Contexts& _contexts;
};

}  // namespace game
