#pragma once

#include <cstdint>

#include "ui/bubbles/BubbleViewBase.h"

namespace engine {
class Particles;
class Text;
}  // namespace engine

namespace game {

class ParticleMagnet;
class TransformTracker;

/// Points that a match has brought; a token of them flies to the progress that they count for.
class TokenBubbleView : public BubbleViewBase {
public:
    static const engine::ComponentClass type;

    void Activate(const PopupEntity& request) override;

private:
    virtual std::int64_t Amount() = 0;

    engine::Routine Fly();
    void Play(const char* sound);

    engine::Ref<engine::Text> _tokenAmountTxt;
    engine::Ref<ParticleMagnet> _magnet;
    engine::Ref<engine::Particles> _glow;
    engine::Ref<TransformTracker> _tracker;
};

}  // namespace game
