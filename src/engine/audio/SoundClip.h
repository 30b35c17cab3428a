#pragma once

#include <string>
#include <string_view>

#include "engine/assets/Assets.h"

namespace engine {

class ViewScope;

/// A sound, kept as its file and decoded while it plays.
class SoundClip {
public:
    /// Takes the bytes of an OGG or MP3 file; throws std::runtime_error when they are damaged or something else.
    SoundClip(std::string name, std::string file);
    /// One that stays where it is until it is played: browsers fetch it then.
    SoundClip(std::string name, std::string address, double length)
        : _name(std::move(name)), _file(std::move(address)), _length(length) {}

    const std::string& name() const { return _name; }
    /// Its bytes, or its address.
    const std::string& file() const { return _file; }
    /// In seconds.
    double length() const { return _length; }

    /// A packed sound by its name. Of several variants it is any but the last one. Null when there is none.
    static SoundClipPtr Find(const std::string& name);
    /// Browsers fetch it now, with all its variants, so that it isn't late when it is played first.
    static void Prepare(const std::string& name);
    /// Reads the list of a folder of packed sounds; later lists win.
    static void AddFolder(const std::string& folder);

private:
    std::string _name, _file;
    double _length;
};

void ReadValue(std::string_view text, const ViewScope& scope, SoundClipPtr& value);

}  // namespace engine
