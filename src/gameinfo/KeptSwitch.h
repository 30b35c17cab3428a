#pragma once

#include <optional>

#include "backend/Ask.h"
#include "engine/Log.h"

namespace game {

/// A switch that the server keeps for the next time. It hears of one change after the other, so that the last one
/// counts.
template <class TRequest>
class KeptSwitch {
public:
    explicit KeptSwitch(Contexts& contexts) : _contexts(contexts) {}

    /// Each frame. What it shows first has come from the server.
    void Follow(bool isOn) {
        if (!_known) _known = isOn;
        if (_isSaving || _known == isOn) return;
        _isSaving = true;
        const auto onEnd = [this, isOn] {
            _isSaving = false;
            _known = isOn;
        };
        _answer = SendPatiently(_contexts, TRequest{.Enabled = isOn})([](const auto&) {}, engine::LogFailure, onEnd);
    }

private:
    Contexts& _contexts;
    std::optional<bool> _known;
    bool _isSaving = false;
    engine::Subscription _answer;
};

}  // namespace game
