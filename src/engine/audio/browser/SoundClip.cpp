/*
 * Keeps the catalogue of packed sounds for browsers, as addresses and lengths without the sounds
 * themselves. AddFolder fills one static map from a folder's list, Find picks a variant from it,
 * and Prepare passes the addresses of all variants on. Only a clip made from bytes has to work out
 * its own length, from the OGG headers.
 */
#include "engine/audio/SoundClip.h"

#include <map>
#include <random>
#include <stdexcept>
#include <vector>

#include "engine/Log.h"
#include "engine/platform/FileNumber.h"
#include "engine/platform/Files.h"
#include "engine/scene/Fields.h"
#include "engine/text/ReadNumber.h"

extern "C" void PrepareSound(const char* address);

namespace engine {
namespace {

/// Its variants have the addresses NAME.ogg, NAME~2.ogg, NAME~3.ogg and so on; the list knows how long they are.
struct PackedSound {
    std::vector<SoundClipPtr> variants;
    std::size_t last = 0;

    SoundClipPtr Next() {
        static std::minstd_rand random;
        // Steps ahead by at least one and less than a full round, so the same variant never comes
        // twice in a row. With three variants and last at 2, it gives 0 or 1.
        if (variants.size() > 1) last = (last + 1 + random() % (variants.size() - 1)) % variants.size();
        return variants[last];
    }
};

std::map<std::string, PackedSound>& PackedSounds() {
    static std::map<std::string, PackedSound> sounds;
    return sounds;
}

/// The last page of an OGG file says how many samples there are, the first one how many make a second.
double LengthOf(const std::string& file) {
    // The sample count stands 6 bytes into a page, the rate 12 bytes into the first header. 96000
    // samples at 48000 a second make 2 seconds.
    const std::size_t last = file.rfind("OggS"), first = file.find("\1vorbis");
    if (last == file.npos || first == file.npos || last + 14 > file.size() || first + 16 > file.size())
        throw std::runtime_error("the OGG file is damaged");
    return static_cast<double>(FileNumber(file, last + 6, 8)) /
           static_cast<double>(std::max<std::uint64_t>(1, FileNumber(file, first + 12, 4)));
}

}  // namespace

// The length is read from the member, as the parameter has been moved from by then; _file must
// stay declared before _length.
SoundClip::SoundClip(std::string name, std::string file)
    : _name(std::move(name)), _file(std::move(file)), _length(LengthOf(_file)) {}

SoundClipPtr SoundClip::Find(const std::string& name) {
    const auto found = PackedSounds().find(name);
    return found == PackedSounds().end() ? nullptr : found->second.Next();
}

void SoundClip::Prepare(const std::string& name) {
    const auto found = PackedSounds().find(name);
    if (found == PackedSounds().end()) return;
    for (const SoundClipPtr& variant : found->second.variants) PrepareSound(variant->file().c_str());
}

void SoundClip::AddFolder(const std::string& folder) {
    const auto list = ReadFile(folder + "/index.tsv");
    if (!list) return LogError("There are no sounds in " + folder + '.');
    for (const std::string_view line : SplitList(*list, '\n')) {
        const std::vector<std::string_view> columns = SplitList(line, '\t');
        if (columns.size() < 5) continue;
        const std::string name(columns[0]);
        PackedSound sound;
        // The fifth column has one length for each variant: "0.8,1.2" makes NAME.ogg and
        // NAME~2.ogg.
        for (const std::string_view length : SplitList(columns[4], ',')) {
            const std::size_t number = sound.variants.size() + 1;
            double seconds = 0;
            ReadNumber(length, seconds);
            sound.variants.push_back(std::make_shared<SoundClip>(
                name, folder + '/' + name + (number > 1 ? '~' + std::to_string(number) : "") + ".ogg", seconds));
        }
        // Replaces the whole entry, so variants of an earlier list don't mix with these.
        PackedSounds()[name] = std::move(sound);
    }
}

void ReadValue(std::string_view text, const ViewScope& scope, SoundClipPtr& value) {
    value = SoundClip::Find(std::string(text));
    if (!value) scope.Fail("there is no sound '" + std::string(text) + "'");
}

}  // namespace engine
