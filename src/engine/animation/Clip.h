#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/animation/Ease.h"
#include "engine/scene/Call.h"
#include "engine/scene/ViewNode.h"

namespace engine {

/// A <Clip> of an animator file, bound to the objects that it moves:
///
///     <Clip name="popup-in" length="0.28">
///       <Track of="Panel" property="scale" ease="popup"><Key at="0" value="0.92"/><Key at="1" value="1"/></Track>
///       <Track of="Panel/Icon" property="Image.color"><Key at="0" value="ink"/><Key at="1" value="brass"/></Track>
///       <Event at="0.7" call="LaunchCoins 5"/>
///     </Clip>
///
/// The length is in seconds, "at" a share of it. A track changes a component's field or the object's own x, y,
/// position, width, height, size, scale, angle, angles or active. Without "of" it is the animator's object;
/// optional="true" leaves the track out where there is no such object. A key's ease is that of the way to it.
/// loop="true" begins again at the end.
class Clip {
public:
    Clip(const ViewNode& node, const ViewScope& scope);

    const std::string& name() const { return _name; }
    float length() const { return _length; }
    bool isLooping() const { return _isLooping; }

    /// The share of the length that is reached so many seconds after another one. It goes on beyond 1.
    float After(float share, float seconds) const;
    /// Puts everything where it is at that share, and returns the events since another one, in order. From -1 those at
    /// the very beginning are among them.
    std::vector<Call> Run(float from, float to) const;

private:
    struct Key {
        float at;
        TrackValue value;
        Ease ease;
    };

    struct Track {
        std::function<void(const TrackValue&)> set;
        std::vector<Key> keys;
        /// Whether it moves things about, which "less motion" leaves out.
        bool isMovement;

        TrackValue At(float share) const;
    };

    struct Event {
        float at;
        Call call;
    };

    static Track ReadTrack(const ViewNode& node, const ViewScope& scope);

    std::string _name;
    float _length;
    bool _isLooping;
    std::vector<Track> _tracks;
    std::vector<Event> _events;
};

}  // namespace engine
