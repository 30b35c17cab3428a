/*
 * Plays queued clips one after another, the front one moved on by OnAnimate. The queue holds plain
 * pointers into the loaded clips, so that list must not change while any are queued. A share of -1
 * means that the front clip hasn't begun; its first frame takes it to 0, whatever time has passed.
 */
#include "engine/animation/ClipPlayer.h"

#include <algorithm>

#include "engine/Log.h"
#include "engine/animation/Clip.h"
#include "engine/scene/Stage.h"

namespace engine {

const ComponentClass ClipPlayer::type = Describe<ClipPlayer>(
    "ClipPlayer", {{"clips", &ClipPlayer::_clips}, {"play", &ClipPlayer::_first}, {"speed", &ClipPlayer::speed}},
    {{"Play", &ClipPlayer::Play}, {"Queue", &ClipPlayer::Queue}, {"Stop", &ClipPlayer::Stop}});

void ReadValue(std::string_view text, const ViewScope& scope, ClipPlayer::Clips& value) {
    value = std::make_shared<std::vector<Clip>>();
    for (const auto& node : ReadNodes("animators/" + std::string(text) + ".xml", scope.place()))
        if (node->tag == "Clip") value->emplace_back(*node, scope);
}

const Clip* ClipPlayer::Find(std::string_view name) const {
    if (_clips)
        for (const Clip& clip : *_clips)
            if (clip.name() == name) return &clip;
    return nullptr;
}

std::vector<std::string> ClipPlayer::names() const {
    std::vector<std::string> names;
    if (_clips)
        for (const Clip& clip : *_clips) names.push_back(clip.name());
    return names;
}

float ClipPlayer::Length(std::string_view name) const {
    const Clip* clip = Find(name);
    return clip ? clip->length() : 0;
}

void ClipPlayer::Play(std::string_view name) {
    Stop();
    Queue(name);
}

void ClipPlayer::Queue(std::string_view name) {
    if (const Clip* clip = Find(name))
        _queue.push_back(clip);
    else
        LogWarning(object().path() + " has no clip '" + std::string(name) + "'.");
}

void ClipPlayer::Stop() {
    // Tells OnAnimate that a call changed what is playing: it then drops the remaining calls and
    // doesn't take the new clip off the queue.
    ++_changes;
    _queue.clear();
    _share = -1;
}

void ClipPlayer::OnEnabled() {
    if (!_first.empty()) Play(_first);
    // From 0 to 0 sets the first pose without any events; as the share stays -1, OnAnimate still
    // runs those at 0.
    if (!_queue.empty()) _queue.front()->Run(0, 0);
}

void ClipPlayer::OnAnimate() {
    if (_queue.empty()) return;
    const Clip& clip = *_queue.front();
    const float before = _share;
    _share = before < 0 ? 0 : clip.After(before, Stage::current().clock().deltaTime() * speed);
    const int changes = _changes;
    for (const Call& call : clip.Run(before, _share))
        if (changes == _changes) call();
    // A looping clip never makes way, so clips queued behind it don't get their turn.
    if (changes != _changes || clip.isLooping() || _share < 1) return;
    _queue.pop_front();
    _share = -1;
}

}  // namespace engine
