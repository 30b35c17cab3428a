/*
 * Declares the view that plays a practice film; Play takes the pictures and a callback that learns
 * whether they were all watched.
 */
#pragma once

#include <functional>
#include <vector>

#include "app/ViewBase.h"
#include "engine/rx/Subscription.h"

namespace engine {
class Button;
class Slider;
}  // namespace engine

namespace game {

class UrlImage;

/// A few pictures, one after the other.
class PracticeVideoView final : public ViewBase {
public:
    static const engine::ComponentClass type;

    void Play(std::vector<std::string> pictures, std::function<void(bool isWatched)> onEnd);

private:
    void OnEnabled() override;
    void Update();
    void End(bool isWatched);

    engine::Ref<UrlImage> _picture;
    engine::Ref<engine::Slider> _left;
    engine::Ref<engine::Button> _leave;
    engine::Subscriptions _subscriptions;
    std::vector<std::string> _pictures;
    // Index of the picture on screen. It starts at 0 because Play shows the first one itself, and
    // Update changes the picture when the index differs.
    std::size_t _shown = 0;
    double _start = 0;
    std::function<void(bool isWatched)> _onEnd;
};

}  // namespace game
