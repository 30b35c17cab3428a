/*
 * Finds packed sounds by name and loads their files on demand. AddFolder only fills a table from
 * the folder's index; Find picks a variant and reads its file at the first use, after which the
 * clip stays in the table for good. The table and the random numbers are shared by all callers
 * without a lock.
 */
#include "engine/audio/SoundClip.h"

#include <charconv>
#include <map>
#include <optional>
#include <random>
#include <vector>

#include "engine/Log.h"
#include "engine/audio/SoundDecoder.h"
#include "engine/platform/Files.h"
#include "engine/scene/Fields.h"

namespace engine {
namespace {

/// Its variants are the files NAME.ogg, NAME~2.ogg, NAME~3.ogg and so on, read when they are first played.
struct PackedSound {
    std::string path;
    // Empty means not tried yet, while a null clip means that loading failed; so a broken file is
    // read and logged only once.
    std::vector<std::optional<SoundClipPtr>> variants;
    std::size_t last = 0;

    SoundClipPtr Next(const std::string& name) {
        static std::minstd_rand random;
        // Adds at least 1 and at most one less than the number of variants, so the same one never
        // comes twice in a row. With 3 variants and last at 2, the next is 0 or 1.
        if (variants.size() > 1) last = (last + 1 + random() % (variants.size() - 1)) % variants.size();
        auto& clip = variants[last];
        // The first variant has no number and the count starts at 2: index 1 is NAME~2.ogg.
        if (!clip) clip = Load(name, path + (last ? '~' + std::to_string(last + 1) : "") + ".ogg");
        return *clip;
    }

    static SoundClipPtr Load(const std::string& name, const std::string& file) {
        try {
            if (auto bytes = ReadFile(file)) return std::make_shared<SoundClip>(name, std::move(*bytes));
            LogError("The sound " + file + " is missing.");
        } catch (const std::exception& exception) {
            LogError("The sound " + file + " can't be played: " + exception.what());
        }
        return nullptr;
    }
};

std::map<std::string, PackedSound>& PackedSounds() {
    static std::map<std::string, PackedSound> sounds;
    return sounds;
}

}  // namespace

// Opens a decoder just to learn the length. Whatever that throws, Load logs and turns into a null
// clip.
SoundClip::SoundClip(std::string name, std::string file)
    : _name(std::move(name)), _file(std::move(file)), _length(SoundDecoder::Open(_file)->length) {}

SoundClipPtr SoundClip::Find(const std::string& name) {
    const auto found = PackedSounds().find(name);
    return found == PackedSounds().end() ? nullptr : found->second.Next(name);
}

void SoundClip::Prepare(const std::string&) {}

void SoundClip::AddFolder(const std::string& folder) {
    const auto list = ReadFile(folder + "/index.tsv");
    if (!list) return LogError("There are no sounds in " + folder + '.');
    for (const std::string_view line : SplitList(*list, '\n')) {
        const std::vector<std::string_view> columns = SplitList(line, '\t');
        if (columns.size() < 3) continue;
        const std::string name(columns[0]);
        std::size_t variants = 1;
        // Without a readable number the count stays 1, and a 0 is raised to 1 below, because Next
        // needs at least one variant.
        std::from_chars(columns[2].data(), columns[2].data() + columns[2].size(), variants);
        // A name that is already known is replaced, along with the clips loaded for it.
        PackedSounds()[name] = {folder + '/' + name,
                                std::vector<std::optional<SoundClipPtr>>(std::max<std::size_t>(variants, 1))};
    }
}

void ReadValue(std::string_view text, const ViewScope& scope, SoundClipPtr& value) {
    value = SoundClip::Find(std::string(text));
    // A listed sound whose file can't be loaded leaves the value null and the view goes on; only
    // an unknown name makes it fail.
    const bool isDamaged = PackedSounds().contains(std::string(text));
    if (!value && !isDamaged) scope.Fail("there is no sound '" + std::string(text) + "'");
}

}  // namespace engine
