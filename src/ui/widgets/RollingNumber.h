#pragma once

#include <cstdint>
#include <string>

#include "engine/scene/Component.h"

namespace engine {
class Text;
}

namespace game {

/// An amount of coins in the text of its object, which counts up or down to the next one.
class RollingNumber final : public engine::Component {
public:
    static const engine::ComponentClass type;

    void Show(std::int64_t amount);
    void RollTo(std::int64_t amount);

private:
    void Write(std::int64_t amount);

    engine::Ref<engine::Text> _text;
    /// What stands before it.
    std::string _sign;
    float _seconds = .5f;
    std::int64_t _amount = 0;
    int _tween = 0;
};

}  // namespace game
