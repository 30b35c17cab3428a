#pragma once

#include <deque>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/Component.h"

namespace engine {

class Clip;
class ViewScope;

/// Plays clips by name, without states: <ClipPlayer clips="level" play="appear"/> has those of
/// assets/animators/level.xml and begins with one of them whenever it is enabled; what that moves is in its place at
/// once.
class ClipPlayer : public Component, public AnimationHook {
public:
    static const ComponentClass type;

    /// From its beginning, in place of what is playing and waiting.
    void Play(std::string_view name);
    /// After those that are playing and waiting.
    void Queue(std::string_view name);
    void Stop();
    bool isPlaying() const { return !_queue.empty(); }

    /// In the order of the file.
    std::vector<std::string> names() const;
    /// Seconds at normal speed; 0 when there is no such clip.
    float Length(std::string_view name) const;
    float speed = 1;

    void OnAnimate() override;

protected:
    void OnEnabled() override;
    void OnDisabled() override { Stop(); }

private:
    using Clips = std::shared_ptr<std::vector<Clip>>;
    friend void ReadValue(std::string_view text, const ViewScope& scope, Clips& value);

    const Clip* Find(std::string_view name) const;

    Clips _clips;
    std::string _first;
    std::deque<const Clip*> _queue;
    float _share = -1;
    int _changes = 0;
};

}  // namespace engine
